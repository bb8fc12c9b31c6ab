// What ends a powerup. Every end is a Kill: a "destroy" rule names no killer, a "die" rule names the powerup itself,
// whose own OnKill hooks then run first. Only the first kill of a frame counts, and the behaviours later in the list
// still get that frame's pass. The dead powerup stays, inert, for as long as a rollback can reach back.
#pragma once

#include "simulation/behaviors/powerups/powerup_rule.h"

namespace Vantrell::Qelm {

// Also what makes a killed powerup dead, so every type that can end has it, first in its list.
class PowerupLifeEntityBehavior final : public LifeEntityBehavior {
public:
    PowerupLifeEntityBehavior(PowerupEntity& powerup, QelmSession& session, const PowerupLifeEntityConfig& config)
        : LifeEntityBehavior(powerup, session, config.Lifetime), _powerup(powerup) {}

    void SetupBehavior(int offset) override;
    void PostFixedUpdate(int offset, bool inRewind) override;
    void OnDeath(int offset, int killerId, int killerType, int respawnTimeOverride) override;

private:
    PowerupEntity& _powerup;
};

template <class Config>
class EndRule : public PowerupRule<Config> {
public:
    using PowerupRule<Config>::PowerupRule;

protected:
    void Destroy(int offset) { End(offset, -1, 0); }
    void Die(int offset, int respawnTime = 0) { End(offset, this->_entity.GetId(), respawnTime); }

private:
    void End(int offset, int killerId, int respawnTime) {
        this->_entity.Kill(offset, killerId, this->_entity.GetEntityType(), respawnTime);
    }
};

struct DestroyOnGameplayEventBehavior final : EndRule<DestroyOnGameplayEventConfig> {
    using EndRule::EndRule;
    void OnGameplayEvent(GameplayEvents events, int offset, const EventParameter&) override {
        if (HasAll(_config.Events, events)) Destroy(offset);
    }
};

struct DestroyOnOwnerGameplayEventBehavior final : EndRule<DestroyOnOwnerGameplayEventConfig> {
    using EndRule::EndRule;
    void OnOwnerGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;
};

struct DestroyOnKillBehavior final : EndRule<DestroyOnKillConfig> {
    using EndRule::EndRule;
    void OnKill(int, int offset) override { Destroy(offset); }
};

struct DestroyOnTargetBehavior final : EndRule<DestroyOnTargetConfig> {
    using EndRule::EndRule;
    void FixedUpdate(int offset, bool) override {
        if (!TargetIds(offset).empty()) Destroy(offset);
    }
};

struct DieOnTargetBehavior final : EndRule<DieOnTargetConfig> {
    using EndRule::EndRule;
    void FixedUpdate(int offset, bool) override {
        if (!TargetIds(offset).empty()) Die(offset);
    }
};

struct DieOnOwnerTerrainContactBehavior final : EndRule<DieOnOwnerTerrainContactConfig> {
    using EndRule::EndRule;
    void FixedUpdate(int offset, bool inRewind) override;
};

struct DieWithOwnerBehavior final : PowerupRule<DieWithOwnerConfig> {
    using PowerupRule::PowerupRule;
    void OnOwnerKilled(int offset, int killerId, int killerType, int respawnTimeOverride) override {
        _entity.Kill(offset, killerId, killerType, respawnTimeOverride);
    }
};

// Puts a passive to rest. It needs a type whose snapshot is a PassiveState.
struct ApplyPassiveCooldownOnGameplayEventBehavior final : PowerupRule<ApplyPassiveCooldownOnGameplayEventConfig> {
    using PowerupRule::PowerupRule;
    void SetupBehavior(int offset) override;
    void OnOwnerGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;
};

}  // namespace Vantrell::Qelm
