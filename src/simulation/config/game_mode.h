// The kinds of race. Servers and stored files share these numbers.
#pragma once

#include <array>
#include <utility>

namespace Vantrell::Qelm {

enum class GameMode : int { QuickPlay, Elites, TwoVsTwo, CustomGame };

constexpr auto DeclaredNames(GameMode) {
    using enum GameMode;
    return std::array{std::pair{QuickPlay, "QuickPlay"}, std::pair{Elites, "Elites"}, std::pair{TwoVsTwo, "TwoVsTwo"},
                      std::pair{CustomGame, "CustomGame"}};
}

}  // namespace Vantrell::Qelm
