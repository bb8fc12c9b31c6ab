/*
 * Checks which live events the event store still finds by tag, by animal and by type as the clock
 * passes their end.
 */
#include "model/season/events.h"

#include <gtest/gtest.h>

#include "foundation/json/read_json.h"
#include "foundation/time/clock.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

TEST(Events, CountWhileTheyLast) {
    FreshModel model;
    // The event "past" ended 1000 ms ago; the other two end exactly now, which still counts as
    // running.
    const int64_t now = UnixNow();
    const std::string end = std::to_string(now), started = std::to_string(now - 1000);
    Storage::Events->SetEvents(ReadJson<Qelm::LiveEvents::EventList>(
        R"([null, {"key":"past","tags":["PawToken2x"],"endTime":)" + started +
            R"(}, {"key":"double","tags":["PawToken2x"],"endTime":)" + end +
            R"(}, {"key":"try","animals":[{"animalId":1004}],"endTime":)" + end + "}]",
        "test"));
    using Qelm::LiveEvents::Event;
    // "past" carries the same tag and comes earlier in the list, so an ended event has to be
    // passed over, as does the null entry.
    EXPECT_EQ(Storage::Events->TryGetActiveEventWithTag({{Event::TagPawTokenDoubler}})->key, "double");
    EXPECT_EQ(Storage::Events->IsAnimalIdOnTryout(1004)->key, "try");
    EXPECT_EQ(Storage::Events->IsAnimalIdOnTryout(1005), nullptr);
    model.Clock.Advance(TimeSpan::FromMilliseconds(1));
    EXPECT_EQ(Storage::Events->TryGetActiveEventOfType<Event>(), nullptr);
}

}  // namespace

}  // namespace Vantrell::Game
