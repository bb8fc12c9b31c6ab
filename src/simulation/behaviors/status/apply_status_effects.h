// The behaviours through which powerups, abilities and passives hand status effects out. Each waits for one kind of
// moment and then applies its list; the last one takes effects back when its entity ends.
#pragma once

#include "simulation/behaviors/behavior.h"
#include "simulation/config/effects/status_effect_config.h"

namespace Vantrell::Qelm {

// Base of the triggers that share ApplyStatusEffectConfig: a derived struct overrides the hook for
// its moment and calls Apply from there.
class ApplyStatusEffectBehavior : public ConfiguredBehavior<ApplyStatusEffectConfig> {
public:
    using ConfiguredBehavior::ConfiguredBehavior;

protected:
    // Hands over the behavior's own entity even from the owner hooks, so the list never learns
    // which runner was killed or what was picked up.
    void Apply(int offset) { _config.StatusEffects.Apply(_entity, offset); }
};

// Acts during setup, so it doesn't wait for a frame update.
struct ApplyStatusEffectOnSpawnBehavior final : ApplyStatusEffectBehavior {
    using ApplyStatusEffectBehavior::ApplyStatusEffectBehavior;
    void SetupBehavior(int offset) override { Apply(offset); }
};

// There is no guard against repeats: the list is applied again in every call, in a rewind too.
struct ApplyStatusEffectEachFrameBehavior final : ApplyStatusEffectBehavior {
    using ApplyStatusEffectBehavior::ApplyStatusEffectBehavior;
    void FixedUpdate(int offset, bool) override { Apply(offset); }
};

// Other flags may be set beside OnHit. One call applies the list once, however many flags it
// carries.
struct ApplyStatusEffectOnHitBehavior final : ApplyStatusEffectBehavior {
    using ApplyStatusEffectBehavior::ApplyStatusEffectBehavior;
    void OnGameplayEvent(GameplayEvents events, int offset, const EventParameter&) override {
        if (HasAny(events, GameplayEvents::OnHit)) Apply(offset);
    }
};

struct ApplyStatusEffectOnKillBehavior final : ApplyStatusEffectBehavior {
    using ApplyStatusEffectBehavior::ApplyStatusEffectBehavior;
    void OnKill(int killedEntityId, int offset) override;  // not for its own end
};

// Reacts to any runner that the owner kills; the victim is ignored.
struct ApplyStatusEffectOnOwnerKillBehavior final : ApplyStatusEffectBehavior {
    using ApplyStatusEffectBehavior::ApplyStatusEffectBehavior;
    void OnOwnerKilledPlayer(int offset, int, PlayerEntity&) override { Apply(offset); }
};

// The id of the powerup is ignored, so each pickup of the owner counts alike.
struct ApplyStatusEffectOnOwnerPickupBehavior final : ApplyStatusEffectBehavior {
    using ApplyStatusEffectBehavior::ApplyStatusEffectBehavior;
    void OnOwnerGetPowerup(int offset, int) override { Apply(offset); }
};

struct ApplyStatusEffectOnOwnerRespawnBehavior final : ApplyStatusEffectBehavior {
    using ApplyStatusEffectBehavior::ApplyStatusEffectBehavior;
    void OnOwnerRespawn(int offset) override { Apply(offset); }
};

struct ApplyStatusEffectOnFrameBehavior final : ConfiguredBehavior<ApplyStatusEffectOnFrameConfig> {
    using ConfiguredBehavior::ConfiguredBehavior;
    void FixedUpdate(int offset, bool) override {
        // The test is for equality, so the list is applied at one age only: with Frame 30, not at
        // 29 or 31. An entity that ends before that never applies it.
        if (GetFramesAlive() == _config.Frame) _config.StatusEffects.Apply(_entity, offset);
    }
};

// Each pair that fits the event applies its own list.
struct ApplyStatusEffectOnGameplayEventBehavior final : ConfiguredBehavior<ApplyStatusEffectOnGameplayEventConfig> {
    using ConfiguredBehavior::ConfiguredBehavior;
    void OnGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;
};

// Listens to the owner's events instead of the entity's own, but the effects still start from this
// entity.
struct ApplyStatusEffectOnOwnerGameplayEventBehavior final
    : ConfiguredBehavior<ApplyStatusEffectOnOwnerGameplayEventConfig> {
    using ConfiguredBehavior::ConfiguredBehavior;
    void OnOwnerGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;
};

// Brings its own target and list, and nothing links it to the behaviors above. When it is meant to
// undo one of them, the two configs must be kept in step.
struct RemoveStatusEffectOnDestroyBehavior final : ConfiguredBehavior<RemoveStatusEffectOnDestroyConfig> {
    using ConfiguredBehavior::ConfiguredBehavior;
    void OnDeath(int offset, int killerId, int killerType, int respawnTimeOverride) override;
};

}  // namespace Vantrell::Qelm
