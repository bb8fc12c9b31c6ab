/*
 * Turns a target as a pointer drags and, once the drag ends, can spring it back to the angles it
 * had when it became the target. OnEndDrag only arms the spring; OnFrame then moves it one step a
 * frame until the next drag begins. Dragging and easing both write the rotation through SetAngles.
 */
#include "avatars/presenter/drag_to_rotate.h"

#include "platform/canvas/mirroring.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// One step of a critically damped spring, along the shorter arc.
float EaseAngle(float angle, float goal, float& speed, float step) {
    // This solves the spring exactly for the whole step, so a long frame can't make it swing ever
    // wider. From 350 to a goal of 10 the gap is -20 rather than 340, so the angle goes on through
    // 360.
    constexpr float smoothTime = 0.125f, rate = 2 / smoothTime;
    const float gap = std::remainder(angle - goal, 360.0f);
    const float drift = (speed + rate * gap) * step, decay = std::exp(-rate * step);
    speed = (speed - rate * drift) * decay;
    return goal + (gap + drift) * decay;
}

}  // namespace

const ObjectType<DragToRotate> DragToRotate::Type{
    "DragToRotate",
    Field<&DragToRotate::_target>(),
    Field<&DragToRotate::_axis>(),
    Field<&DragToRotate::_shouldSnapBack>(),
    Field<&DragToRotate::_sensitivity>(),
};

void DragToRotate::SetTarget(Transform* target) {
    _target = target;
    if (target) _localEulerAngles = _startAngles = target->GetLocalRotation().ToEuler();
}

void DragToRotate::SetAngles(Vector3 angles) {
    // Brings an angle into the range from 0 to 360: -90 becomes 270.
    const auto wrap = [](float angle) { return angle - std::floor(angle / 360) * 360; };
    _localEulerAngles = {wrap(angles.X), wrap(angles.Y), wrap(angles.Z)};
    if (_target) _target->SetLocalRotation(Quaternion::FromEuler(_localEulerAngles));
}

void DragToRotate::OnBeginDrag(const PointerEvent&) {
    _snapBack = false;
    _dragging = true;
}

void DragToRotate::OnDrag(const PointerEvent& pointer) {
    if (!_target) return;
    const float side = IsInMirroredCanvas(GetObject()) ? -1 : 1;
    const Vector2 degrees = pointer.Delta * Vector2(side, 1) * _sensitivity;
    // At 0.25 a drag of 40 pixels turns by 10 degrees. As the right factor, the turn is about the
    // model's own axes, even when it is tilted.
    const Vector3 turn{_axis == Axis::Horizontal ? 0 : degrees.Y, _axis == Axis::Vertical ? 0 : -degrees.X, 0};
    SetAngles((_target->GetLocalRotation() * Quaternion::FromEuler(turn)).ToEuler());
}

void DragToRotate::OnEndDrag(const PointerEvent&) {
    _snapBack = _shouldSnapBack;
    _dragging = false;
    // The next return starts from rest, without speed left over from an earlier one.
    _dampVel = {};
}

void DragToRotate::OnFrame() {
    if (!_snapBack) return;
    const float step = FrameTime::Now().Step;
    SetAngles({EaseAngle(_localEulerAngles.X, _startAngles.X, _dampVel.X, step),
               EaseAngle(_localEulerAngles.Y, _startAngles.Y, _dampVel.Y, step),
               EaseAngle(_localEulerAngles.Z, _startAngles.Z, _dampVel.Z, step)});
}

}  // namespace Vantrell::Game
