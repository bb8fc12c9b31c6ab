// A race of four bots without a picture, to try a track or a change of the rules. The seed also picks the animals and
// what they bring along. It ends in the same state on every machine.
#pragma once

#include <span>
#include <string>
#include <string_view>

#include "simulation/config/game_mode.h"

namespace Vantrell::Authoring {

struct BotRaceSetup {
    // From the options of `author race`. Throws std::runtime_error, whose text tells what is wrong.
    static BotRaceSetup Read(std::span<const std::string_view> options);

    int Map = -1;
    int Seed = -1;
    Qelm::GameMode Mode = Qelm::GameMode::QuickPlay;
    int Difficulty = 2;
};

// A line for each runner, and last "hash" with the hash of the final state.
std::string RunBotRace(const BotRaceSetup& setup);

}  // namespace Vantrell::Authoring
