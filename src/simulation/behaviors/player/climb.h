// A runner at a wall. Holding the jump button climbs and a press leaps upward; without it the runner hangs on for a
// moment and then slides down. Near the top it vaults: it is lifted over the ledge, and gets a push on the other side.
#pragma once

#include <optional>

#include "simulation/config/avatar_config.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

class PlayerClimbBehavior final : public PlayerBehavior<PlayerClimbConfig> {
public:
    using PlayerBehavior::PlayerBehavior;

    void SetupBehavior(int offset) override;
    void FixedUpdate(int offset, bool inRewind) override;
    void OnGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;

private:
    bool CanLatch(const PlayerState& state) const;
    bool CanLeap(const PlayerState& state, int frame) const;
    void Leap(PlayerState& state, int frame) const;
    void Climb(PlayerState& state, int frame) const;
    void HangOrSlide(PlayerState& state, int frame) const;
};

class PlayerVaultingBehavior final : public PlayerBehavior<PlayerVaultingConfig> {
public:
    using PlayerBehavior::PlayerBehavior;

    void FixedUpdate(int offset, bool inRewind) override;
    void OnGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;

private:
    std::optional<Fixed> FindLedge(const PlayerState& state) const;  // its height above the runner's feet
    bool IsLedgeBlocked(Vector2D worldContact) const;
    bool IsCeilingLedge(Vector2D worldContact) const;
    bool WantsToVault(const PlayerState& state, int frame) const;
    void Vault(PlayerState& state, Fixed ledgeHeight, int frame) const;
};

}  // namespace Vantrell::Qelm
