// For scene files: put a badge on their object.
//   {"component": "NotificationSpawner", "_flags": ["FriendRequests", "PartyInvites"], "_type": "Text"}
//   {"component": "CompoundNotificationSpawner", "_notifications": [
//       {"Flags": ["AnimalsLevelUp"], "Type": "LevelUp"}, {"Flags": ["AnimalsNew"], "Type": "New"}]}
#include <numeric>

#include "platform/objects/object_fields.h"
#include "widgets/badges/notification_factory.h"

namespace Vantrell::Game {

namespace {

// The start value None makes the result a NotificationFlags, for which std::bit_or<> finds the
// operator| of the header. FriendRequests (2) and PartyInvites (16) give 18; a repeated flag
// changes nothing, and an empty list gives None.
NotificationFlags Together(const std::vector<NotificationFlags>& flags) {
    return std::accumulate(flags.begin(), flags.end(), NotificationFlags::None, std::bit_or<>());
}

}  // namespace

class NotificationSpawner final : public Component {
public:
    static const ObjectType<NotificationSpawner> Type;

private:
    void OnEnable() override {
        // OnEnable can run many times, so a badge that still sits on this object is kept and only
        // refreshed. One that was moved to another parent is left there and replaced, and after a
        // failed Create the next enabling tries again.
        if (_notification && _notification->GetObject()->GetParent() == GetObject()) return _notification->Refresh();
        _notification = NotificationFactory::Create(_type, _color, Together(_flags), *GetObject());
    }

    std::vector<NotificationFlags> _flags;
    NotificationColor _color = NotificationColor::Red;
    NotificationType _type = NotificationType::Text;
    Ref<Notification> _notification;
};

const ObjectType<NotificationSpawner> NotificationSpawner::Type{
    "NotificationSpawner",
    Field<&NotificationSpawner::_flags>(),
    Field<&NotificationSpawner::_color>(),
    Field<&NotificationSpawner::_type>(),
};

// The keys in scene files are the members' own names, so renaming a listed one means changing the
// scenes too.
struct NotificationInfo {
    std::vector<NotificationFlags> Flags;
    NotificationColor Color = NotificationColor::Red;
    NotificationType Type = NotificationType::Text;
    Ref<Game::Notification> Notification;  // made when it is first needed

    static constexpr auto Fields() {
        return FieldList(Field<&NotificationInfo::Flags>(), Field<&NotificationInfo::Color>(),
                         Field<&NotificationInfo::Type>());
    }
};

// Shows the first of its badges that has something to count. They aren't bound, or each would show itself.
class CompoundNotificationSpawner final : public Component {
public:
    static const ObjectType<CompoundNotificationSpawner> Type;

    void Refresh() {
        bool isTaken = false;
        for (NotificationInfo& entry : _notifications) {
            const NotificationFlags flags = Together(entry.Flags);
            // The order of the list is the priority: once an entry has a count, the later ones get
            // 0 and so hide. With AnimalsLevelUp at 0 and AnimalsNew at 3, the second badge shows
            // 3; when a level-up comes, the first takes its place.
            const int count = isTaken ? 0 : NotificationFactory::GetNotificationCount(flags);
            if (count > 0 && !entry.Notification) {
                // Turns green only where AnimalsLevelUp is the entry's sole flag.
                const NotificationColor color = NotificationFactory::TryOverrideColor(flags, entry.Color);
                entry.Notification =
                    NotificationFactory::Create(entry.Type, color, NotificationFlags::None, *GetObject());
            }
            if (entry.Notification) entry.Notification->ShowCount(count);
            isTaken |= count > 0;
        }
    }

private:
    void OnEnable() override {
        NotificationFlags all = NotificationFlags::None;
        for (const NotificationInfo& entry : _notifications) all = all | Together(entry.Flags);
        // Follows all flags together, since a change in one entry may show or hide the badge of
        // another. Follow reports later changes only, so the Refresh after it brings the badges up
        // to date.
        _sources = NotificationFactory::Follow(all, [this] { Refresh(); });
        Refresh();
    }
    void OnDisable() override { _sources.clear(); }

    std::vector<NotificationInfo> _notifications;
    std::vector<Subscription> _sources;
};

const ObjectType<CompoundNotificationSpawner> CompoundNotificationSpawner::Type{
    "CompoundNotificationSpawner",
    Field<&CompoundNotificationSpawner::_notifications>(),
    Operation<&CompoundNotificationSpawner::Refresh>(),
};

}  // namespace Vantrell::Game
