/*
 * Drives the runner's horizontal speed, working on the velocity in its state after the other
 * fixed-update work. PlayerRunEntityBehavior sets a starting speed when the countdown ends, and
 * from then on adds acceleration and boosts, brakes what is too fast and stores the result. Once
 * the race is over its acceleration is zero, and PlayerFinishedRaceEntityBehavior, which is added
 * later, shrinks the same value to a standstill.
 */
#include "simulation/behaviors/player/run.h"

#include <algorithm>

#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

namespace FixedMath = NOX::FixedMath;
using RunConfig = PlayerRunBehaviorConfig;

// Must stay sorted from slow to fast: GearAcceleration takes the first gear whose limit lies above
// the speed. Member pointers let one table serve every animal's config.
constexpr struct {
    Fixed RunConfig::*upTo;
    Fixed RunConfig::*acceleration;
} gears[] = {{&RunConfig::VeryLowSpeed, &RunConfig::AccelerationVeryLowSpeed},
             {&RunConfig::LowSpeed, &RunConfig::AccelerationLowSpeed},
             {&RunConfig::MediumSpeed, &RunConfig::AccelerationMediumSpeed},
             {&RunConfig::HighSpeed, &RunConfig::AccelerationHighSpeed},
             {&RunConfig::MaxSpeed, &RunConfig::AccelerationVeryHighSpeed}};

// Up to three frames in the air still count as running. From the fourth on, acceleration drops and
// the braking after the finish pauses.
constexpr int FramesOfGripInAir = 3;
constexpr Fixed DownhillBelow = -FixedMath::Half;

}  // namespace

Fixed PlayerRunEntityBehavior::GetMaxSpeed() const {
    return _config.MaxSpeed * _player.GetMod<SpeedMod>().TopSpeedMultiplier;
}

void PlayerRunEntityBehavior::PostFixedUpdate(int offset, bool) {
    const int frame = _session.GetFrameCounter();
    if (frame < _session.GetCountdownFrames() || _player.OnboardingForceStop) return;
    PlayerState& state = _player.GetPlayerState(offset);
    const PlayerControlState& control = state.ControlState;
    // A reference into the state, so the dash penalty below works on the speed that
    // UpdateRunVelocity has just written.
    Fixed& speed = state.BodyState.Velocity.X;

    // Replaces the speed once, in this one frame: with a top speed of 20 and 50 percent the runner
    // starts at 10.
    if (frame == _session.GetCountdownFrames()) {
        speed = GetMaxSpeed() * (_config.StartVelocityPercent / FixedMath::Create(100));
    } else if (!state.IdleState.Active && frame >= control.FreezeVelocityUntilFrame) {
        UpdateRunVelocity(state, offset);
    }
    // Only a server opens this window.
    if (control.DashFromFrame <= frame && frame < control.DashUntilFrame) speed = speed * _config.DashPenalty;
}

void PlayerRunEntityBehavior::UpdateRunVelocity(PlayerState& state, int offset) const {
    const SpeedMod& mod = _player.GetMod<SpeedMod>();
    const Fixed topSpeed = GetMaxSpeed();
    // The limits below are tested against this copy, not against the boosted values.
    const Vector2D before = state.BodyState.Velocity;

    const Fixed forward = before.X + Acceleration(state, offset) + mod.VelocityBoost.X;
    Fixed upward = before.Y + mod.VelocityBoost.Y;
    if (FixedMath::Abs(before.Y) > topSpeed * 2) upward = upward * _config.BrakeAmount;
    // Overrides the line above, boost included: with a limit of 30, a runner that came in at -35
    // leaves with -30.
    if (before.Y < -_config.MaxFallSpeed) upward = -_config.MaxFallSpeed;
    // The multiplier comes after the brake, so it can carry the speed past the top, and it stays
    // in the stored velocity.
    state.BodyState.Velocity = {Braked(forward, topSpeed, before.Y < DownhillBelow) * mod.SpeedMultiplier, upward};
}

Fixed PlayerRunEntityBehavior::Acceleration(const PlayerState& state, int offset) const {
    if (state.FinishedRace || _session.GameOver()) return 0;
    const Fixed speed = state.BodyState.Velocity.X;
    const Fixed acceleration = GearAcceleration(speed, offset);
    const bool isFlying = state.FramesInAir(_session.GetFrameCounter()) > FramesOfGripInAir;
    // In the air only a third is left, but a very slow runner keeps it all, so that it can still
    // get going.
    return isFlying && speed > _config.VeryLowSpeed ? acceleration / 3 : acceleration;
}

Fixed PlayerRunEntityBehavior::GearAcceleration(Fixed speed, int offset) const {
    const SpeedMod& mod = _player.GetMod<SpeedMod>();
    const auto& catchUp = _session.GetConfig().CatchUpConfig.GetActiveThreshold(_player, _session, offset);
    // This scales the gears' limits, not the acceleration: at 1.2 a gear that ends at 10 lasts
    // until 12, so the runner keeps it longer.
    const Fixed gearScale = catchUp.Acceleration * mod.GearMultiplier;
    for (const auto& gear : gears) {
        if (speed < _config.*gear.upTo * gearScale) return _config.*gear.acceleration * mod.AccelerationMultiplier;
    }
    return _config.AccelerationVeryHighSpeed;
}

// Braking stops at the limit instead of undershooting it. With a top speed of 20 and a brake of
// 0.9, 21 would become 18.9 and is held at 20. Downhill, with a limit of 30, a speed of 25 is left
// alone.
Fixed PlayerRunEntityBehavior::Braked(Fixed speed, Fixed topSpeed, bool isDownhill) const {
    if (speed <= topSpeed) return speed;
    if (!isDownhill) return std::max(speed * _config.BrakeAmount, topSpeed);
    const Fixed limit = _config.MaxSpeedDownHill * _player.GetMod<SpeedMod>().TopSpeedDownhillMultiplier;
    return speed > limit ? std::max(speed * _config.BrakeAmountDownHill, limit) : speed;
}

void PlayerFinishedRaceEntityBehavior::PostFixedUpdate(int offset, bool) {
    PlayerState& state = _player.GetPlayerState(offset);
    if (!state.FinishedRace && !_session.GameOver()) return;
    // A runner that finishes in mid-air keeps its speed until it is back on the ground or a wall.
    if (state.FramesInAir(_session.GetFrameCounter()) > FramesOfGripInAir) return;

    // Each runner brakes at a rate of its own, so that they come to stand side by side.
    constexpr Fixed gentlest = FixedMath::Create(95, 100);
    constexpr Fixed spread = FixedMath::Create(75, 1000);
    constexpr int rates = 360;
    // Built from the session and the player only, so a runner draws the same rate in every frame.
    // The sum may wrap around.
    const auto seed = static_cast<int32_t>(NOX::Wrap::Add(_session.GetRandomSeed(), _player.GetId()));
    // The share of speed kept per frame lies between 0.95 and 0.875; a draw of 180 gives 0.95 -
    // 0.075 / 2 = 0.9125.
    const Fixed kept = gentlest - spread * FixedMath::Create(NOX::NOXRandom::NextLong(rates, seed), rates);
    Fixed& speed = state.BodyState.Velocity.X;
    speed = speed * kept;
    // Multiplying alone only brings the speed closer to zero, so a small rest is cut off.
    if (!FixedMath::AbsMoreThan(speed, FixedMath::OneThousand)) speed = 0;
}

}  // namespace Vantrell::Qelm
