// Setters for the optional parts of a screen: without a target, or with one that has vanished, they do nothing.
#pragma once

#include <string_view>

#include "platform/canvas/canvas_group.h"
#include "platform/canvas/image.h"

namespace Vantrell {
class Text;
}

namespace Vantrell::Utils::Extensions {

inline void SafeSetActive(const Ref<SceneObject>& object, bool value) {
    if (object) object->SetActive(value);
}
inline void SetColorSafe(const Ref<Graphic>& target, Color color) {
    if (target) target->SetColor(color);
}
inline void SetSpriteSafe(const Ref<Image>& target, Sprite* sprite) {
    if (target) target->SetSprite(sprite);
}
// A text field that shows its text in this label gets the text too.
void SetTextSafe(const Ref<Text>& target, std::string_view text);

// This one needs its group.
inline void Set(CanvasGroup& canvasGroup, float alpha, bool blocksRaycasts, bool interactable) {
    canvasGroup.SetAlpha(alpha);
    canvasGroup.SetTakesTouches(blocksRaycasts);
    canvasGroup.SetInteractable(interactable);
}

}  // namespace Vantrell::Utils::Extensions
