#include "race/controls/input_controller.h"

#include "platform/drawing/camera.h"
#include "platform/objects/object_fields.h"
#include "race/camera/shakers.h"
#include "race/tutorial/onboarding.h"

namespace Vantrell::Game {

const ObjectType<InputController> InputController::Type{"InputController"};

namespace {

// For testers: these keys, held, take the aim off a stick.
bool IsAimSuppressed(ControlKind stick) {
    const Keyboard& keys = Keyboard::Get();
    if (stick == ControlKind::Special) return keys.IsHeld(U'q');
    return keys.IsHeld(U'e') || (stick == ControlKind::Powerup && keys.IsHeld(U'a'));
}

// For testers too.
void ShakeCamera() {
    const Camera* camera = Camera::GetMain();
    if (Shake* shake = camera ? camera->GetComponent<Shake>() : nullptr) shake->DoShake(1, 0.7f, 1);
}

}  // namespace

void InputController::OnCreate() { _keys = Keyboard::Get().OnKey.Subscribe<&InputController::OnKey>(this); }

void InputController::OnKey(Keyboard::AnyKey key, bool isDown) {
    if (isDown && key == Keyboard::AnyKey(U'c')) ShakeCamera();
    const auto bound = std::ranges::find(_boundKeys, key, &BoundKey::key);
    if (bound == _boundKeys.end()) return;
    bound->alone.Release();
    if (const auto control = std::exchange(bound->pressed, nullptr)) control->Release();
    if (!isDown) return;
    bound->pressed = VantGesture::Find(bound->kind);
    bound->pressed ? bound->pressed->Press() : bound->alone.Press();
}

bool InputController::Take(ControlKind kind) {
    VantGesture* control = VantGesture::Find(kind);
    bool isDown = control && control->TakeInput();
    for (BoundKey& bound : _boundKeys) isDown |= bound.kind == kind && bound.alone.Take();
    return isDown;
}

Qelm::QelmInput InputController::GatherSetInput(int frame) {
    Qelm::QelmInput input;
    input.Frame = frame;
    input.Jump = Take(ControlKind::Jump);
    input.SlamButton = Take(ControlKind::Slam);
    input.Action = Take(ControlKind::Powerup);
    input.AbilityButton = Take(ControlKind::Ability);
    input.SpecialButton = Take(ControlKind::Special);

    const VantGesture* stick = VantGesture::FindAiming();
    input.HasAim = stick && !IsAimSuppressed(stick->GetKind()) && !Onboarding::Instance();
    input.Aim = input.HasAim ? stick->GetAim() : 0;
    return input;
}

}  // namespace Vantrell::Game
