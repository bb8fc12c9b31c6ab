// Made-up boards, and the screen that shows them.
#pragma once

#include "support/fake_servers.h"
#include "support/screens/test_game.h"
#include "ui/leaderboards/leaderboards.h"

namespace Vantrell::Game {

// The player "p0" leads, and Tansy has the place `ownRank`, or none for -1.
inline LeaderboardPlayerResponse BoardOf(int count, int ownRank, int topRating = 2960) {
    // Repeats after seven rows, and the fifth name is there for its width.
    const char* names[] = {"OldThunder", "Whirlwind", "Flint", "NoBrakes", "WWWWWWWWWWWWWWW", "Sorrel", "Ember"};
    LeaderboardPlayerResponse board;
    board.SecondsRemaining = 12 * 86400 + 5 * 3600;
    board.Highlight.emplace().rank = ownRank;
    // Runs past the list when the player's own place lies beyond it. BoardOf(20, 57) makes 57
    // rows, lists the first 20 and keeps the last only as the highlight.
    for (int i = 0; i < std::max(count, ownRank); ++i) {
        // The rating falls by a 150th of the top per row, rounded down: row 3 loses 3 * 2960 / 150
        // = 59 and has 2901.
        LeaderboardPlayerRow row{{},         Format("p{0}", i), names[i % 7], i, topRating - i * topRating / 150,
                                 40 - i / 4, 11000 + i % 12};
        row.clanName = i % 3 == 2 ? "" : "Golden Burrow";
        // Places count from 1 and rows from 0. This comes before the row is listed, so list and
        // highlight agree.
        if (i + 1 == ownRank) {
            row.rowId = FakeServers::PlayerId;
            row.username = "Tansy";
            board.Highlight->row = row;
        }
        if (i < count) board.PlayerList.push_back(row);
    }
    if (count > 0) board.Details = {AnimalWith(1001, 9, 8, 1), "p0"};
    return board;
}

inline GetDuosLeaderboardResponse BoardOfTeams() {
    GetDuosLeaderboardResponse board;
    board.SecondsRemaining = 4000;
    board.TeamList = {{{}, "t0", 412, "Maple", "", "Ricochet", ""},
                      {{}, "t1", 380, "WWWWWWWWWWWWWWW", "", "WWWWWWWWWWWWWWW", ""},
                      {{}, "t2", 95, "Pickle", "", "Noodle", ""}};
    board.Details = {{AnimalWith(1003, 1, 1, 0), "maple"}, {AnimalWith(1004, 1, 1, 0), "ricochet"}, 0};
    board.Highlight.emplace().rank = -1;
    return board;
}

// Leaves the request for the board unanswered, so that the caller decides what comes back, and
// when.
inline FakeServers& OpenBoards(TestGame& game) {
    FakeServers& server = SignIn();
    Leaderboards::Load(true);
    game.RunFrames(12);
    return server;
}

}  // namespace Vantrell::Game
