// The login: what has come due is settled, and the whole account goes to the client.
#include "economy/claims.h"
#include "economy/season_pass.h"
#include "economy/shop.h"
#include "economy/wardrobe.h"
#include "foundation/services/device.h"
#include "foundation/time/clock.h"
#include "model/messages/account.h"
#include "model/messages/authentication.h"
#include "model/storage.h"
#include "standin/backend/accounts/inbox.h"
#include "standin/backend/accounts/kept_answers.h"
#include "standin/backend/accounts/names.h"
#include "standin/backend/life/seasons.h"
#include "standin/backend/lobby/matchmaker.h"
#include "standin/backend/routes.h"
#include "standin/backend/social/clan_life.h"
#include "standin/backend/social/friendships.h"
#include "standin/common/secrets.h"

namespace Vantrell::Game::Backend {

namespace {

void DescribeIdentity(AuthenticationResponse& login, const Player& player) {
    // Both fields get the same value, so a client of that version isn't below the minimum.
    login.ServerVersion = login.ServerMinVersion = Current<Device>().AppVersion();
    login.FeatureFlags = static_cast<int64_t>(Storage::FeatureFlag::ElitesGameMode);
    login.Username = player.Name;
    login.UsernameCode = player.NameCode;
    login.SyncedSettings = player.SyncedSettings;
    // A device compares this with its own player's id, which on a desktop is the hash of its code.
    login.ApplePlayerId = player.Keys.GameCenter.empty() ? "" : player.Keys.GameCenter.back();
    // An empty list has no back(), so an account without such a service tells an empty id.
    login.GooglePlayerId = player.Keys.PlayServices.empty() ? "" : player.Keys.PlayServices.back();
}

// The player can't be const here, since operator[] on GamesPlayed adds a mode that is missing,
// with 0 games.
void DescribeProgress(AuthenticationResponse& login, Player& player) {
    login.Level = player.Level;
    login.Experience = player.Experience;
    login.Inventory = player.Inventory;
    login.PlayerIcon = player.Icon;
    // An entry may stay in the inventory with a count of 0, so being listed doesn't yet mean being
    // owned.
    for (const auto& [id, count] : player.Inventory) {
        if (count > 0 && ItemKinds::IsPlayerIcon(id)) login.PlayerIconsOwned.push_back(id);
    }
    for (const auto& [id, animal] : player.Animals) login.Animals.push_back(animal);
    login.SelectedAnimal = player.SelectedAnimal;
    login.NumberOfGamesPlayed = player.GamesPlayed[Qelm::GameMode::QuickPlay];
    login.NumberOfGamesPlayed2v2 = player.GamesPlayed[Qelm::GameMode::TwoVsTwo];
    login.ClaimedRunnersRoadSteps = player.ClaimedRoadSteps;
    login.battlePassProgress = Economy::PassProgressions(player);
}

// RefillPawTokens has to stay ahead of the read of PawTokenBuffer, so that the answer tells the
// tokens as they stand after the refill.
void DescribeToday(AuthenticationResponse& login, Player& player, const World& world) {
    const Economy::Rules& rules = world.EconomyRules();
    login.StoreOffers = Economy::TodaysOffers(player, rules);
    login.DailyRewards = Economy::VideosLeft(player);
    login.DailyGemBankState = Economy::GemBank(player);
    login.pawTokenTimer = Economy::RefillPawTokens(player);
    login.pawTokenBuffer = player.PawTokenBuffer;
    login.CurrentMapPools = Economy::MapPools(player, rules);
    login.Events = Economy::EventsOfTheWeek(rules);
    login.ElitesPlayerCycleState = player.Elites;
    login.ElitesPlayWindow = Economy::ElitesWindow();
    login.ElitesCycleTimeData = Economy::ElitesCycle();
    login.ElitesReigningChampion = world.Chronicles.At(Chronicle::Id).ElitesChampion;
}

void DescribeCompany(AuthenticationResponse& login, const Player& player, const World& world) {
    for (const auto& [id, isFavourite] : player.Friends) {
        login.Friends.emplace_back(AsFriend(world, world.Players.At(id))).Favorite = isFavourite;
    }
    for (const std::string& id : player.FriendRequests) {
        login.FriendRequests.push_back(AsFriend(world, world.Players.At(id)));
    }
    login.DirectMessages = player.Inbox;
    login.ClanInvites = InvitationsOf(world, player);
    login.KickedMessage = player.KickedFrom;
    const Clan* clan = world.ClanOf(player);
    if (!clan) return;
    login.ClanState = clan->State;
    // A clan found through ClanOf must list the player among its Members, or at() throws and the
    // login fails.
    login.ClanRank = clan->Members.at(player.Id);
    login.ClanMembers = MembersOf(world, *clan);
    for (const ClanChat& line : clan->Chat) login.ClanUnseenMessage += line.Id > player.LastChatRead;
}

// One that the player hasn't seen comes before what has ended since.
void TellOfLeagueReset(World& world, Player& player) {
    // A reset that is due now joins the end of the queue, and only the front is told. It isn't
    // removed here, so the same news comes with the next login too, unless something else has
    // taken it out by then.
    if (const auto reset = ResetLeagueIfDue(world, player)) player.ResetsToTell.push_back(*reset);
    if (player.ResetsToTell.empty()) return;
    ClampAnimalProgressionResponse news = player.ResetsToTell.front();
    // Worked out afresh, because a reset may have waited in the queue for long while the time left
    // went on shrinking.
    news.TimeUntilNextCycle = Economy::SecondsUntil(Economy::EndOfLeagueCycle(world.EconomyRules()));
    world.Tell(player.Id, Normal::ClampAnimalProgression, std::move(news));
}

// The order matters. The checks and Authenticate come before the account is touched, then
// everything due is settled, and only then do the Describe functions copy the account into the
// answer. A step that changes the account belongs before them, or the client sees the old state
// until something else tells it.
Response LogIn(Call& call, const AuthenticationRequest& request) {
    constexpr size_t longestVersion = 32;
    // A connection that already belongs to a player may log in again, but only as the same one.
    Require(call.PlayerId.empty() || call.PlayerId == request.PlayerId, Codes::AuthenticateInvalidAuth);
    Require(!call.World.Players.IsUnreadable(request.PlayerId), ErrorCodes::AccountDamaged);
    call.Authenticate(request.PlayerId, request.AuthToken);
    call.Matchmaker.SettleAbandonedRace(request.PlayerId);  // so that the answer holds what it has cost
    Player& player = call.Me();
    // An account that waits for its deletion gets only the time left. This returns before
    // NewSession, the device and LastSeenAt are set, and before anything is settled.
    // CancelScheduledDeletionRequest sets EraseAt back to 0, and the next login goes through.
    if (player.EraseAt != 0) {
        Response notice =
            Response::To(call.Envelope, ScheduledForDeletionResponse{Economy::SecondsUntil(player.EraseAt)});
        // The notice answers a login request but has to carry its own type, so the one taken from
        // the envelope is replaced.
        notice.RequestType = static_cast<int>(Normal::AccountScheduledForDeletion);
        return notice;
    }
    call.NewSession = {StandIn::HashSecret(request.AuthToken), CleanLine(request.Version, longestVersion)};
    // KeepAnswer and RepeatAnswers tell devices apart by this hash, so it must be set before the
    // missed answers are collected below. MakeRoom reads an empty one as an account that has never
    // signed in.
    player.Keys.Device = request.DeviceId.empty() ? "" : StandIn::HashSecret(request.DeviceId);
    player.LastSeenAt = UnixNow();
    player.RenamedAt = std::min(player.RenamedAt, UnixNow());  // the clock may have been set back

    TellOfLeagueReset(call.World, player);
    Economy::RenewLoans(player, call.Rules());
    // The returned status isn't needed. What counts is that new rewards are in the inbox before
    // DescribeCompany copies it.
    SettleReferrals(call.World, player);

    // Each outcome is a copy, so setting the flag and moving it away leave the stored list as it
    // was.
    for (RaceOutcomeResponse outcome : player.OutcomesToTell) {
        if (outcome.Place < 1) continue;  // an older server has given a ticket back
        outcome.IsInAccount = true;
        call.World.Tell(player.Id, RaceOutcomeResponse::NewsType, std::move(outcome));
    }

    AuthenticationResponse login;
    login.ServerConfigHash = call.World.Season.Hash();
    DescribeIdentity(login, player);
    DescribeProgress(login, player);
    DescribeToday(login, player, call.World);
    login.Experiments = call.World.ExperimentsOf(player);
    DescribeCompany(login, player, call.World);
    // A request without numbers counts as an empty list, which drops all the answers kept for this
    // device.
    login.MissedAnswers = RepeatAnswers(player, request.MissedAnswers.value_or(std::vector<int>()));
    return Response::To(call.Envelope, std::move(login));
}

}  // namespace

void AddLoginRoute(Routes& routes) { routes.Add(LogIn); }

}  // namespace Vantrell::Game::Backend
