// What a powerup sets off: further powerups, its own flight, an item for its owner.
// A spawned powerup belongs to the same runner, has no aim, and gets its first main pass in the next frame.
#pragma once

#include "simulation/behaviors/powerups/powerup_rule.h"

namespace Vantrell::Qelm {

// One for each target, in every frame that has targets.
struct SpawnActionOnTargetBehavior final : PowerupRule<SpawnActionOnTargetConfig> {
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

struct SpawnEntityAfterFramesBehavior final : PowerupRule<SpawnEntityAfterFramesConfig> {
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

// Events still reach a powerup that has ended, its own Death among them.
struct SpawnEntityOnGameplayEventBehavior final : PowerupRule<SpawnEntityOnGameplayEventConfig> {
    using PowerupRule::PowerupRule;
    void OnGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;
};

// At the powerup's place.
struct SpawnEntityOnOwnerGameplayEventBehavior final : PowerupRule<SpawnEntityOnOwnerGameplayEventConfig> {
    using PowerupRule::PowerupRule;
    void OnOwnerGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;
};

// At the owner's place.
struct SpawnEntityOnOwnerSlammedBehavior final : PowerupRule<SpawnEntityOnOwnerSlammedConfig> {
    using PowerupRule::PowerupRule;
    void OnOwnerGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;
};

// Gives the powerup its velocity in the frame after its creation, when an auto-aim has had its turn.
class ThrowBehavior final : public PowerupRule<ThrowConfig> {
public:
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;

private:
    Vector2D GetThrowDirection(int offset) const;
    Vector2D GetThrowVelocity(Vector2D direction, Vector2D ownerVelocity) const;
};

struct GiveOwnerInventoryOnSpawnBehavior final : PowerupRule<GiveOwnerInventoryOnSpawnConfig> {
    using PowerupRule::PowerupRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

}  // namespace Vantrell::Qelm
