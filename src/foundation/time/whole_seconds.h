// For what counts in whole seconds, such as reminders and the times that servers send.
#pragma once

#include <cstdint>

namespace Vantrell::Core::Utils::TimeUtils {

constexpr int32_t DaysToSeconds(int32_t days) { return days * 86400; }    // up to 24,855 days
constexpr int32_t HoursToSeconds(int32_t hours) { return hours * 3600; }  // up to 596,523 hours

}  // namespace Vantrell::Core::Utils::TimeUtils
