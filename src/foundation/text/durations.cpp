#include "foundation/text/durations.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <ctime>
#include <span>

#include "foundation/format.h"
#include "foundation/text/terms.h"
#include "foundation/text/value_text.h"

namespace Vantrell::Utils::StringUtils {

namespace {

struct Unit {
    std::string_view term, shortTerm;
    int64_t amount;

    std::string ShortText() const { return GetTranslatedTerm(shortTerm, Terms::Parameter, ToText(amount)); }
};

// Days, hours, minutes and seconds. All have the sign of the duration.
std::array<Unit, 4> Split(int64_t seconds) {
    return {{{Terms::Day, Terms::DayShort, seconds / 86400},
             {Terms::Hour, Terms::HourShort, seconds / 3600 % 24},
             {Terms::Minute, Terms::MinuteShort, seconds / 60 % 60},
             {Terms::Second, Terms::SecondShort, seconds % 60}}};
}

// The largest unit that there is at least one of, else the seconds.
auto Largest(const std::array<Unit, 4>& units) {
    return std::find_if(units.begin(), units.end() - 1, [](const Unit& unit) { return unit.amount >= 1; });
}

}  // namespace

std::string FormatTime(int64_t seconds, bool truncated) {
    const auto units = Split(seconds);
    const std::span<const Unit> fromLargest(Largest(units), units.end());
    const auto shown =
        truncated ? fromLargest.first(std::min<size_t>(2, fromLargest.size())) : std::span(units).first(3);
    return Extensions::ToSv(shown, " ", &Unit::ShortText);
}

std::string FormatTimeShort(int64_t seconds) {
    const auto units = Split(seconds);
    Unit unit = *Largest(units);
    if (unit.term == Terms::Day) unit.amount = std::lrint(static_cast<float>(seconds / 86400.0));
    return unit.ShortText();
}

std::string FormatTimeVerbose(int64_t seconds) {
    const auto units = Split(seconds);
    const Unit& unit = *Largest(units);
    return GetTranslatedTermVerbose(unit.term, Terms::Parameter, static_cast<int>(unit.amount));
}

std::string FormatTimeOld(int64_t secondsRemaining) {
    const auto [days, hours, minutes, seconds] = Split(secondsRemaining);
    const char* term = days.amount != 0    ? "TIME/DAYS_HOURS"
                       : hours.amount == 0 ? "TIME/MINUTES_SECONDS"
                                           : "TIME/HOURS_MINUTES";
    std::string text = GetTranslatedTerm(term, "NUM DAYS", ToText(days.amount));
    text = FillParameter(std::move(text), "NUM HOURS", ToText(hours.amount));
    text = FillParameter(std::move(text), "NUM MINUTES", ToText(minutes.amount));
    return FillParameter(std::move(text), "NUM SECONDS", ToText(seconds.amount));
}

std::string FormatChatTime(int64_t seconds) {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return FormatChatTime(seconds, std::chrono::local_seconds(std::chrono::seconds(now + local.tm_gmtoff)));
}

std::string FormatChatTime(int64_t seconds, std::chrono::local_seconds now) {
    using namespace std::chrono;
    const auto moment = now - std::chrono::seconds(seconds);
    const auto day = floor<days>(moment);
    const year_month_day date(day);
    const hh_mm_ss time(moment - day);

    std::string text = Format("{0:00}:{1:00}", time.hours().count(), time.minutes().count());
    const bool otherYear = date.year() != year_month_day(floor<days>(now)).year();
    if (otherYear || seconds > 86400) text += Format(" {0:00}/{1:00}", unsigned(date.day()), unsigned(date.month()));
    if (otherYear) text += Format("/{0:00}", int(date.year()) % 100);
    return text;
}

}  // namespace Vantrell::Utils::StringUtils
