/*
 * Chooses a bot's movement: jumping at obstacles, climbing, dodging powerups, and following the
 * track's breadcrumbs and volumes. Each behaviour reads the player's state or the entities around
 * it and writes buttons into the shared input. The jump behaviour lays down a first choice,
 * evasion may add to it, breadcrumbs may replace it, and the volume hints have the final word.
 * Many decisions rest on draws from the shared random stream, so a change in when a draw happens
 * also changes what other bots do.
 */
#include "simulation/behaviors/ai/bot_moves.h"

#include <algorithm>

#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/bot_entity.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

namespace FixedMath = NOX::FixedMath;

constexpr Vector2D LookAhead{3, 0};
constexpr int FramesBetweenLeaps = 10;
constexpr int FramesBetweenEvasions = 10;
constexpr int FramesOfBeingTargeted = 2;
constexpr Fixed NoFinishLineBreadcrumbReadingDistance = FixedMath::Create(20);

bool IsObstacle(const NOX::RayCastQuery* hit) {
    const bool isUnknownTerrain = hit->EntityHitType == EntityType::Terrain && !hit->Terrain;
    // For a unit normal, Y is 1 on flat ground and 0 at a wall, so anything steeper than 60
    // degrees counts, and so does a ceiling.
    return !isUnknownTerrain && hit->Normal.Y < FixedMath::Half;
}

// Its owner doesn't matter, and neither does how far behind a resting one lies.
bool IsThreat(Vector2D fromBot, Vector2D velocity) {
    if (FixedMath::Abs(fromBot.Y) >= FixedMath::Create(2)) return false;
    if (velocity.Magnitude() < FixedMath::One) return fromBot.X < FixedMath::Create(5);
    // Something 6 ahead is a threat if it moves back towards the bot, but not if it moves away.
    // From behind, the limit is 3, so at 6 behind it is ignored for now.
    const bool comesFromAhead = velocity.X < 0 && fromBot.X > 0 && fromBot.X < FixedMath::Create(8);
    const bool comesFromBehind = velocity.X > 0 && fromBot.X < 0 && fromBot.X > FixedMath::Create(-3);
    return comesFromAhead || comesFromBehind;
}

bool Protects(const PowerupConfig* powerup) { return powerup && powerup->IsProtection; }

}  // namespace

void BotEntityJumpBehavior::Think(QelmInput& input, int offset) {
    if (!IsActive() || !HasLeftTheStart()) return;
    const PlayerState& state = _player.GetPlayerState(offset);
    const int frame = _session.GetFrameCounter();
    if (state.ClimbState.IsLatched) {
        // Jump is down for one frame in ten and up for the other nine, which makes each leap a new
        // press.
        input.Jump = frame % FramesBetweenLeaps == 1;
    } else if (!state.WallInFront && frame % _jumpTraceFrequency == 0) {
        input.Jump |= WantsToJumpAtObstacle(state);
    } else if (state.BodyState.Velocity.X < FixedMath::Half || (state.WallInFront && state.GroundUnder)) {
        // In the corner at a wall's foot, the contacts can leave a runner some speed although it gets nowhere.
        input.Jump = Draw(4) == 0;
    }
}

bool BotEntityJumpBehavior::WantsToJumpAtObstacle(const PlayerState& state) const {
    if (state.JumpState.HasDoubleJumped) return false;
    const Vector2D from = state.BodyState.Position;
    const Vector2D to = from + LookAhead;
    if (!state.JumpState.HasJumped) {
        return std::ranges::any_of(_player.RaycastAllBodies(from, to, NOX::NOXLayer::HitTerrain), IsObstacle);
    }
    // In the air, the second jump is kept until the bot is clearly falling.
    const bool falls = !state.GroundUnder && state.BodyState.Velocity.Y <= -FixedMath::Half;
    // The draw comes last, so it happens only when the bot falls towards something. Moving it
    // forward would use up random numbers in other frames and shift the results of all bots.
    return falls && _player.RaycastAllBodiesFast(from, to, NOX::NOXLayer::HitTerrain, false) && Draw(16) == 0;
}

void BotEntityEvasiveManoeuvres::Think(QelmInput& input, int offset) {
    const int frame = _session.GetFrameCounter();
    if (!IsActive() || frame < _player.BotState.EvasiveFrame) return;
    // Being targeted is only answered with protection; if there is none, the bot doesn't jump for
    // it.
    if (frame - _player.GetPlayerState(offset).TargetFrame <= FramesOfBeingTargeted) TryProtect(input, offset);
    if (SeesThreat(offset) && !TryProtect(input, offset)) {
        input.Jump = true;
        // Only a jump starts the pause: after one at frame 300, the bot doesn't evade again before
        // 310. Protection leaves the next frame free to react.
        _player.BotState.EvasiveFrame = frame + FramesBetweenEvasions;
    }
}

bool BotEntityEvasiveManoeuvres::SeesThreat(int offset) const {
    const Vector2D position = _player.GetPosition(offset);
    return std::ranges::any_of(_session.GetAllEntities(), [&](const Entity* entity) {
        return EntityType::IsPowerupType(entity->GetEntityType()) && entity->GetBody() &&
               IsThreat(entity->GetPosition(offset) - position, entity->GetVelocity(offset));
    });
}

// A held powerup is used before the ability. False means that neither protects and no button was
// touched, so the caller has to jump instead.
bool BotEntityEvasiveManoeuvres::TryProtect(QelmInput& input, int offset) const {
    if (Protects(BotEntity::MyCurrentPowerup(offset, _session, _player))) {
        input.Action = true;
    } else if (Protects(_session.GetConfig().TryGetPowerup(_player.GetAbilityId()))) {
        input.AbilityButton = true;
    } else {
        return false;
    }
    return true;
}

void BotEntityBreadcrumbBehavior::Think(QelmInput& input, int offset) {
    if (!IsActive() || !HasLeftTheStart() || DistanceToFinish(offset) < NoFinishLineBreadcrumbReadingDistance) return;
    const Breadcrumb* crumb = _session.AI.CheckFromBreadcrumb(offset, _player);
    if (!crumb) return;
    bool& button = crumb->type == EBreadcrumb::JUMP ? input.Jump : input.SlamButton;
    // This assigns instead of adding, so on a jump breadcrumb an earlier wish to jump is dropped
    // unless the draw gives 1. The other button stays as it was.
    button = Draw(5) == 1;
}

void BotEntityAIVolumeBehavior::Think(QelmInput& input, int) {
    // The random stream doesn't reach 1.0, so both sides are cut to a third.
    const auto happens = [&](Fixed chance) { return (chance / 3).raw > Draw((FixedMath::One / 3).raw); };
    const BotFauxState& hints = _player.BotState;
    // The bans come before the chances, so JumpPerc can still press a jump that NoJump has just
    // released.
    if (hints.NoJump) input.Jump = false;
    if (hints.NoPowerup) input.Action = false;
    // Both chances are drawn each time, even at 0, where the comparison fails. A chance of one
    // half is cut to a sixth and compared with a draw up to a third, which keeps it one half.
    if (happens(hints.SlamPerc)) input.SlamButton = true;
    if (happens(hints.JumpPerc)) input.Jump = true;
}

}  // namespace Vantrell::Qelm
