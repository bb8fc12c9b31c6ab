/*
 * Moves and turns a powerup's own body by writing its snapshot, and notes on which sides it
 * touches terrain. The position rules overwrite one another, so the order in which they run
 * matters; drag and motor work on the velocity instead. DetectTerrainBehavior needs its hooks in
 * sequence: the pre-update clears the sides, collisions fill them, and FixedUpdate reports them as
 * one event.
 */
#include "simulation/behaviors/powerups/motion.h"

#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using namespace NOX;

namespace {

// Rotations are kept as the raw number of a fixed-point angle in radians, where 65536 is one
// radian.
int ToRotation(Fixed radians) { return static_cast<int>(radians.raw); }

Fixed DriveSpeed(Fixed velocity, const PhysicsBodyMotorConfig::Speed& motor) {
    const int sign = FixedMath::Sign_NoZero(velocity);
    const Fixed speed = FixedMath::Abs(velocity);
    // With MaxSpeed 10 and an acceleration worth 2 per frame, -5 becomes -7 and -9 becomes -10.
    // Sign_NoZero gives a body at rest a side to start towards.
    if (speed < motor.MaxSpeed)
        return FixedMath::MoveTowards(speed, motor.MaxSpeed, motor.Acceleration * QelmConfig::DeltaTime) * sign;
    // Deceleration is a share per frame, and braking stops at MaxSpeed: with 0.1 and MaxSpeed 10,
    // 20 becomes 18, while 10.5 would fall to 9.45 and is held at 10.
    const Fixed braked = (FixedMath::One - motor.Deceleration) * velocity;
    return FixedMath::Abs(braked) < motor.MaxSpeed ? motor.MaxSpeed * sign : braked;
}

}  // namespace

void FollowOwnerEntityBehavior::FixedUpdate(int offset, bool) {
    Body(offset).Position = Owner().GetPosition(offset) + _config.Offset;
}

void FollowTargetEntityBehavior::FixedUpdate(int offset, bool) {
    const IntList& targets = TargetIds(offset);
    // Only the first target is followed; when its entity cannot be found, the fallback holds as
    // with no target.
    const Entity* target = targets.empty() ? nullptr : _session.GetEntity(targets.front());
    Body(offset).Position =
        target ? target->GetPosition(offset) + _config.Offset
               : GetFallbackPosition(offset) + (_config.HasFallbackOffset() ? _config.FallbackOffset : Vector2D::Zero);
}

Vector2D FollowTargetEntityBehavior::GetFallbackPosition(int offset) const {
    using Fallback = FollowTargetEntityConfig::FallbackTarget;
    switch (_config.FallbackPosition) {
        case Fallback::Custom:
            return _config.CustomPosition;
        case Fallback::FinishLine:
            return _session.FinishLinePos;
        case Fallback::Origin:
            return Vector2D::Zero;
        case Fallback::Owner:
            return Owner().GetPosition(offset);
        case Fallback::Undefined:
            break;
    }
    return Body(offset).Position;
}

void ClampToFinishLineBehavior::FixedUpdate(int offset, bool) {
    Fixed& x = Body(offset).Position.X;
    // Caps X alone, and must run after the rules that set the position, or they undo it.
    x = FixedMath::Min(x, _session.FinishLinePos.X + _config.OffsetX);
}

void AlignWithOwnerVelocityBehavior::FixedUpdate(int offset, bool) {
    const Vector2D velocity = Owner().GetPlayerState(offset).BodyState.Velocity;
    // An almost still owner gives no steady angle, so the rotation goes to 0.
    const bool moves = velocity.SqrMagnitude() > FixedMath::CloseToZero;
    Body(offset).Rotation = moves ? ToRotation(FixedMathTrig::Atan2(velocity.Y, velocity.X)) : 0;
}

void RotateToDirectionBehavior::FixedUpdate(int offset, bool) {
    if (!IsActive(_config.Delay, _config.Duration)) return;
    const Vector2D direction = _config.Direction.Get(_entity, offset);
    const Fixed angle = FixedMathTrig::Atan2(direction.Y, direction.X);
    int& rotation = Body(offset).Rotation;
    const bool snaps = _config.LerpDelta <= 0 || IsFirstFrame(_config.Delay);
    // Each frame covers a share of what is left: from 0 to 1 radian with LerpDelta 0.25 come 0.25,
    // then 0.4375.
    rotation = ToRotation(snaps ? angle : FixedMath::Lerp2(Fixed::FromRaw(rotation), angle, _config.LerpDelta));
}

void PhysicsBodyDragBehavior::FixedUpdate(int offset, bool) {
    Vector2D& velocity = Body(offset).Velocity;
    // Drag is a share per frame, not per second: 0.1 takes 10 to 9, then to 8.1.
    velocity = velocity * (FixedMath::One - _config.Drag);
}

void PhysicsBodyMotorBehavior::FixedUpdate(int offset, bool) {
    const PhysicsBodyMotorConfig::Motor& motor = _grounded ? _config.GroundMotor : _config.AirMotor;
    Fixed& velocity = Body(offset).Velocity.X;
    if (motor.Enabled) velocity = DriveSpeed(velocity, motor.Speed);
}

void PowerupFlipSelfEntityBehavior::FixedUpdate(int offset, bool) {
    constexpr int tippedFrom = 50001, tippedUpTo = 150000, turn = 32767;  // raw radians: 44 to 131 degrees, by 29
    constexpr Fixed hop = FixedMath::Create(20);
    BodyState& body = Body(offset);
    // Each turn needs the ground. From 140000, with nothing else turning the body, three turns
    // give 107233, 74466 and 41699, which is below tippedFrom and ends it.
    if (_entity.FirstUpdate() || !_grounded || body.Rotation < tippedFrom || body.Rotation > tippedUpTo) return;
    body.Rotation -= turn;
    body.Velocity.Y += hop;
}

void DetectTerrainBehavior::PreFixedUpdate(int offset, bool, Fixed, const QelmConfig&) {
    _anyTerrainContact = false;
    State(offset)._terrainCollisions.Reset();
}

void DetectTerrainBehavior::OnCollision(int offset, NOXCollider&, NOXCollider& otherCollider,
                                        std::span<const Vector2D, 2> contacts, int contactCount, Vector2D) {
    const int layer = otherCollider.GetLayer();
    if (contactCount < 1 || otherCollider.Sensor) return;
    if (layer != NOXLayer::TerrainLayer && layer != NOXLayer::CloudLayer) return;
    for (Vector2D contact : contacts.first(contactCount))
        HandleContact(State(offset)._terrainCollisions, Vector2D::Normalize(contact - Body(offset).Position));
    // Set even when no side fitted, so the event can go out with None.
    _anyTerrainContact = true;
}

// A contact counts for one side: the first that fits and has none yet.
void DetectTerrainBehavior::HandleContact(NaiveCollisionState& sides, Vector2D toContact) const {
    const auto takes = [&](bool& side, Vector2D direction, Fixed cosine) {
        // A side already taken passes the contact on: with GroundCosine and WallCosine at 0.7, two
        // contacts at 45 degrees to the lower right count as Down and then Right.
        if (side) return false;
        return side = Vector2D::WithinAngleCosine(toContact, direction, cosine);
    };
    if (takes(sides.Down, Vector2D::Down, _config.GroundCosine)) return;
    if (takes(sides.Right, Vector2D::Right, _config.WallCosine)) return;
    if (takes(sides.Up, Vector2D::Up, _config.CeilingCosine)) return;
    takes(sides.Left, Vector2D::Left, _config.WallCosine);
}

void DetectTerrainBehavior::FixedUpdate(int offset, bool) {
    if (!_anyTerrainContact) return;
    using enum TerrainContacts;
    const NaiveCollisionState& sides = State(offset)._terrainCollisions;
    // Right is Front and Left is Behind, whatever the body's rotation.
    const TerrainContacts contacts = (sides.Down ? Below : None) | (sides.Right ? Front : None) |
                                     (sides.Left ? Behind : None) | (sides.Up ? Above : None);
    _entity.NotifyGameplayEvent(GameplayEvents::TerrainContact, offset, contacts);
}

}  // namespace Vantrell::Qelm
