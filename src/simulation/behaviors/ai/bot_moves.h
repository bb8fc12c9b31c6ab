// When a bot jumps and slams: at what it sees ahead, away from powerups, where people did, and where the track tells
// it to. It sees walls and steep slopes, but no gaps.
#pragma once

#include "simulation/behaviors/ai/bot_behaviors.h"

namespace Vantrell::Qelm {

class BotEntityJumpBehavior final : public BotEntityBehavior {
public:
    BotEntityJumpBehavior(PlayerEntity& player, QelmSession& session, int jumpTraceFrequency)
        : BotEntityBehavior(player, session), _jumpTraceFrequency(jumpTraceFrequency) {}

private:
    void Think(QelmInput& input, int offset) override;
    bool WantsToJumpAtObstacle(const PlayerState& state) const;

    const int _jumpTraceFrequency;  // frames from one look ahead to the next
};

class BotEntityEvasiveManoeuvres final : public BotEntityBehavior {
public:
    using BotEntityBehavior::BotEntityBehavior;

private:
    void Think(QelmInput& input, int offset) override;
    bool SeesThreat(int offset) const;
    bool TryProtect(QelmInput& input, int offset) const;
};

class BotEntityBreadcrumbBehavior final : public BotEntityBehavior {
public:
    using BotEntityBehavior::BotEntityBehavior;

private:
    void Think(QelmInput& input, int offset) override;
};

class BotEntityAIVolumeBehavior final : public BotEntityBehavior {
public:
    using BotEntityBehavior::BotEntityBehavior;

private:
    void Think(QelmInput& input, int offset) override;
};

}  // namespace Vantrell::Qelm
