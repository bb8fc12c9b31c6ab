// For testers, in a race without a server: the local runner gets what it would have to wait for. Online they do
// nothing.
#pragma once

#include <map>

#include "simulation/config/powerups/powerup_category.h"

namespace Vantrell::Game {

class RaceCheats {
public:
    // Each gives the next one when the runner holds one already.
    void DEBUG_GivePowerup();  // of its loadout
    void DEBUG_CyclePowerupCategory(Qelm::PowerupCategory category);

    static void DEBUG_ResetAbilityCd();
    static void DEBUG_ResetSpecialCd();
    static void DEBUG_ResetPassiveCd();

private:
    int _debugPowerupIndex = 0;
    std::map<Qelm::PowerupCategory, std::size_t> _debugCategoryIndex;
};

}  // namespace Vantrell::Game
