// When a bot uses its powerup, ability and special: at random moments, a powerup the sooner the nearer the finish is.
// A button that is down in one input and up in the next casts. Better bots aim their attacks at the nearest rival.
#pragma once

#include "simulation/behaviors/ai/bot_behaviors.h"

namespace Vantrell::Qelm {

class BotEntityPowerupUseBehavior final : public BotEntityBehavior {
public:
    // What a bot aims is left to the aim behaviour.
    BotEntityPowerupUseBehavior(PlayerEntity& player, QelmSession& session, bool aimAttackPowerups)
        : BotEntityBehavior(player, session), _aimAttackPowerups(aimAttackPowerups) {}

private:
    void Think(QelmInput& input, int offset) override;

    const bool _aimAttackPowerups;
};

class BotEntityPowerupAimBehavior final : public BotEntityBehavior {
public:
    using BotEntityBehavior::BotEntityBehavior;

private:
    void Think(QelmInput& input, int offset) override;
};

}  // namespace Vantrell::Qelm
