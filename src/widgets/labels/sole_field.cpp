#include "widgets/labels/sole_field.h"

#include "app/screens/base_scene.h"
#include "app/screens/modal_dialogue.h"
#include "platform/device/application.h"

namespace Vantrell::Game {

void KeepTypingIn(TextField& field) {
    if (ModalDialogue::IsShowing()) return field.EndEditing();
    const auto* screen = field.GetObject()->GetComponentInParent<BaseScene>();
    if (screen && screen->IsInFront() && !Current<Application>().HasTouchScreen()) field.BeginEditing();
}

}  // namespace Vantrell::Game
