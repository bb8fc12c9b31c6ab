/*
 * Turns the time since the race's start into a number of frames to simulate, and corrects that
 * clock by what the server reports. CountFramesDue sets the lead anew in every call and notes how
 * far the simulation is from its clock. AdjustTimescaleIfNecessary weighs these notes against the
 * reported earliness of the inputs and moves the clock, then waits until reports can show the
 * effect.
 */
#include "simulation/online/race_pacing.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Vantrell::Qelm {

namespace {

constexpr int FramesPerReport = 30;
constexpr double WantedFramesAhead = 3;
constexpr double PreciseMsPerFrame = RacePacing::MsPerFrame;
constexpr float WholeRace = 8191;  // frames

float MeanOfNewest(const NOX::RingBuffer<float>& values, int count) {
    count = std::min(count, values.GetSize());
    float sum = 0;
    for (int offset = 0; offset < count; ++offset) sum += values.PeekTail(offset);
    return count > 0 ? sum / static_cast<float>(count) : 0;
}

// One report that a gap in the link or a pause of the server has spoilt changes nothing.
float MedianOf(const NOX::RingBuffer<float>& values) {
    std::array<float, RacePacing::MaxFramesAheadSamples> sorted;
    const int count = values.GetSize();
    for (int offset = 0; offset < count; ++offset) sorted[offset] = values.PeekTail(offset);
    std::sort(sorted.begin(), sorted.begin() + count);
    // An even count has two middle values: 4 samples average places 1 and 2, while 3 samples take
    // place 1 twice. It needs at least one sample, which the minimum in AdjustTimescaleIfNecessary
    // ensures.
    return (sorted[(count - 1) / 2] + sorted[count / 2]) / 2;
}

}  // namespace

RacePacing::RacePacing(int maxSimulationFramesAhead) : _maxSimulationFramesAhead(maxSimulationFramesAhead) {
    _framesToDoBuffer.SetOverflow(true);
    _avgInputFramesAhead.SetOverflow(true);
}

int RacePacing::CountFramesDue(const RaceTimes& times, int frameCounter) {
    UpdateTargetLead(times);
    const float clockFrame = static_cast<float>(GetClockMs(times)) * FramesPerMs;
    // With a stopwatch at 1000 ms, a lead of 70 and no shift, the clock stands at frame 32.1.
    // Frame counter 33 then gives -0.9 and no frame, 32 gives one, and 30 gives three.
    _framesToDo = clockFrame - static_cast<float>(frameCounter);
    _framesToDoBuffer.Put(_framesToDo);
    if (_framesToDo < -0.5f) {
        ++_skippedFrames;
        return 0;
    }
    // The cap keeps the conversion to int in range when the clock is far off.
    const int behind = static_cast<int>(std::min(clockFrame, WholeRace)) - frameCounter;
    if (behind < 1) return 1;
    ++_multiFrames;
    return behind + 1;
}

void RacePacing::UpdateTargetLead(const RaceTimes& times) {
    _targetMsAhead = times.halfRtt + times.msAheadPadding;
    const double framesAhead = static_cast<double>(_targetMsAhead) / PreciseMsPerFrame;
    if (static_cast<float>(_targetMsAhead) <= static_cast<float>(_maxSimulationFramesAhead) * MsPerFrame) {
        _currentInputBufferFrames = InputBufferFrames;
    } else if (const int beyond = static_cast<int>(framesAhead) - _maxSimulationFramesAhead; beyond >= 1) {
        // With a limit of 10 frames, a lead of 400 ms is 12 frames: inputs go 4 frames ahead
        // instead of 2, and the lead drops by 66 ms to 334. Less than a whole frame beyond the
        // limit leaves the buffer as it was.
        _currentInputBufferFrames = InputBufferFrames + beyond;
        _targetMsAhead -= static_cast<int64_t>(beyond * PreciseMsPerFrame);
    }
}

bool RacePacing::HasPassed(int frame, const RaceTimes& times) const {
    return static_cast<int64_t>(static_cast<float>(GetClockMs(times)) / MsPerFrame) > frame;
}

void RacePacing::ReceiveFramesAhead(float avgInputFramesAhead, int serverFrame) {
    const bool makesSense = std::abs(avgInputFramesAhead) <= WholeRace;  // false for what is no number
    if (makesSense && serverFrame > _timeShiftCooldownFrame) _avgInputFramesAhead.Put(avgInputFramesAhead);
}

void RacePacing::AdjustTimescaleIfNecessary(const RaceTimes& times, int frameCounter) {
    if (_timeShiftCooldown >= 1) {
        --_timeShiftCooldown;
        return;
    }
    const int samples = _avgInputFramesAhead.GetSize();
    if (samples < MinimumFramesAheadSamplesReceived) return;

    const double framesAhead = MedianOf(_avgInputFramesAhead);
    const double padding = static_cast<float>(times.msAheadPadding) / MsPerFrame;
    // The mean covers the displayed frames in which the samples came in, 30 for each.
    const double wanted = padding + WantedFramesAhead - MeanOfNewest(_framesToDoBuffer, FramesPerReport * samples);
    _avgInputFramesAhead.Clear();
    // If inputs arrive 1 frame early where 3 are wanted, the clock moves forward by 66 ms.
    _lastShift = static_cast<int64_t>((wanted - framesAhead) * PreciseMsPerFrame);
    _timeShiftFromServer += _lastShift;
    // A round trip of 140 ms makes this 4 + 30 = 34. Until then reports are ignored by server
    // frame and calls are counted down, so that one error isn't corrected twice.
    _timeShiftCooldown = static_cast<int>(static_cast<float>(times.Rtt()) * FramesPerMs) + FramesPerReport;
    _timeShiftCooldownFrame = frameCounter + _timeShiftCooldown;
}

}  // namespace Vantrell::Qelm
