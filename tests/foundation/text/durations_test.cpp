/*
 * Checks how durations, the times of chat messages and terms with parameters read on screen. The
 * formatters find their texts through the TextLookup in use, here a small English table, and chat
 * times through the clock in use. A term that the table lacks shows up as itself, which makes the
 * fallback visible.
 */
#include "foundation/text/durations.h"

#include <gtest/gtest.h>
#include <map>

#include "foundation/format.h"
#include "foundation/services/text_lookup.h"
#include "foundation/text/terms.h"
#include "support/test_clock.h"

namespace Vantrell::Utils::StringUtils {

namespace {

class EnglishTexts : public TextLookup {
public:
    std::optional<std::string> Translate(std::string_view term) override {
        const auto text = _texts.find(term);
        return text == _texts.end() ? std::nullopt : std::optional<std::string>(text->second);
    }
    std::optional<std::string> Translate(std::string_view term, std::string_view, int value) override {
        // The plural form becomes part of the key: 1 looks for "TIME/DAY one", any other number, 0
        // and negative ones included, for "TIME/DAY many".
        return Translate(std::string(term) + (value == 1 ? " one" : " many"));
    }

private:
    // The transparent std::less<> lets find take a string_view without making a string of it.
    const std::map<std::string, std::string, std::less<>> _texts = {
        {"TIME/DAY_SHORT", "{[AMOUNT]}d"},
        {"TIME/HOUR_SHORT", "{[AMOUNT]}h"},
        {"TIME/MINUTE_SHORT", "{[AMOUNT]}m"},
        {"TIME/DAY one", "{[AMOUNT]} day"},
        {"TIME/DAY many", "{[AMOUNT]} days"},
        {"TIME/SECOND many", "{[AMOUNT]} seconds"},
        {"TIME/DAYS_HOURS", "{[NUM DAYS]} days {[NUM HOURS]} hours"},
        {"TIME/HOURS_MINUTES", "{[NUM HOURS]} hours {[NUM MINUTES]} minutes"},
        {"TIME/MINUTES_SECONDS", "{[NUM MINUTES]} minutes {[NUM SECONDS]} seconds"},
        {"TWICE", "{[A]}{[A]} {[B]}"},
    };
};

constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;

TEST(Durations, ReadAsTheScreensShowThem) {
    EnglishTexts texts;
    Use<TextLookup> use(texts);
    // With true only the two largest units show, with false days, hours and minutes do, even when
    // they are 0.
    EXPECT_EQ(FormatTime(day + hour + minute + 1, true), "1d 1h");
    EXPECT_EQ(FormatTime(day + hour + minute + 1, false), "1d 1h 1m");
    EXPECT_EQ(FormatTime(2 * hour, true), "2h 0m");
    EXPECT_EQ(FormatTime(61, true), "1m TIME/SECOND_SHORT") << "a term without translation";
    EXPECT_EQ(FormatTime(59, true), "TIME/SECOND_SHORT");
    EXPECT_EQ(FormatTime(0, false), "0d 0h 0m");

    EXPECT_EQ(FormatTimeShort(day * 3 / 2), "2d");
    EXPECT_EQ(FormatTimeShort(day * 5 / 2), "2d") << "halves to even";
    // Minutes are cut, not rounded like the days above: 3599 seconds are 59.98 minutes and read
    // 59m.
    EXPECT_EQ(FormatTimeShort(hour - 1), "59m");

    EXPECT_EQ(FormatTimeVerbose(day + 23 * hour), "1 day");
    EXPECT_EQ(FormatTimeVerbose(2 * day), "2 days");
    // What shows is the rest after whole minutes, with its sign: -90 leaves -30.
    EXPECT_EQ(FormatTimeVerbose(-90), "-30 seconds");

    // The combined texts have no singular, hence "1 days".
    EXPECT_EQ(FormatTimeOld(day + 2 * hour), "1 days 2 hours");
    EXPECT_EQ(FormatTimeOld(2 * hour + minute), "2 hours 1 minutes");
    EXPECT_EQ(FormatTimeOld(minute + 5), "1 minutes 5 seconds");
}

TEST(Durations, TellTheTimeOfAChatMessage) {
    TestClock clock(DateTime(2025, 1, 2, 23, 5));
    // Local time is now 09:05 on 3 January. The argument is an age in seconds: up to a full day
    // only the time shows, beyond it the date too, and the year once it differs from the current
    // one.
    clock.Zone = TimeSpan::FromHours(10);
    EXPECT_EQ(FormatChatTime(30), "09:04");
    EXPECT_EQ(FormatChatTime(day), "09:05");
    EXPECT_EQ(FormatChatTime(day + 1), "09:04 02/01");
    EXPECT_EQ(FormatChatTime(3 * day), "09:05 31/12/24");
}

TEST(Terms, FillEveryPlaceOfTheirParameter) {
    EnglishTexts texts;
    Use<TextLookup> use(texts);
    // The value contains the place it fills. It must not be searched again, or filling would never
    // end.
    EXPECT_EQ(GetTranslatedTerm("TWICE", "A", "{[A]}x"), "{[A]}x{[A]}x {[B]}");
    EXPECT_EQ(GetTranslatedTermVerbose("unknown {[N]}", "N", 4), "unknown 4");
}

}  // namespace

}  // namespace Vantrell::Utils::StringUtils
