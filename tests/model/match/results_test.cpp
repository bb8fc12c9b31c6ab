/*
 * Checks how the results of a race are put together, from the server's list for an online race and
 * from the session itself for a local one. Online, a player's details come from the match, or from
 * the runner with the given entity id if the match does not have that player. Teams, the winner
 * and the team's time are worked out from the same list.
 */
#include "model/match/results.h"

#include <gmock/gmock.h>

#include "model/account/player_account.h"
#include "model/match/game_session_data.h"
#include "support/fresh_player.h"
#include "support/shipped_files.h"
#include "support/test_race.h"

namespace Vantrell::Game {

namespace {

struct PlayerWithShippedFiles : FreshPlayer {
    // The files are a member and do not exist yet while the base is constructed, so they can only
    // be handed over in the body.
    PlayerWithShippedFiles() { Begin(Files); }
    ShippedFiles Files;
};

// Order matters here: ann and bob are team 0, cat and dan team 1. All share one username, so only
// the ids tell them apart.
void SetDuosMatch() {
    Match match{.gameMode = Qelm::GameMode::TwoVsTwo};
    for (const char* id : {"ann", "bob", "cat", "dan"})
        match.matchPlayers.push_back({.playerId = id, .username = "Pip"});
    Storage::GameSessionData->SetMatch(match);
    Storage::Account->SetPlayerId("cat");
}

// Creates the result with the first entry and adds to it after that, so a test can let racers
// finish one by one. Place 3 finishes in frame 300.
void AddServerResult(const std::string& playerId, int entityId, int placement) {
    auto& result = Storage::GameSessionData->Result;
    auto& entry = *(result ? *result : result.emplace()).add_playerresults();
    entry.set_playerid(playerId);
    entry.set_entityid(entityId);
    entry.set_placement(placement);
    entry.set_finishframe(placement * 100);
}

TEST(Results, TeamsComeFromTheMatchAndThatOfTheLastRacerLoses) {
    PlayerWithShippedFiles player;
    Qelm::TestRace race({.runners = 2});
    SetDuosMatch();
    AddServerResult("cat", 0, 3);
    AddServerResult("ann", 0, 1);
    AddServerResult("dan", 0, 2);
    // With three of four racers in, nobody is known to be last, so no team has won yet.
    EXPECT_EQ(Results::CreateOnlineResults(race.Session()).GetWinningTeamId(), std::nullopt);

    AddServerResult("bob", 0, 4);
    const Results results = Results::CreateOnlineResults(race.Session());
    ASSERT_EQ(results.Count(), 4) << "as many as the server lists";
    EXPECT_EQ(results.Item(0).Player.PlayerId, "ann");
    EXPECT_EQ(results.GetLocalPlayerTeamId(), 1);
    // Ann came first, but bob came last and loses it for team 0.
    EXPECT_EQ(results.GetWinningTeamId(), 1);
    // The team is as slow as its slower racer: cat's 300, not dan's 200.
    EXPECT_EQ(results.GetLocalTeamTimeFrame(), 300);
    EXPECT_FALSE(results.Progression);
}

TEST(Results, ATeamHasNoTimeWhileOneOfItIsOnTheWay) {
    EXPECT_EQ(Results::GetTimeFrame({{.Frame = 300}, {.Frame = 200}}), 300);
    // A frame of 0 means not finished, and must not be hidden by the other's 300.
    EXPECT_EQ(Results::GetTimeFrame({{.Frame = 300}, {.Frame = 0}}), 0);
}

TEST(Results, WhoIsNotInTheMatchIsNamedAfterItsRunner) {
    PlayerWithShippedFiles player;
    Qelm::TestRace race;
    race.Runner().Name = "<b>Stray";
    race.Runner().Outfit.level = 7;
    // The player id is not known to any match, so the entity id has to lead to the runner.
    AddServerResult("stray", race.Runner().GetId(), 1);
    const Results::Result::PlayerInfo stray = Results::CreateOnlineResults(race.Session()).Item(0).Player;
    EXPECT_EQ(stray.Username, "Stray");
    EXPECT_EQ(stray.Level, 7);
}

TEST(Results, ALocalRaceNamesItsRunnersAndTheOwnAmongThem) {
    PlayerWithShippedFiles player;
    Qelm::TestRace race({.runners = 0, .bots = 3, .map = Qelm::FlatTrack(60)});
    for (Qelm::PlayerEntity* runner : race.Session().GetAllPlayers()) runner->Name = Format("Bot {0}", runner->GetId());
    // Not the first runner, so that a result which simply takes the first one does not pass by its
    // position.
    Qelm::PlayerEntity& own = *race.Session().GetAllPlayers()[1];
    own.IsLocalPlayer = true;
    own.Name = "Runner";
    ASSERT_TRUE(race.StepToEnd());
    const Results results = Results::CreateOfflineResults(race.Session());
    int place = 0;
    for (const Results::Result& result : results) {
        EXPECT_EQ(result.Placement, ++place);
        EXPECT_EQ(result.Player.Username, race.Session().GetPlayer(result.Player.EntityId)->Name);
        EXPECT_THAT(result.Player.Trophies / result.Player.Level, testing::AllOf(testing::Ge(30), testing::Le(49)));
    }
    // Without this the loop would also pass on an empty list.
    EXPECT_EQ(place, 3);
    ASSERT_TRUE(results.GetLocalPlayerResult());
    EXPECT_EQ(results.GetLocalPlayerResult()->Player.EntityId, own.GetId());
    EXPECT_EQ(results.Progression->Bonus.GetDelta(), 165);
}

}  // namespace

}  // namespace Vantrell::Game
