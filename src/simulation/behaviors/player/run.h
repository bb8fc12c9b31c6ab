// A runner runs by itself: it speeds up through five gears, and what lies above its top speed wears off. Slopes are the
// physics world's matter; whoever moves downward counts as running downhill. After the finish it coasts to a stop.
#pragma once

#include "simulation/config/avatar_config.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

class PlayerRunEntityBehavior final : public PlayerBehavior<PlayerRunBehaviorConfig> {
public:
    using PlayerBehavior::PlayerBehavior;

    void PostFixedUpdate(int offset, bool inRewind) override;

private:
    Fixed GetMaxSpeed() const;  // on level ground
    void UpdateRunVelocity(PlayerState& state, int offset) const;
    Fixed Acceleration(const PlayerState& state, int offset) const;
    Fixed GearAcceleration(Fixed speed, int offset) const;
    Fixed Braked(Fixed speed, Fixed topSpeed, bool isDownhill) const;
};

class PlayerFinishedRaceEntityBehavior final : public RunnerBehavior {
public:
    using RunnerBehavior::RunnerBehavior;
    void PostFixedUpdate(int offset, bool inRewind) override;
};

}  // namespace Vantrell::Qelm
