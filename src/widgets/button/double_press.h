// For a button that means something else after a press: the second press of a double click would undo the first, or be
// meant for the next row of a list.
//   if (_press.IsSecond()) return;
#pragma once

#include <utility>

#include "platform/frame/frame_time.h"
#include "platform/touch/touch_input.h"

namespace Vantrell::Game {

class DoublePress {
public:
    bool IsSecond() {
        const double now = FrameTime::Now().UnscaledSinceLaunch;
        return now - std::exchange(_last, now) < TouchInput::DoublePressTime;
    }

private:
    double _last = -1;
};

}  // namespace Vantrell::Game
