// Whether the game was started for a tester, who gets tools and figures that players never see.
#pragma once

#include "platform/frame/world_state.h"

namespace Vantrell::Game {

struct TestersMode {
    static bool IsOn() { return InWorld<TestersMode>()._isOn; }
    static void TurnOn() { InWorld<TestersMode>()._isOn = true; }

private:
    bool _isOn = false;
};

}  // namespace Vantrell::Game
