// What each stick would use, and how near that is to being usable.
#pragma once

#include "race/controls/gesture.h"

namespace Vantrell::Qelm {
class PlayerEntity;
}

namespace Vantrell::Game {

struct Readiness {
    static Readiness Of(const Qelm::PlayerEntity& runner, ControlKind stick);
    static float OfPassive(const Qelm::PlayerEntity& runner);  // the share of its cooldown that is over; 0 without one

    int PowerupId = 0;   // 0: nothing
    float Charge = 1;    // 0 to 1
    int FramesLeft = 0;  // of a cooldown
    bool IsUsable = false;
};

}  // namespace Vantrell::Game
