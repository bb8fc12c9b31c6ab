// Whether a gameplay event is one of those that a configuration names. Every event carries a single flag.
#pragma once

#include "simulation/behaviors/behavior.h"

namespace Vantrell::Qelm {

// A terrain contact must also lie on the given sides, if it tells its side.
inline bool EventMatches(GameplayEvents wanted, TerrainContacts sides, GameplayEvents event,
                         const EventParameter& parameter) {
    if (!HasAll(wanted, event)) return false;
    const TerrainContacts* touched = std::get_if<TerrainContacts>(&parameter);
    return !HasAny(event, GameplayEvents::TerrainContact) || !touched || HasAll(sides, *touched);
}

// The filter counts only when the events hold OnHit. A filter below 1 and an event without a number always pass.
inline bool PassesHitFilter(int hitFilter, GameplayEvents events, const EventParameter& parameter) {
    const int* number = std::get_if<int>(&parameter);
    return !HasAny(events, GameplayEvents::OnHit) || hitFilter < 1 || !number || *number == hitFilter;
}

}  // namespace Vantrell::Qelm
