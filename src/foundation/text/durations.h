// Durations in whole seconds as the screens show them, in the player's language.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Vantrell::Utils::StringUtils {

namespace Terms {
inline constexpr std::string_view Day = "TIME/DAY";
inline constexpr std::string_view DayShort = "TIME/DAY_SHORT";
inline constexpr std::string_view Hour = "TIME/HOUR";
inline constexpr std::string_view HourShort = "TIME/HOUR_SHORT";
inline constexpr std::string_view Minute = "TIME/MINUTE";
inline constexpr std::string_view MinuteShort = "TIME/MINUTE_SHORT";
inline constexpr std::string_view Second = "TIME/SECOND";
inline constexpr std::string_view SecondShort = "TIME/SECOND_SHORT";
inline constexpr std::string_view Parameter = "AMOUNT";  // the one parameter of all these terms
}  // namespace Terms

// Truncated: the largest unit and the next smaller one. Otherwise always days, hours and minutes.
std::string FormatTime(int64_t seconds, bool truncated);

// The largest unit only; days are rounded, halves to even.
std::string FormatTimeShort(int64_t seconds);

// The largest unit only, in full words.
std::string FormatTimeVerbose(int64_t seconds);

// Days and hours, hours and minutes, or minutes and seconds, each pair a term of its own.
std::string FormatTimeOld(int64_t secondsRemaining);

// The local time so many seconds ago, with as much of the date as it takes to tell the day: "21:05 31/12/24".
std::string FormatChatTime(int64_t seconds);

}  // namespace Vantrell::Utils::StringUtils
