/*
 * Plans local reminders and turns taps, on them or on push messages, into something the game does.
 * A tap is first logged and then stored as a pending invitation or a kind of reminder, until
 * CheckClickedNotification consumes it. Requests for a scene in a push message go to the scene
 * queue instead. Pausing drops what is pending and plans the reminders anew; returning reads the
 * last tap and cancels them. The state is shared through one instance in the world.
 */
#include "app/services/outside/notifications.h"

#include <algorithm>

#include "app/party/party_module.h"
#include "app/screens/open_screen.h"
#include "app/services/kv_analytics.h"
#include "app/services/outside/reminders.h"
#include "app/services/outside/scene_requests.h"
#include "foundation/json/read_json.h"
#include "foundation/log.h"
#include "foundation/services/text_lookup.h"
#include "foundation/time/clock.h"
#include "model/account/app_state.h"
#include "model/account/player_account.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

using Core::Log::Loggers;

// Marks the tap data of local reminders. "LN:newOffers" is logged whole, and without the prefix it
// gives the kind "newOffers" by which OpenerOf picks a screen.
constexpr std::string_view analyticsPrefix = "LN:";

// What a push message has under the key "custom".
struct CustomPushData : PartyInvite {
    static constexpr int FriendMatter = 2, Gift = 13, Invite = 18;

    // Kinds without a name of their own keep their number: 7 gives "server_push_message_7".
    std::string GetAnalyticId() const {
        if (!Kind) return "server_push_without_message";
        if (Kind == Invite) return "PartyInvite";
        if (Kind == Gift) return "GotGift";
        return Kind == FriendMatter ? "FriendRelated" : Format("server_push_message_{0}", Kind);
    }

    std::optional<int> Kind;
    static constexpr auto Fields() { return FieldList(Field("m", &CustomPushData::Kind)); }
};

std::optional<std::string> FindPushData(const PushMessages::Message& message, std::string_view key) {
    const auto found = std::ranges::find(message.Data, key, &NamedTexts::value_type::first);
    return found == message.Data.end() ? std::nullopt : std::optional(found->second);
}

// Only in an invitation do the other keys mean what an invitation's mean.
std::optional<CustomPushData> ReadCustomData(const PushMessages::Message& message) {
    const std::optional<std::string> json = FindPushData(message, "custom");
    if (!json) return {};
    try {
        auto custom = ReadJson<CustomPushData>(*json, "a push message");
        // The second read fills just the PartyInvite part, through the cast, and leaves Kind
        // alone.
        if (custom.Kind == CustomPushData::Invite)
            static_cast<PartyInvite&>(custom) = ReadJson<PartyInvite>(*json, "a push message");
        // Set last, because the assignment above replaces the whole invitation, this field
        // included.
        custom.ReceivedAtTimestamp = Current<Clock>().Steady();
        return custom;
    } catch (const JsonError& error) {
        Loggers::Notification.Warn(error.what());
        return {};
    }
}

// Null for a reminder that is about no screen.
bool (*OpenerOf(std::string_view kind))() {
    // The first two kinds come from no reminder planned here under these names, but the scene is
    // chosen by the text alone, so spelling must match exactly.
    if (kind == "FriendRelated" || kind == "GotGift") return [] { return OpenScreen(SocialArguments()); };
    if (kind == "newOffers") return [] { return OpenScreen(ShopArguments{ShopScrollTarget::DailyDeal}); };
    if (kind == "forgotRunnersRoad") return [] { return SceneManager::Load(Scene::RunnersRoad); };
    return nullptr;
}

// The comparison is with the whole list, so a second scene loaded over the main menu makes it
// false.
bool IsMainMenuAlone() { return SceneManager::GetLoadedScenes() == std::vector{Scene::MainMenu}; }
bool IsPlayerInParty() { return Current<Hooks>().CurrentParty() != nullptr; }

}  // namespace

Notifications& Notifications::Get() { return InWorld<Notifications>(); }

void Notifications::Init() {
    Notifications& self = Get();
    // The first call subscribes and looks for the tap that may have started the game. Later calls
    // merely plan the reminders again.
    if (!std::exchange(self._hasStarted, true)) {
        PushMessages& push = Current<PushMessages>();
        self._tokens =
            push.OnToken.Subscribe([](std::string token) { Storage::Account->SetPushToken(std::move(token)); });
        self._messages = push.OnMessage.Subscribe<&Notifications::OnMessageReceived>(&self);
        self.LogAppOpenedByLocalNotification();
    }
    ScheduleLocalNotifications();
}

void Notifications::OnPause() {
    // A temporary pause keeps a pending tap and schedules nothing.
    if (!Get()._hasStarted || Storage::AppState->UserTemporaryPaused()) return;
    ClearAllClickedNotification();
    ScheduleLocalNotifications();
}

void Notifications::OnResume() {
    if (!Get()._hasStarted) return;
    Get().LogAppOpenedByLocalNotification();
    Current<DeviceNotifications>().CancelAll();
}

void Notifications::ScheduleLocalNotifications() {
    DeviceNotifications& device = Current<DeviceNotifications>();
    device.CancelAll();  // or the player would be reminded twice
    const auto translate = [](std::string_view term) { return Current<TextLookup>().Translate(term).value_or(""); };
    for (const Reminder& reminder : PlanReminders()) {
        const std::string text = translate(reminder.Term);
        // A term without a translation gives no reminder, rather than one with an empty text.
        if (text.empty()) continue;
        device.Schedule({.Title = translate("NOTIFICATION/PUSH_GENERIC_TITLE"),
                         .Text = text,
                         .TapData = Format("{0}{1}", analyticsPrefix, reminder.Kind),
                         .LocalTime = Current<Clock>().LocalNow() + TimeSpan::FromSeconds(reminder.Seconds),
                         .SmallIcon = "pushsmall",
                         .LargeIcon = "pushlarge"});
    }
}

void Notifications::LogAppOpenedByLocalNotification() {
    _clickedKind.clear();
    const auto tap = Current<DeviceNotifications>().GetLastTap();
    // The device may report the same tap on each return. Comparing its id with the last one seen
    // makes it count once; the new id is stored even if the tap has no data.
    if (tap && std::exchange(_lastClickNotificationId, tap->Id) != tap->Id && !tap->Data.empty()) {
        KVAnalytics::OpenAppBcNotification(tap->Data);
        _clickedKind = tap->Data.substr(tap->Data.starts_with(analyticsPrefix) ? analyticsPrefix.size() : 0);
    }
    if (IsMainMenuAlone()) CheckClickedNotification();
}

// Consumes nothing, so it may be asked repeatedly. A kind that has no screen, the empty one
// included, does not count.
bool Notifications::HasNotificationToActOn() {
    if (Get()._partyInviteFromPushNotification && !IsPlayerInParty()) return true;
    return IsMainMenuAlone() && OpenerOf(Get()._clickedKind) != nullptr;
}

bool Notifications::CheckClickedNotification() {
    // Taken out before it is acted on, and dropped if the player is in a party already. This part
    // does not need the main menu to be alone.
    const auto invite = std::exchange(Get()._partyInviteFromPushNotification, {});
    if (invite && !IsPlayerInParty()) {
        Loggers::Party.Info("Joined party because of clicked push notification. {0} {1}", invite->ServerAddress,
                            invite->PartyId);
        PartyModule::Instance().AcceptInvite(*invite);
    }
    // Leaves the kind of reminder in place, so that a later call can still open its screen.
    if (!IsMainMenuAlone()) return false;
    const auto open = OpenerOf(std::exchange(Get()._clickedKind, {}));
    return open && open();
}

void Notifications::ClearAllClickedNotification() {
    Get()._partyInviteFromPushNotification.reset();
    Get()._clickedKind.clear();
}

void Notifications::OnMessageReceived(const PushMessages::Message& message) {
    if (message.WasTapped) return OnTapped(message);
    const std::optional<CustomPushData> custom = ReadCustomData(message);
    if (!custom || custom->Kind != CustomPushData::Invite) return;
    const PartyInvite& invite = *custom;
    // An invitation that was tapped has been dealt with. Its entry is used up by one delivery, so
    // the same invitation sent again later is stored as usual.
    if (const auto handled = std::ranges::find(_toIgnore, invite); handled != _toIgnore.end()) {
        _toIgnore.erase(handled);
    } else if (invite != _partyInviteFromPushNotification) {
        Storage::Party->AddInvite(invite);
    }
}

// One tap can log up to three events: the message's own id, the id derived from its custom data,
// and the scene.
void Notifications::OnTapped(const PushMessages::Message& message) {
    if (const auto id = FindPushData(message, "analyticId")) KVAnalytics::OpenAppBcNotification(*id);
    if (const auto custom = ReadCustomData(message)) {
        KVAnalytics::OpenAppBcNotification(custom->GetAnalyticId());
        if (custom->Kind == CustomPushData::Invite) OnInviteTapped(*custom);
    }
    if (const auto scene = FindPushData(message, "open_scene")) {
        Loggers::Notification.Info("Received an open_scene notification: {0}", *scene);
        KVAnalytics::OpenAppBcNotification(*scene);
        ExternalOpenSceneResolver::OpenSceneFromDeepLink(FindPushData(message, "analyticId").value_or(""), *scene);
    }
}

void Notifications::OnInviteTapped(const PartyInvite& invite) {
    const bool isRacing = SceneManager::IsRacing();
    // A tap during a race clears an earlier pending invitation as well. It also returns before
    // _toIgnore is touched, so an untapped delivery of the same invitation is still added to the
    // party's list.
    _partyInviteFromPushNotification = isRacing ? std::nullopt : std::optional(invite);
    if (isRacing) return;
    // The invitation can be accepted at once here. Anywhere else it stays pending until
    // CheckClickedNotification is called.
    if (SceneManager::IsSceneLoaded(Scene::MainMenu)) CheckClickedNotification();
    _toIgnore.push_back(invite);
}

}  // namespace Vantrell::Game
