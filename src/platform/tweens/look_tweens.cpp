/*
 * Gives TweenValue a reader and a writer for one property of a component, together with the value
 * to reach. The lambdas hold the component by reference; Timeline tests its target before it shows
 * a value, so they are not run on one that has vanished.
 */
#include "platform/tweens/look_tweens.h"

namespace Vantrell {

Tween TweenColor(Graphic& look, Color to, float seconds) {
    return TweenValue(
        look, [&look] { return look.GetColor(); }, [&look](Color color) { look.SetColor(color); }, to, seconds);
}

// Writes the alpha along with the rest, so of this and a TweenAlpha on the same sprite the younger
// one wins in each frame.
Tween TweenColor(SpriteRenderer& look, Color to, float seconds) {
    return TweenValue(
        look, [&look] { return look.Color; }, [&look](Color color) { look.Color = color; }, to, seconds);
}

Tween TweenAlpha(CanvasGroup& group, float to, float seconds) {
    return TweenValue(
        group, [&group] { return group.GetAlpha(); }, [&group](float alpha) { group.SetAlpha(alpha); }, to, seconds);
}

Tween TweenAlpha(Graphic& look, float to, float seconds) {
    return TweenValue(
        look, [&look] { return look.GetColor().A; }, [&look](float alpha) { look.SetAlpha(alpha); }, to, seconds);
}

Tween TweenAlpha(SpriteRenderer& look, float to, float seconds) {
    return TweenValue(
        look, [&look] { return look.Color.A; }, [&look](float alpha) { look.Color.A = alpha; }, to, seconds);
}

Tween TweenFill(FillableGraphic& look, float to, float seconds) {
    return TweenValue(
        look, [&look] { return look.GetFillAmount(); }, [&look](float fill) { look.SetFillAmount(fill); }, to, seconds);
}

}  // namespace Vantrell
