/*
 * Moves the server's times onto the device's clock by adding one offset, and compares them with
 * UnixNow. SetReceivedTime has to come before the questions about a window from a server, since
 * until then the arrival counts as 0, the start of 1970.
 */
#include "foundation/time/time_window.h"

#include "foundation/format.h"
#include "foundation/time/clock.h"

namespace Vantrell::Utils {

namespace {

// The server may send any number; within the years 1 to 9999 no sum of them overflows.
int64_t WithinCalendar(int64_t millisUtc) { return DateTime::FromUnixMilliseconds(millisUtc).UnixMilliseconds(); }

}  // namespace

void TimeWindow::SetReceivedTime() { _receivedTimeMillisUtc = UnixNow(); }

// Sent at 1,000 and received at 4,000 gives 3,000, so a start of 5,000 becomes 8,000 here. The
// message's travel time is part of it.
int64_t TimeWindow::GetOffset() const { return _receivedTimeMillisUtc - WithinCalendar(_serverSentTimeMillisUtc); }

int64_t TimeWindow::GetStartTimeMillisUtc() const { return WithinCalendar(_serverStartTimeMillisUtc) + GetOffset(); }

int64_t TimeWindow::GetEndTimeMillisUtc() const { return WithinCalendar(_serverEndTimeMillisUtc) + GetOffset(); }

int64_t TimeWindow::GetTimeToStartMillisUtc() const { return GetStartTimeMillisUtc() - UnixNow(); }

int64_t TimeWindow::GetTimeToEndMillisUtc() const { return GetEndTimeMillisUtc() - UnixNow(); }

// The offset would cancel out, so this holds even before the arrival is set.
int64_t TimeWindow::GetTimeWindowDurationMillis() const {
    return WithinCalendar(_serverEndTimeMillisUtc) - WithinCalendar(_serverStartTimeMillisUtc);
}

bool TimeWindow::IsTimeWindowActive() const {
    const int64_t now = UnixNow();
    return GetStartTimeMillisUtc() <= now && now <= GetEndTimeMillisUtc();
}

bool TimeWindow::IsTimeWindowFinished() const { return GetEndTimeMillisUtc() < UnixNow(); }

void TimeWindow::ShiftToNext(int numberOfPlayWindows) {
    constexpr int64_t millisPerDay = 86'400'000;
    // Read before the fields change, because it is computed from them. The offset is already in
    // it; the equal times of sending and arrival set below make the new offset 0, so it isn't
    // added twice.
    const int64_t start = GetEndTimeMillisUtc();
    _serverStartTimeMillisUtc = start;
    _serverEndTimeMillisUtc = start + numberOfPlayWindows * millisPerDay;
    // From now on the window is kept on the device's clock.
    _serverSentTimeMillisUtc = start;
    _receivedTimeMillisUtc = start;
}

std::string TimeWindow::ToString() const {
    return Format("Start: {0} +00:00, End: {1} +00:00", DateTime::FromUnixMilliseconds(GetStartTimeMillisUtc()),
                  DateTime::FromUnixMilliseconds(GetEndTimeMillisUtc()));
}

}  // namespace Vantrell::Utils
