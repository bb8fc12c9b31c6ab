/*
 * Collects the changes that powerups and others make to a runner's numbers. The resets in
 * PreFixedUpdate put multipliers back to one and the boost to zero, and later calls build on that
 * until the next reset. Most changes multiply, so their order rarely matters, except where a
 * method assigns a value outright. Changes to a SpeedMod also record the frame, from which
 * WasActive measures.
 */
#include "simulation/entities/mods.h"

#include <algorithm>

#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

using NOX::FixedMath::Half;
using NOX::FixedMath::One;

// The quantities that powerups of one type change only once a frame.
enum CheckId { GearThresholds, TopSpeed, Boost };

float Percent(Fixed multiplier) { return NOX::FixedMath::ToFloat(multiplier) * 100; }
std::string PercentText(Fixed multiplier) { return Format("{0:0.00}%", Percent(multiplier)); }

}  // namespace

// Frame 0 stands for never active. After activity in frame 100, a span of 10 holds up to frame 109
// and ends at 110.
bool Mod::WasActive(int currentFrame, int howLongIsWas) const {
    return _lastActiveFrame != 0 && currentFrame - _lastActiveFrame < howLongIsWas;
}

void Mod::SetActiveThisFrame() { _lastActiveFrame = _session.GetFrameCounter(); }

// Asking also records the change, so call it only when the change will follow. It goes by entity
// type, not entity: a second powerup of the same type is refused while the entry is in the list.
// Without a powerup nothing is refused or recorded.
bool Mod::IsExcluded(int checkId, const PowerupEntity* exclusiveCheck) {
    if (!exclusiveCheck) return false;
    const ExclusionData change{exclusiveCheck->GetEntityType(), checkId};
    if (std::ranges::find(_exclusion, change) != _exclusion.end()) return true;
    _exclusion.push_back(change);
    return false;
}

void ClimbMod::PreFixedUpdate(int) { ClimbMultiplier = LeapMultiplier = One; }
std::string ClimbMod::ToString() const {
    return Format("Climb Multiplier: {0}\nLeap Multiplier: {1}", PercentText(ClimbMultiplier),
                  PercentText(LeapMultiplier));
}

void MultiplierMod::PreFixedUpdate(int) { Multiplier = One; }
std::string MultiplierMod::ToString() const { return PercentText(Multiplier); }

void JumpMod::PreFixedUpdate(int) { NormalJumpMultiplier = DoubleJumpMultiplier = One; }
std::string JumpMod::ToString() const {
    return Format("{0:0.00}% | {1:0.00}", Percent(NormalJumpMultiplier), Percent(DoubleJumpMultiplier));
}

void SpeedMod::PreFixedUpdate(int) {
    AccelerationMultiplier = GearMultiplier = TopSpeedMultiplier = TopSpeedDownhillMultiplier = SpeedMultiplier = One;
    VelocityBoost = {};
}

std::string SpeedMod::ToString() const {
    return Format("Acceleration: {0}\nGears: {1}\nTop speed: {2}\nDownhill: {3}\nSpeed: {4}\nBoost: {5}",
                  PercentText(AccelerationMultiplier), PercentText(GearMultiplier), PercentText(TopSpeedMultiplier),
                  PercentText(TopSpeedDownhillMultiplier), PercentText(SpeedMultiplier), VelocityBoost);
}

void SpeedMod::Scale(Fixed& multiplier, Fixed by) {
    multiplier = multiplier * by;
    SetActiveThisFrame();
}

// The factor is an increase: 0.2 multiplies by 1.2. The NonRelative variants take the multiplier
// itself.
void SpeedMod::MultiplyGearThresholds(const PowerupEntity* exclusiveCheck, Fixed factor) {
    if (!IsExcluded(GearThresholds, exclusiveCheck)) Scale(GearMultiplier, One + factor);
}

void SpeedMod::MultiplyGearThresholds_NonRelative(Fixed factor) { Scale(GearMultiplier, factor); }

void SpeedMod::MultiplyTopSpeed(const PowerupEntity* exclusiveCheck, Fixed factor) {
    if (IsExcluded(TopSpeed, exclusiveCheck)) return;
    Scale(TopSpeedMultiplier, One + factor);
    // Assigned from the new top speed, so it replaces earlier downhill changes; apply those
    // afterwards. From one, a factor of 0.2 gives a top speed of 1.2 and downhill 1.1 * 1.2 =
    // 1.32.
    TopSpeedDownhillMultiplier = (One + factor * Half) * TopSpeedMultiplier;
}

void SpeedMod::MultiplyTopSpeed_NonRelative(Fixed factor) {
    Scale(TopSpeedMultiplier, factor);
    Scale(TopSpeedDownhillMultiplier, factor * Half);  // even a factor of 1.0 halves it, on the server too
}

void SpeedMod::MultiplyTopSpeedDownhill(Fixed factor) { Scale(TopSpeedDownhillMultiplier, One + factor); }
// The powerup is ignored, so equal types stack: 0.1 twice gives 1.21.
void SpeedMod::MultiplySpeed(const PowerupEntity*, Fixed factor) { Scale(SpeedMultiplier, One + factor); }
void SpeedMod::MultiplyAcceleration(Fixed factor) { Scale(AccelerationMultiplier, One + factor); }
void SpeedMod::MultiplyAcceleration_NonRelative(Fixed factor) { Scale(AccelerationMultiplier, factor); }

void SpeedMod::SetAcceleration(Fixed accelerationMultiplier) {
    // Discards earlier multiplications; later ones build on this value.
    AccelerationMultiplier = accelerationMultiplier;
    SetActiveThisFrame();
}

void SpeedMod::AddVelocityBoost(const PowerupEntity* exclusiveCheck, Vector2D boost) {
    if (IsExcluded(Boost, exclusiveCheck)) return;
    VelocityBoost += boost;
    SetActiveThisFrame();
}

std::string SplatMod::ToString() const { return SplatSpeedOverride.ToString(); }

void SplatMod::SetOverride(Vector2D splatSpeedOverride) {
    // The lower value wins on each axis separately, whatever the order: (5, 2) and (3, 4) give (3,
    // 2).
    SplatSpeedOverride = {std::min(SplatSpeedOverride.X, splatSpeedOverride.X),
                          std::min(SplatSpeedOverride.Y, splatSpeedOverride.Y)};
}

}  // namespace Vantrell::Qelm
