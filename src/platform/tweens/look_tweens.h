// Tweens of colour, opacity and fill. Their target is the component.
#pragma once

#include "platform/canvas/canvas_group.h"
#include "platform/canvas/image.h"
#include "platform/tweens/tween.h"

namespace Vantrell {

// A graphic, or any other look with a colour.
template <class Look>
Tween TweenColor(Look& look, Color to, float seconds) {
    return TweenValue(
        look, [&look] { return look.GetColor(); }, [&look](Color color) { look.SetColor(color); }, to, seconds);
}

template <class Look>
Tween TweenAlpha(Look& look, float to, float seconds) {
    const auto set = [&look](float alpha) { look.SetColor(look.GetColor().WithAlpha(alpha)); };
    return TweenValue(
        look, [&look] { return look.GetColor().A; }, set, to, seconds);
}

inline Tween TweenAlpha(CanvasGroup& group, float to, float seconds) {
    return TweenValue(
        group, [&group] { return group.GetAlpha(); }, [&group](float alpha) { group.SetAlpha(alpha); }, to, seconds);
}

inline Tween TweenFill(FillableGraphic& look, float to, float seconds) {
    const auto set = [&look](float amount) { look.SetFillAmount(amount); };
    return TweenValue(
        look, [&look] { return look.GetFillAmount(); }, set, to, seconds);
}

}  // namespace Vantrell
