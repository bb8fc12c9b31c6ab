/*
 * Splits seconds into days, hours, minutes and seconds and puts the amounts into translated terms.
 * The truncated, short and verbose forms search the split for its largest unit, while the old form
 * picks one term for a pair of units. Chat times go another way: they subtract the seconds from
 * the local time and write the moment that results.
 */
#include "foundation/text/durations.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

#include "foundation/format.h"
#include "foundation/text/local_numbers.h"
#include "foundation/text/terms.h"
#include "foundation/text/value_text.h"
#include "foundation/time/clock.h"

namespace Vantrell::Utils::StringUtils {

namespace {

struct Unit {
    std::string_view term, shortTerm;
    int amount;

    std::string ShortText() const { return GetTranslatedTerm(shortTerm, Terms::Parameter, ToText(amount)); }
};

std::array<Unit, 4> Split(int64_t seconds) {
    const auto span = TimeSpan::FromSeconds(seconds);
    return {{{Terms::Day, Terms::DayShort, span.Days()},
             {Terms::Hour, Terms::HourShort, span.Hours()},
             {Terms::Minute, Terms::MinuteShort, span.Minutes()},
             {Terms::Second, Terms::SecondShort, span.Seconds()}}};
}

// The largest unit that there is at least one of, else the seconds.
auto Largest(const std::array<Unit, 4>& units) {
    // The search leaves out the seconds, so its end is the seconds themselves and can be
    // dereferenced even when all amounts are 0. The result points into the caller's array, which
    // has to outlive it.
    return std::find_if(units.begin(), units.end() - 1, [](const Unit& unit) { return unit.amount >= 1; });
}

}  // namespace

std::string FormatTime(int64_t seconds, bool truncated) {
    const auto units = Split(seconds);
    const std::span<const Unit> fromLargest(Largest(units), units.end());
    // 3605 seconds, truncated, show 1 hour and 0 minutes. Below a minute just the seconds are
    // left, hence the min.
    const auto shown =
        truncated ? fromLargest.first(std::min<size_t>(2, fromLargest.size())) : std::span(units).first(3);
    return Extensions::ToSv(shown, " ", &Unit::ShortText);
}

std::string FormatTimeShort(int64_t seconds) {
    const auto units = Split(seconds);
    Unit unit = *Largest(units);
    // Hours and smaller units are cut, so 7199 seconds give 1 hour. Days are rounded: 36 hours are
    // 1.5 days and give 2, 60 hours are 2.5 and give 2 as well.
    if (unit.term == Terms::Day) {
        const auto days = static_cast<float>(TimeSpan::FromSeconds(seconds).TotalDays());
        unit.amount = static_cast<int>(std::lrint(days));
    }
    return unit.ShortText();
}

std::string FormatTimeVerbose(int64_t seconds) {
    const auto units = Split(seconds);
    const Unit& unit = *Largest(units);
    return GetTranslatedTermVerbose(unit.term, Terms::Parameter, unit.amount);
}

std::string FormatTimeOld(int64_t secondsRemaining) {
    const auto span = TimeSpan::FromSeconds(secondsRemaining);
    const char* term = span.Days() != 0    ? "TIME/DAYS_HOURS"
                       : span.Hours() == 0 ? "TIME/MINUTES_SECONDS"
                                           : "TIME/HOURS_MINUTES";
    // All parameters can be filled whatever the term, since one that the text doesn't name changes
    // nothing.
    std::string text = GetTranslatedTerm(term, "NUM DAYS", ToText(span.Days()));
    text = FillParameter(std::move(text), "NUM HOURS", ToText(span.Hours()));
    text = FillParameter(std::move(text), "NUM MINUTES", ToText(span.Minutes()));
    return FillParameter(std::move(text), "NUM SECONDS", ToText(span.Seconds()));
}

std::string FormatChatTime(int64_t seconds) {
    const auto age = TimeSpan::FromSeconds(seconds);
    const DateTime now = Current<Clock>().LocalNow();
    const DateTime moment = now - age;
    // The year comes first: at 00:10 on New Year's Day, a moment an hour ago already needs the
    // full date.
    return LocalMoment(moment, moment.Year() != now.Year()   ? MomentForm::TimeAndDate
                               : age > TimeSpan::FromDays(1) ? MomentForm::TimeAndDay
                                                             : MomentForm::Time);
}

}  // namespace Vantrell::Utils::StringUtils
