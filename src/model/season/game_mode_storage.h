// The player's standing in the Elites league, and when it can be played.
#pragma once

#include "foundation/event.h"

namespace Vantrell::Game {

class GameModeStorage {
public:
    static inline Event<> OnEliteNewCycle;
};

}  // namespace Vantrell::Game
