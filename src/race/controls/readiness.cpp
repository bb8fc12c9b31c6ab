/*
 * Works out from the session's state how near a stick or a passive is to being usable. Each call
 * starts afresh and keeps nothing, so callers that want to notice a change compare readings
 * themselves. The cooldowns of special and passive share one calculation, in which time stands
 * still until the countdown ends.
 */
#include "race/controls/readiness.h"

#include <algorithm>

#include "simulation/config/powerups/powerup_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Game {

using namespace Qelm;

namespace {

// The first cooldown of a race has a length of its own, and begins with the start.
float ShareOfCooldown(const QelmSession& session, const std::optional<CooldownConfig>& cooldown, int endFrame) {
    if (!cooldown) return 1;
    const int start = session.GetCountdownFrames();
    // With a start at 90, a starting cooldown of 60 and a later one of 120, an end at 150 means
    // the first one: at frame 120, 30 of 60 frames are left and the share is 0.5.
    const int length = endFrame == start + cooldown->StartingCooldown ? cooldown->StartingCooldown : cooldown->Cooldown;
    const int left = endFrame - std::max(start, session.GetFrameCounter());
    return length > 0 ? std::clamp(1 - static_cast<float>(left) / length, 0.0f, 1.0f) : 1;
}

}  // namespace

Readiness Readiness::Of(const PlayerEntity& runner, ControlKind stick) {
    const QelmSession& session = runner.GetSession();
    const PlayerState& state = runner.GetPlayerState(0);
    const int frame = session.GetFrameCounter();
    Readiness readiness;
    if (stick == ControlKind::Powerup) {
        readiness.PowerupId = state.InventoryState.PowerupID;
    } else if (stick == ControlKind::Ability) {
        readiness.PowerupId = runner.GetAbilityId();
        readiness.Charge = std::min(NOX::FixedMath::ToFloat(Fixed::FromRaw(state.ChargeState.Charge)), 1.0f);
    } else if (const PowerupConfig* special = runner.GetSpecialConfig()) {
        const int end = state.SpecialState.EndCooldownFrame;
        readiness.PowerupId = special->Id;
        readiness.Charge = ShareOfCooldown(session, special->SpecialCooldownConfig, end);
        readiness.FramesLeft = std::max(end - std::max(session.GetCountdownFrames(), frame), 0);
    }
    // The named frame is itself still locked: with 200, use begins at 201.
    const bool isLocked = state.InventoryState.PowerupUseLockedUntilFrame >= frame;
    // Charge and frames are both tested, as a special without a cooldown config has a full charge
    // whatever its end frame.
    readiness.IsUsable = readiness.PowerupId != 0 && readiness.Charge == 1 && readiness.FramesLeft == 0 && !isLocked;
    return readiness;
}

float Readiness::OfPassive(const PlayerEntity& runner) {
    const QelmSession& session = runner.GetSession();
    const auto& ids = runner.PassivePowerups(0);
    const auto* passive = ids.empty() ? nullptr : session.TryGetPowerup<PassiveEntity>(ids[0]);
    const auto* state = passive ? passive->GetState<PassiveState>(0) : nullptr;
    if (!state || session.GetFrameCounter() < session.GetCountdownFrames()) return 0;
    return ShareOfCooldown(session, passive->GetPowerupConfig()->PassiveCooldownConfig, state->EndCooldownFrame);
}

}  // namespace Vantrell::Game
