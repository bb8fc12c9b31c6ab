// The marker over a runner's head: the player's own always has one, the others only in a race of teams. It comes
// during the countdown, makes way for what its runner says, and goes at the finish.
#pragma once

#include "race/effects/player_vfx.h"

namespace Vantrell::Game {

class PlayerIndicator final : public PlayerVfx {
public:
    static const ObjectType<PlayerIndicator> Type;

    static bool IsMarked(const Qelm::PlayerEntity& runner);

private:
    void UpdateEffect(const Qelm::PlayerState& state, int frame) override;
    bool ShouldShow() const;
    void FollowHead(float share);

    std::array<Ref<SceneObject>, 3> _markers;  // by side; inactive at first
    int _countdownTurnOnTime = 90;             // frames before the start
    float _heightOverHead = 2.2f;
};

}  // namespace Vantrell::Game
