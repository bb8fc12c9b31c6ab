// How a race went for one runner: all that decides what it is worth.
#pragma once

#include <map>
#include <optional>

#include "simulation/config/game_mode.h"
#include "simulation/player_data/game_statistics.h"

namespace Vantrell::Game::Economy {

struct RaceOutcome {
    Qelm::GameMode Mode = Qelm::GameMode::QuickPlay;
    int AnimalId = 0;
    int Place = 1;
    int PlaceOfMate = 0;  // in duos
    bool HasWon = false;  // alone, or as a team
    int Milliseconds = 0;
    std::map<int, int> FinishTimes;  // of the map: milliseconds by percentile
    bool IsWithFriend = false;
    std::optional<Qelm::GameStatistics::PlayerStatistics> Deeds;  // without, the race counts for no quest
};

}  // namespace Vantrell::Game::Economy
