/*
 * Turns force and velocity configs into changes of the BodyState in the snapshot at the given
 * offset. ApplyForce finds a direction and a strength, scales the strength for a runner's
 * catch-up, and then sets or adds velocity by mode. The other rules write the velocity of targets
 * or owner directly, or change a multiplier on runners. Where rules set the velocity instead of
 * adding to it, the later one in a frame wins.
 */
#include "simulation/behaviors/powerups/forces.h"

#include "simulation/behaviors/powerups/targeting.h"
#include "simulation/config/qelm_config.h"
#include "simulation/input/aim.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using namespace NOX;

namespace {

struct Heading {
    Vector2D direction;
    Fixed distance;  // from the centre of a radial force
};

Heading GetDirection(const Force& force, const Entity& source, Vector2D position, Vector2D center, int offset) {
    // A fixed direction has no distance, so any fall-off is worked out as at the centre.
    if (force.Direction == ForceDirection::Direction) return {force.DirectionSource.Get(source, offset), 0};
    if (force.Direction != ForceDirection::Radial) return {};
    // At the very centre there is no direction to normalise, so the target is sent up, as if one
    // unit away.
    if (position == center) return {Vector2D::Up, FixedMath::One};
    Heading heading{position - center, 0};
    heading.direction.Normalize(heading.distance);
    return heading;
}

Fixed CalculateForce(const Force& force, Fixed range, Fixed distance) {
    if (!force.HasFallOff()) return force.LinearForce;
    // Both paddings are shares of the range. With range 10, InnerPadding 0, OuterPadding 0.2 and
    // distance 4, share is 4 / 8; an InnerForce of 20 and an OuterForce of 10 then give 15. The
    // divisor must stay above zero, so a fall-off needs a positive range and an OuterPadding below
    // 1.
    const Fixed share = (distance + range * force.InnerPadding) / (range - range * force.OuterPadding);
    return FixedMath::Lerp2(force.InnerForce, force.OuterForce, share);
}

Fixed GetCatchUpAdjustedForce(Fixed strength, const PlayerEntity& runner, int offset) {
    const CatchUpConfig& catchUp = runner.GetSession().GetConfig().CatchUpConfig;
    const Fixed timer = catchUp.GetActiveThreshold(runner, runner.GetSession(), offset).EffectTimer;
    // A timer of 1.5 and a ratio of 0.5 turn a strength of 20 into 15.
    return strength * (timer * catchUp.EffectTimer.ForceRatio);
}

// Who moves against the force is turned round; who moves with it gains, and is at least as fast as those.
Vector2D RelativeVelocity(const Force& force, Fixed strength, Vector2D direction, const BodyState& target,
                          Vector2D center) {
    const Vector2D absolute = direction * force.AbsoluteForce;
    const bool movesTowardsCenter = target.Velocity.Dot(center - target.Position) > 0;
    // Radial directions point away from the centre, so a positive strength pushes outwards.
    // Strength counts only by its sign here; the speed, and the minus sign of a pull, must come
    // from AbsoluteForce and AdditiveForce.
    if (movesTowardsCenter == (strength > 0)) return absolute;
    const Vector2D added = target.Velocity + direction * force.AdditiveForce;
    // With AdditiveForce 5 and AbsoluteForce 15, a target already moving along at 12 gets 17, and
    // one at 4 gets 15 instead of 9.
    return added.SqrMagnitude() > FixedMath::Sqr(force.AbsoluteForce) ? added : absolute;
}

}  // namespace

void ApplyForce(const Force& force, const Entity& source, Entity& target, Vector2D center, Fixed falloffRange,
                int offset) {
    BodyState& body = *target.GetState(offset).FindBodyState();
    PlayerEntity* runner = target.AsPlayer();
    const auto [direction, distance] = GetDirection(force, source, body.Position, center, offset);
    Fixed strength = CalculateForce(force, falloffRange, distance);
    if (runner) strength = GetCatchUpAdjustedForce(strength, *runner, offset);

    switch (force.Mode) {
        case ForceApplicationMode::Absolute:
            body.Velocity = direction * strength;
            break;
        case ForceApplicationMode::Additive:
            body.Velocity += direction * strength;
            break;
        case ForceApplicationMode::Relative:
            body.Velocity = RelativeVelocity(force, strength, direction, body, center);
            break;
        case ForceApplicationMode::None:
            break;
    }
    if (runner) runner->GetPlayerState(offset).TriggerHitAnimation(direction, target.GetSession().GetFrameCounter());
}

ApplyForceToTargetsBehavior::ApplyForceToTargetsBehavior(PowerupEntity& powerup, QelmSession& session,
                                                         const ApplyForceToTargetsConfig& config)
    : PowerupRule(powerup, session, config), _offset(config.CenterPointOffset) {
    const NOXCollider* collider = config.IsRadial() ? powerup.FindCollider(config.ColliderIndex) : nullptr;
    if (const auto* circle = dynamic_cast<const NOXCircleCollider*>(collider)) {
        _falloff = circle->Radius;
        _offset += circle->Offset();
    } else if (collider) {
        // Other shapes give half the width of the body's box and leave the centre alone: xMin -3
        // and xMax 5 make 4.
        const BoundingBox2D box = powerup.GetBody()->GetBoundingBox();
        _falloff = (box.xMax - box.xMin) / 2;
    }
}

void ApplyForceToTargetsBehavior::FixedUpdate(int offset, bool) {
    if (!IsActive(_config.Delay, _config.Duration - 1)) return;
    const Vector2D center = _entity.GetPosition(offset) + _offset;
    for (int id : TargetIds(offset)) {
        Entity* target = _session.GetEntity(id);
        if (!target || !target->GetState(offset).FindBodyState()) continue;
        if (PlayerEntity* runner = target->AsPlayer()) {
            // A runner refused here gets neither the force nor the events.
            if (!Powerup().CanKillPlayer(offset, *runner, false)) continue;
        } else {
            _session.AddFrameEvent_Hit(_entity, *target, FrameEvent::ReactionFlags::None);
        }
        ApplyForce(_config.Force, _entity, *target, center, _falloff, offset);
        target->NotifyGameplayEvent(GameplayEvents::Force, offset);
        _entity.NotifyGameplayEvent(GameplayEvents::OnHit, offset, _entity.GetId());
    }
}

void PullOrPushTargetsEntityBehavior::FixedUpdate(int offset, bool) {
    if (!IsFirstFrame(_config.Delay)) return;
    const bool isPush = _config.Mode == PullOrPushTargetsEntityConfig::PushOrPull::Push;
    for (int id : TargetIds(offset)) {
        PlayerEntity* runner = _session.GetPlayer(id);
        if (!runner || !Powerup().CanKillPlayer(offset, *runner, false)) continue;
        const Vector2D away = Vector2D::Normalize(runner->GetBodyPosition(offset) - Owner().GetBodyPosition(offset));
        PlayerState& state = runner->GetPlayerState(offset);
        // Replaces the old velocity. ForceY joins the pull only, since + binds tighter than ?:.
        // With the runner level to the right of the owner and all three forces at 10, a push gives
        // (10, 0) and a pull (-10, 10).
        state.BodyState.Velocity =
            isPush ? away * _config.ForcePush : -away * _config.ForcePull + Vector2D(Fixed(0), _config.ForceY);
        state.NonSerialized_TriggerHit(isPush ? state.BodyState.Velocity : -away, _session.GetFrameCounter());
    }
}

// Not kept from SetupBehavior, which a powerup that came from the server never runs.
void FixedVelocityBehavior::FixedUpdate(int offset, bool) {
    if (!IsActive(_config.Delay, _config.Duration)) return;
    const QelmInput& input = Powerup().GetInput();
    // DefaultAim is not normalised here, so its length scales the speed.
    const Vector2D direction = input.HasAim ? SimulationExtensions::ToAimDirection(input.Aim) : _config.DefaultAim;
    Owner().GetPlayerState(offset).BodyState.Velocity = direction * _config.FixedVelocity.Velocity;
}

void FixedVelocityBehavior::PostFixedUpdate(int offset, bool) {
    // FixedUpdate may have set the full speed again in this frame, so the cut has to come after
    // it. It happens on one frame count only: 30 with a retention of 0.4 leaves 12.
    if (GetAdjustedFramesAlive(_config.Delay) == _config.Duration) ApplyRetentionVelocity(offset);
}

void FixedVelocityBehavior::OnDeath(int offset, int, int, int) {
    // The window is shorter by one, so that a death on the frame where PostFixedUpdate cuts the
    // speed does not cut it again, from 12 to 4.8.
    if (IsActive(_config.Delay, _config.Duration - 1)) ApplyRetentionVelocity(offset);
}

// The loss of speed must not count as a crash, so the velocity of the frame before is set too.
void FixedVelocityBehavior::ApplyRetentionVelocity(int offset) {
    BodyState& body = Owner().GetPlayerState(offset).BodyState;
    body.Velocity = body.Velocity * _config.FixedVelocity.VelocityRetentionPercentage;
    body.PreviousVelocity = body.Velocity;
}

void ApplyVelocityToOwnerOverTimeBehavior::FixedUpdate(int offset, bool) {
    if (!IsActive(_config.Delay, _config.Duration)) return;
    // With a Velocity worth 1 per frame, frame counts of 1, 2 and 3 add 1, 2 and 3 when
    // Accumulative, 6 in all instead of 3.
    const int shares = _config.Accumulative ? GetAdjustedFramesAlive(_config.Delay) : 1;
    Owner().GetPlayerState(offset).BodyState.Velocity += _config.Velocity / QelmConfig::FramesPerSecond * shares;
}

void ApplyForceMultiplierBehavior::SetupBehavior(int) {
    // Only reports the mistake; in FixedUpdate the runner is then null, and multiply skips it.
    if (!HasAny(_config.Target, Targets::Self) || _entity.AsPlayer()) return;
    Core::Log::Loggers::Engine.Error(
        "{0} cannot be applied to {1} types. It's likely that the Target is not set correctly.",
        "ApplyForceMultiplierBehavior", _entity);
}

void ApplyForceMultiplierBehavior::FixedUpdate(int offset, bool) {
    if (GetAdjustedFramesAlive(_config.Delay) < 0) return;
    const auto multiply = [&](PlayerEntity* runner) {
        if (runner) runner->GetMod<ExternalForceMultiplierMod>().Multiply(_config.Percentage);
    };
    // The flags are handled one by one, so a runner reached by two of them is multiplied twice:
    // 0.5 becomes 0.25.
    if (HasAny(_config.Target, Targets::Self)) multiply(_entity.AsPlayer());
    if (HasAny(_config.Target, Targets::Owner)) multiply(_owningPlayer);
    if (HasAny(_config.Target, Targets::Target)) {
        for (int id : TargetEntityBehavior::GetTargets(_entity, offset)) multiply(_session.GetPlayer(id));
    }
}

}  // namespace Vantrell::Qelm
