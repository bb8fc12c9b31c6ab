/*
 * Moves a rigid body and keeps its colliders and bounding box in line with its place and rotation.
 * Setters and impulses change the speed; IntegrateForces adds half a step of force and gravity,
 * and IntegrateVelocities moves the body by that speed and then adds the other half.
 * FallAsleepIfStandingStill counts quiet calls and sets the sleeping flag, which makes both
 * integration steps return early. Changes to colliders or rotation mark the box as outdated, and
 * GetBoundingBox rebuilds it on demand for turning bodies with a polygon.
 */
#include "engine/physics/body.h"

#include <algorithm>

namespace Vantrell::NOX {

namespace {

// An owner's destroy frame lies this far behind its death, after which its body no longer takes part.
constexpr int FramesFromDeathToDestroy = 30;

// Every change of the angular velocity passes through here, which holds it within 327680 raw, or 5
// radians per time unit, either way.
constexpr Fixed LimitTurn(Fixed angularVelocity) {
    return FixedMath::Clamp(angularVelocity, -NOXBody::MaxAngularVelocity, NOXBody::MaxAngularVelocity);
}

}  // namespace

// The owner is kept as a plain pointer and must outlive its use here. Attaching the same owner
// twice would register it twice, and it would hear of each contact twice.
void NOXBody::Attach(INOXOwner* owner) {
    _owner = owner;
    _entityType = owner->GetEntityType();
    _isMoving = _entityType == PlayerType || (_entityType >= FirstPowerupType && _entityType <= LastPowerupType);
    AddCollisionListener(owner);
}

void NOXBody::AddToColliders(std::unique_ptr<NOXCollider> collider) {
    _colliders.push_back(std::move(collider));
    if (_colliders.back()->Kind == ColliderKind::Polygon) {
        _hasColliderWithRotation = true;
        // The new polygon needs the current rotation matrix before the box is built from it below.
        UpdateColliderRotation();
    }
    CreateBoundingBox();
}

void NOXBody::RemoveCollider(const NOXCollider& collider) {
    const auto found = std::ranges::find(_colliders, &collider, &std::unique_ptr<NOXCollider>::get);
    if (found == _colliders.end()) return;
    // The collider moves to a second list instead of being destroyed, so its address stays valid.
    _removedColliders.push_back(std::move(*found));
    _colliders.erase(found);
    _boxIsOutdated = true;
}

void NOXBody::UpdateColliderRotation() {
    const Matrix2D rotation(_rotation);
    for (const auto& collider : _colliders) collider->RotationMatrix = rotation;
    _boxIsOutdated = true;
}

void NOXBody::CreateBoundingBox() {
    _boxIsOutdated = false;
    _boundingBox = BoundingBox2D::Default;
    for (const auto& collider : _colliders) _boundingBox.MergeWith(collider->CreateBoundingBox());
}

BoundingBox2D NOXBody::GetBoundingBox() {
    // A static body's box was built with the position in it, so adding the position again would
    // shift it twice.
    if (Static) return _boundingBox;
    if (_boxIsOutdated && _canRotate && _hasColliderWithRotation) CreateBoundingBox();
    BoundingBox2D box = _boundingBox;
    box.Add(_position);
    return box;
}

void NOXBody::SetPosition(Vector2D position) {
    _position = position;
    _sleeping = false;
    for (const auto& collider : _colliders) collider->SetPosition(position.X, position.Y);
}

void NOXBody::SetRotation(Fixed radians) {
    _rotation = radians;
    if (_hasColliderWithRotation) UpdateColliderRotation();
}

// Wakes the body but leaves the sleep timer as it is. With the timer already at 0, a speed below
// the resting limit lets the next FallAsleepIfStandingStill put it straight back to sleep; WakeUp
// grants the full wait.
void NOXBody::SetVelocity(Vector2D velocity) {
    _velocity = velocity;
    _sleeping = false;
}

void NOXBody::SetAngularVelocity(Fixed angularVelocity) {
    _angularVelocity = LimitTurn(angularVelocity);
    _sleeping = false;
}

Vector2D NOXBody::GetVelocityAtPoint(Vector2D fromPosition) const {
    return _canRotate ? _velocity + Vector2D::Cross(_angularVelocity, fromPosition) : _velocity;
}

void NOXBody::WakeUp() {
    _sleeping = false;
    _sleepTimer = FramesToSleep;
}

void NOXBody::SetMass(Fixed mass) {
    _mass = mass;
    _inverseMass = FixedMath::One / mass;
    // A circle's inertia depends on the mass, so it has to be worked out again.
    if (_canRotate) SetIsRotationalBody();
}

void NOXBody::SetInertia(Fixed inertia) {
    _inertia = inertia;
    _invInertia = FixedMath::One / inertia;
}

// Mass times radius squared: mass 2 and radius 0.5 give an inertia of 0.5.
void NOXBody::ComputeCircularInertia(Fixed radius) { SetInertia(_mass * (radius * radius)); }

// Call this after adding the colliders, as a later one doesn't renew the inertia. With neither a
// circle nor a polygon the body may still turn, using the inertia it had.
void NOXBody::SetIsRotationalBody() {
    _canRotate = true;
    _boxIsOutdated = true;
    for (const auto& collider : _colliders) {
        if (collider->Kind == ColliderKind::Circle)
            return ComputeCircularInertia(static_cast<NOXCircleCollider&>(*collider).Radius);
        if (collider->Kind == ColliderKind::Polygon) {
            Fixed mass, inertia;
            // Only the inertia is taken from this; the computed mass is dropped and _mass stays as
            // it was set.
            static_cast<NOXPolygonCollider&>(*collider).Polygon.ComputeMass(FixedMath::One, mass, inertia);
            return SetInertia(inertia);
        }
    }
}

void NOXBody::SetGravityScale(Fixed scale) {
    // Scales the global value and not the current one, so repeated calls don't multiply up.
    _customGravity = GlobalGravity * scale;
    _sleeping = false;
}

void NOXBody::ApplyForce(Vector2D force) {
    _forces = force * _inverseMass;
    _sleeping = false;
}

// fromPosition is the lever arm from the body's centre; an impulse along it adds no spin. The
// sleeping flag isn't touched, so a sleeping body gains speed here but moves only once it is
// awake.
void NOXBody::ApplyImpulse(Vector2D impulse, Vector2D fromPosition) {
    if (_mass == 0 || Kinematic) return;
    _velocity += impulse * _inverseMass;
    if (_canRotate)
        _angularVelocity = LimitTurn(_angularVelocity + _invInertia * Vector2D::Cross(fromPosition, impulse));
}

bool NOXBody::IsEnabled(int offset, int currentFrame) const {
    if (_frameCreated >= currentFrame) return false;
    if (!_owner) return true;
    const int destroyFrame = _owner->GetDestroyFrame(offset);
    // With a destroy frame of 130 the body takes part up to and including frame 100. A value below
    // 1 means that no end is set.
    return destroyFrame < 1 || destroyFrame - FramesFromDeathToDestroy >= currentFrame;
}

void NOXBody::IntegrateForces(Fixed dt) {
    if (_inverseMass == 0 || Static || _sleeping) return;
    const Fixed half = dt >> 1;
    if (_canRotate) _angularVelocity = LimitTurn(_angularVelocity + _invInertia * _torque * half);
    // The stored force is already times the inverse mass. The server multiplies twice, too.
    _velocity += (_forces * _inverseMass + _customGravity) * half;
}

void NOXBody::IntegrateVelocities(Fixed dt) {
    if (Static || _sleeping) return;
    _position += _velocity * dt;
    // Skipping a zero turn spares rebuilding the rotation matrices and the box.
    if (_canRotate && _angularVelocity != 0) {
        _rotation += _angularVelocity * dt;
        if (_hasColliderWithRotation) UpdateColliderRotation();
    }
    IntegrateForces(dt);
}

void NOXBody::ClearForces() {
    _forces = {};
    _torque = 0;
}

void NOXBody::FallAsleepIfStandingStill() {
    if (Kinematic) {
        _sleeping = false;
        return;
    }
    // Squares are compared, which needs no root. One lively call restarts the timer, so only an
    // unbroken run of 90 quiet calls ends in sleep.
    if (_velocity.SqrMagnitude() + _angularVelocity * _angularVelocity >= SquaredRestingSpeed) return WakeUp();
    if (_sleepTimer > 0) --_sleepTimer;
    _sleeping = _sleepTimer == 0;
}

void NOXBody::Collision(int offset, NOXCollider& myCollider, NOXCollider& otherCollider,
                        std::span<const Vector2D, 2> contacts, int contactCount, Vector2D normal) {
    // One that joins during the delivery hears of later contacts only.
    const size_t count = _collisionListeners.size();
    // Goes by index because a listener added during a call may make the vector reallocate, which
    // would break iterators.
    for (size_t i = 0; i < count; ++i)
        _collisionListeners[i]->OnCollision(offset, myCollider, otherCollider, contacts, contactCount, normal);
}

}  // namespace Vantrell::NOX
