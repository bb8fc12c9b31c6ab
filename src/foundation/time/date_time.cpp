/*
 * Turns ticks into calendar fields and text, and text back into ticks. The calendar itself is left
 * to std::chrono: days are counted from firstDay, the day of DateTime::MinValue, so both
 * directions share one zero. Writing goes through Digits and Fraction, which pad and trim. For
 * reading, Parse hands one Scanner on to TakeTimeOfDay and then TakeOffset; each takes its part
 * from the front, and the Scanner remembers a failure, so Parse asks for it once, at the end.
 */
#include "foundation/time/date_time.h"

#include <cassert>
#include <chrono>
#include <cstdlib>
#include <utility>

namespace Vantrell {

namespace {

namespace chrono = std::chrono;
using chrono::sys_days;
using chrono::year_month_day;

constexpr sys_days firstDay = chrono::year(1) / 1 / 1;

year_month_day Date(int year, int month, int day) {
    return chrono::year(year) / chrono::month(month) / chrono::day(day);
}
year_month_day CivilDay(DateTime time) { return firstDay + chrono::days((time - DateTime::MinValue).Days()); }

// Pads with zeros but never cuts: 7 with a count of 2 gives "07", 2024 with a count of 1 stays
// "2024".
std::string Digits(int64_t number, size_t count) {
    std::string digits = std::to_string(number);
    if (digits.size() < count) digits.insert(0, count - digits.size(), '0');
    return digits;
}

// ".25" for a quarter of a second, nothing for a whole one.
std::string Fraction(int64_t ticks) {
    // The remainder is taken first, so that even the smallest int64_t has an absolute value here.
    const int64_t fraction = std::abs(ticks % 10'000'000);
    if (fraction == 0) return {};
    std::string text = ".";
    text += Digits(fraction, 7);
    return text.substr(0, text.find_last_not_of('0') + 1);
}

// Reads a text from its front. Once something is missing there is nothing left to read.
class Scanner {
public:
    explicit Scanner(std::string_view rest) : _rest(rest) {}

    bool Failed() const { return _failed; }
    bool AtEnd() const { return _rest.empty(); }
    bool NextIsDigit() const { return !AtEnd() && _rest.front() >= '0' && _rest.front() <= '9'; }

    // Emptying the rest makes every later read fail or find the end, so callers can go on without
    // asking after each step.
    void Require(bool holds) {
        if (holds) return;
        _failed = true;
        _rest = {};
    }
    bool Skip(std::string_view anyOf) {
        if (AtEnd() || anyOf.find(_rest.front()) == anyOf.npos) return false;
        _rest.remove_prefix(1);
        return true;
    }
    void Expect(std::string_view anyOf) { Require(Skip(anyOf)); }
    // Takes exactly so many digits; with fewer the scanner fails and the result is 0.
    int Number(int digits) {
        int number = 0;
        for (; digits > 0; --digits) {
            Require(NextIsDigit());
            if (_failed) return 0;
            number = number * 10 + (_rest.front() - '0');
            _rest.remove_prefix(1);
        }
        return number;
    }

private:
    std::string_view _rest;
    bool _failed = false;
};

// "18:30:00.25"; the seconds may be missing.
TimeSpan TakeTimeOfDay(Scanner& text) {
    const int hours = text.Number(2);
    text.Expect(":");
    const int minutes = text.Number(2);
    const int seconds = text.Skip(":") ? text.Number(2) : 0;
    text.Require(hours < 24 && minutes < 60 && seconds < 60);

    int64_t fraction = 0;
    if (text.Skip(".")) {
        int64_t unit = 10'000'000;
        // At least one digit must follow the point. For ".25" this adds 2 * 1,000,000 and 5 *
        // 100,000, together 2,500,000 ticks. From the eighth digit on the unit is 0: such digits
        // are read but add nothing.
        do {
            unit /= 10;
            fraction += text.Number(1) * unit;
        } while (text.NextIsDigit());
    }
    return TimeSpan::FromSeconds((hours * 60 + minutes) * 60 + seconds) + TimeSpan::FromTicks(fraction);
}

// "Z", "+02:00" or "+0200"; nothing stands for UTC.
TimeSpan TakeOffset(Scanner& text) {
    if (text.AtEnd() || text.Skip("Zz")) return {};
    const bool west = text.Skip("-");
    if (!west) text.Expect("+");
    const int hours = text.Number(2);
    text.Skip(":");
    // A bare "+02" is enough.
    const int minutes = text.AtEnd() ? 0 : text.Number(2);
    text.Require(hours < 24 && minutes < 60);
    return TimeSpan::FromMinutes((hours * 60 + minutes) * (west ? -1 : 1));
}

}  // namespace

std::string TimeSpan::ToString() const {
    // The sign is written once for the whole span, since the parts of a negative span are all
    // negative or zero; each is written without its own.
    std::string text = _ticks < 0 ? "-" : "";
    if (Days() != 0) text += Digits(std::abs(Days()), 1) + ".";
    text += Digits(std::abs(Hours()), 2) + ":" + Digits(std::abs(Minutes()), 2) + ":" + Digits(std::abs(Seconds()), 2);
    return text + Fraction(_ticks);
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond) {
    const year_month_day date = Date(year, month, day);
    // The caller has to keep these ranges, as the asserts are gone in a build with NDEBUG. The
    // milliseconds are not checked and may run over into the seconds.
    assert(date.ok() && year >= 1 && year <= 9999);
    assert(hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60);
    const TimeSpan time =
        TimeSpan::FromSeconds((hour * 60 + minute) * 60 + second) + TimeSpan::FromMilliseconds(millisecond);
    *this = MinValue + TimeSpan::FromDays((sys_days(date) - firstDay).count()) + time;
}

int DateTime::Year() const { return static_cast<int>(CivilDay(*this).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(CivilDay(*this).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(CivilDay(*this).day())); }

std::string DateTime::ToString(std::string_view pattern) const {
    if (pattern.empty()) pattern = "MM/dd/yyyy HH:mm:ss";
    const std::pair<char, int> fields[] = {
        {'M', Month()}, {'d', Day()}, {'H', Hour()}, {'m', Minute()}, {'s', Second()}};
    std::string text;
    while (!pattern.empty()) {
        const char letter = pattern.front();
        // The length of the run of equal letters. A run that reaches the end of the pattern gives
        // npos, which is cut to what is left. "HH:mm" is taken as "HH", ":" and "mm".
        const size_t length = std::min(pattern.find_first_not_of(letter), pattern.size());
        const auto* field =
            std::find_if(std::begin(fields), std::end(fields), [&](auto f) { return f.first == letter; });
        if (field != std::end(fields)) {
            text += Digits(field->second, length);
        } else if (letter == 'y') {
            // One or two letters give the year within its century, 24 for 2024; more give the full
            // year, padded to that length.
            text += Digits(length <= 2 ? Year() % 100 : Year(), length);
        } else if (letter == 'f') {
            // Cuts and doesn't round: a quarter of a second is "2500000", of which "ff" keeps
            // "25". More than seven letters still give seven digits.
            text += Digits(_ticks % 10'000'000, 7).substr(0, length);
        } else {
            text += pattern.substr(0, length);
        }
        pattern.remove_prefix(length);
    }
    return text;
}

std::string DateTime::ToIso() const { return ToString("yyyy-MM-ddTHH:mm:ss") + Fraction(_ticks) + "Z"; }

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    Scanner scanner(text);
    int year = 0, month = 0, day = 0;
    // A dash in fifth place marks the ISO form; in "02/29/2024" a digit stands there.
    if (text.size() > 4 && text[4] == '-') {
        year = scanner.Number(4);
        scanner.Expect("-");
        month = scanner.Number(2);
        scanner.Expect("-");
        day = scanner.Number(2);
    } else {
        month = scanner.Number(2);
        scanner.Expect("/");
        day = scanner.Number(2);
        scanner.Expect("/");
        year = scanner.Number(4);
    }
    // Keeps the constructor's precondition for the return below. After a failed read the missing
    // numbers are 0, which is no date either.
    scanner.Require(year >= 1 && Date(year, month, day).ok());

    TimeSpan time;
    if (!scanner.AtEnd()) {
        scanner.Expect("Tt ");
        time = TakeTimeOfDay(scanner);
        // The text gives local time, so its offset comes off: 18:30+02:00 is 16:30 UTC. This can
        // make the time negative, and the sum below then falls on the day before.
        time -= TakeOffset(scanner);
    }
    // Anything left behind the offset makes the whole text invalid.
    scanner.Require(scanner.AtEnd());
    if (scanner.Failed()) return {};
    return DateTime(year, month, day) + time;
}

}  // namespace Vantrell
