// Behaviours that watch a runner and decide nothing: the count of what it did, for quests and the result screen, and
// the shaking of the local player's camera.
#pragma once

#include <vector>

#include "simulation/config/race_config.h"
#include "simulation/entities/player_entity.h"
#include "simulation/player_data/game_statistics.h"

namespace Vantrell::Qelm {

// A rollback doesn't take its counts back, so only an authority has it. What a powerup has spawned counts for that
// powerup.
class PlayerStatTrackerBehavior final : public RunnerBehavior {
public:
    PlayerStatTrackerBehavior(PlayerEntity& player, QelmSession& session);

    void FixedUpdate(int offset, bool inRewind) override;
    void OnUsePowerup(int offset, int id, PowerupIndex powerupIndex) override;
    void OnOwnerKilledPlayer(int offset, int killerId, PlayerEntity& otherPlayer) override;
    void OnBlock(int offset, int sourceId) override;
    void OnHit(int offset, int hitterId, const PowerupConfig* hitBy) override;
    void OnDeath(int offset, int killerId, int killerType, int respawnTimeOverride) override;

private:
    // A contact that lasts is reported in every frame. Each id counts once, until the occasion changes.
    class CountedIds {
    public:
        CountedIds() { _ids.reserve(8); }
        void BeginOccasion(int occasion);
        bool TryAdd(int id);

    private:
        int _occasion = 0;
        std::vector<int> _ids;
    };

    GameStatistics::PlayerStatistics& _stats;
    CountedIds _blockedIds;  // of one shield
    CountedIds _hitIds;      // the runners that hit with one type of powerup
};

// Trauma holds for a moment and then falls evenly.
class CameraShakeEntityBehavior final : public PlayerBehavior<EffectsConfig> {
public:
    using PlayerBehavior::PlayerBehavior;
    void PostFixedUpdate(int offset, bool inRewind) override;
};

}  // namespace Vantrell::Qelm
