// How far the player is in each season pass, and which pass is active.
#pragma once

#include "foundation/event.h"

namespace Vantrell::Game {

class BattlePassState {
public:
    static inline Event<> OnActiveBattlePassChanged;  // is chosen again, also when it is the same
};

}  // namespace Vantrell::Game
