/*
 * Decides by random draws when a bot presses its powerup, ability and special buttons. The use
 * behaviour handles what needs no aim; for aiming bots, the aim behaviour runs after it and sets
 * both direction and button for aimed attacks.
 */
#include "simulation/behaviors/ai/bot_actions.h"

#include "simulation/config/powerups/powerup_config.h"
#include "simulation/entities/bot_entity.h"
#include "simulation/input/aim.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

namespace {

namespace FixedMath = NOX::FixedMath;

// On average.
constexpr int FramesUntilUse = 100;
constexpr int FramesUntilAimedUse = 60;

constexpr Fixed HomeStretch = FixedMath::Create(50);
constexpr Fixed AimAboveTarget = FixedMath::Create(1, 4);

bool IsAimedAttack(const PowerupConfig* powerup) {
    return powerup && powerup->CanAim() && powerup->Type == PowerupType::ATTACK;
}

}  // namespace

void BotEntityPowerupUseBehavior::Think(QelmInput& input, int offset) {
    if (!IsActive()) return;
    if (const PowerupConfig* held = BotEntity::MyCurrentPowerup(offset, _session, _player)) {
        if (!_aimAttackPowerups || !IsAimedAttack(held)) input.Action = Draw(FramesUntilUse) == 1;
        // Close to the finish, a second draw replaces the first. At 20 units it is Draw(20)
        // instead of Draw(100), so use becomes about five times as likely. For an aiming bot's
        // aimed attack, the aim behaviour then replaces this result too.
        if (const Fixed distance = DistanceToFinish(offset); distance < HomeStretch) {
            const int units = FixedMath::ToInt(distance);
            input.Action = Draw(units == 0 ? 1 : units) == 1;
        }
    }
    input.AbilityButton = Draw(FramesUntilUse) == 10;
    if (_player.GetSpecialId() != 0) input.SpecialButton = Draw(FramesUntilUse) == 10;
}

void BotEntityPowerupAimBehavior::Think(QelmInput& input, int offset) {
    if (!IsActive() || !IsAimedAttack(BotEntity::MyCurrentPowerup(offset, _session, _player))) return;
    const PlayerEntity* target = BotEntity::GetClosestTarget(offset, _session, _player, false);
    Vector2D direction = target ? target->GetPosition(offset) - _player.GetPosition(offset) : Vector2D::Zero;
    direction.Normalize();
    // The lift is added after normalizing, so it raises the aim equally for near and far targets.
    direction.Y += AimAboveTarget;
    input.HasAim = true;
    input.Aim = SimulationExtensions::ToAimDirection(direction);
    input.Action = Draw(FramesUntilAimedUse) == 1;
}

}  // namespace Vantrell::Qelm
