// What kinds of powerups there are. The categories are those that a powerup box can give; from Aggressive to Special
// they are also the places of a PowerupLoadout.
#pragma once

#include <array>
#include <utility>

namespace Vantrell::Qelm {

enum class PowerupType { NONE, ATTACK, BUFF, UTILITY, SPECIAL };
enum class PowerupCategory : int { None = -1, Aggressive, Defensive, Global, Trap, BlueShell, Special, CatchUp };

constexpr auto DeclaredNames(PowerupCategory) {
    using enum PowerupCategory;
    return std::array{std::pair{None, "None"},           std::pair{Aggressive, "Aggressive"},
                      std::pair{Defensive, "Defensive"}, std::pair{Global, "Global"},
                      std::pair{Trap, "Trap"},           std::pair{BlueShell, "BlueShell"},
                      std::pair{Special, "Special"},     std::pair{CatchUp, "CatchUp"}};
}

}  // namespace Vantrell::Qelm
