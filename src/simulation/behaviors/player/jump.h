// One jump from the ground and one more in the air, each on a press of the button. A curve scales gravity over the
// frames after a jump and so shapes its arc, until something else takes the runner over. At a wall the button climbs.
#pragma once

#include "simulation/config/avatar_config.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

class PlayerJumpBehavior final : public PlayerBehavior<PlayerJumpConfig> {
public:
    using PlayerBehavior::PlayerBehavior;

    void FixedUpdate(int offset, bool inRewind) override;
    void OnGameplayEvent(GameplayEvents events, int offset, const EventParameter& parameter) override;

    static bool CanJump(const PlayerState& state, const PlayerJumpConfig& config, int currentFrame);
    static bool CanDoubleJump(const PlayerState& state, const PlayerJumpConfig& config);

private:
    void TryJump(PlayerState& state, int frame, int offset);
};

}  // namespace Vantrell::Qelm
