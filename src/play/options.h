// The command line: which race to run, and whether to wait for the clock.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "simulation/config/game_mode.h"

namespace Vantrell::Play {

struct Options {
    // Throws std::invalid_argument, whose text tells the user what is wrong.
    static Options Read(std::span<const std::string_view> arguments);
    std::string ToString() const;  // the arguments that run this race again; map and seed must be set

    std::optional<int> Map;  // left to chance when absent, like the seed
    std::optional<int> Seed;
    Qelm::GameMode Mode = Qelm::GameMode::QuickPlay;
    int Difficulty = 2;
    bool Fast = false;
};

inline constexpr std::string_view Usage =
    "./play [race] [--map N] [--seed N] [--mode quickplay|elites|2v2] [--difficulty 0-3] [--fast]\n"
    "./play --scene NAME [--shot FILE.png [--frames N]]\n";

}  // namespace Vantrell::Play
