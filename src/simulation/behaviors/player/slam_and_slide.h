// The two moves of the slam button: in the air it slams the runner down, on the ground it slides. Each creates a
// powerup that carries the move out; here is when they begin and what the runner touches meanwhile.
// A press in the frame of a landing starts both.
#pragma once

#include "simulation/config/avatar_config.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

// A slam lasts as long as its powerup lives. Meanwhile the runner looks for contacts with terrain only.
class PlayerSlamBehavior final : public PlayerBehavior<PlayerSlamConfig> {
public:
    using PlayerBehavior::PlayerBehavior;

    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void HandlePlayerInput(PlayerState& state, const QelmInput& input, int offset, bool inRewind) override;
    void FixedUpdate(int offset, bool inRewind) override;
    void PostFixedUpdate(int offset, bool inRewind) override;
    void Rewind(int frameBeforeRewind, int framesBack) override;
    void OnServerState(const EntityState& received, int frame, int offset) override;

    static bool CanSlam(const PlayerState& state, int currentFrame);

private:
    void Slam(const PlayerState& state, int offset);
    bool SlamActionExists(const PlayerState& state) const;
    void UpdateColliderLayer(const PlayerState& state);
};

// A slide lasts as long as its status effect. Meanwhile powerups meet a low, tilted capsule instead of the upright one.
class PlayerSlideBehavior final : public PlayerBehavior<PlayerSlideConfig> {
public:
    PlayerSlideBehavior(PlayerEntity& player, QelmSession& session, const PlayerSlideConfig& config);

    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void HandlePlayerInput(PlayerState& state, const QelmInput& input, int offset, bool inRewind) override;
    void FixedUpdate(int offset, bool inRewind) override;
    void Rewind(int frameBeforeRewind, int framesBack) override;
    void OnServerState(const EntityState& received, int frame, int offset) override;

private:
    bool IsRacing(const PlayerState& state) const;
    void UpdateSlideCollider(const PlayerState& state);

    NOX::NOXCollider& _slideCollider;
};

}  // namespace Vantrell::Qelm
