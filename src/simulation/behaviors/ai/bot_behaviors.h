// How a bot plays. Its behaviours run after those of the runner and fill in the input for two frames later; each may
// overwrite what an earlier one chose, and the last one hands the input in.
// All bots draw from one random stream, so every draw counts, also one whose result is overwritten. Bots don't think
// when a frame is computed again: what they did then is in the input history.
#pragma once

#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

// Lets a runner drive itself from now on.
void GrantBotBehaviors(PlayerEntity& player, QelmSession& session, BotDifficultySetting difficulty);

class BotEntityBehavior : public RunnerBehavior {
public:
    using RunnerBehavior::RunnerBehavior;
    void FixedUpdate(int offset, bool inRewind) final;

protected:
    virtual void Think(QelmInput& input, int offset) = 0;

    bool IsActive() const;
    bool HasLeftTheStart() const;  // nobody jumps in the first two seconds
    Fixed DistanceToFinish(int offset) const;
    int Draw(int max) const;
};

}  // namespace Vantrell::Qelm
