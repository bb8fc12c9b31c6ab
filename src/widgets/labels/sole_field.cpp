/*
 * The field has to lie within a BaseScene: editing ends while that is not in front and otherwise
 * begins, touch screens excepted.
 */
#include "widgets/labels/sole_field.h"

#include "app/screens/base_scene.h"
#include "platform/device/application.h"

namespace Vantrell::Game {

void KeepTypingIn(TextField& field) {
    const auto* screen = field.GetObject()->GetComponentInParent<BaseScene>();
    if (!screen->IsInFront()) return field.EndEditing();
    if (!Current<Application>().HasTouchScreen()) field.BeginEditing();
}

}  // namespace Vantrell::Game
