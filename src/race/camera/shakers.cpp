/*
 * Shakes objects in two ways that share no state. One keeps a trauma that callers raise and frames
 * wear down; it hands the square to the offsets beside it, then reads them back into the local
 * transform. The other runs a timer and adds random steps to the position in the late frame.
 */
#include "race/camera/shakers.h"

#include <algorithm>

#include "foundation/services/chance.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<Shaker2D> Shaker2D::Type{
    "Shaker2D",
    Field<&Shaker2D::_traumaFalloff>(),
    Field<&Shaker2D::_traumaFalloffDelay>(),
    Operation("AddTrauma", static_cast<void (Shaker2D::*)(float)>(&Shaker2D::AddTrauma)),
};

void Shaker2D::AddTrauma(float addedTrauma) {
    _trauma = std::min(_trauma + addedTrauma, 1.0f);
    _traumaFalloffDelayTimer = _traumaFalloffDelay;
}

void Shaker2D::AddTrauma(float addedTrauma, float upperBound) {
    if (_trauma + addedTrauma <= upperBound) return AddTrauma(addedTrauma);
    // Leaves the delay timer alone. With a trauma of 0.5, 0.4 more and a bound of 0.7 it becomes
    // 0.7; from 0.8 it stays at 0.8, since a bound doesn't lower it.
    _trauma = std::max(_trauma, std::min(upperBound, 1.0f));
}

void Shaker2D::OnFrame() {
    const FrameTime& time = FrameTime::Now();
    _traumaFalloffDelayTimer -= time.Step;
    if (_traumaFalloffDelayTimer <= 0) _trauma = std::max(_trauma - _traumaFalloff * time.Step, 0.0f);

    auto* offsets = GetComponent<ShakeOffset2D>();
    if (!offsets) return;
    offsets->SetShake(GetShake());
    GetTransform().SetLocalPosition(
        {offsets->GetHorizontalOffset(time.SinceLaunch), offsets->GetVerticalOffset(time.SinceLaunch)});
    GetTransform().SetLocalRotation(Quaternion::FromEuler({0, 0, offsets->GetAngleOffset(time.SinceLaunch)}));
}

const ObjectType<Shake> Shake::Type{"Shake"};

void Shake::DoShake(float duration, float amount, float decreaseFactor) {
    _shakeDuration = duration;
    _shakeAmount = amount;
    _decreaseFactor = decreaseFactor;
}

void Shake::OnLateFrame() {
    if (_shakeDuration <= 0) return;
    // A factor of 2 makes a duration of 1 last half a second.
    _shakeDuration -= FrameTime::Now().Step * _decreaseFactor;
    const auto some = [&] { return Current<Chance>().Between(-_shakeAmount, _shakeAmount); };
    // The last jitter comes off before the new one goes on, so they don't add up. When the time
    // runs out the new one is zero, which undoes the shake.
    const Vector3 before = std::exchange(_jitter, _shakeDuration > 0 ? Vector3{some(), some()} : Vector3());
    GetTransform().SetPosition(GetTransform().GetPosition() - before + _jitter);
}

}  // namespace Vantrell::Game
