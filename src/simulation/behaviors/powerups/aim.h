// What a player's aim becomes in the race: a direction within the powerup's arcs, or the turn of its colliders.
#pragma once

#include "simulation/behaviors/powerups/powerup_rule.h"

namespace Vantrell::Qelm {

// Counter-clockwise; each product is rounded by itself.
Vector2D RotateVector2D(Fixed radians, Vector2D point, Vector2D origin);

namespace SimulationExtensions {

// Without an aim in the input: the default direction of the powerup's AimConfig, or, if it has none, legacyNoAim.
Vector2D GetConstrainedAimDirection(const QelmInput& input, const Entity& entity, const PowerupConfig& config,
                                    int offset, int legacyNoAim = 0);

}  // namespace SimulationExtensions

// Has no hooks: others read the AimConfig of a type that lists it.
using AimBehavior = PowerupRule<AimConfig>;

// Turns once, to the snapshot's AutoAim. A rollback doesn't undo it.
struct RotatePolygonColliderToAimDirectionOnSetupBehavior final
    : PowerupRule<RotatePolygonColliderToAimDirectionOnSetupConfig> {
    using PowerupRule::PowerupRule;
    void SetupBehavior(int offset) override;
};

}  // namespace Vantrell::Qelm
