// Whether the game was started for a tester, who gets tools and figures that players never see.
#pragma once

#include "platform/frame/world_state.h"

namespace Vantrell::Game {

struct TestersMode {
    static bool IsOn() { return InWorld<TestersMode>()._isOn; }
    static void TurnOn() { InWorld<TestersMode>()._isOn = true; }

    // A race that is filmed shows what players see.
    static bool ShowsTools() { return IsOn() && !InWorld<TestersMode>()._isFilming; }
    static void SetFilming(bool isFilming) { InWorld<TestersMode>()._isFilming = isFilming; }

    // For a wish that only some servers grant, and that others pass over in silence.
    static void TellUnlessObeyed();

private:
    bool _isOn = false, _isFilming = false;
};

}  // namespace Vantrell::Game
