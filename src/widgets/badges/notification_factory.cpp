/*
 * Counts by flag what waits for the player and shows the sum in badges that update themselves. The
 * table badgeSources gives for a flag a function that reads Storage and returns a Tally of count
 * and event. GetNotificationCount adds up the counts, and Follow subscribes to the events. A badge
 * made by Create uses both through Bind: an event runs Refresh, which counts anew and shows or
 * hides the badge.
 */
#include "widgets/badges/notification_factory.h"

#include "foundation/enum_flags.h"
#include "foundation/log.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/season/battle_pass_state.h"
#include "model/social/clans.h"
#include "model/social/direct_messages.h"
#include "model/social/friends_state.h"
#include "model/social/party_state.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// What one flag counts at this moment, and the event that tells of changes; null where there is none.
struct Tally {
    int count = 0;
    // Points into the model, so a Tally is to be used at once and not stored.
    Event<>* changes = nullptr;
};

// For lists in which each entry counts, whatever its type, as only the common base CallbackList<>
// is needed.
Tally Entries(Utils::CallbackList<>& list) { return {list.Count(), &list.OnChangedEvent}; }

// The test is a plain function pointer, so a lambda passed here can't capture anything.
Tally NewItems(bool (*fits)(int itemId)) {
    auto& items = Storage::Inventory->GetPendingItemNotifications();
    // Notifications are counted, not distinct items: two with the same ItemId add 2.
    return {items.CountAll([=](const NotificationStatus& item) { return fits(item.ItemId); }), &items.OnChangedEvent};
}

bool IsShownAnimalOrSkin(int itemId) {
    // Without the brackets the test for hidden items would apply to skins alone, since && binds
    // tighter than ||.
    return (ItemKinds::IsAnimal(itemId) || ItemKinds::IsSkin(itemId)) && !StoreConfiguration::IsHidden(itemId);
}

Tally ClaimablePassRewards() {
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    // The empty tally is a count of 0 without an event, so Follow makes no subscription for this
    // flag.
    if (!pass) return {};
    return {pass->Progression.GetNumberOfClaimableRewards(pass->Config), &pass->Progression.OnUpdateNotification};
}

Tally NewPassQuests() {
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    if (!pass) return {};
    // The count comes from the battle pass state, but the event is the progression's, the same one
    // as for claimable rewards.
    return {Storage::BattlePass->NewQuestCount(), &pass->Progression.OnUpdateNotification};
}

using Flag = NotificationFlags;

// A flag without a row here counts as 0, can't be followed and has no name. Storage is read when
// take is called, not when the table is made.
constexpr struct {
    Flag flag;
    const char* name;
    Tally (*take)();
} badgeSources[] = {
    {Flag::DirectMessages, "DirectMessages",
     [] {
         // This isn't the length of the list, so whoever marks a message as read must raise the
         // list's event for the badge to follow, as Messages::Open does.
         return Tally{Storage::DirectMessages->GetUnreadMessageCount(),
                      &Storage::DirectMessages->Messages.OnChangedEvent};
     }},
    {Flag::FriendRequests, "FriendRequests", [] { return Entries(Storage::Friends->FriendRequests); }},
    {Flag::FriendsOnline, "FriendsOnline",
     [] {
         return Tally{Storage::Friends->GetFriendsOnlineCount(), &Storage::Friends->Friends.OnChangedEvent};
     }},
    {Flag::PartyChat, "PartyChat",
     [] {
         return Tally{Storage::Party->GetUnseenChatCount(), &Storage::Party->Chat.OnChangedEvent};
     }},
    {Flag::PartyInvites, "PartyInvites", [] { return Entries(Storage::Party->Invites); }},
    {Flag::AnimalsLevelUp, "AnimalsLevelUp", [] { return Entries(Storage::Animals->UpgradableAnimals); }},
    {Flag::AnimalsNew, "AnimalsNew", [] { return NewItems(IsShownAnimalOrSkin); }},
    {Flag::NewShopOffers, "NewShopOffers", [] { return Entries(Storage::Store->GetUnseenOffers()); }},
    {Flag::FreeOffers, "FreeOffers", [] { return Entries(Storage::Store->GetClaimableFreeOffers()); }},
    {Flag::NewAccessory, "NewAccessory", [] { return NewItems([](int id) { return ItemKinds::IsAccessory(id); }); }},
    {Flag::NewPowerup, "NewPowerup", [] { return NewItems([](int id) { return ItemKinds::IsPowerup(id); }); }},
    {Flag::RunnerPassClaimableTier, "RunnerPassClaimableTier", ClaimablePassRewards},
    {Flag::RunnerPassNewQuests, "RunnerPassNewQuests", NewPassQuests},
    {Flag::NewPodium, "NewPodium",
     [] { return NewItems([](int id) { return ItemKinds::IsPodiumEffect(id) || ItemKinds::IsWinAnimation(id); }); }},
    {Flag::ClanChat, "ClanChat",
     [] {
         return Tally{Storage::Clan->GetUnseenChatCount(), &Storage::Clan->OnUnseenChatChange};
     }},
    {Flag::ClanInvites, "ClanInvites", [] { return Entries(Storage::Clan->ClanInvites); }},
};

std::vector<Tally> TakeTallies(NotificationFlags flags) {
    std::vector<Tally> tallies;
    for (const auto& source : badgeSources) {
        // Only the sources asked for are read, in the table's order: DirectMessages | ClanInvites
        // gives two tallies.
        if (Utils::Extensions::HasFlag(flags, source.flag)) tallies.push_back(source.take());
    }
    return tallies;
}

}  // namespace

// The argument's value isn't used; its type picks this overload for the enum. None is added by
// hand, because it has no row in the table.
std::vector<std::pair<NotificationFlags, const char*>> DeclaredNames(NotificationFlags) {
    std::vector<std::pair<NotificationFlags, const char*>> names{{Flag::None, "None"}};
    for (const auto& source : badgeSources) names.emplace_back(source.flag, source.name);
    return names;
}

const ObjectType<Notification> Notification::Type{
    "Notification",
    Field<&Notification::_type>(),
    Field<&Notification::_image>(),
    Field<&Notification::_text>(),
};

void Notification::Bind(NotificationFlags flags) {
    _flags = flags;
    // The callback captures this, so the subscriptions are kept in the badge itself. Assigning
    // replaces those of an earlier Bind.
    _sources = NotificationFactory::Follow(flags, [this] { Refresh(); });
    // The events tell only of later changes, so the first count is taken here. It reads _flags,
    // which must be set by then.
    Refresh();
}

void Notification::Refresh() { ShowCount(NotificationFactory::GetNotificationCount(_flags)); }

// With a count of 3 a Text badge reads 3, an ExclamationMark badge reads ! and other types keep
// their text. At 0 the object is switched off, and a later Refresh with a higher count brings it
// back.
void Notification::ShowCount(int count) {
    if (_type == NotificationType::ExclamationMark) SetText("!");
    if (_type == NotificationType::Text) SetText(std::to_string(count));
    GetObject()->SetActive(count > 0);
}

void Notification::SetIcon(Sprite* sprite) { Utils::Extensions::SetSpriteSafe(_image, sprite); }
void Notification::SetText(const std::string& text) { Utils::Extensions::SetTextSafe(_text, text); }

// Returns null if there is no fitting template for the type and color, so the caller has to check
// before using the badge.
Notification* NotificationFactory::Create(Type type, NotificationColor color, Flags flags, SceneObject& parent) {
    const std::string_view name = NotificationPrefabs::Instance().Get(TryOverrideColor(flags, color), type);
    const SceneObject* original = name.empty() ? nullptr : FindTemplate(name);
    // Checked on the template before cloning, so that the clone's component can be used below
    // without a test and a failure leaves nothing behind in parent.
    if (!original || !original->GetComponent<Notification>()) {
        Core::Log::Loggers::System.Warn("Could not create notification of type: {0}", type);
        return nullptr;
    }
    auto* badge = original->Clone(&parent)->GetComponent<Notification>();
    badge->GetTransform().SetLocalPosition({});
    badge->Bind(flags);
    return badge;
}

// Three unread messages and two party invites give 5 if both flags are asked for; None gives 0.
int NotificationFactory::GetNotificationCount(Flags flags) {
    int count = 0;
    for (const Tally& tally : TakeTallies(flags)) count += tally.count;
    return count;
}

std::vector<Subscription> NotificationFactory::Follow(Flags flags, const std::function<void()>& onChange) {
    std::vector<Subscription> subscriptions;
    for (const Tally& tally : TakeTallies(flags)) {
        // Flags can share an event: AnimalsNew and NewPowerup both use that of the pending item
        // notifications, so following both calls onChange twice for one change. The callback must
        // bear repetition, as Refresh does by counting from scratch.
        if (tally.changes) subscriptions.push_back(tally.changes->Subscribe(onChange));
    }
    return subscriptions;
}

}  // namespace Vantrell::Game
