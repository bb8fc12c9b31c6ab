/*
 * Registers previews of the leaderboards: waiting, filled, empty, for teams and for the elites.
 * Each opens the screen, picks a tab if need be and then answers the request that this has sent.
 */
#include "support/screens/previews.h"
#include "ui/leaderboards/boards.h"

namespace Vantrell::Game {
namespace {

const Previews leaderboardPreviews{
    {"Leaderboards/Waiting", OpenBoards},
    {"Leaderboards/QuickRace",
     [](TestGame& game) { OpenBoards(game).Answer<GetGlobalLeaderboardRequest>(BoardOf(100, 4)); }},
    {"Leaderboards/Empty",
     [](TestGame& game) { OpenBoards(game).Answer<GetGlobalLeaderboardRequest>(BoardOf(0, -1)); }},
    {"Leaderboards/Duos",
     [](TestGame& game) {
         FakeServers& server = OpenBoards(game);
         game.Tap("DuosTab");
         GetDuosLeaderboardResponse board = BoardOfTeams();
         for (const char* name :
              {"Bramble", "Clementine", "Juniper", "Thistle", "Barley", "Sorrel", "Quince", "Teasel"}) {
             // Keeps the teams in falling order. The list begins with three teams, so the first
             // one added gets 90 - 21 = 69, below the 95 before it, and the eighth gets 20.
             const int medals = 90 - 7 * static_cast<int>(board.TeamList.size());
             board.TeamList.push_back({{}, name, medals, name, "", "Pip", ""});
         }
         server.Answer<GetGlobalDuosLeaderboard>(board);
     }},
    {"Leaderboards/Elites",
     [](TestGame& game) {
         FakeServers& server = OpenBoards(game);
         game.Tap("ElitesTab");
         // The player's place, 57, lies beyond the 50 rows of the list.
         LeaderboardPlayerResponse board = BoardOf(50, 57, 310);
         board.SecondsRemaining = 3 * 86400;
         server.Answer<GetGlobalElitesLeaderboardRequest>(board);
     }},
};

}  // namespace
}  // namespace Vantrell::Game
