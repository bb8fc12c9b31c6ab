// A stretch of time that the server sent, read on this device's clock. The server's clock at the moment of sending and
// ours at the moment of arrival tell how far the two are apart, so the window opens and closes at the right moment even
// where the device's clock is wrong.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/json/fields.h"

namespace Vantrell::Utils {

class TimeWindow {
public:
    TimeWindow() = default;
    // As a server makes it; all are Unix milliseconds on its clock.
    TimeWindow(int64_t start, int64_t end, int64_t sent)
        : _serverStartTimeMillisUtc(start), _serverEndTimeMillisUtc(end), _serverSentTimeMillisUtc(sent) {}

    // Called when the message that brought the window has arrived.
    void SetReceivedTime();

    int64_t GetStartTimeMillisUtc() const;
    int64_t GetTimeToStartMillisUtc() const;  // negative once it has started
    int64_t GetTimeToStartSecondsUtc() const { return GetTimeToStartMillisUtc() / 1000; }
    int64_t GetTimeToEndMillisUtc() const;
    int64_t GetTimeToEndSecondsUtc() const { return GetTimeToEndMillisUtc() / 1000; }
    int64_t GetTimeWindowDurationMillis() const;

    bool IsTimeWindowActive() const;  // its first and its last millisecond included
    bool IsTimeWindowFinished() const;

    // The next window begins where this one ends and lasts as many days as the cycle has play windows.
    void ShiftToNext(int numberOfPlayWindows);

    std::string ToString() const;

    static constexpr auto Fields() {
        return FieldList(Field("startTimeMillisUtc", &TimeWindow::_serverStartTimeMillisUtc),
                         Field("endTimeMillisUtc", &TimeWindow::_serverEndTimeMillisUtc),
                         Field("sentTimeMillisUtc", &TimeWindow::_serverSentTimeMillisUtc));
    }

private:
    int64_t GetOffset() const;
    int64_t GetEndTimeMillisUtc() const;

    int64_t _serverStartTimeMillisUtc = 0;
    int64_t _serverEndTimeMillisUtc = 0;
    int64_t _serverSentTimeMillisUtc = 0;
    int64_t _receivedTimeMillisUtc = 0;
};

}  // namespace Vantrell::Utils
