/*
 * Reads the machine's time: the system clock gives the date, the steady clock serves stopwatches,
 * and localtime_r knows the zone. Both clocks are converted to ticks of 100 ns.
 */
#include "foundation/time/clock.h"

#include <chrono>
#include <ctime>

namespace Vantrell {

namespace {

using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

template <class StandardClock>
TimeSpan SinceEpochOf() {
    return TimeSpan::FromTicks(std::chrono::duration_cast<Ticks>(StandardClock::now().time_since_epoch()).count());
}

class MachineClock : public Clock {
public:
    DateTime UtcNow() override { return DateTime::UnixEpoch + SinceEpochOf<std::chrono::system_clock>(); }
    TimeSpan Steady() override { return SinceEpochOf<std::chrono::steady_clock>(); }

    TimeSpan LocalOffset(DateTime utc) override {
        const std::time_t seconds = utc.UnixMilliseconds() / 1000;
        std::tm local{};
        // The offset in force at the given moment, summer time included; when the system can't
        // tell, zero, which is UTC.
        return localtime_r(&seconds, &local) ? TimeSpan::FromSeconds(local.tm_gmtoff) : TimeSpan();
    }
};

}  // namespace

Clock& Clock::Default() {
    static MachineClock clock;
    return clock;
}

}  // namespace Vantrell
