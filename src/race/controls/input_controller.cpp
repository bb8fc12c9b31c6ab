/*
 * Builds one frame's input for the simulation out of the controls and the jump keys. Key events
 * arrive on their own and press or release buttons; GatherSetInput then takes what each button has
 * to tell. Taking uses up a new press, so it has to run once for each simulated frame.
 */
#include "race/controls/input_controller.h"

#include "app/diagnostics/testers_mode.h"
#include "platform/drawing/camera.h"
#include "platform/objects/object_fields.h"
#include "race/camera/shakers.h"
#include "race/tutorial/onboarding.h"

namespace Vantrell::Game {

const ObjectType<InputController> InputController::Type{"InputController"};

namespace {

// For testers: these keys, held, take the aim off a stick.
bool IsAimSuppressed(ControlKind stick) {
    if (!TestersMode::IsOn()) return false;
    const Keyboard& keys = Keyboard::Get();
    if (stick == ControlKind::Special) return keys.IsHeld(U'q');
    return keys.IsHeld(U'e') || (stick == ControlKind::Powerup && keys.IsHeld(U'a'));
}

// For testers too.
void ShakeCamera() {
    const Camera* camera = Camera::GetMain();
    if (Shake* shake = camera ? camera->GetComponent<Shake>() : nullptr) shake->DoShake(1, 0.7f, 1);
}

bool TakeControl(ControlKind kind) {
    VantGesture* control = VantGesture::Find(kind);
    return control && control->TakeInput();
}

}  // namespace

void InputController::OnCreate() { _keys = Keyboard::Get().OnKey.Subscribe<&InputController::OnKey>(this); }

void InputController::OnKey(Keyboard::AnyKey key, bool isDown) {
    if (isDown && key == Keyboard::AnyKey(U'c') && TestersMode::IsOn()) ShakeCamera();
    const auto bound = std::ranges::find(_jumpKeys, key, &JumpKey::key);
    if (bound == _jumpKeys.end()) return;
    // Lets go of what the key held before, also on a repeated down event, so that the control's
    // count of presses stays balanced. The release goes to the control that was pressed, even if
    // another is shown by then.
    bound->alone.Release();
    if (const auto control = std::exchange(bound->pressed, nullptr)) control->Release();
    if (!isDown) return;
    bound->pressed = VantGesture::Find(ControlKind::Jump);
    bound->pressed ? bound->pressed->Press() : bound->alone.Press();
}

bool InputController::TakeJump() {
    bool isDown = TakeControl(ControlKind::Jump);
    // No short-circuit here: each button must be taken in each frame, or an old press would turn
    // up later as a new jump.
    for (JumpKey& bound : _jumpKeys) isDown |= bound.alone.Take();
    return isDown;
}

Qelm::QelmInput InputController::GatherSetInput(int frame) {
    Qelm::QelmInput input;
    input.Frame = frame;
    input.Jump = TakeJump();
    input.SlamButton = TakeControl(ControlKind::Slam);
    input.Action = TakeControl(ControlKind::Powerup);
    input.AbilityButton = TakeControl(ControlKind::Ability);
    input.SpecialButton = TakeControl(ControlKind::Special);

    const VantGesture* stick = VantGesture::FindAiming();
    // Only the first aiming stick counts; if its aim is suppressed, no other takes over.
    input.HasAim = stick && !IsAimSuppressed(stick->GetKind()) && !Onboarding::Instance();
    input.Aim = input.HasAim ? stick->GetAim() : 0;
    return input;
}

}  // namespace Vantrell::Game
