// Tweens of colour, opacity and fill. Their target is the component.
#pragma once

#include "platform/canvas/canvas_group.h"
#include "platform/canvas/image.h"
#include "platform/renderers/sprite_renderer.h"
#include "platform/tweens/tween.h"

namespace Vantrell {

Tween TweenColor(Graphic& look, Color to, float seconds);
Tween TweenColor(SpriteRenderer& look, Color to, float seconds);

Tween TweenAlpha(CanvasGroup& group, float to, float seconds);
Tween TweenAlpha(Graphic& look, float to, float seconds);
Tween TweenAlpha(SpriteRenderer& look, float to, float seconds);

Tween TweenFill(FillableGraphic& look, float to, float seconds);

}  // namespace Vantrell
