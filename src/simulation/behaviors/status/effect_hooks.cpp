/*
 * Carries out what each kind of status effect does to a runner, by changing its state at the
 * effect's offset and its mods. The five entry points at the end visit the kind in the config, and
 * overload resolution picks the hook for it. PreUpdate mostly sets flags and factors, some of
 * which are read in Update, where speed and velocity change; PostUpdate can then overrule the
 * result. Timing comes from FramesActive, which works it out anew from the creation frame, so no
 * hook keeps a counter.
 */
#include "simulation/behaviors/status/effect_hooks.h"

#include <algorithm>

#include "simulation/config/avatar_config.h"
#include "simulation/config/effects/status_effect_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/input/aim.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

using namespace EffectKinds;
using NOX::FixedMath::Clamp01;
using SimulationExtensions::ToAimDirection;

PlayerState& StateOf(const EffectAtWork& effect) { return effect.Player.GetPlayerState(effect.Offset); }
Vector2D& VelocityOf(const EffectAtWork& effect) { return StateOf(effect).BodyState.Velocity; }
SpeedMod& SpeedOf(const EffectAtWork& effect) { return effect.Player.GetMod<SpeedMod>(); }

// 0 in the first frame in which it acts. Of several entries with its id, the oldest counts for all.
int FramesActive(const EffectAtWork& effect) {
    const StatusEffectState& list = StateOf(effect).StatusEffectState;
    const size_t oldest = std::ranges::find(list.Ids, effect.Config.Id) - list.Ids.begin();
    if (oldest == list.Ids.size()) return -1;  // the record stands under another id than its own
    // Created in frame 100 with a Delay of 5, the effect gets 0 in frame 105.
    return effect.Player.GetSession().GetFrameCounter() - list.CreationFrames[oldest] - effect.Config.Delay;
}
bool IsFirstFrame(const EffectAtWork& effect) { return FramesActive(effect) == 0; }

// A kind has only the hooks that it needs.
void Created(const auto&, const EffectAtWork&) {}
// An overload that names its kind wins over these templates. A hook whose parameters don't fit
// exactly can end up here without a compile error, and then does nothing.
void PreUpdate(const auto&, const EffectAtWork&) {}
void Update(const auto&, const EffectAtWork&) {}
void PostUpdate(const auto&, const EffectAtWork&) {}
void Ended(const auto&, const EffectAtWork&) {}

// Flags.

void PreUpdate(const BlockInput&, const EffectAtWork& effect) { StateOf(effect).BlockInputState.Active = true; }
void PreUpdate(const SetIdle&, const EffectAtWork& effect) { StateOf(effect).IdleState.Active = true; }
void PreUpdate(const Immortality&, const EffectAtWork& effect) { StateOf(effect).ImmortalityState.Active = true; }
void PreUpdate(const Invulnerability&, const EffectAtWork& effect) {
    StateOf(effect).InvulnerabilityState.Active = true;
}
// Made of the three hooks above, so a change to one of them changes Freeze too.
void PreUpdate(const Freeze&, const EffectAtWork& effect) {
    PreUpdate(SetIdle(), effect);
    PreUpdate(BlockInput(), effect);
    PreUpdate(Immortality(), effect);
}

void Update(const Stealth&, const EffectAtWork& effect) { StateOf(effect).StealthState.Active = true; }
// If two of these overlap, the first to end clears the flag, and the other sets it again in its
// next Update.
void Ended(const Stealth&, const EffectAtWork& effect) { StateOf(effect).StealthState.Active = false; }

// Factors on mods.

void Scale(Fixed& multiplier, Fixed factor) { multiplier = multiplier * factor; }

void PreUpdate(const ForceMultiplier& kind, const EffectAtWork& effect) {
    effect.Player.GetMod<ExternalForceMultiplierMod>().Multiply(kind.Percentage);
}
void PreUpdate(const FrictionModifier& kind, const EffectAtWork& effect) {
    // Factors of several effects multiply: two of 0.5 make 0.25.
    Scale(effect.Player.GetMod<FrictionMod>().Multiplier, kind.Modifier);
}
void PreUpdate(const SlowModifier& kind, const EffectAtWork& effect) {
    Scale(effect.Player.GetMod<SlowMod>().Multiplier, kind.Modifier);
}
void PreUpdate(const JumpModifier& kind, const EffectAtWork& effect) {
    JumpMod& jump = effect.Player.GetMod<JumpMod>();
    Scale(jump.NormalJumpMultiplier, kind.Modifier);
    Scale(jump.DoubleJumpMultiplier, kind.Modifier);
}
void Update(const SplatModifier& kind, const EffectAtWork& effect) {
    effect.Player.GetMod<SplatMod>().SetOverride(kind.SplatSpeed);
}

// Running speed.

void Update(const AccelerationMultiplier& kind, const EffectAtWork& effect) {
    SpeedOf(effect).MultiplyAcceleration(kind.Get(kind.AccelerationIncreasePercentage, 0, FramesActive(effect)));
}
void Update(const TopSpeedMultiplier& kind, const EffectAtWork& effect) {
    SpeedOf(effect).MultiplyTopSpeed(nullptr, kind.Get(kind.TopSpeedIncreasePercentage, 0, FramesActive(effect)));
}
void Update(const TopSpeedDownhillModifier& kind, const EffectAtWork& effect) {
    SpeedOf(effect).MultiplyTopSpeedDownhill(kind.Get(kind.Modifier, 0, FramesActive(effect)));
}
void Update(const SpeedModifier& kind, const EffectAtWork& effect) {
    const Fixed factor = kind.Get(kind.Modifier, One, FramesActive(effect));
    // Thresholds and top speed get the same factor, so the gears keep their share of the top
    // speed.
    SpeedOf(effect).MultiplyGearThresholds_NonRelative(factor);
    SpeedOf(effect).MultiplyTopSpeed_NonRelative(factor);
}

void Update(const SpeedBoost& kind, const EffectAtWork& effect) {
    SpeedMod& speed = SpeedOf(effect);
    speed.MultiplyGearThresholds(nullptr, kind.TopSpeedMultiplier);
    speed.MultiplyTopSpeed(nullptr, kind.TopSpeedMultiplier);
    speed.SetAcceleration(SpeedBoost::AccelerationMultiplier);  // whatever older effects made of it
    // The mods above are changed in every frame, the velocity only once; otherwise the added speed
    // would pile up.
    if (!IsFirstFrame(effect)) return;
    Fixed& forward = VelocityOf(effect).X;
    const Fixed topSpeed = effect.Player.AvatarConfig->RunBehavior.MaxSpeed * speed.TopSpeedMultiplier;
    // With a top speed of 20 and 5 added, a runner at 10 is lifted to 20 and one at 18 goes to 23.
    // The top speed is read after the calls above, so that it includes this boost.
    forward = std::max(topSpeed, forward + SpeedBoost::AddedSpeedOverMaxSpeed);
}

// What remains once a share, scaled by a factor, is taken away: 0.4 at a factor of 0.5 leaves 0.8.
// The clamp keeps the result between 0 and 1, so a strong slow can stop a runner but not turn it
// round.
Fixed LeftOf(Fixed share, Fixed factor) { return One - Clamp01(share * factor); }

void PreUpdate(const Slow& kind, const EffectAtWork& effect) {
    ClimbMod& climb = effect.Player.GetMod<ClimbMod>();
    climb.ClimbMultiplier = LeftOf(kind.ClimbPercentage, climb.ClimbMultiplier);
    climb.LeapMultiplier = LeftOf(kind.ClimbLeapPercentage, climb.LeapMultiplier);
}
void Update(const Slow& kind, const EffectAtWork& effect) {
    // SlowModifier scales this in PreUpdate, so all PreUpdates must have run before the first
    // Update. At 0 the three slows below have no effect.
    const Fixed strength = effect.Player.GetMod<SlowMod>().Multiplier;
    SpeedOf(effect).MultiplyAcceleration_NonRelative(LeftOf(kind.AccelerationPercentage, strength));
    SpeedOf(effect).MultiplyTopSpeed_NonRelative(LeftOf(kind.TopSpeedPercentage, strength));
    // Done once, since scaling the velocity itself in every frame would soon bring it to nothing.
    if (IsFirstFrame(effect)) Scale(VelocityOf(effect).X, LeftOf(kind.InitialXVelocityMultiplier, strength));
}

// Velocity.

void Update(const AdditiveVelocity& kind, const EffectAtWork& effect) {
    const Vector2D gain = kind.Direction * kind.Speed / QelmConfig::FramesPerSecond;
    // Speed is a gain per second, shared out over the frames. When it accumulates, the frames add
    // 0, 1, 2 and 3 times the gain, so four frames give 6 times.
    VelocityOf(effect) += kind.Accumulative ? gain * FramesActive(effect) : gain;
}

void Update(const VelocityModifier& kind, const EffectAtWork& effect) {
    Vector2D& velocity = VelocityOf(effect);
    // Acts on the current velocity in every frame, so a factor of 0.9 leaves 0.81 after two. Zero
    // takes the negative branch, which leaves it at zero.
    Scale(velocity.X, velocity.X > 0 ? kind.XPos : kind.XNeg);
    Scale(velocity.Y, velocity.Y > 0 ? kind.YPos : kind.YNeg);
}

// Waits for PostUpdate so that it also wipes out velocity that other effects gave in Update.
void PostUpdate(const CriticalMoment&, const EffectAtWork& effect) {
    StateOf(effect).BodyState.GravityMultiplier = 0;
    VelocityOf(effect) = Vector2D::Zero;
}

void Created(const FixedVelocity& kind, const EffectAtWork& effect) {
    // Kept from creation on, so turning the aim during the effect or its delay doesn't steer it.
    StateOf(effect).FixedVelocityState.Direction = ToAimDirection(kind.Direction.Get(effect.Player, effect.Offset));
}
void Update(const FixedVelocity& kind, const EffectAtWork& effect) {
    if (IsFirstFrame(effect)) StateOf(effect).JumpState.ResetJump(0);
    VelocityOf(effect) = ToAimDirection(StateOf(effect).FixedVelocityState.Direction) * kind.Velocity;
}
void Ended(const FixedVelocity& kind, const EffectAtWork& effect) {
    // Retention works on the velocity at the end: 0.5 keeps half of it, 0 stops the runner.
    VelocityOf(effect) = VelocityOf(effect) * kind.VelocityRetentionPercentage;
}

bool FollowsVelocity(const SpeedBurst& kind) { return kind.Direction.Source == Direction::InputSource::Velocity; }

void Created(const SpeedBurst& kind, const EffectAtWork& effect) {
    // A burst along the velocity takes its direction in its first active frame; the other sources
    // are fixed here, before any delay.
    if (FollowsVelocity(kind)) return;
    StateOf(effect).SpeedBurstState.Direction = ToAimDirection(kind.Direction.Get(effect.Player, effect.Offset));
}
void Update(const SpeedBurst& kind, const EffectAtWork& effect) {
    if (!IsFirstFrame(effect)) return;
    const Vector2D direction = FollowsVelocity(kind) ? kind.Direction.Get(effect.Player, effect.Offset)
                                                     : ToAimDirection(StateOf(effect).SpeedBurstState.Direction);
    Vector2D& velocity = VelocityOf(effect);
    // The speed from which adding AddedSpeed reaches the minimum. Without the Max, a negative
    // difference would turn positive when squared below.
    const Fixed enough = NOX::FixedMath::Max(kind.MinimumSpeed - kind.AddedSpeed, 0);
    const bool tooSlow = Vector2D::Project(velocity, direction).SqrMagnitude() < enough * enough;
    // With a minimum of 30 and 10 added, the limit is 20. A runner at 15 along the direction is
    // set to 30 and loses its sideways speed; one at 25 goes to 35 and keeps it.
    velocity = tooSlow ? direction * kind.MinimumSpeed : velocity + direction * kind.AddedSpeed;
}

}  // namespace

// VisitKind passes the kind in its own type, so the generic lambda finds the right overload at
// compile time. The four below work alike.
void EffectAtWork::OnCreated() const {
    Config.VisitKind([this](const auto& kind) { Created(kind, *this); });
}
void EffectAtWork::OnPreUpdate() const {
    Config.VisitKind([this](const auto& kind) { PreUpdate(kind, *this); });
}
void EffectAtWork::OnUpdate() const {
    Config.VisitKind([this](const auto& kind) { Update(kind, *this); });
}
void EffectAtWork::OnPostUpdate() const {
    Config.VisitKind([this](const auto& kind) { PostUpdate(kind, *this); });
}
void EffectAtWork::OnEnded() const {
    Config.VisitKind([this](const auto& kind) { Ended(kind, *this); });
}

}  // namespace Vantrell::Qelm
