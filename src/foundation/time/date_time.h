// Moments and lengths of time, both counted in ticks of 100 ns.
// A DateTime counts from the first of January of year 1 and ends with year 9999; it is UTC unless its name says
// otherwise. Arithmetic that would leave a range stops at its end.
#pragma once

#include <algorithm>
#include <compare>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Vantrell {

class TimeSpan {
public:
    static const TimeSpan MinValue, MaxValue;

    constexpr TimeSpan() = default;
    static constexpr TimeSpan FromTicks(int64_t ticks) {
        TimeSpan result;
        result._ticks = ticks;
        return result;
    }
    // Of whole numbers and fractions alike.
    static constexpr TimeSpan FromDays(auto count) { return Of(count, TicksPerDay); }
    static constexpr TimeSpan FromHours(auto count) { return Of(count, TicksPerHour); }
    static constexpr TimeSpan FromMinutes(auto count) { return Of(count, TicksPerMinute); }
    static constexpr TimeSpan FromSeconds(auto count) { return Of(count, TicksPerSecond); }
    static constexpr TimeSpan FromMilliseconds(auto count) { return Of(count, TicksPerMillisecond); }

    // The parts: 26 hours are 1 day and 2 hours. A negative span has negative parts.
    constexpr int Days() const { return static_cast<int>(_ticks / TicksPerDay); }
    constexpr int Hours() const { return static_cast<int>(_ticks / TicksPerHour % 24); }
    constexpr int Minutes() const { return static_cast<int>(_ticks / TicksPerMinute % 60); }
    constexpr int Seconds() const { return static_cast<int>(_ticks / TicksPerSecond % 60); }
    constexpr int Milliseconds() const { return static_cast<int>(_ticks / TicksPerMillisecond % 1000); }

    // The whole span in one unit.
    constexpr int64_t Ticks() const { return _ticks; }
    constexpr double TotalDays() const { return static_cast<double>(_ticks) / TicksPerDay; }
    constexpr double TotalSeconds() const { return static_cast<double>(_ticks) / TicksPerSecond; }
    constexpr double TotalMilliseconds() const { return static_cast<double>(_ticks) / TicksPerMillisecond; }

    constexpr auto operator<=>(const TimeSpan&) const = default;
    friend constexpr TimeSpan operator+(TimeSpan a, TimeSpan b) {
        int64_t sum = 0;
        return __builtin_add_overflow(a._ticks, b._ticks, &sum) ? End(a._ticks < 0) : FromTicks(sum);
    }
    friend constexpr TimeSpan operator-(TimeSpan a, TimeSpan b) {
        int64_t difference = 0;
        return __builtin_sub_overflow(a._ticks, b._ticks, &difference) ? End(a._ticks < 0) : FromTicks(difference);
    }
    friend constexpr TimeSpan operator*(TimeSpan a, auto factor) { return Of(factor, a._ticks); }
    constexpr TimeSpan operator-() const { return TimeSpan() - *this; }
    constexpr TimeSpan& operator+=(TimeSpan other) { return *this = *this + other; }
    constexpr TimeSpan& operator-=(TimeSpan other) { return *this = *this - other; }

    // Such as "-1.02:03:04.5": days, when there are any, then hours, minutes and seconds.
    std::string ToString() const;

private:
    static constexpr int64_t TicksPerMillisecond = 10'000;
    static constexpr int64_t TicksPerSecond = 1000 * TicksPerMillisecond;
    static constexpr int64_t TicksPerMinute = 60 * TicksPerSecond;
    static constexpr int64_t TicksPerHour = 60 * TicksPerMinute;
    static constexpr int64_t TicksPerDay = 24 * TicksPerHour;

    static constexpr TimeSpan End(bool negative) { return FromTicks(negative ? INT64_MIN : INT64_MAX); }

    static constexpr TimeSpan Of(std::integral auto count, int64_t unit) {
        int64_t ticks = 0;
        return __builtin_mul_overflow(count, unit, &ticks) ? End((count < 0) != (unit < 0)) : FromTicks(ticks);
    }
    static constexpr TimeSpan Of(std::floating_point auto count, int64_t unit) {
        const double ticks = static_cast<double>(count) * static_cast<double>(unit);
        if (ticks != ticks) return {};
        constexpr double range = 9223372036854775808.0;
        if (ticks >= range || ticks < -range) return End(ticks < 0);
        return FromTicks(static_cast<int64_t>(ticks < 0 ? ticks - 0.5 : ticks + 0.5));
    }

    int64_t _ticks = 0;
};

inline constexpr TimeSpan TimeSpan::MinValue = FromTicks(INT64_MIN);
inline constexpr TimeSpan TimeSpan::MaxValue = FromTicks(INT64_MAX);

class DateTime {
public:
    static const DateTime MinValue, MaxValue, UnixEpoch;

    constexpr DateTime() = default;  // MinValue
    // A day that the calendar has, and a time that a clock shows.
    DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0);
    static constexpr DateTime FromTicks(int64_t ticks) {
        DateTime result;
        result._ticks = std::clamp<int64_t>(ticks, 0, 3155378975999999999);
        return result;
    }
    static constexpr DateTime FromUnixMilliseconds(int64_t milliseconds);

    constexpr int64_t Ticks() const { return _ticks; }
    constexpr int64_t UnixMilliseconds() const;  // rounded down

    int Year() const;
    int Month() const;  // 1 to 12
    int Day() const;    // 1 to 31
    constexpr int Hour() const { return SinceMinValue().Hours(); }
    constexpr int Minute() const { return SinceMinValue().Minutes(); }
    constexpr int Second() const { return SinceMinValue().Seconds(); }

    constexpr auto operator<=>(const DateTime&) const = default;
    friend constexpr TimeSpan operator-(DateTime a, DateTime b) { return TimeSpan::FromTicks(a._ticks - b._ticks); }
    friend constexpr DateTime operator+(DateTime a, TimeSpan b) { return FromTicks((a.SinceMinValue() + b).Ticks()); }
    friend constexpr DateTime operator-(DateTime a, TimeSpan b) { return FromTicks((a.SinceMinValue() - b).Ticks()); }
    constexpr DateTime& operator+=(TimeSpan span) { return *this = *this + span; }
    constexpr DateTime& operator-=(TimeSpan span) { return *this = *this - span; }

    // In the pattern "HH:mm dd/MM/yy" each run of y, M, d, H, m, s or f (fractions of a second) stands for that field
    // with so many digits; everything else stands for itself.
    std::string ToString(std::string_view pattern = {}) const;  // at first "MM/dd/yyyy HH:mm:ss"
    std::string ToIso() const;                                  // 2024-02-29T18:30:00.25Z

    // Reads what ToIso and ToString() write; nothing when the text is no date. An ISO text may have another offset than
    // Z or none, and no fraction, seconds or time at all.
    static std::optional<DateTime> Parse(std::string_view text);

private:
    constexpr TimeSpan SinceMinValue() const { return TimeSpan::FromTicks(_ticks); }

    int64_t _ticks = 0;
};

inline constexpr DateTime DateTime::MinValue = FromTicks(0);
inline constexpr DateTime DateTime::MaxValue = FromTicks(INT64_MAX);
inline constexpr DateTime DateTime::UnixEpoch = FromTicks(621355968000000000);

constexpr DateTime DateTime::FromUnixMilliseconds(int64_t milliseconds) {
    return UnixEpoch + TimeSpan::FromMilliseconds(milliseconds);
}
constexpr int64_t DateTime::UnixMilliseconds() const { return (_ticks / 10'000) - (UnixEpoch._ticks / 10'000); }

}  // namespace Vantrell
