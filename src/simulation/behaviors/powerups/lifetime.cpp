/*
 * Writes the frame numbers that end a powerup or rest a passive. Setup fixes LifeEnd from the
 * creation frame, the post update hands the life state to UpdateLifetime, and OnDeath replaces
 * LifeEnd and sets the frame of removal. The other rules only decide when to end the powerup or
 * start a cooldown.
 */
#include "simulation/behaviors/powerups/lifetime.h"

#include "simulation/behaviors/event_match.h"
#include "simulation/behaviors/filters.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

void PowerupLifeEntityBehavior::SetupBehavior(int offset) {
    // Without a positive Lifetime no LifeEnd is written. Otherwise it counts from creation: made
    // in frame 100 with a Lifetime of 90, the end before capping is 190.
    if (Lifetime <= 0) return;
    const int created = _entity.GetFrameCreated();
    _powerup.GetPowerupState(offset).LifeState.LifeEnd = CapFrame(created + Lifetime, created);
}

void PowerupLifeEntityBehavior::PostFixedUpdate(int offset, bool) {
    UpdateLifetime(_powerup.GetPowerupState(offset).LifeState, offset);
}

void PowerupLifeEntityBehavior::OnDeath(int offset, int, int, int) {
    PowerupState& state = _powerup.GetPowerupState(offset);
    state.LifeState.Died = true;
    state.LifeState.LifeEnd = _session.GetFrameCounter();
    state.DestroyFrame = _session.GetFrameCounter() + PowerupEntity::FramesFromDeathToRemoval;
}

void DestroyOnOwnerGameplayEventBehavior::OnOwnerGameplayEvent(GameplayEvents events, int offset,
                                                               const EventParameter& parameter) {
    if (EventMatches(_config.Events, _config.Contacts, events, parameter)) Destroy(offset);
}

void DieOnOwnerTerrainContactBehavior::FixedUpdate(int offset, bool) {
    if (GetAdjustedFramesAlive(_config.Delay) < 0) return;
    if (SimulationExtensions::CheckTerrainContact(_config.Contacts, Owner().GetPlayerState(offset)))
        Die(offset, Settings().RespawnTime);
}

void ApplyPassiveCooldownOnGameplayEventBehavior::SetupBehavior(int offset) {
    if (_entity.GetState<PassiveState>(offset)) return;
    Core::Log::Loggers::Engine.Error(
        "ApplyPassiveCooldownOnGameplayEventBehavior on the {0} requires a PassiveState to work with.\nSwitch the "
        "State Type to PassiveState under the Technical foldout in the ActionGenerator and regenerate.",
        Settings().name);
}

void ApplyPassiveCooldownOnGameplayEventBehavior::OnOwnerGameplayEvent(GameplayEvents events, int offset,
                                                                       const EventParameter&) {
    if (!HasAll(_config.Events, events) || GetAdjustedFramesAlive(_config.Delay) < 0) return;
    // SetupBehavior only reports a wrong state type, so the null test is still needed here.
    if (PassiveState* state = _entity.GetState<PassiveState>(offset)) {
        const int now = _session.GetFrameCounter();
        // Without a PassiveCooldownConfig the default CooldownConfig counts. Each accepted event
        // writes the end anew: with a Cooldown of 60, an event in frame 100 gives 160, and another
        // in frame 130 moves it to 190.
        state->EndCooldownFrame =
            CapFrame(now + Settings().PassiveCooldownConfig.value_or(CooldownConfig()).Cooldown, now);
    }
}

}  // namespace Vantrell::Qelm
