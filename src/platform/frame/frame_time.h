// The time as the current frame sees it; it stands still within a frame.
//   _alpha += FrameTime::Now().Step * FadePerSecond;
#pragma once

#include <cstdint>

namespace Vantrell {

struct FrameTime {
    // Seconds since the last frame. After a pause or a hitch it is never more than LongestStep.
    float Step = 0;          // multiplied by Scale
    float UnscaledStep = 0;  // as it passed

    // Seconds since the start. Time spent in the background doesn't count.
    double SinceLaunch = 0;          // the sum of all Steps
    double UnscaledSinceLaunch = 0;  // the sum of all UnscaledSteps

    int64_t FrameCount = 0;  // the first frame is 1
    float Scale = 1;         // set it to slow the world down, or to 0 to stop it
    float FixedStep = 0.02f;

    static constexpr float LongestStep = 1 / 3.0f;

    static const FrameTime& Now();
};

}  // namespace Vantrell
