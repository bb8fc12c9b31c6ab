// A race of four bots without a picture, to try a track or a change of the rules. The seed also picks the animals and
// what they bring along. It ends in the same state on every machine.
#pragma once

#include <string>
#include <vector>

#include "engine/random.h"
#include "simulation/config/game_mode.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell {
class CommandLine;
}
namespace Vantrell::Qelm {
struct QelmConfig;
}

namespace Vantrell::Authoring {

struct BotRaceSetup {
    // From the options of `author race`. Mistakes throw a text that tells what is wrong.
    static BotRaceSetup Read(CommandLine& options);

    int Map = -1;
    int Seed = -1;
    Qelm::GameMode Mode = Qelm::GameMode::QuickPlay;
    int Difficulty = 2;
};

// In which frame after the countdown each bot finishes, as far as it does.
std::vector<int> RaceBots(const BotRaceSetup& setup, const Qelm::QelmConfig& config);

// A line for each runner, and last "hash" with the hash of the final state.
std::string RunBotRace(const BotRaceSetup& setup);

// Any powerup of each category.
Qelm::PowerupLoadout DrawLoadout(const Qelm::QelmConfig& config, NOX::NOXRandom& random);

}  // namespace Vantrell::Authoring
