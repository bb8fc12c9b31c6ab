// Follows a moving target like a spring that never overshoots.
#pragma once

#include "platform/frame/frame_time.h"

namespace Vantrell {

// For numbers and vectors. The caller keeps the velocity; smoothTime is about the seconds that it lags behind.
template <class Value>
Value SmoothDamp(Value current, Value target, Value& velocity, float smoothTime, float step = FrameTime::Now().Step) {
    const float rate = 2 / (smoothTime > 0.0001f ? smoothTime : 0.0001f);
    const float x = rate * step;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const Value distance = current - target;
    const Value moved = (velocity + distance * rate) * step;
    velocity = (velocity - moved * rate) * decay;
    return target + (distance + moved) * decay;
}

}  // namespace Vantrell
