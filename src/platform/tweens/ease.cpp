/*
 * Looks up a curve by the number of its Ease and runs it on a time. A family is written once, in
 * its "In" form, and templates make the other forms from it, so the table can hold plain function
 * pointers. Eased answers both ends itself and asks a curve only for times between them, so the
 * curves need no range checks. DeclaredNames reads the same table, which keeps a name and its
 * curve together.
 */
#include "platform/tweens/ease.h"

#include <cmath>
#include <numbers>

namespace Vantrell {

namespace {

using Curve = float (*)(float time);
constexpr float Pi = std::numbers::pi_v<float>;

// The "In" form of each family.

template <int Exponent>
float Power(float time) {
    return static_cast<float>(std::pow(time, Exponent));
}
float Sine(float time) { return 1 - std::cos(time * Pi / 2); }
// At time 0 this is 2^-10, about 0.001, so an exact start depends on Eased answering the ends
// itself.
float Expo(float time) { return std::exp2(10 * (time - 1)); }
float Circ(float time) { return 1 - std::sqrt(1 - time * time); }

// As half of an "InOut" curve these two swing wider, so that the whole looks as strong as the other forms.
template <bool IsHalf>
float Elastic(float time) {
    constexpr float period = IsHalf ? 0.45f : 0.3f;
    return Expo(time) * std::cos((time - 1) * 2 * Pi / period);
}
template <bool IsHalf>
float Back(float time) {
    // The larger factor makes "In" dip to about -0.2, which InOut halves to the same tenth that
    // the plain one reaches.
    constexpr float overshoot = 1.70158f * (IsHalf ? 1.525f : 1);
    return time * time * ((overshoot + 1) * time - overshoot);
}

// Parabolas, each half as wide as the next; the last one ends at its top.
float Bounce(float time) {
    // Runs back from the end: time 0.5 gives 1.375, which falls into the arc around 1.5 and yields
    // 0.25 - 0.125 * 0.125, about 0.234.
    const float left = (1 - time) * 2.75f;
    const auto arc = [&](float middle, float halfWidth) {
        return halfWidth * halfWidth - (left - middle) * (left - middle);
    };
    if (left < 1) return arc(0, 1);
    if (left < 2) return arc(1.5f, 0.5f);
    if (left < 2.5f) return arc(2.25f, 0.25f);
    return arc(2.625f, 0.125f);
}

// The other forms.

template <Curve In>
float Out(float time) {
    return 1 - In(1 - time);
}
template <Curve In>
float InOut(float time) {
    return time < 0.5f ? In(2 * time) / 2 : 1 - In(2 - 2 * time) / 2;
}
template <Curve Stroke>
float Flash(float time) {
    float stroke = 0;
    // Time 0.4 gives stroke 1 and 0.2 within it; that stroke runs backwards, so the curve is asked
    // for 0.8.
    const float within = std::modf(time * 3, &stroke);
    return Stroke(stroke == 1 ? 1 - within : within);
}

// The place of a row is the number of its Ease, so the table and the enum must keep the same
// order. A row too few would leave a null curve at the end.
struct NamedCurve {
    const char* name;
    Curve curve;
};
// clang-format off
constexpr NamedCurve curves[EaseCount] = {
    {"Unset", Out<Power<2>>},
    {"Linear", Power<1>},
    {"InSine", Sine},               {"OutSine", Out<Sine>},               {"InOutSine", InOut<Sine>},
    {"InQuad", Power<2>},           {"OutQuad", Out<Power<2>>},           {"InOutQuad", InOut<Power<2>>},
    {"InCubic", Power<3>},          {"OutCubic", Out<Power<3>>},          {"InOutCubic", InOut<Power<3>>},
    {"InQuart", Power<4>},          {"OutQuart", Out<Power<4>>},          {"InOutQuart", InOut<Power<4>>},
    {"InQuint", Power<5>},          {"OutQuint", Out<Power<5>>},          {"InOutQuint", InOut<Power<5>>},
    {"InExpo", Expo},               {"OutExpo", Out<Expo>},               {"InOutExpo", InOut<Expo>},
    {"InCirc", Circ},               {"OutCirc", Out<Circ>},               {"InOutCirc", InOut<Circ>},
    {"InElastic", Elastic<false>},  {"OutElastic", Out<Elastic<false>>},  {"InOutElastic", InOut<Elastic<true>>},
    {"InBack", Back<false>},        {"OutBack", Out<Back<false>>},        {"InOutBack", InOut<Back<true>>},
    {"InBounce", Bounce},           {"OutBounce", Out<Bounce>},           {"InOutBounce", InOut<Bounce>},
    {"Flash", Flash<Power<1>>},
    {"InFlash", Flash<Power<2>>},   {"OutFlash", Flash<Out<Power<2>>>},   {"InOutFlash", Flash<InOut<Power<2>>>},
};
// clang-format on

}  // namespace

const std::array<std::pair<Ease, const char*>, EaseCount>& DeclaredNames(Ease) {
    static constexpr auto names = [] {
        std::array<std::pair<Ease, const char*>, EaseCount> all{};
        for (int i = 0; i < EaseCount; ++i) all[i] = {static_cast<Ease>(i), curves[i].name};
        return all;
    }();
    return names;
}

float Eased(Ease ease, float time) {
    // Negated so that a time that is not a number gives 0 too.
    if (!(time > 0)) return 0;
    if (time >= 1) return 1;
    const int number = static_cast<int>(ease);
    return curves[number >= 0 && number < EaseCount ? number : 0].curve(time);
}

}  // namespace Vantrell
