/*
 * Tells how long a timed event still runs and which tags and animals it covers, by plain linear
 * searches.
 */
#include "model/season/live_events.h"

#include <algorithm>

#include "foundation/time/clock.h"

namespace Vantrell::Qelm::LiveEvents {

int64_t Event::TimeLeftInSeconds() const {
    const int64_t now = UnixNow();
    // Whole seconds, rounded down: 1999 ms left give 1, and 999 ms give 0 although IsActive still
    // holds.
    return endTime <= now ? 0 : (endTime - now) / 1000;
}

bool Event::HasTag(std::string_view tag) const { return std::find(tags.begin(), tags.end(), tag) != tags.end(); }

bool Event::HasTags(std::span<const std::string_view> tags) const {
    // An empty list of tags gives true.
    return std::all_of(tags.begin(), tags.end(), [&](std::string_view tag) { return HasTag(tag); });
}

bool AnimalTryoutEvent::IsAnimalIdOnTryout(int animalId) const {
    return std::any_of(animals.begin(), animals.end(),
                       [&](const TryoutAnimal& animal) { return animal.animalId == animalId; });
}

}  // namespace Vantrell::Qelm::LiveEvents
