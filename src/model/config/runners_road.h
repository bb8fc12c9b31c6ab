// The reward road: steps that open with the account's level, give items and unlock parts of the game. The account keeps
// the ids of the steps that the player has claimed.
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/json/fields.h"
#include "model/config/ab_variant.h"
#include "model/items/item_counts.h"

namespace Vantrell::Game {

struct RunnersRoadStep {
    bool HasReward() const;
    int GetUnlock() const;         // the item that stands for what it opens, the first of several; 0 for none
    std::string ToString() const;  // as JSON

    std::string Id;
    int AccountLevelRequired = 0;
    std::optional<ItemCounts> Reward;
    bool Unlocks2V2GameMode = false;
    bool UnlocksClans = false;
    bool UnlocksSlamAbility = false;
    bool UnlocksSpecial = false;
    bool UnlocksFreeAnimalRotation = false;
    bool UnlocksRunnerPass = false;
    std::string CustomLocalizedTextTerm;
    std::optional<ABVariant> ABTesting;

    static constexpr auto Fields() {
        return FieldList(
            Field("id", &RunnersRoadStep::Id), Field("accountLevelRequired", &RunnersRoadStep::AccountLevelRequired),
            Field("reward", &RunnersRoadStep::Reward), Field("unlocks2v2", &RunnersRoadStep::Unlocks2V2GameMode),
            Field("unlocksClans", &RunnersRoadStep::UnlocksClans),
            Field("unlocksSlamAbility", &RunnersRoadStep::UnlocksSlamAbility),
            Field("unlocksSpecial", &RunnersRoadStep::UnlocksSpecial),
            Field("unlocksFreeAnimalRotation", &RunnersRoadStep::UnlocksFreeAnimalRotation),
            Field("unlocksRunnerPass", &RunnersRoadStep::UnlocksRunnerPass),
            Field("customLocalizedText", &RunnersRoadStep::CustomLocalizedTextTerm),
            Field("abVariant", &RunnersRoadStep::ABTesting));
    }
};

class RunnersRoadConfig {
public:
    using StepIds = std::vector<std::string>;

    void Init();  // picks the steps for this player

    // Whether the step that unlocks this is claimed. Where no step does, only the season pass is open.
    bool HasUnlocked2V2Step(const StepIds& claimed) const { return HasUnlocked(claimed, _unlocks2V2Key); }
    bool HasUnlockedClansStep(const StepIds& claimed) const { return HasUnlocked(claimed, _unlocksClansKey); }
    bool HasUnlockedSlamAbilityStep(const StepIds& claimed) const { return HasUnlocked(claimed, _unlocksSlamKey); }
    bool HasUnlockedSpecialStep(const StepIds& claimed) const { return HasUnlocked(claimed, _unlocksSpecialKey); }
    bool HasUnlockedFreeAnimalRotationStep(const StepIds& claimed) const {
        return HasUnlocked(claimed, _unlocksFreeAnimalRotationKey);
    }
    bool HasUnlockedRunnerPassStep(const StepIds& claimed) const {
        return !_unlocksRunnerPassKey || HasUnlocked(claimed, _unlocksRunnerPassKey);
    }
    static bool HasUnlockedStep(const StepIds& claimed, std::string_view stepId);

    // The same for the player.
    static bool HasUnlocked2v2();
    static bool HasUnlockedSlam();
    static bool HasUnlockedFreeAnimalRotation();

    const RunnersRoadStep* GetRunnersRoadStep(std::string_view id) const;  // null when there is none
    int GetRunnersRoadStepIndex(std::string_view id) const { return std::max(0, GetStepIndex(id)); }
    // -1 when there is none.
    int GetStepIndex(std::string_view id) const;
    int GetUnlock2v2StepIndex() const { return IndexOfUnlock(&RunnersRoadStep::Unlocks2V2GameMode); }
    int GetUnlockSpecialStepIndex() const { return IndexOfUnlock(&RunnersRoadStep::UnlocksSpecial); }
    // 0 when no step does.
    int GetAccountLevelToUnlock2v2() const { return LevelAt(GetUnlock2v2StepIndex()); }
    int GetAccountLevelToUnlockSpecial() const { return LevelAt(GetUnlockSpecialStepIndex()); }

    // The levels of the first step from this level on, and of the one before it; both 0 beyond the road.
    std::pair<int, int> GetMinMax(int accountLevel) const;
    // How near the player is to a step: 1 when it is reached, else 0, or up to 0.99 when it comes with the next level.
    std::optional<float> GetProgressionForStep(std::string_view stepId) const;

    // The first step that isn't claimed; the first of all once every step is, and nothing for a road without steps.
    std::string GetNextRunnersRoadStep(const StepIds& claimed) const;
    void UpdateNextRunnersRoadStep(const StepIds& claimed) const;  // makes it the account's current one

    std::vector<RunnersRoadStep> Steps;
    int LastStepLevelRequirement = 0;

    static constexpr auto Fields() { return FieldList(Field("steps", &RunnersRoadConfig::_allSteps)); }

private:
    using Key = std::optional<std::string>;
    static bool HasUnlocked(const StepIds& claimed, const Key& key) { return key && HasUnlockedStep(claimed, *key); }
    int LevelAt(int index) const { return index < 0 ? 0 : Steps[index].AccountLevelRequired; }
    int IndexOfUnlock(bool RunnersRoadStep::*unlocks) const;
    Key FindUnlock(bool RunnersRoadStep::*unlocks) const;

    std::vector<RunnersRoadStep> _allSteps;
    Key _unlocks2V2Key;
    Key _unlocksClansKey;
    Key _unlocksSlamKey;
    Key _unlocksSpecialKey;
    Key _unlocksFreeAnimalRotationKey;
    Key _unlocksRunnerPassKey;
};

}  // namespace Vantrell::Game
