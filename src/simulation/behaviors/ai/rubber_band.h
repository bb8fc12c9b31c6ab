// Keeps bots near the people in a race: one that is far ahead of somebody slows down, one that is far behind speeds up.
// The easier the bot, the more it is held back and the less it is helped.
// This changes the race itself, so clients and replays run it too, for bots whose inputs they only receive.
#pragma once

#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

class RubberBandEntityBehavior final : public RunnerBehavior {
public:
    // A change of speed, and the place from which on it applies, measured from a human runner.
    struct Pull {
        Fixed factor;
        Fixed xPositionOffset;
    };

    RubberBandEntityBehavior(PlayerEntity& player, QelmSession& session, BotDifficultySetting difficulty);
    void FixedUpdate(int offset, bool inRewind) override;

private:
    void ChangeSpeed(Fixed factor);

    Pull _brake;
    Pull _accelerate;
};

}  // namespace Vantrell::Qelm
