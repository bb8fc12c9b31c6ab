#include "model/config/runners_road.h"

#include <algorithm>
#include <functional>
#include <iterator>

namespace Vantrell::Game {

bool RunnersRoadStep::HasReward() const {
    if (Reward) return !Reward->empty();
    return Unlocks2V2GameMode || UnlocksClans || UnlocksSlamAbility || UnlocksSpecial || UnlocksFreeAnimalRotation ||
           UnlocksRunnerPass;
}

void RunnersRoadConfig::Init() {
    Steps.clear();
    std::copy_if(_allSteps.begin(), _allSteps.end(), std::back_inserter(Steps),
                 [](const RunnersRoadStep& step) { return !step.ABTesting || step.ABTesting->IsForThisPlayer(); });
    LastStepLevelRequirement = Steps.empty() ? 0 : Steps.back().AccountLevelRequired;

    _unlocks2V2Key = FindUnlock(&RunnersRoadStep::Unlocks2V2GameMode);
    _unlocksClansKey = FindUnlock(&RunnersRoadStep::UnlocksClans);
    _unlocksSlamKey = FindUnlock(&RunnersRoadStep::UnlocksSlamAbility);
    _unlocksSpecialKey = FindUnlock(&RunnersRoadStep::UnlocksSpecial);
    _unlocksFreeAnimalRotationKey = FindUnlock(&RunnersRoadStep::UnlocksFreeAnimalRotation);
    _unlocksRunnerPassKey = FindUnlock(&RunnersRoadStep::UnlocksRunnerPass);
}

RunnersRoadConfig::Key RunnersRoadConfig::FindUnlock(bool RunnersRoadStep::*unlocks) const {
    const auto step = std::find_if(Steps.begin(), Steps.end(), std::mem_fn(unlocks));
    return step == Steps.end() ? std::nullopt : Key(step->Id);
}

bool RunnersRoadConfig::HasUnlockedStep(const StepIds& claimed, std::string_view stepId) {
    return std::find(claimed.begin(), claimed.end(), stepId) != claimed.end();
}

const RunnersRoadStep* RunnersRoadConfig::GetRunnersRoadStep(std::string_view id) const {
    const auto step =
        std::find_if(Steps.begin(), Steps.end(), [&](const RunnersRoadStep& step) { return step.Id == id; });
    return step == Steps.end() ? nullptr : &*step;
}

std::string RunnersRoadConfig::GetNextRunnersRoadStep(const StepIds& claimed) const {
    if (Steps.empty()) return {};
    const auto next = std::find_if(Steps.begin(), Steps.end(),
                                   [&](const RunnersRoadStep& step) { return !HasUnlockedStep(claimed, step.Id); });
    return (next == Steps.end() ? Steps.front() : *next).Id;
}

}  // namespace Vantrell::Game
