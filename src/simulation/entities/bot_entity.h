// A runner that drives itself. It decides two frames ahead, so that its inputs take the road of everybody's.
#pragma once

#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

class BotEntity : public PlayerEntity {
public:
    static constexpr int InputDelayBots = 2;

    BotEntity(QelmSession& session, int id, int frameCreated, BotDifficultySetting difficulty);
    void SetupEntity(int offset, Vector2D position) override;
    BotDifficultySetting GetBotDifficulty() const { return _difficultySetting; }

    // Whether a bot may act: not in the tutorial, before the start or after its finish.
    static bool BotBehaviourActive(const QelmSession& session, const PlayerEntity& player, bool ignoreCountdown);
    static Fixed GetPlayerDistance(int offset, const PlayerEntity& p1, const PlayerEntity& p2);
    static PlayerEntity* GetClosestTarget(int offset, const QelmSession& session, const PlayerEntity& player,
                                          bool targetFriends);
    static const PowerupConfig* MyCurrentPowerup(int offset, const QelmSession& session, const PlayerEntity& player);

    std::vector<int> ProcessedAIVolumes;  // level objects that have already told it what to do

private:
    const BotDifficultySetting _difficultySetting;
};

}  // namespace Vantrell::Qelm
