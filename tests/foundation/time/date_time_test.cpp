/*
 * Checks dates, durations and the clocks that tell them. DateTime counts ticks of 100 nanoseconds
 * from the start of year 1, and arithmetic on it and on TimeSpan stops at the ends of the range
 * instead of overflowing. Code asks Current<Clock>() for the time, which a TestClock replaces
 * while it lives; the time zone test changes the process's environment and has to put it back.
 */
#include "foundation/time/date_time.h"

#include <cstdlib>
#include <ctime>
#include <gmock/gmock.h>

#include "foundation/format.h"
#include "support/test_clock.h"

namespace Vantrell {

namespace {

using testing::Optional;

TEST(DateTime, FollowsTheCalendar) {
    struct Case {
        DateTime time;
        int64_t ticks;
        int64_t unixMilliseconds;
        const char* iso;
    };
    // March 1900 shows whether the missing leap day of that year is respected, and February 2024
    // has one. The fraction drops its trailing zeros, so 250 milliseconds read ".25". The last
    // tick of 9999 is cut to whole milliseconds, not rounded into the next year.
    const Case cases[] = {
        {DateTime::MinValue, 0, -62135596800000, "0001-01-01T00:00:00Z"},
        {DateTime(1900, 3, 1), 599317056000000000, -2203891200000, "1900-03-01T00:00:00Z"},
        {DateTime::UnixEpoch, 621355968000000000, 0, "1970-01-01T00:00:00Z"},
        {DateTime(2024, 2, 29, 18, 30, 5, 250), 638448282052500000, 1709231405250, "2024-02-29T18:30:05.25Z"},
        {DateTime::MaxValue, 3155378975999999999, 253402300799999, "9999-12-31T23:59:59.9999999Z"},
    };
    for (const Case& c : cases) {
        EXPECT_EQ(c.time.Ticks(), c.ticks) << c.iso;
        EXPECT_EQ(c.time.UnixMilliseconds(), c.unixMilliseconds) << c.iso;
        EXPECT_EQ(c.time.ToIso(), c.iso);
        EXPECT_THAT(DateTime::Parse(c.iso), Optional(c.time));
    }
    // Times before 1970 must round towards the past, or this would fall on the wrong side of
    // midnight.
    EXPECT_EQ(DateTime::FromUnixMilliseconds(-1).ToIso(), "1969-12-31T23:59:59.999Z");
}

TEST(DateTime, StopsAtTheEndsOfItsRange) {
    EXPECT_EQ(DateTime::MaxValue + TimeSpan::FromDays(1), DateTime::MaxValue);
    EXPECT_EQ(DateTime::MinValue - TimeSpan::FromDays(1), DateTime::MinValue);
    EXPECT_EQ(DateTime::MaxValue - TimeSpan::MinValue, DateTime::MaxValue);
    EXPECT_EQ(DateTime::FromUnixMilliseconds(INT64_MAX), DateTime::MaxValue);
    EXPECT_EQ(DateTime::FromUnixMilliseconds(INT64_MIN), DateTime::MinValue);
    EXPECT_EQ(TimeSpan::MaxValue + TimeSpan::MaxValue, TimeSpan::MaxValue);
    // The smallest int64_t has no positive counterpart, so plain negation would overflow.
    EXPECT_EQ(-TimeSpan::MinValue, TimeSpan::MaxValue);
    EXPECT_EQ(TimeSpan::FromDays(INT64_MIN), TimeSpan::MinValue);
    // A double this large can't be cast to int64_t, so the range has to be checked before the
    // conversion.
    EXPECT_EQ(TimeSpan::FromDays(-1e300), TimeSpan::MinValue);
}

TEST(DateTime, WritesPatterns) {
    const DateTime time(2024, 2, 9, 8, 30, 5, 120);
    EXPECT_EQ(Format("{0}", time), "02/09/2024 08:30:05");
    EXPECT_EQ(Format("{0:HH:mm dd/MM/yy}", time), "08:30 09/02/24");
    EXPECT_EQ(time.ToString("d/M/yyyy H:m:s.ff"), "9/2/2024 8:30:5.12");
}

TEST(DateTime, ReadsWhatOthersWrite) {
    const DateTime expected(2024, 2, 29, 18, 30);
    // All name the same moment: 20:30 at +02:00 and 13:00 at -0530 are 18:30 UTC, and a text
    // without an offset is taken as UTC. The fraction .0000000999 is just under one tick and is
    // cut to none.
    for (const char* text : {"2024-02-29T18:30:00Z", "2024-02-29 18:30", "2024-02-29T20:30:00.0000000999+02:00",
                             "2024-02-29T13:00:00-0530", "02/29/2024 18:30:00"}) {
        EXPECT_THAT(DateTime::Parse(text), Optional(expected)) << text;
    }
    EXPECT_THAT(DateTime::Parse("2024-02-29"), Optional(DateTime(2024, 2, 29)));

    // Refused are days that don't exist, incomplete parts, anything after the end, and a month of
    // one digit.
    for (const char* text :
         {"", "soon", "2023-02-29", "0000-01-01", "2024-13-01", "2024-02-29T", "2024-02-29T24:00:00.5Z",
          "2024-02-29T18:30:00+2", "2024-02-29T18:30:00Z and more", "2024-02-29T18:30:00.", "2/29/2024"}) {
        EXPECT_EQ(DateTime::Parse(text), std::nullopt) << text;
    }
}

TEST(TimeSpan, HasPartsAndTotals) {
    const TimeSpan span = TimeSpan::FromHours(26) + TimeSpan::FromSeconds(3.5);
    EXPECT_EQ(span.ToString(), "1.02:00:03.5");
    EXPECT_EQ((-span).ToString(), "-1.02:00:03.5");
    // Each part carries the sign of the whole, so the hours of minus 26 hours are -2, not 22.
    EXPECT_EQ((-span).Hours(), -2);
    EXPECT_EQ(span.Milliseconds(), 500);
    EXPECT_EQ(span.TotalSeconds(), 93603.5);
    EXPECT_EQ(TimeSpan::FromMilliseconds(3) * 0.5f, TimeSpan::FromMilliseconds(1.5));
}

TEST(Clock, KnowsTheMachinesTimeZone) {
    const char* before = std::getenv("TZ");
    // Copied, because setenv may invalidate what getenv returned; afterwards the pointer only
    // tells whether TZ was set.
    const std::string zone = before ? before : "";
    // In this notation the sign is reversed: CET-1 is one hour ahead of UTC. Summer time runs from
    // the last Sunday of March to that of October.
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    EXPECT_EQ(Clock::Default().LocalOffset(DateTime(2024, 1, 15)), TimeSpan::FromHours(1));
    EXPECT_EQ(Clock::Default().LocalOffset(DateTime(2024, 7, 15)), TimeSpan::FromHours(2));
    // A variable that was missing is removed again, as an empty one isn't the same, and tzset
    // makes the C library read it anew for later tests.
    before ? setenv("TZ", zone.c_str(), 1) : unsetenv("TZ");
    tzset();
}

TEST(TestClock, StandsInForTheMachines) {
    const DateTime real = Current<Clock>().UtcNow();
    EXPECT_GT(real, DateTime(2020, 1, 1));

    TestClock clock(DateTime(2024, 12, 31, 23));
    clock.Zone = TimeSpan::FromHours(2);
    const TimeSpan started = Current<Clock>().Steady();
    clock.Advance(TimeSpan::FromSeconds(5));
    // 23:00:05 UTC plus two hours of zone falls into the next year.
    EXPECT_EQ(Current<Clock>().LocalNow(), DateTime(2025, 1, 1, 1, 0, 5));
    clock.Set(real);
    EXPECT_EQ(Current<Clock>().UtcNow(), real);
    // Set moves the calendar time but not the steady one, which shows just the 5 seconds of
    // Advance.
    EXPECT_EQ(Current<Clock>().Steady() - started, TimeSpan::FromSeconds(5));

    // Now the time moves on by itself; otherwise the loop below would never end.
    clock.RunAt(1e6);
    while (Current<Clock>().UtcNow() < real + TimeSpan::FromMinutes(1)) {
    }
}

}  // namespace

}  // namespace Vantrell
