#include "model/config/runners_road.h"

#include <algorithm>
#include <functional>
#include <iterator>

#include "foundation/json/write_json.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"

namespace Vantrell::Game {

namespace {

int IndexOfFirst(const std::vector<RunnersRoadStep>& steps, auto&& fits) {
    const auto step = std::find_if(steps.begin(), steps.end(), fits);
    return step == steps.end() ? -1 : static_cast<int>(step - steps.begin());
}

}  // namespace

std::string RunnersRoadStep::ToString() const { return WriteJson(*this, Omit::Absent); }

bool RunnersRoadStep::HasReward() const { return Reward ? !Reward->empty() : GetUnlock() != 0; }

int RunnersRoadStep::GetUnlock() const {
    const std::pair<bool, int> unlocks[] = {
        {Unlocks2V2GameMode, Items::UnlockDuos},
        {UnlocksSlamAbility, Items::UnlockSlam},
        {UnlocksClans, Items::UnlockClans},
        {UnlocksSpecial, Items::UnlockSpecial},
        {UnlocksFreeAnimalRotation, Items::UnlockFreeRotation},
        {UnlocksRunnerPass, Items::UnlockRunnerPass},
    };
    for (const auto& [isOpened, item] : unlocks) {
        if (isOpened) return item;
    }
    return 0;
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
    const int index = IndexOfUnlock(unlocks);
    return index < 0 ? std::nullopt : Key(Steps[index].Id);
}

int RunnersRoadConfig::IndexOfUnlock(bool RunnersRoadStep::*unlocks) const {
    return IndexOfFirst(Steps, std::mem_fn(unlocks));
}

bool RunnersRoadConfig::HasUnlocked2v2() { return Storage::Account->HasUnlocked2v2; }

bool RunnersRoadConfig::HasUnlockedSlam() { return Storage::Account->HasUnlockedSlamAbility; }

bool RunnersRoadConfig::HasUnlockedFreeAnimalRotation() { return Storage::Account->HasUnlockedFreeAnimalRotation; }

bool RunnersRoadConfig::HasUnlockedStep(const StepIds& claimed, std::string_view stepId) {
    return std::find(claimed.begin(), claimed.end(), stepId) != claimed.end();
}

const RunnersRoadStep* RunnersRoadConfig::GetRunnersRoadStep(std::string_view id) const {
    const int index = GetStepIndex(id);
    return index < 0 ? nullptr : &Steps[index];
}

int RunnersRoadConfig::GetStepIndex(std::string_view id) const {
    return IndexOfFirst(Steps, [&](const RunnersRoadStep& step) { return step.Id == id; });
}

std::pair<int, int> RunnersRoadConfig::GetMinMax(int accountLevel) const {
    const int next = IndexOfFirst(Steps, [&](const auto& step) { return step.AccountLevelRequired >= accountLevel; });
    return {LevelAt(next - 1), LevelAt(next)};
}

std::optional<float> RunnersRoadConfig::GetProgressionForStep(std::string_view stepId) const {
    const RunnersRoadStep* step = GetRunnersRoadStep(stepId);
    if (!step) return {};
    const int level = Storage::Account->Level();
    if (level >= step->AccountLevelRequired) return 1.0f;
    if (level + 1 < step->AccountLevelRequired) return 0.0f;
    const int required = std::max(1, Config::Awards().GetXpRequiredToLevel(level));
    return std::clamp(static_cast<float>(Storage::Account->Experience()) / static_cast<float>(required), 0.0f, 0.99f);
}

std::string RunnersRoadConfig::GetNextRunnersRoadStep(const StepIds& claimed) const {
    if (Steps.empty()) return {};
    const auto next = std::find_if(Steps.begin(), Steps.end(),
                                   [&](const RunnersRoadStep& step) { return !HasUnlockedStep(claimed, step.Id); });
    return (next == Steps.end() ? Steps.front() : *next).Id;
}

void RunnersRoadConfig::UpdateNextRunnersRoadStep(const StepIds& claimed) const {
    Storage::Account->CurrentRunnersRoadStep = GetNextRunnersRoadStep(claimed);
}

}  // namespace Vantrell::Game
