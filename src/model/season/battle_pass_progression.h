// The player's standing in one season pass: the progress, the upgrade, and what is claimed. A reward that can be owned
// only once counts as claimed when the inventory has it, wherever it came from.
#pragma once

#include <optional>

#include "foundation/event.h"
#include "model/items/item_counts.h"
#include "model/season/battle_pass.h"

namespace Vantrell::Game {

class BattlePassProgression {
public:
    using ClaimedRewards = OrderedMap<int, ItemCounts>;  // by tier

    // Keeps its own id and its handlers, and tells nobody.
    void CopyFrom(const BattlePassProgression& newProgression);

    // Each change ends with TriggerOnUpdate.
    int GetTotalProgress() const { return _totalProgress; }
    void SetTotalProgress(int totalProgress);
    void AddProgress(int progressionAdded);  // refuses less than 0, as the next one
    void SubtractProgress(int progressionSubtracted);
    bool HasPremium() const { return _premiumUpgrade; }
    void SetPremium(bool isPremium);
    void Clear();
    void TriggerOnUpdate();
    bool HasProgression() const;

    // These record what the server has granted, whatever the pass says. The caller triggers the update.
    void ClaimReward(int slot, int rewardProductId, int amount, bool premium);
    void IncRepeatingTierCounter(int slot, int amount);

    const ClaimedRewards& GetFreeClaimedRewards() const { return _freeClaimed; }
    const ClaimedRewards& GetPremiumClaimedRewards() const { return _premiumClaimed; }
    int GetClaimedRepeatableForStep(int step) const;
    bool HasClaimedReward(int slotId, int rewardProductId, bool premium) const;
    bool HasClaimedFirstFreeReward(const BattlePass& config) const;

    // Without a progress of their own, these ask about the player's.
    int GetNumberOfClaimableRewards(const BattlePass& config, std::optional<int> myProgress = {}) const;
    bool HasAnyClaimableRewards(const BattlePass& config, std::optional<int> myProgress = {}) const {
        return GetNumberOfClaimableRewards(config, myProgress) > 0;
    }
    const BattlePassSlot* GetFirstTierWithClaimableReward(const BattlePass& config, int myProgress) const;
    bool AreTherePremiumTiersICouldClaimIfUpgraded(const BattlePass& config, std::optional<int> myProgress = {}) const;

    // What the tier's button claims next. Only the claims count here, not the inventory.
    std::optional<BattlePass::Reward> GetFirstUnclaimedRewardInSlot(const BattlePassSlot& slot) const;

    Event<> OnUpdateNotification;
    Event<BattlePassProgression&> OnUpdateProgression;
    Event<BattlePassProgression&, int, int, int, bool> OnClaimReward;  // with what ClaimReward was given

    int BattlePassId = -1;

    static constexpr auto Fields() {
        return FieldList(Field<&BattlePassProgression::BattlePassId>(),
                         Field("totalProgression", &BattlePassProgression::_totalProgress),
                         Field("claimedFreeRewards", &BattlePassProgression::_freeClaimed),
                         Field("claimedPremiumRewards", &BattlePassProgression::_premiumClaimed),
                         Field("hasUpgradedPass", &BattlePassProgression::_premiumUpgrade),
                         Field("claimedRepeatable", &BattlePassProgression::_claimedRepeatable));
    }

private:
    const ItemCounts& GetClaimed(int stepId, bool premium) const;
    int ClaimableKeyCount(const BattlePassSlot& slot, bool premium) const;
    int CountSingleRewards(const BattlePassSlot& slot) const;
    int CountRepeats(const BattlePassSlot& slot, int progress) const;

    int _totalProgress = 0;
    ClaimedRewards _freeClaimed;
    ClaimedRewards _premiumClaimed;
    bool _premiumUpgrade = false;
    OrderedMap<int, int> _claimedRepeatable;  // by tier
};

}  // namespace Vantrell::Game
