/*
 * Checks what a client keeps about one race: the match and ticket, the watch that times it, and
 * the teams that take part. The session data lives in Storage, so the first test clears it before
 * each case.
 */
#include "model/match/game_session_data.h"

#include <gmock/gmock.h>

#include "model/match/teams_state.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

TEST(GameSessionData, TwoPlayersOnOneTicketAreATeam) {
    FreshModel model;
    const std::pair<std::string, bool> cases[] = {{R"(["a", "b"])", true}, {R"(["a"])", false}};
    for (const auto& [playerIds, isTeam] : cases) {
        Storage::ClearGameSessionData();
        GameSessionData& data = *Storage::GameSessionData;
        data.Ticket = ReadJson<MatchTicket>(R"({"playerIds": )" + playerIds + R"(, "match": {"gameMode": 2,
            "matchPlayers": [{"playerId": "a", "username": "<size=99>Pip"}, {"playerId": "x", "bot": true}]}})",
                                            "test");
        data.SetMatch(data.Ticket->match);
        EXPECT_EQ(data.Playing2V2AsPremadeTeam, isTeam);
        // The markup in front of the name is taken off when the match is set.
        EXPECT_EQ(data.GetMatchPlayer("a")->username, "Pip");
        EXPECT_EQ(data.GetMatch()->GetNumberOfHumans(), 1);
        // Without a result the position is the largest int, behind any real place.
        EXPECT_EQ(data.GetFinishPosition(), INT32_MAX);
    }
}

TEST(GameSessionData, TheWatchDoesNotNoticeAChangeOfTheDate) {
    FreshModel model;
    Storage::GameSessionData->StartGameWatch(model.Clock.Steady(), 35);
    model.Clock.Advance(TimeSpan::FromSeconds(2));
    model.Clock.Set(DateTime(2020, 1, 1));
    // The watch starts at 35 ms and runs for 2 s on the steady clock: 35 + 2000.
    EXPECT_EQ(Storage::GameSessionData->GetStopWatchTime(), 2035);
}

TEST(Teams, AreKnownByTheirPlayersInAnyOrder) {
    TeamsState teams;
    const Team& team = teams.GetOrCreateTeam({"a", "b"});
    EXPECT_EQ(team.Rank, 1);
    EXPECT_EQ(teams.GetTeam({"b", "a"}), &team);
    EXPECT_EQ(teams.GetTeam({"a", "b", "c"}), nullptr);
    // A name given twice must not pass for two players, though the count fits.
    EXPECT_EQ(teams.GetTeam({"a", "a"}), nullptr);
    EXPECT_EQ(teams.AddNewTeam({"b", "a"}, 0, 0, 0, 0, 0), nullptr);
}

}  // namespace

}  // namespace Vantrell::Game
