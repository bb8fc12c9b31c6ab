// The live events that the server announced. They begin and end by the clock alone.
#pragma once

#include <memory>

#include "foundation/time/clock.h"
#include "model/season/live_events.h"

namespace Vantrell::Game {

class Events {
public:
    using Event = Qelm::LiveEvents::Event;

    void SetEvents(Qelm::LiveEvents::EventList newEvents) {
        std::erase(newEvents, nullptr);
        AllEvents = std::move(newEvents);
    }

    // The first event that is active now and fits; null when there is none.
    template <class Kind>
    std::shared_ptr<const Kind> TryGetActiveEventOfType() const {
        return FindActive<Kind>([](const Kind&) { return true; });
    }
    std::shared_ptr<const Event> TryGetActiveEventWithTag(std::span<const std::string_view> tags) const {
        return FindActive<Event>([&](const Event& event) { return event.HasTags(tags); });
    }
    std::shared_ptr<const Qelm::LiveEvents::AnimalTryoutEvent> IsAnimalIdOnTryout(int animalId) const {
        using Qelm::LiveEvents::AnimalTryoutEvent;
        return FindActive<AnimalTryoutEvent>(
            [&](const AnimalTryoutEvent& event) { return event.IsAnimalIdOnTryout(animalId); });
    }

    Qelm::LiveEvents::EventList AllEvents;

private:
    template <class Kind>
    std::shared_ptr<const Kind> FindActive(auto&& fits) const {
        const int64_t now = UnixNow();
        for (const auto& event : AllEvents) {
            const auto kind = std::dynamic_pointer_cast<const Kind>(event);
            if (kind && kind->IsActive(now) && fits(*kind)) return kind;
        }
        return nullptr;
    }
};

}  // namespace Vantrell::Game
