// A runner's three actions: the powerup that it holds, its animal's ability, and its special. Letting go of the button
// asks for a cast; the powerup's cast time later it is created, with the aim that the player held last. The three share
// one cast, and a cast that was asked for happens even if the runner dies meanwhile.
#pragma once

#include "simulation/config/avatar_config.h"
#include "simulation/config/powerups/cooldown_config.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

class PlayerCastBehavior : public RunnerBehavior {
protected:
    PlayerCastBehavior(PlayerEntity& player, QelmSession& session, PowerupIndex slot)
        : RunnerBehavior(player, session), _slot(slot) {}

    bool IsFreeToCast(const PlayerState& state) const;
    void RequestCast(PlayerState& state, int type) const;  // a type that the configuration lacks is not cast
    bool IsCastDue(const PlayerState& state) const;
    void Cast(const PlayerState& state, int type, int offset, bool inRewind);

private:
    const PowerupIndex _slot;
};

// It also tells the runner's living powerups what becomes of their owner.
class PlayerPowerupEntityBehavior final : public PlayerCastBehavior {
public:
    PlayerPowerupEntityBehavior(PlayerEntity& player, QelmSession& session)
        : PlayerCastBehavior(player, session, PowerupIndex::Powerup) {}

    void HandlePlayerInput(PlayerState& state, const QelmInput& input, int offset, bool inRewind) override;
    void FixedUpdate(int offset, bool inRewind) override;
    void OnDeath(int offset, int killerId, int killerType, int respawnTimeOverride) override;
    void OnUsePowerup(int offset, int id, PowerupIndex powerupIndex) override;
    void OnShieldEnded(int offset) override;

private:
    void TellActivePowerups(std::string_view occasion, int offset, auto tell);
};

// An ability costs a full charge.
class PlayerAbilityEntityBehavior final : public PlayerCastBehavior {
public:
    PlayerAbilityEntityBehavior(PlayerEntity& player, QelmSession& session)
        : PlayerCastBehavior(player, session, PowerupIndex::Ability) {}

    void HandlePlayerInput(PlayerState& state, const QelmInput& input, int offset, bool inRewind) override;
    void FixedUpdate(int offset, bool inRewind) override;
};

// A special has a cooldown, and a first one from the start of the race.
class PlayerSpecialEntityBehavior final : public PlayerCastBehavior {
public:
    PlayerSpecialEntityBehavior(PlayerEntity& player, QelmSession& session);

    void SetupBehavior(int offset) override;
    void HandlePlayerInput(PlayerState& state, const QelmInput& input, int offset, bool inRewind) override;
    void FixedUpdate(int offset, bool inRewind) override;

private:
    CooldownConfig _cooldown;
};

// Charge comes with time,
class PlayerAbilityPassiveChargeBehavior final : public PlayerBehavior<AbilityChargeConfig> {
public:
    using PlayerBehavior::PlayerBehavior;
    void FixedUpdate(int offset, bool inRewind) override;
};

// and with kills and blocks.
class PlayerAbilityActiveChargeBehavior final : public RunnerBehavior {
public:
    using RunnerBehavior::RunnerBehavior;
    void OnOwnerKilledPlayer(int offset, int killerId, PlayerEntity& otherPlayer) override;
    void OnBlock(int offset, int sourceId) override;
};

}  // namespace Vantrell::Qelm
