// The machine's clock. Code that decides by the time asks Current<Clock>(), so that a test can set it.
// Any thread may ask.
#pragma once

#include "foundation/services/service.h"
#include "foundation/time/date_time.h"

namespace Vantrell {

class Clock {
public:
    virtual ~Clock() = default;

    virtual DateTime UtcNow() = 0;

    // What the machine's time zone adds to UTC at that moment.
    virtual TimeSpan LocalOffset(DateTime utc) = 0;

    // The time since some moment in the past. It never jumps, whatever happens to the date; stopwatches subtract two.
    virtual TimeSpan Steady() = 0;

    DateTime LocalNow() {
        const DateTime now = UtcNow();
        return now + LocalOffset(now);
    }

    static Clock& Default();
};

// Now in Unix milliseconds, the form in which servers and records tell moments.
inline int64_t UnixNow() { return Current<Clock>().UtcNow().UnixMilliseconds(); }

}  // namespace Vantrell
