// How powerups move their targets and their owner. They write velocities into snapshots; the bodies take them over at
// the end of the frame.
#pragma once

#include "simulation/behaviors/powerups/powerup_rule.h"

namespace Vantrell::Qelm {

// Pushes one target, harder or softer by its catch-up threshold when it is a runner. The target must have a body state.
void ApplyForce(const Force& force, const Entity& source, Entity& target, Vector2D center, Fixed falloffRange,
                int offset);

// Raises Force on each target that it pushes, and OnHit on the powerup for each.
class ApplyForceToTargetsBehavior final : public PowerupRule<ApplyForceToTargetsConfig> {
public:
    ApplyForceToTargetsBehavior(PowerupEntity& powerup, QelmSession& session, const ApplyForceToTargetsConfig& config);
    void FixedUpdate(int offset, bool inRewind) override;

private:
    Fixed _falloff;
    Vector2D _offset;  // of the force's centre from the powerup
};

// One knock, along the line from the owner to each target.
struct PullOrPushTargetsEntityBehavior final : PowerupRule<PullOrPushTargetsEntityConfig> {
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

// Holds the owner's velocity along the aim, and leaves a share of it at the end.
class FixedVelocityBehavior final : public PowerupRule<FixedVelocityConfig> {
public:
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
    void PostFixedUpdate(int offset, bool inRewind) override;
    void OnDeath(int offset, int killerId, int killerType, int respawnTimeOverride) override;

private:
    void ApplyRetentionVelocity(int offset);
};

struct ApplyVelocityToOwnerOverTimeBehavior final : PowerupRule<ApplyVelocityToOwnerOverTimeConfig> {
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

// Multiplies the runners' ExternalForceMultiplierMod, for one frame at a time. A runner can have it too.
struct ApplyForceMultiplierBehavior final : ConfiguredBehavior<ApplyForceMultiplierConfig> {
    using ConfiguredBehavior::ConfiguredBehavior;
    void SetupBehavior(int offset) override;
    void FixedUpdate(int offset, bool inRewind) override;
};

}  // namespace Vantrell::Qelm
