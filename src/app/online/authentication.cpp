/*
 * Builds the login request and, when the answer arrives, writes the account into the model and
 * lets waiting actions run. BeginAuthentication starts the exchange and ApplyAccountData ends it:
 * FillModel takes the steps in a fixed order, BecomeAuthenticated opens the way for other code,
 * and the rest follows on the filled model. The waiting actions and the count of failed logins are
 * kept in the world, so they outlast a single connection. An action has to be added after
 * BeginAuthentication, which empties the list. The first login that fails in part is tried again
 * on a new connection, and a second one in a row is accepted as it is.
 */
#include "app/online/authentication.h"

#include "app/online/answer_events.h"
#include "app/online/answers/inbox.h"
#include "app/online/missed_answers.h"
#include "app/online/player_choices.h"
#include "app/online/shared_records.h"
#include "app/online/social_server.h"
#include "app/online/social_server_module.h"
#include "app/services/kv_analytics.h"
#include "foundation/plain_log.h"
#include "foundation/semantic_version_string.h"
#include "foundation/services/device.h"
#include "model/account/game_settings.h"
#include "model/account/network_status.h"
#include "model/account/player_account.h"
#include "model/account/statistics.h"
#include "model/config/network_config.h"
#include "model/display/player_names.h"
#include "model/hooks.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/match/game_session_data.h"
#include "model/match/race_rewards.h"
#include "model/messages/purchases.h"
#include "model/season/events.h"
#include "model/social/clans.h"
#include "model/social/friends_state.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "net/gameserver/udp_probe.h"
#include "platform/device/application.h"
#include "platform/frame/world_state.h"

namespace Vantrell::Game {

namespace {

// Filled by AddToOnAuthenticated, emptied from the back by BecomeAuthenticated, and cleared when a
// new login begins.
struct WaitingForAuthentication {
    std::vector<std::function<void()>> actions;
};

// Reset to 0 by a login whose steps have all succeeded.
struct FailedLogins {
    int inARow = 0;
};

// Runs a step and turns a std::exception into a logged error and false, so that the caller can go
// on with the next one. Anything else that is thrown passes through.
bool Try(const std::function<void()>& step) {
    try {
        step();
        return true;
    } catch (const std::exception& failure) {
        Core::Log::Loggers::NetworkSocial.Error("A part of the login failed", failure);
        return false;
    }
}

// The probes need nothing but the model.
class ProbeHost final : public Qelm::Network::GameServerHost {
    void GotoMainMenu(std::string_view, std::string_view) override {}
    void LogBreadcrumb(std::string_view) override {}
    void DisplayData(std::string_view, int64_t) override {}
};

// Empty if the account has no token or the platform is neither Android nor iOS; the login then
// goes out without one. The flag beside the token is true for Android.
std::optional<PushToken> GetPushToken(std::string_view platform) {
    if (!Storage::Account->HasPushToken()) return {};
    if (platform == "Android" || platform == "iOS")
        return PushToken{Storage::Account->PushToken(), platform == "Android"};
    Core::Log::Loggers::Notification.Warn("Unknown platform for push notifications {0}", platform);
    return {};
}

void ApplyIdentity(const AuthenticationResponse& account) {
    Storage::Account->SetUsername(account.Username);
    Storage::Account->SetUsernameCode(account.UsernameCode);
    Storage::Account->SetLevel(account.Level);
    Storage::Account->SetExperience(account.Experience);
}

void ApplyFriends(const AuthenticationResponse& account) {
    FriendsState::Renew(Storage::Friends->Friends, account.Friends);
    FriendsState::Renew(Storage::Friends->FriendRequests, account.FriendRequests);
    Storage::Friends->AskedPlayers.Clear();  // one may have refused meanwhile
    if (!account.FriendRequests.empty()) BaseAnalyticCall::LogEvent("received_friend_request");
}

// Who has come or gone, or has another rank, hears of it as of any other news.
void ApplyClanState(const std::optional<ClanState>& state, ClanRank rank) {
    Clans& clan = *Storage::Clan;
    // An account in clan A that comes back with clan B leaves A and joins B. With no state it
    // leaves A and that is all. With A again, only the state and the rank are renewed, and nobody
    // is told of a join.
    const bool isSame = state && clan.SameClan(state->Id);
    if (clan.IsInClan() && !isSame) clan.LeaveClan();
    if (!state) return;
    if (!isSame) return clan.JoinClan(*state, rank);
    clan.State = state;
    // The exchange stores the new rank and hands back the old one, so the change is told only when
    // the two differ.
    if (std::exchange(clan.ClanRank, rank) != rank) Clans::RankChanged(Storage::Account->PlayerId(), rank);
}

void ApplyClan(const AuthenticationResponse& account) {
    Clans& clan = *Storage::Clan;
    clan.KickedMessage = account.KickedMessage;
    // Missing invites leave the list as it was, whereas missing members below empty theirs.
    if (account.ClanInvites) clan.ClanInvites.ChangeTo(*account.ClanInvites);
    ApplyClanState(account.ClanState, account.ClanRank);
    // Comes after the clan's state, so that the handlers told of new members already find the
    // right clan.
    clan.ClanMembers.ClearWith(BestRatedFirst(account.ClanMembers.value_or(std::vector<ClanMember>())));
    clan.OnGotMyClanMembers();
    AnswerEvents::OnClanMembersChanged.Raise();
    if (!clan.IsInClan()) clan.OnSeenChat();
    clan.SetUnseenChat(account.ClanUnseenMessage);
    clan.EventsAskedAt.reset();
    clan.Outdate();
}

// Animals and icons ask the inventory what the player owns.
void ApplyBelongings(const AuthenticationResponse& account) {
    // What the account already owned is no news, so no notification is made of it.
    Storage::Inventory->SetItemsOwned(account.Inventory, /*addNotification=*/false);
    Storage::Animals->Set(account.SelectedAnimal, account.Animals);
    Storage::Inventory->Icons.SetIcons(account.PlayerIconsOwned, account.PlayerIcon);
    // Kept to compare with the new list. The offers are compared by content and not by pointer, so
    // a login that brings the same ones in the same order raises nothing. The same offers in
    // another order count as a change.
    const std::vector<Store::Offer> before = Storage::Store->Offers;
    Storage::Store->SetOffers(Shared(account.StoreOffers));
    Storage::Store->UpdateSeenOffers();
    const auto isSame = [](const Store::Offer& one, const Store::Offer& other) { return *one == *other; };
    if (!std::ranges::equal(before, Storage::Store->Offers, isSame)) AnswerEvents::OnOffersReplaced.Raise();
}

void ApplyProgress(const AuthenticationResponse& account) {
    Storage::Progression->DailyRewards = account.DailyRewards;
    Storage::Progression->DailyGemBankState = account.DailyGemBankState;
    Storage::Progression->SetPawTokenBuffer(account.pawTokenBuffer);
    Storage::Progression->SetPawTokenTimer(account.pawTokenTimer);
    Storage::BattlePass->SetBattlePassProgressions(account.battlePassProgress);
    Storage::BattlePass->SetActiveBattlePass();

    // An account counts as linked when the server names an id for it, so an unlinking done
    // elsewhere shows here as well.
    Storage::Account->HasLinkedAppleId = !account.ApplePlayerId.empty();
    Storage::Account->HasLinkedGoogleId = !account.GooglePlayerId.empty();
    Storage::Account->SetClaimedRunnersRoadSteps(account.ClaimedRunnersRoadSteps);
    Storage::Account->SetCountry(account.Country);
    Storage::Account->FacebookId = account.FacebookId;

    Storage::Statistics->SetGamesPlayed(Qelm::GameMode::QuickPlay, account.NumberOfGamesPlayed, /*thisSession=*/false);
    Storage::Statistics->SetGamesPlayed(Qelm::GameMode::TwoVsTwo, account.NumberOfGamesPlayed2v2,
                                        /*thisSession=*/false);
}

// Each part may be missing from the answer, and what is missing keeps its last value in the model.
void ApplyElites(const AuthenticationResponse& account) {
    GameModeStorage& elites = *Storage::GameModeStorage;
    if (account.ElitesPlayerCycleState) elites.ElitesPlayerCycleState = *account.ElitesPlayerCycleState;
    if (account.ElitesCycleTimeData) elites.ElitesCycleTimeData = *account.ElitesCycleTimeData;
    if (account.ElitesReigningChampion) elites.ElitesReigningChampion = *account.ElitesReigningChampion;
    if (account.ElitesPlayWindow) {
        elites.ElitesPlayWindow = *account.ElitesPlayWindow;
        // Stamped with the moment of arrival each time a window comes in, since the assignment
        // above has just replaced the old one.
        elites.ElitesPlayWindow.SetReceivedTime();
    }
}

// Needs the model filled, because the actions released here may read any of it.
void BecomeAuthenticated() {
    SocialServer& server = SocialServer::Instance();
    server.Authenticated = server.IsLetIn();  // or else a new connection is about to sign in by itself
    Storage::Friends->ApplyStateChanges();
    auto& actions = InWorld<WaitingForAuthentication>().actions;
    while (!actions.empty()) {
        // Moved out and popped before it is called, since an action may add another to this same
        // vector and so move its elements. One that fails is logged, and the others still run.
        const std::function<void()> action = std::move(actions.back());
        actions.pop_back();
        Try(action);
    }
}

void IntroduceToAnalytics(const AuthenticationResponse& account) {
    KVAnalytics::LogPlayerAccountData();
    BaseAnalyticCall::SetUserId(Storage::Account->PlayerId());
    BaseAnalyticCall::SetCrashReportInfo(Storage::Account->PlayerId(),
                                         Utils::Extensions::FormatAsUsername(account.Username, account.UsernameCode));
}

// Falls back to quick play when the mode chosen earlier is no longer open: 2v2 that isn't
// unlocked, or an Elites cycle that the player hasn't joined. If the last one joined was 4 and the
// server now says 5, the mode changes. It reads the cycle that ApplyElites has written, so it must
// come after FillModel.
void LeaveClosedGameMode() {
    const Qelm::GameMode mode = Storage::GameSettings->GameMode();
    const int cycle = Storage::GameModeStorage->ElitesCycleTimeData.ElitesCycleNumber;
    if ((mode == Qelm::GameMode::TwoVsTwo && !Storage::Account->HasUnlocked2v2) ||
        (mode == Qelm::GameMode::Elites && ReadPreference(LastElitesCycleJoinedKey, -1) != cycle)) {
        Storage::GameSettings->SetGameMode(Qelm::GameMode::QuickPlay);
    }
}

void ProbeNetwork() {
    using namespace Qelm::Network::UdpProbeUtils;
    // Static, because the callback below may use it after this function has returned.
    static ProbeHost host;
    const Use<Socket::Sockets> route(SocialServer::Instance().GetSockets());
    SendContactProbe(host, [] { SendRttProbesAndSetPreferredRegion(host); });
    // Each login halves the value, so an old one fades: 80 becomes 40, then 20, unless something
    // sets it anew.
    Storage::NetworkStatus->LastGameAddedRTT.Set(Storage::NetworkStatus->LastGameAddedRTT / 2);
}

// On another connection, in a while.
Routine SignInAnew() {
    // Turned off before the connection is cut, so that the next one waits for the five seconds to
    // pass.
    SocialServer::Instance().SetShouldReconnect(false);
    SocialServer::Instance().Disconnect();
    co_await RealSeconds(5);
    SocialServer::Instance().SetShouldReconnect(true);
}

// Each step raises events whose handlers read what the steps before have written, so the order counts. One that fails
// keeps none behind it from being taken. False when some did.
bool FillModel(const AuthenticationResponse& account) {
    // The lambdas capture nothing and so fit into a table of plain function pointers. A new step
    // belongs behind those whose data its handlers read.
    constexpr void (*steps[])(const AuthenticationResponse&) = {
        [](auto&) {
            // A race whose statistics are still held is settled before the later steps overwrite
            // the model with the server's values.
            if (Storage::GameSessionData->HasStatistics()) SettleRace();
        },
        ApplyIdentity,
        ApplyFriends,
        [](auto& account) {
            // Flags are added to those already set: 1 with 2 gives 3. One that the answer leaves
            // out stays on.
            Storage::FeatureFlags = Storage::FeatureFlags | static_cast<Storage::FeatureFlag>(account.FeatureFlags);
        },
        ApplyClan,
        [](auto& account) { Storage::Events->SetEvents(account.Events); },
        ApplyBelongings,
        ApplyProgress,
        ApplyElites,
    };
    bool isWhole = true;
    // Unlike a short-circuiting "and", this calls Try for every step, even after one has failed.
    for (const auto step : steps) isWhole &= Try([&] { step(account); });
    return isWhole;
}

}  // namespace

Credentials StoredCredentials() { return {Storage::Account->PlayerId(), Storage::Account->AuthToken()}; }

LoginWithGoogleGamesRequest GameServiceLogin(std::string authCode) {
    return {std::move(authCode), Storage::DeviceUniqueIdentifier(), std::string(Current<Application>().PlatformName())};
}

// AskForMissedAnswers also remembers the numbers it names, and HearMissedAnswers goes by them when
// the answer comes. So each request built here should belong to a login that is really sent.
AuthenticationRequest BeginAuthentication() {
    InWorld<WaitingForAuthentication>().actions.clear();
    const std::string_view platform = Current<Application>().PlatformName();
    return {.PlayerId = Storage::Account->PlayerId(),
            .AuthToken = Storage::Account->AuthToken(),
            .Version = Current<Device>().AppVersion(),
            .PushToken = GetPushToken(platform),
            .DeviceId = Storage::DeviceUniqueIdentifier(),
            .Platform = std::string(platform),
            .MissedAnswers = AskForMissedAnswers()};
}

// Only a minimum above the app's own version forces the update: 2.4.0 does so for an app at 2.3.9,
// but not for one at 2.4.0.
bool ForcedToUpdate(const AuthenticationResponse& account) {
    using Util::SemanticVersionString;
    return SemanticVersionString::TryRead(account.ServerMinVersion) >
           SemanticVersionString::TryRead(Current<Device>().AppVersion());
}

void OpenAppStore() { Current<Application>().OpenAddress(NetworkConfig::Instance().StorePageUrl); }

void ApplyAccountData(const AuthenticationResponse& account) {
    // Another login may bring the account whole. If it doesn't, most of an account is better than none.
    int& failures = InWorld<FailedLogins>().inARow;
    // A first failure gives 1 and leads to a new login. A second in a row gives 2, and the account
    // is used as far as it got. Success sets 0, so a later failure is tried again once more.
    failures = FillModel(account) ? 0 : failures + 1;
    // Leaves before anything is released: the client isn't marked as authenticated here, and the
    // missed answers stay unheard, so the next login can ask for them again.
    if (failures == 1) {
        SocialServerModule::Instance().StartRoutine(SignInAnew());
        return;
    }
    BecomeAuthenticated();
    Core::Log::WriteLine(Core::Log::Severity::Information,
                         Format("You are: {0}#{1}", account.Username, account.UsernameCode));

    Storage::MapPoolStatus->SetCurrentMapPools(account.CurrentMapPools);
    TakeInbox(account.DirectMessages);
    // Looks at the inbox, so the messages have to be in it.
    Storage::DirectMessages->HandleUnclaimedLootChests();
    IntroduceToAnalytics(account);
    // The server's settings replace the local ones first. The unanswered choices are repeated
    // after that, so that this loop can't overwrite them.
    for (const auto& [type, bits] : account.SyncedSettings) Storage::Account->ReplaceSettings(type, bits);
    RepeatUnansweredChoices();
    Current<Hooks>().RefreshOnboardingPrompts();  // a step may have been done elsewhere
    HearMissedAnswers(account);
    LeaveClosedGameMode();
    ProbeNetwork();
    SocialServer::Instance().SendRequest(GetLootChestLikelihoodsRequest{Items::BronzeChest});
}

// May call the action before it returns, so the caller must have everything ready that the action
// uses.
void AddToOnAuthenticated(std::function<void()> action) {
    if (SocialServer::Instance().Authenticated) return action();
    InWorld<WaitingForAuthentication>().actions.push_back(std::move(action));
}

}  // namespace Vantrell::Game
