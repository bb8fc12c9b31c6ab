// The order of the introduction. Most steps follow each other; a few are independent, and prompt when no other does.
#pragma once

#include <optional>
#include <vector>

#include "model/account/synced_settings.h"

namespace Vantrell::Game {

// Until then the server calls everybody the same.
bool HasChosenUsername();

struct OnboardingSettingUtils {
    using Steps = std::vector<OnboardingSetting>;

    static const Steps& AllSteps();          // ascending, None included
    static const Steps& SequentialSteps();   // those in use, ascending
    static const Steps& IndependentSteps();  // the highest priority first

    static OnboardingSetting GetAll(bool filterOutDeprecatedSteps);
    static Steps Split(OnboardingSetting steps);

    static bool DeprecatedStep(OnboardingSetting step);
    static Steps GetRequiredSteps(OnboardingSetting step);
    static std::optional<int> GetIndependentPriority(OnboardingSetting step);
    static bool IsIndependentStep(OnboardingSetting step) { return GetIndependentPriority(step).has_value(); }

    // Whether no step of the sequence and no more urgent independent one wants to prompt now.
    static bool IndependentStepHasPriority(OnboardingSetting step);
};

}  // namespace Vantrell::Game
