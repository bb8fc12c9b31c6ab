/*
 * Measures how smoothly a race runs. Each frame adds its length to a list until that is full, and
 * the frame rate, the long frames and the analytics are worked out from the list when asked for.
 * Attaching the analytics may also leave a warning in the world, which waits there until it is
 * taken.
 */
#include "race/driver/fps_sampler.h"

#include <algorithm>
#include <cmath>

#include "app/diagnostics/debug_display.h"
#include "model/account/device_settings.h"
#include "model/remote_config.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "race/driver/game_controller.h"

namespace Vantrell::Game {

const ObjectType<FPSSampler> FPSSampler::Type{"FPSSampler"};

namespace {

constexpr float OneFrameInSeconds = 0.033333335f;
constexpr float MaxFrameLengthInSeconds = 1;
constexpr float AccumulationThreshold = 0.036666669f;
constexpr float LongFrameThreshold = 0.050000004f;

struct PerformanceWarning {
    bool isDue = false;
};

}  // namespace

void FPSSampler::OnFrame() {
    // Without a race the frames to skip aren't used up, since the first test already ends the
    // condition.
    if (!GameController::Instance() || _skipFrames-- > 0) return;
    if (_samples.size() == MaxSamples) return SetEnabled(false);
    Record(FrameTime::Now().UnscaledStep);
    if (_samples.size() % SamplesInASecond != 0) return;
    DebugDisplay::DisplayData("FPS", GetCurrentFps());
    DebugDisplay::DisplayData("longFrames", GetLongFrames().All);
}

void FPSSampler::Record(float seconds) {
    // The lower limit makes a shorter frame count as one of 1/30 second, so no sample stands for
    // more than about 30 fps.
    if (_samples.size() < MaxSamples)
        _samples.push_back(std::clamp(seconds, OneFrameInSeconds, MaxFrameLengthInSeconds));
}

int FPSSampler::GetCurrentFps() const {
    int frames = 0;
    float seconds = 0;
    for (auto sample = _samples.rbegin(); sample != _samples.rend() && seconds < 1; ++sample) {
        seconds += *sample;
        // Rounding may carry 30 samples of 1/30 slightly past one second; the margin still counts
        // the last of them, but not a 31st at 1.033.
        frames += seconds <= 1.01f;
    }
    return frames;
}

FPSSampler::LongFrames FPSSampler::GetLongFrames() const {
    LongFrames found;
    float excess = 0;
    for (size_t i = 0; i + 1 < _samples.size(); ++i) {
        // Frames in a row add up what they take beyond the threshold, and one that stays within it
        // starts over. Two of 0.07 bring the excess to 0.033 and then 0.067, so together they make
        // one long frame.
        excess = _samples[i] > AccumulationThreshold ? excess + (_samples[i] - AccumulationThreshold) : 0;
        if (excess < LongFrameThreshold) continue;
        excess = 0;
        ++found.All;
        found.WithPowerups += _seconds[i / SamplesInASecond].hasPowerups;
        found.WithDeaths += _seconds[i / SamplesInASecond].hasDeaths;
    }
    return found;
}

void FPSSampler::AttachAnalytics(AnalyticsParameters& parameters) const {
    if (!_samples.empty()) {
        double mean = 0, variance = 0;
        // Averages the rates, not the times: samples of 1/30 and 0.1 give a mean of 20 and a
        // variance of 100.
        for (const float sample : _samples) mean += 1 / sample / _samples.size();
        for (const float sample : _samples) variance += std::pow(1 / sample - mean, 2) / _samples.size();
        parameters.insert(parameters.end(),
                          {{"avg_fps", mean}, {"var_fps", variance}, {"std_fps", std::sqrt(variance)}});
    }
    const LongFrames longFrames = GetLongFrames();
    parameters.insert(parameters.end(), {{"performance_enabled", !Storage::DeviceSettings->PerformanceQuality()},
                                         {"long_frames", int64_t{longFrames.All}},
                                         {"long_frames_from_powerups", int64_t{longFrames.WithPowerups}},
                                         {"long_frames_from_deaths", int64_t{longFrames.WithDeaths}}});
    if (longFrames.All >= QelmRemoteConfig::PerformancePopupNumFrames()) InWorld<PerformanceWarning>().isDue = true;
}

bool FPSSampler::TakePerformanceWarning() { return std::exchange(InWorld<PerformanceWarning>().isDue, false); }

}  // namespace Vantrell::Game
