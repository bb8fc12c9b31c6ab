// A season pass: a track of tiers that open with progress, each with rewards for everybody and for who has upgraded.
// What a player has reached in it, and all that needs the catalogue, is the model's.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "foundation/collections/ordered_map.h"
#include "foundation/json/forms.h"
#include "simulation/player_data/animal_state.h"
#include "simulation/player_data/quests.h"

namespace Vantrell::Qelm {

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
    struct RepeatingTierData {
        std::vector<RepeatingTierConfig> ProgressRequirements;
        static constexpr auto Fields() {
            return FieldList(Field("progressRequirements", &RepeatingTierData::ProgressRequirements));
        }
    };

    struct BattlePassSlot {
        int GetRequiredProgress() const { return _requiredProgress; }
        bool HasRequiredProgress(int totalProgress) const { return totalProgress >= _requiredProgress; }
        const Rewards& GetFreeRewards() const { return _freeRewards; }
        const Rewards& GetPremiumRewards() const { return _premiumRewards; }
        bool IsRepeatingTier() const { return _repeatingTier.has_value(); }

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
            return FieldList(Field("LeftAnimal", &IntroPopup::LeftAnimal),
                             Field("MiddleAnimal", &IntroPopup::MiddleAnimal),
                             Field("RightAnimal", &IntroPopup::RightAnimal),
                             Field("FlyingRewardItems", &IntroPopup::FlyingRewardItems));
        }
    };

    struct BattlePass {
        void Init();

        int id = 0;
        std::string title;
        std::string alternateTitle;
        std::string alternateFlavourText;
        int MinSupportedVersion = 0;
        DateTime startTime;
        DateTime endTime;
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
                Field("id", &BattlePass::id), Field("title", &BattlePass::title),
                Field("altTitle", &BattlePass::alternateTitle),
                Field("altFlavourText", &BattlePass::alternateFlavourText),
                Field("minBuild", &BattlePass::MinSupportedVersion), Field("startTime", &BattlePass::startTime),
                Field("endTime", &BattlePass::endTime), Field("preShowTime", &BattlePass::preShowTime),
                Field("lingerTime", &BattlePass::lingerTime), Field("offsetDelay", &BattlePass::offsetDelay),
                Field("track", &BattlePass::track), Field("progressPerQuest", &BattlePass::progressPerQuest),
                Field("premiumProgressBonus", &BattlePass::premiumProgressBonus),
                Field("introPopup", &BattlePass::IntroPopup), Field("QuestPickers", &BattlePass::QuestPickers));
        }
    };

    OrderedMap<int, BattlePass> BattlePasses;  // by id
};

}  // namespace Vantrell::Qelm
