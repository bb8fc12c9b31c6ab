// Measures the displayed frames of about the first minute of a race, and what happened when they were slow.
#pragma once

#include <array>
#include <vector>

#include "model/hooks.h"
#include "platform/objects/component.h"

namespace Vantrell::Game {

class FPSSampler final : public Component {
public:
    static const ObjectType<FPSSampler> Type;
    static constexpr int MaxSamples = 2048;

    // Frames that are too slow add up their excess; each time that it reaches 50 ms is one long frame.
    struct LongFrames {
        int All = 0;
        int WithPowerups = 0;  // in a second in which views were made
        int WithDeaths = 0;
    };

    void Record(float seconds);
    void OnPowerupCreated() { _seconds[_samples.size() / SamplesInASecond].hasPowerups = true; }
    void OnPlayerDiedOnScreen() { _seconds[_samples.size() / SamplesInASecond].hasDeaths = true; }

    int GetCurrentFps() const;
    LongFrames GetLongFrames() const;  // the newest sample isn't looked at
    void AttachAnalytics(AnalyticsParameters& parameters) const;

    // Whether the last race that was reported had so many long frames that lower quality should be offered. True once.
    static bool TakePerformanceWarning();

private:
    static constexpr int SamplesInASecond = 30;
    struct Second {
        bool hasPowerups = false, hasDeaths = false;
    };

    void OnCreate() override { _samples.reserve(MaxSamples); }
    void OnFrame() override;

    std::vector<float> _samples;
    std::array<Second, MaxSamples / SamplesInASecond + 1> _seconds;
    int _skipFrames = 30;
};

}  // namespace Vantrell::Game
