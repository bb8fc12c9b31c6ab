// Badges tell that something waits for the player. One is bound to a set of flags, counts what the model has for each
// of them, and hides at 0. Scene files put one on a button with Widgets/Badge.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "foundation/event.h"
#include "model/tables/badge_templates.h"
#include "platform/canvas/image.h"
#include "platform/text/text.h"

namespace Vantrell::Game {

enum class NotificationFlags : int {
    None = 0,
    DirectMessages = 1 << 0,
    FriendRequests = 1 << 1,
    FriendsOnline = 1 << 2,
    PartyChat = 1 << 3,
    PartyInvites = 1 << 4,
    AnimalsLevelUp = 1 << 5,
    AnimalsNew = 1 << 6,
    NewShopOffers = 1 << 7,
    FreeOffers = 1 << 8,
    NewAccessory = 1 << 9,
    NewPowerup = 1 << 10,
    RunnerPassClaimableTier = 1 << 11,
    RunnerPassNewQuests = 1 << 12,
    NewPodium = 1 << 13,
    ClanChat = 1 << 14,
    ClanInvites = 1 << 15,
};
constexpr NotificationFlags operator|(NotificationFlags a, NotificationFlags b) {
    return static_cast<NotificationFlags>(static_cast<int>(a) | static_cast<int>(b));
}
std::vector<std::pair<NotificationFlags, const char*>> DeclaredNames(NotificationFlags);

constexpr auto DeclaredNames(NotificationColor) {
    return std::array{std::pair{NotificationColor::Red, "Red"}, std::pair{NotificationColor::Green, "Green"}};
}
constexpr auto DeclaredNames(NotificationType) {
    using enum NotificationType;
    return std::array{std::pair{None, "None"},
                      std::pair{Icon, "Icon"},
                      std::pair{Text, "Text"},
                      std::pair{New, "New"},
                      std::pair{ExclamationMark, "ExclamationMark"},
                      std::pair{LevelUp, "LevelUp"}};
}

// The root of a badge's template.
class Notification final : public Component {
public:
    static const ObjectType<Notification> Type;

    // The flags of the season pass follow the pass that is active at this moment.
    void Bind(NotificationFlags flags);
    NotificationFlags Flags() const { return _flags; }
    void Refresh();
    void ShowCount(int count);  // for one that isn't bound

    void SetIcon(Sprite* sprite);
    void SetText(const std::string& text);

private:
    NotificationType _type = NotificationType::None;
    Ref<Image> _image;
    Ref<Text> _text;

    NotificationFlags _flags = NotificationFlags::None;
    std::vector<Subscription> _sources;
};

struct NotificationFactory {
    using Type = NotificationType;
    using NotificationColor = Game::NotificationColor;
    using Flags = NotificationFlags;

    // A bound badge on the parent's pivot. Null, after a warning, when there is no such template.
    static Notification* Create(Type type, NotificationColor color, Flags flags, SceneObject& parent);
    static NotificationColor TryOverrideColor(Flags flags, NotificationColor color) {
        return flags == Flags::AnimalsLevelUp ? NotificationColor::Green : color;
    }

    static int GetNotificationCount(Flags flags);
    // `onChange` is called whenever the count may have become another one, for as long as the result is kept.
    [[nodiscard]] static std::vector<Subscription> Follow(Flags flags, const std::function<void()>& onChange);
};

}  // namespace Vantrell::Game
