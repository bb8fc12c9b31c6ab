// The curves along which things move: each leads from 0 to 1 while the time does. "In" begins gently, "Out" ends
// gently. Their numbers stand in configuration files, so they never change; scene files may use the names.
#pragma once

#include <array>
#include <utility>

namespace Vantrell {

// clang-format off
enum class Ease : int {
    Unset,  // as OutQuad
    Linear,
    InSine,    OutSine,    InOutSine,
    InQuad,    OutQuad,    InOutQuad,
    InCubic,   OutCubic,   InOutCubic,
    InQuart,   OutQuart,   InOutQuart,
    InQuint,   OutQuint,   InOutQuint,
    InExpo,    OutExpo,    InOutExpo,
    InCirc,    OutCirc,    InOutCirc,
    InElastic, OutElastic, InOutElastic,  // swings around the end
    InBack,    OutBack,    InOutBack,     // overshoots by a tenth
    InBounce,  OutBounce,  InOutBounce,
    Flash, InFlash, OutFlash, InOutFlash,  // there, back and there again
};
// clang-format on
inline constexpr int EaseCount = 36;

const std::array<std::pair<Ease, const char*>, EaseCount>& DeclaredNames(Ease);

// The time is a fraction and is kept within 0 and 1; the result may overshoot. An unknown number counts as Unset.
float Eased(Ease ease, float time);
inline float Eased(Ease ease, float from, float to, float time) { return from + (to - from) * Eased(ease, time); }

}  // namespace Vantrell
