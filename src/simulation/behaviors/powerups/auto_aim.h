// Powerups that look for somebody by themselves: to point at, or to take as their one target.
#pragma once

#include "simulation/behaviors/powerups/powerup_rule.h"

namespace Vantrell::Qelm {

// Points the snapshot's AutoAim at the nearest entity that the first fitting priority allows.
class AutoAimBehavior final : public ConfiguredBehavior<AutoAimConfig> {
public:
    AutoAimBehavior(PowerupEntity& powerup, QelmSession& session, const AutoAimConfig& config);
    // For a preview, the entity is the runner. aimConfig may be null.
    AutoAimBehavior(Entity& entity, QelmSession& session, const AutoAimConfig& config, const AimConfig* aimConfig);

    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;

    // The compressed aim from the owner's place; the default direction when nobody is found. It changes nothing.
    int TryAutoAim(int offset) const;

private:
    using Priority = AutoAimConfig::TargetPriority;

    const Entity* FindNearest(const Priority& priority, Vector2D origin, int offset) const;
    bool IsEntityValid(const Entity& entity, const Priority& priority, int offset) const;
    bool ObeysPrioritization(const Priority& priority, Vector2D toTarget) const;
    bool CanPointAt(Vector2D origin, Vector2D target) const;
    int GetAimIncline(Vector2D toTarget) const;

    const AimConfig* const _aimConfig;
};

// One search for the nearest runner or powerup, when the powerup is created.
class OldAutoAimBehavior final : public PowerupRule<OldAutoAimConfig> {
public:
    using PowerupRule::PowerupRule;
    void SetupBehavior(int offset) override { Body(offset).AutoAim = AutoAim(offset); }

private:
    int AutoAim(int offset) const;
    bool IsCandidate(Entity& entity, Vector2D origin, int offset) const;
};

// In the powerup's first frame: the nearest runner in a narrow cone around the aim, else the one in a wide cone who is
// most in line. That runner stays the target.
class TargetPlayersWithAimConeEntityBehavior final : public PowerupRule<TargetPlayersWithAimConeEntityConfig> {
public:
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

}  // namespace Vantrell::Qelm
