/*
 * Sets up a runner steered by behaviors instead of a person, and answers the questions such
 * behaviors ask: may the bot act, who is nearest, what does it hold. SetupEntity first sets up the
 * ordinary player and then grants the behaviors that suit the difficulty.
 */
#include "simulation/entities/bot_entity.h"

#include "simulation/behaviors/ai/bot_behaviors.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

BotEntity::BotEntity(QelmSession& session, int id, int frameCreated, BotDifficultySetting difficulty)
    : PlayerEntity(session, id, frameCreated), _difficultySetting(difficulty) {
    IsBot = true;
    ProcessedAIVolumes.reserve(session.GameplayEntities.size());
}

void BotEntity::SetupEntity(int offset, Vector2D position) {
    PlayerEntity::SetupEntity(offset, position);
    GrantBotBehaviors(*this, _session, _difficultySetting);
}

bool BotEntity::BotBehaviourActive(const QelmSession& session, const PlayerEntity& player, bool ignoreCountdown) {
    if (session.Onboarding) return false;
    // Acts early by the input delay: with a countdown of 150, frame 147 is refused (149 < 150) and
    // frame 148 passes.
    if (!ignoreCountdown && session.GetFrameCounter() + InputDelayBots < session.GetCountdownFrames()) return false;
    return !player.HasFinishedRace(0);
}

Fixed BotEntity::GetPlayerDistance(int offset, const PlayerEntity& p1, const PlayerEntity& p2) {
    return (p1.GetPosition(offset) - p2.GetPosition(offset)).Magnitude();
}

PlayerEntity* BotEntity::GetClosestTarget(int offset, const QelmSession& session, const PlayerEntity& player,
                                          bool targetFriends) {
    PlayerEntity* closest = nullptr;
    Fixed closestDistance;
    for (PlayerEntity* other : session.GetAllPlayers()) {
        // A player without a team has no friends, so two runners without teams remain targets for
        // each other.
        const bool isFriend = player.Team && player.Team == other->Team;
        if (other == &player || (isFriend && !targetFriends)) continue;
        const Fixed distance = GetPlayerDistance(offset, player, *other);
        // The first candidate is taken at any distance; on a tie the earlier one stays.
        if (!closest || distance < closestDistance) {
            closest = other;
            closestDistance = distance;
        }
    }
    return closest;
}

const PowerupConfig* BotEntity::MyCurrentPowerup(int offset, const QelmSession& session, const PlayerEntity& player) {
    // Null for an id without a record, and no warning is logged.
    return session.GetConfig().TryGetPowerup(player.GetPlayerState(offset).InventoryState.PowerupID);
}

}  // namespace Vantrell::Qelm
