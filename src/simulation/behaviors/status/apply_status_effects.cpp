/*
 * Holds the triggers that have to test something before they apply their effects, and the one that
 * removes effects on death. The two event triggers check their delay first and then test each
 * configured pair by itself, so one event can apply several lists.
 */
#include "simulation/behaviors/status/apply_status_effects.h"

#include "simulation/behaviors/event_match.h"
#include "simulation/behaviors/status/status_effects.h"
#include "simulation/entities/entity.h"

namespace Vantrell::Qelm {

void ApplyStatusEffectOnKillBehavior::OnKill(int killedEntityId, int offset) {
    if (killedEntityId != _entity.GetId()) Apply(offset);
}

// Here the hit filter counts when the pair names hits, whatever the event; for the owner, when the event is a hit.
void ApplyStatusEffectOnGameplayEventBehavior::OnGameplayEvent(GameplayEvents events, int offset,
                                                               const EventParameter& parameter) {
    // An event that comes before the delay has passed is dropped, not kept for later.
    if (GetAdjustedFramesAlive(_config.Delay) < 0) return;
    for (const auto& pair : _config.Events) {
        if (!HasAll(pair.Events, events)) continue;
        if (!PassesHitFilter(pair.HitFilter, pair.Events, parameter)) continue;
        pair.StatusEffects.Apply(_entity, offset);
    }
}

void ApplyStatusEffectOnOwnerGameplayEventBehavior::OnOwnerGameplayEvent(GameplayEvents events, int offset,
                                                                         const EventParameter& parameter) {
    if (GetAdjustedFramesAlive(_config.Delay) < 0) return;
    for (const auto& pair : _config.Events) {
        // Unlike the test for the entity's own events, this one also takes the pair's Contacts
        // into account.
        if (!EventMatches(pair.Events, pair.Contacts, events, parameter)) continue;
        if (!PassesHitFilter(pair.HitFilter, events, parameter)) continue;
        pair.StatusEffects.Apply(_entity, offset);
    }
}

void RemoveStatusEffectOnDestroyBehavior::OnDeath(int offset, int, int, int) {
    // The killer and the respawn time play no part, so any death removes the list.
    RemoveStatusEffects(_entity, _config.Target, _config.StatusEffects, offset);
}

}  // namespace Vantrell::Qelm
