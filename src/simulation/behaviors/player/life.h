// What stops a runner. A killed one hangs where it died, comes back there, and is safe for a while. Powerups kill, and
// so does a splat: losing too much speed within one frame.
#pragma once

#include "simulation/config/avatar_config.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

// Opens the windows of a runner's control state, from this frame on.
struct PlayerPhysicalEntityBehavior {
    static void Float(PlayerState& state, int frames, int currentFrame);  // no gravity
    static void Stop(PlayerState& state, int frames, int currentFrame);   // no speed
    static void Brake(PlayerState& state, int frames, int currentFrame);  // friction
};

// Takes gravity from a runner that floats, or whose velocity is frozen.
class PlayerFallEntityBehavior final : public RunnerBehavior {
public:
    using RunnerBehavior::RunnerBehavior;
    void PostFixedUpdate(int offset, bool inRewind) override;
};

class PlayerLifeEntityBehavior final : public LifeEntityBehavior {
public:
    PlayerLifeEntityBehavior(PlayerEntity& player, QelmSession& session);

    void OnDeath(int offset, int killerId, int killerType, int respawnTimeOverride) override;
    void FixedUpdate(int offset, bool inRewind) override;
    void OnRespawn(int offset) override;

    static int64_t InvulnerableTime(const AvatarConfig& animal);  // frames after a respawn

private:
    PlayerEntity& _player;
};

class PlayerSplatEntityBehavior final : public PlayerBehavior<AvatarConfig> {
public:
    using PlayerBehavior::PlayerBehavior;

    void PreFixedUpdate(int offset, bool inRewind, Fixed physicsStep, const QelmConfig& config) override;
    void PostFixedUpdate(int offset, bool inRewind) override;
    void OnRespawn(int offset) override;

    static bool ShouldSplat(Vector2D currentVelocity, Vector2D previousVelocity, Vector2D splatThreshold);
};

// Notes what the runner has blocked last.
class PlayerShieldEntityBehavior final : public RunnerBehavior {
public:
    using RunnerBehavior::RunnerBehavior;
    void OnBlock(int offset, int sourceId) override;
};

// Holds a stunned runner still. Only a server stuns.
class StunBehavior final : public RunnerBehavior {
public:
    using RunnerBehavior::RunnerBehavior;
    void FixedUpdate(int offset, bool inRewind) override;
};

}  // namespace Vantrell::Qelm
