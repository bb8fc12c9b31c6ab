/*
 * Checks time windows that a server sends in its own time and that are judged by the local clock.
 * SetReceivedTime compares the moment of sending with the current time and moves the window by the
 * difference, so it has to follow reading and come before the questions. The fixture's clock lets
 * each test choose the current millisecond.
 */
#include "foundation/time/time_window.h"

#include <gtest/gtest.h>

#include "foundation/json/read_json.h"
#include "support/test_clock.h"

namespace Vantrell::Utils {

namespace {

class TimeWindowTest : public testing::Test {
protected:
    void SetNow(int64_t millis) { _clock.Set(DateTime::FromUnixMilliseconds(millis)); }

    // Our clock is four seconds ahead of the server's.
    TimeWindow Received() {
        TimeWindow window = ReadJson<TimeWindow>(
            R"({"startTimeMillisUtc": 1010000, "endTimeMillisUtc": 1070000, "sentTimeMillisUtc": 1000000})", "epw");
        // The clock must be set before SetReceivedTime reads it: 1,004,000 less the sent 1,000,000
        // moves the start from 1,010,000 to 1,014,000 and the end to 1,074,000.
        SetNow(1'004'000);
        window.SetReceivedTime();
        return window;
    }

private:
    TestClock _clock;
};

TEST_F(TimeWindowTest, OpensAndClosesByTheServersClock) {
    const TimeWindow window = Received();
    EXPECT_EQ(window.GetStartTimeMillisUtc(), 1'014'000);
    EXPECT_EQ(window.GetTimeToEndSecondsUtc(), 70);
    EXPECT_EQ(window.GetTimeWindowDurationMillis(), 60'000);
    EXPECT_EQ(window.ToString(), "Start: 01/01/1970 00:16:54 +00:00, End: 01/01/1970 00:17:54 +00:00");

    struct Case {
        int64_t now;
        bool isActive, isFinished;
        int64_t secondsToStart;
    };
    // Both ends belong to the window: it is active at 1,074,000 and finished one millisecond
    // later. Seconds are cut towards zero, so 1,999 milliseconds before the start give 1 and 1,985
    // past it give -1.
    for (const Case& c :
         {Case{1'012'001, false, false, 1}, Case{1'014'000, true, false, 0}, Case{1'015'999, true, false, -1},
          Case{1'074'000, true, false, -60}, Case{1'074'001, false, true, -60}}) {
        SetNow(c.now);
        EXPECT_EQ(window.IsTimeWindowActive(), c.isActive) << c.now;
        EXPECT_EQ(window.IsTimeWindowFinished(), c.isFinished) << c.now;
        EXPECT_EQ(window.GetTimeToStartSecondsUtc(), c.secondsToStart) << c.now;
    }
}

TEST_F(TimeWindowTest, MovesOnToTheNextCycle) {
    TimeWindow window = Received();
    // The next window starts where the old one ended and lasts the given 7 days, whatever the old
    // length was.
    window.ShiftToNext(7);
    EXPECT_EQ(window.GetStartTimeMillisUtc(), 1'074'000);
    EXPECT_EQ(window.GetTimeWindowDurationMillis(), 604'800'000);
}

TEST_F(TimeWindowTest, TakesAnyNumberFromTheServer) {
    TimeWindow window = ReadJson<TimeWindow>(
        R"({"startTimeMillisUtc": -9223372036854775808, "endTimeMillisUtc": 9223372036854775807, "sentTimeMillisUtc": 0})",
        "epw");
    EXPECT_TRUE(window.IsTimeWindowActive());
    // The end already is the largest int64_t, so adding 7 days must not wrap round into a window
    // that looks open.
    window.ShiftToNext(7);
    EXPECT_FALSE(window.IsTimeWindowActive());
}

}  // namespace

}  // namespace Vantrell::Utils
