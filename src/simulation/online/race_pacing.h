// When an online client simulates its frames. It runs ahead of the server by the time that an input takes to get
// there, and shifts its clock by the server's reports of how early the inputs arrive.
// It is told the time and has no clock. Its floats decide when a frame runs, never what happens in it.
#pragma once

#include <cstdint>

#include "engine/ring_buffer.h"

namespace Vantrell::Qelm {

// The times of one displayed frame, in milliseconds.
struct RaceTimes {
    int64_t stopwatch = 0;       // since frame 0 on the server
    int64_t halfRtt = 70;        // half a round trip to the server
    int64_t msAheadPadding = 0;  // by which the server wants inputs earlier still
    float displayedFrame = 0;    // how long the last one took

    int64_t Rtt() const { return 2 * halfRtt; }
};

class RacePacing {
public:
    static constexpr float MsPerFrame = 33.333332f;
    static constexpr float FramesPerMs = 0.030000001f;
    static constexpr int InputBufferFrames = 2;
    static constexpr int MinimumFramesAheadSamplesReceived = 3;
    static constexpr int MaxFramesAheadSamples = 10;

    explicit RacePacing(int maxSimulationFramesAhead);

    // Once in a displayed frame: how many frames to simulate in it. None while more than half a frame ahead.
    int CountFramesDue(const RaceTimes& times, int frameCounter);
    // The lead has a limit. What lies beyond it is covered by submitting inputs further ahead.
    int64_t GetTargetMsAhead() const { return _targetMsAhead; }
    int GetInputBufferFrames() const { return _currentInputBufferFrames; }
    bool HasPassed(int frame, const RaceTimes& times) const;

    void ReceiveFramesAhead(float avgInputFramesAhead, int serverFrame);
    void AdjustTimescaleIfNecessary(const RaceTimes& times, int frameCounter);

    int64_t GetTimeShift() const { return _timeShiftFromServer; }
    int64_t GetLastShift() const { return _lastShift; }
    float GetFramesToDo() const { return _framesToDo; }      // in the last displayed frame
    int GetSkippedFrames() const { return _skippedFrames; }  // displayed frames that simulated nothing
    int GetMultiFrames() const { return _multiFrames; }      // and those that had to catch up

private:
    void UpdateTargetLead(const RaceTimes& times);
    int64_t GetClockMs(const RaceTimes& times) const { return times.stopwatch + _timeShiftFromServer + _targetMsAhead; }

    const int _maxSimulationFramesAhead;
    int _currentInputBufferFrames = InputBufferFrames;
    int64_t _targetMsAhead = 0;
    int64_t _timeShiftFromServer = 0;
    int64_t _lastShift = 0;
    float _framesToDo = 0;
    int _timeShiftCooldown = 0;
    int _timeShiftCooldownFrame = 0;  // reports up to this server frame don't show the last shift yet
    NOX::RingBuffer<float> _framesToDoBuffer{90};
    NOX::RingBuffer<float> _avgInputFramesAhead{MaxFramesAheadSamples};
    int _skippedFrames = 0;
    int _multiFrames = 0;
};

}  // namespace Vantrell::Qelm
