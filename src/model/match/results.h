// How a race ended: who came in when.
#pragma once

#include <string>
#include <vector>

namespace Vantrell::Game {

struct Results {
    struct Result {
        struct PlayerInfo {
            std::string PlayerId;  // empty in a race without a server
        };

        PlayerInfo Player;
        int Frame = 0;      // of the finish; below 1 for who has none
        int Placement = 0;  // 1 is the winner
    };

    const Result* GetLocalPlayerResult() const;  // null when there is none

    std::vector<Result> RaceResults;  // the winner first
};

}  // namespace Vantrell::Game
