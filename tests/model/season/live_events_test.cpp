/*
 * Checks how live events are read from JSON, when they are active and how their remaining time is
 * counted.
 */
#include "model/season/live_events.h"

#include <gtest/gtest.h>

#include "foundation/json/read_json.h"
#include "support/test_clock.h"

namespace Vantrell::Qelm::LiveEvents {

namespace {

TEST(LiveEvents, AreReadAsWhatTheyCarry) {
    const auto events = ReadJson<EventList>(R"([
        {"key":"double","startTime":100,"endTime":200,"tags":["PawToken2x"]},
        {"key":"try","animals":[{"animalId":1004,"powerupLoadout":[7001]}]},
        {"key":"none","animals":[]}])",
                                            "test");
    ASSERT_EQ(events.size(), 3u);
    // The type follows from the "animals" key: without it a plain event is made, while even an
    // empty list makes a tryout event.
    EXPECT_EQ(dynamic_cast<const AnimalTryoutEvent*>(events[0].get()), nullptr);
    EXPECT_TRUE(dynamic_cast<const AnimalTryoutEvent&>(*events[1]).IsAnimalIdOnTryout(1004));
    EXPECT_FALSE(dynamic_cast<const AnimalTryoutEvent&>(*events[2]).IsAnimalIdOnTryout(1004));

    EXPECT_TRUE(events[0]->IsActive(100));
    // Both ends of the period belong to it; only 201 is too late.
    EXPECT_TRUE(events[0]->IsActive(200));
    EXPECT_FALSE(events[0]->IsActive(201));
    EXPECT_TRUE(events[0]->HasTags({{Event::TagPawTokenDoubler}}));
    // Every tag asked for must be present, so one tag does not satisfy AllTags, and an empty
    // request is met by any event.
    EXPECT_FALSE(events[0]->HasTags(Event::AllTags));
    EXPECT_TRUE(events[1]->HasTags({}));
    EXPECT_TRUE(ReadJson<EventList>("null", "test").empty());
}

TEST(LiveEvents, CountTheSecondsOfWholeMonths) {
    TestClock clock;
    Event event;
    // Sixty days are 5,184,000,000 ms, too many for a 32-bit int, hence the int64_t. The extra 999
    // ms do not make up a second and are dropped.
    event.endTime = clock.UtcNow().UnixMilliseconds() + int64_t{60} * 86400 * 1000 + 999;
    EXPECT_EQ(event.TimeLeftInSeconds(), 60 * 86400);
    clock.Advance(TimeSpan::FromDays(61));
    // A day past the end gives 0, not a negative count.
    EXPECT_EQ(event.TimeLeftInSeconds(), 0);
}

}  // namespace

}  // namespace Vantrell::Qelm::LiveEvents
