// What one of the system's clocks says, such as CLOCK_THREAD_CPUTIME_ID.
#pragma once

#include <ctime>

inline double GetMilliseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return now.tv_sec * 1e3 + now.tv_nsec / 1e6;
}
