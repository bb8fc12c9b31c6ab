/*
 * Turns fingers and keys into presses that the simulation can take. A control enters itself in a
 * table under its kind as it is enabled, and the static methods find it there. Pointer events and
 * keys both go through Press and Release, which count what is down and drive the HeldButton that
 * TakeInput reads. SetLocked holds presses back from that button. The frame update looks after the
 * drawing: it turns the indicator and brings the base home.
 */
#include "race/controls/gesture.h"

#include "model/display/race_geometry.h"
#include "platform/canvas/canvas.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

const ObjectType<VantGesture> VantGesture::Type{
    "VantGesture",
    Field<&VantGesture::_kind>(),
    Required<&VantGesture::_base>(),
    Field<&VantGesture::_indicator>(),
    Required<&VantGesture::_onDownSequencer>(),
    Required<&VantGesture::_onUpSequencer>(),
    Required<&VantGesture::_outSequencer>(),
    Field<&VantGesture::_moveWithInput>(),
    Field<&VantGesture::_defaultPositionSpeed>(),
    Field<&VantGesture::_defaultPositionDelay>(),
};

namespace {

Ref<VantGesture>& ControlOf(ControlKind kind) {
    // The kind's value is the index and DeclaredNames gives the length, so a new kind must be
    // declared there too, or it reaches past the end.
    return InWorld<std::array<Ref<VantGesture>, DeclaredNames(ControlKind()).size()>>()[static_cast<int>(kind)];
}

}  // namespace

VantGesture* VantGesture::Find(ControlKind kind) {
    VantGesture* control = ControlOf(kind);
    return control && control->IsWorking() ? control : nullptr;
}

bool VantGesture::IsPressed(ControlKind kind) {
    const VantGesture* control = Find(kind);
    return control && control->_button.IsHeld();
}

bool VantGesture::IsTouched(ControlKind kind) {
    const VantGesture* control = Find(kind);
    return control && control->_isPressed && !control->_isOut;
}

VantGesture* VantGesture::FindAiming() {
    for (const ControlKind kind : Sticks) {
        if (VantGesture* stick = Find(kind); stick && stick->IsAiming()) return stick;
    }
    return nullptr;
}

void VantGesture::SequenceOut(ControlKind kind) {
    VantGesture* control = Find(kind);
    if (!control || std::exchange(control->_isOut, true)) return;
    control->_button.Release();
    control->_outSequencer->Play();
}

void VantGesture::SequenceAllOut() {
    for (const auto& [kind, name] : DeclaredNames(ControlKind())) SequenceOut(kind);
}

bool VantGesture::IsAiming() const {
    // Both positions are equal after a press, so a key or a still finger doesn't aim. Neither does
    // a locked control, whose button isn't held.
    return IsStick() && _button.IsHeld() && (_lastPointerPosition - _pointerDownPosition).Length() > 1;
}

int VantGesture::GetAim() const { return Utils::Extensions::ToAimDirection(GetDirection()); }

Vector2 VantGesture::GetDirection() const {
    const Vector2 away = _lastPointerPosition - LocalToScreen(*_base);
    return IsAiming() && away.Length() > 0 ? away * (1 / away.Length()) : Vector2();
}

void VantGesture::SetLocked(bool isLocked) {
    // True only on the step from locked to unlocked, so calling this in each frame still presses
    // once. A finger that set off a shield by a tap has left _isPressed false and doesn't hold the
    // next powerup.
    const bool opens = std::exchange(_isLocked, isLocked) && !isLocked;
    if (isLocked) _button.Release();
    if (!opens || !_isPressed || _isOut || _kind != ControlKind::Powerup) return;
    _button.Press();
    OnUsed.Raise(_kind);
}

void VantGesture::Press() {
    if (_isOut) return;
    ++_presses;
    _lastPointerPosition = _pointerDownPosition;
    PlaySequencer(true);
    // A locked press is remembered as held, so that SetLocked can turn it into a real one later.
    _isPressed = _isLocked || !ShouldExecuteImmediately();
    if (_isLocked) return;
    _isPressed ? _button.Press() : _button.Tap();
    OnUsed.Raise(_kind);
}

void VantGesture::Release() {
    // With a finger and a key down the count is 2, and lifting one leaves the control held. The
    // test for 0 ignores a lift whose press was refused or wiped by OnDisable.
    if (_presses == 0 || --_presses > 0) return;
    _isPressed = false;
    _button.Release();
    PlaySequencer(false);
}

void VantGesture::PlaySequencer(bool isDown) {
    (isDown ? _onUpSequencer : _onDownSequencer)->CompleteCurrentSequence();
    (isDown ? _onDownSequencer : _onUpSequencer)->Play();
}

// A shield is needed now, not when the finger lifts.
bool VantGesture::ShouldExecuteImmediately() const {
    const GameController* race = GameController::Instance();
    if (_kind != ControlKind::Powerup || !race) return false;
    const int held = race->LocalPlayerEntity->GetPlayerState(0).InventoryState.PowerupID;
    const auto* powerup = race->Session().GetConfig().TryGetPowerup(held);
    return powerup && powerup->Category == Qelm::PowerupCategory::Defensive;
}

void VantGesture::OnPointerDown(const PointerEvent& pointer) {
    // Has to come before Press, which copies it as the start of the drag.
    _pointerDownPosition = pointer.Position;
    Press();
    if (_moveWithInput && _button.IsHeld()) _base->SetPosition(pointer.Position);
}

void VantGesture::OnPointerUp(const PointerEvent&) { Release(); }

void VantGesture::OnDrag(const PointerEvent& pointer) { _lastPointerPosition = pointer.Position; }

void VantGesture::OnEnable() { ControlOf(_kind) = this; }

void VantGesture::OnDisable() {
    _presses = 0;
    _isPressed = false;
    _button = {};
}

void VantGesture::OnFrame() {
    if (_indicator) {
        // A faked aim of 0 degrees shows too, since the test is whether there is one, not its
        // value.
        const bool showsAim = (ShowsAim && IsAiming()) || FakedAim;
        _indicator->SetActive(showsAim);
        const Vector2 direction = GetDirection();
        const float degrees = FakedAim.value_or(std::atan2(direction.Y, direction.X) / DegreesToRadians);
        if (showsAim) _indicator->GetTransform().SetLocalRotation(Quaternion::FromEuler({0, 0, degrees}));
    }

    const float step = FrameTime::Now().Step;
    _secondsToReturn = _button.IsHeld() ? _defaultPositionDelay : _secondsToReturn - step;
    const Vector3 way = _defaultPosition - _base->GetAnchoredPosition();
    if (!_moveWithInput || _secondsToReturn > 0 || way.Length() == 0) return;
    // The cap of 1 keeps a long step from overshooting, and the last half unit is covered at once,
    // as shares alone would only creep closer. A step of 0.02 at speed 3 covers 0.06 of the way:
    // from 100 away to 94.
    const float share = way.Length() < 0.5f ? 1 : std::min(step * _defaultPositionSpeed, 1.0f);
    _base->SetAnchoredPosition(_defaultPosition - way * (1 - share));
}

}  // namespace Vantrell::Game
