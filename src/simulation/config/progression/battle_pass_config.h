// A season pass: a track of tiers that open with progress, each with rewards for everybody and for who has upgraded.
// What a player has reached in it, and all that needs the catalogue, is the model's.
#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "foundation/collections/ordered_map.h"
#include "foundation/json/forms.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Qelm {

// When a day of quests opens, and for whom.
struct BpQuestPickerDefinition {
    bool premium = false;
    int day = 0;  // 0 is the pass's first
    int requiredQuestsCompleted = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&BpQuestPickerDefinition::premium>(), Field<&BpQuestPickerDefinition::day>(),
                         Field<&BpQuestPickerDefinition::requiredQuestsCompleted>());
    }
};

struct BattlePassConfig {
    using Rewards = OrderedMap<int, int>;  // item id and count

    // Repeats of the last tier. The first ones cost what the first entry says, and so on; the last entry never ends.
    struct RepeatingTierConfig {
        int NumberOfTiers = 0;
        int ProgressionRequired = 0;
        static constexpr auto Fields() {
            return FieldList(Field("numberOfTiers", &RepeatingTierConfig::NumberOfTiers),
                             Field("progressionRequired", &RepeatingTierConfig::ProgressionRequired));
        }
    };
    struct Repeats {
        int Count = 0;  // that are paid for
        int RemainingProgression = 0;
        int NextRequired = 0;
    };
    struct RepeatingTierData {
        // For the progress beyond the tier. The repeats end before an entry that costs nothing.
        Repeats NumberOfClaims(int relativeProgression) const;

        std::vector<RepeatingTierConfig> ProgressRequirements;
        static constexpr auto Fields() {
            return FieldList(Field("progressRequirements", &RepeatingTierData::ProgressRequirements));
        }
    };

    struct BarStatus {
        int ProgressInTier = 0;
        int RequiredProgressInTier = 0;
        int StepId = 0;  // that the bar leads to
        bool operator==(const BarStatus&) const = default;
    };

    struct BattlePassSlot {
        int GetRequiredProgress() const { return _requiredProgress; }
        bool HasRequiredProgress(int totalProgress) const { return totalProgress >= _requiredProgress; }
        const Rewards& GetFreeRewards() const { return _freeRewards; }
        const Rewards& GetPremiumRewards() const { return _premiumRewards; }
        const Rewards& GetRewards(bool premium) const { return premium ? _premiumRewards : _freeRewards; }
        int GetNumFree() const { return static_cast<int>(_freeRewards.size()); }
        int GetNumPremium() const { return static_cast<int>(_premiumRewards.size()); }
        bool HasAnyRewards(bool checkPremium) const {
            return GetNumFree() > 0 || (checkPremium && GetNumPremium() > 0);
        }

        bool IsRepeatingTier() const { return _repeatingTier.has_value(); }
        int GetAvailableClaims(int totalProgress) const;  // one for reaching the tier, and one for each repeat
        // Throws std::logic_error for a tier that doesn't repeat.
        int GetNumberOfRepeatableClaimsAvailable(int repeatingTiersClaimedBefore, int totalProgress) const;
        bool CanClaimRepeatingTier(int repeatingTiersClaimedBefore, int totalProgress) const;
        // Repeats that aren't claimed fill the bar beyond its end.
        BarStatus GetProgressToNextUnlock(int totalProgress, int prevClaimedRepeating) const;
        Rewards GetRepeatingTierReward(int multiply) const;

        // Set by Init.
        int StepId = 0;
        int DeltaProgress = 0;  // from the tier before

        int _requiredProgress = 0;  // in all
        Rewards _freeRewards;
        Rewards _premiumRewards;  // of a repeating tier: for each repeat
        std::optional<RepeatingTierData> _repeatingTier;

        static constexpr auto Fields() {
            return FieldList(Field("requiredProgress", &BattlePassSlot::_requiredProgress),
                             Field("freeRewards", &BattlePassSlot::_freeRewards),
                             Field("premiumRewards", &BattlePassSlot::_premiumRewards),
                             Field("repeatingTier", &BattlePassSlot::_repeatingTier));
        }
    };

    struct IntroPopup {
        IntroPopupOutfit LeftAnimal;
        IntroPopupOutfit MiddleAnimal;
        IntroPopupOutfit RightAnimal;
        std::vector<int> FlyingRewardItems;
        static constexpr auto Fields() {
            return FieldList(Field<&IntroPopup::LeftAnimal>(), Field<&IntroPopup::MiddleAnimal>(),
                             Field<&IntroPopup::RightAnimal>(), Field<&IntroPopup::FlyingRewardItems>());
        }
    };

    struct BattlePass {
        void Init();

        // In Unix milliseconds. The first and the last of them don't belong to the pass.
        int64_t GetStartDateInMillis() const { return startTime.UnixMilliseconds(); }
        int64_t GetEndDateInMillis() const { return endTime.UnixMilliseconds(); }
        bool IsActive(int64_t now) const { return GetStartDateInMillis() < now && now < GetEndDateInMillis(); }

        // Null when there is none.
        const BattlePassSlot* GetSlotByKey(int key) const;
        const BattlePassSlot* GetActiveSlot(int totalProgression) const;    // the last one reached, else the highest
        const BattlePassSlot* GetNextRequired(int totalProgression) const;  // a repeating tier follows itself

        int GetTotalNumberOfSlots() const { return static_cast<int>(track.size()); }
        std::vector<const BattlePassSlot*> GetAllUncompletedTiers(int totalProgression) const;
        int GetProgressionForTiers(int totalProgression, int tiers) const;  // the next ones whole, whatever is done
        std::set<int> GetAllItemRewardIDs() const;

        int id = 0;
        std::string title;
        std::string alternateTitle;
        std::string alternateFlavourText;
        int MinSupportedVersion = 0;
        DateTime startTime;
        DateTime endTime;
        int returnsAfterDays = 0;  // from start to start; 0: never
        int returnOf = 0;          // the id of its first time; 0: this is it
        int64_t preShowTime = 0;
        int64_t lingerTime = 0;
        int64_t offsetDelay = 0;
        OrderedMap<int, BattlePassSlot> track;  // by step id, in the order of the track
        int progressPerQuest = 0;
        int premiumProgressBonus = 0;
        std::optional<BattlePassConfig::IntroPopup> IntroPopup;
        std::vector<BpQuestPickerDefinition> QuestPickers;

        static constexpr auto Fields() {
            return FieldList(
                Field<&BattlePass::id>(), Field<&BattlePass::title>(), Field("altTitle", &BattlePass::alternateTitle),
                Field("altFlavourText", &BattlePass::alternateFlavourText),
                Field("minBuild", &BattlePass::MinSupportedVersion), Field<&BattlePass::startTime>(),
                Field<&BattlePass::endTime>(), Field<&BattlePass::returnsAfterDays>(), Field<&BattlePass::returnOf>(),
                Field<&BattlePass::preShowTime>(), Field<&BattlePass::lingerTime>(), Field<&BattlePass::offsetDelay>(),
                Field<&BattlePass::track>(), Field<&BattlePass::progressPerQuest>(),
                Field<&BattlePass::premiumProgressBonus>(), Field("introPopup", &BattlePass::IntroPopup),
                Field<&BattlePass::QuestPickers>());
        }
    };

    const BattlePass* GetCurrentBattlePass(int64_t now) const;  // the last active one; null when there is none

    OrderedMap<int, BattlePass> BattlePasses;  // by id
};

}  // namespace Vantrell::Qelm
