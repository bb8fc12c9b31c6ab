#include "model/season/battle_pass_progression.h"

#include <algorithm>

#include "foundation/collections/maps.h"
#include "foundation/within_int.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/coming_gifts.h"

namespace Vantrell::Game {

using Core::Log::Loggers;
using Utils::Extensions::GetOrDefault;

namespace {

bool IsOwnedAlready(int productId) { return HasWonForGood(productId); }

}  // namespace

void BattlePassProgression::CopyFrom(const BattlePassProgression& newProgression) {
    const int ownId = BattlePassId;
    ForEachField<BattlePassProgression>([&](const auto& field) { this->*field.member = newProgression.*field.member; });
    BattlePassId = ownId;
}

void BattlePassProgression::SetTotalProgress(int totalProgress) {
    _totalProgress = totalProgress;
    TriggerOnUpdate();
}

void BattlePassProgression::AddProgress(int progressionAdded) {
    if (progressionAdded < 0) return Loggers::Player.Warn("Can't add negative progression to battlepass!");
    SetTotalProgress(SumWithinInt(_totalProgress, progressionAdded));
}

void BattlePassProgression::SubtractProgress(int progressionSubtracted) {
    if (progressionSubtracted < 0) return Loggers::Player.Warn("Can't subtract negative progression to battlepass!");
    SetTotalProgress(SumWithinInt(_totalProgress, -progressionSubtracted));
}

void BattlePassProgression::SetPremium(bool isPremium) {
    _premiumUpgrade = isPremium;
    TriggerOnUpdate();
}

void BattlePassProgression::Clear() {
    CopyFrom(BattlePassProgression());
    TriggerOnUpdate();
}

void BattlePassProgression::TriggerOnUpdate() {
    OnUpdateNotification.Raise();
    OnUpdateProgression.Raise(*this);
}

bool BattlePassProgression::HasProgression() const {
    return _totalProgress > 0 || _premiumUpgrade || !_freeClaimed.empty() || !_premiumClaimed.empty();
}

void BattlePassProgression::ClaimReward(int slot, int rewardProductId, int amount, bool premium) {
    int& claimed = (premium ? _premiumClaimed : _freeClaimed)[slot][rewardProductId];
    claimed = SumWithinInt(claimed, amount);
    OnClaimReward.Raise(*this, slot, rewardProductId, amount, premium);
}

void BattlePassProgression::IncRepeatingTierCounter(int slot, int amount) {
    _claimedRepeatable[slot] = SumWithinInt(_claimedRepeatable[slot], amount);
}

int BattlePassProgression::GetClaimedRepeatableForStep(int step) const {
    return GetOrDefault(_claimedRepeatable, step, 0);
}

const ItemCounts& BattlePassProgression::GetClaimed(int stepId, bool premium) const {
    static const ItemCounts nothing;
    const ClaimedRewards& claimed = premium ? _premiumClaimed : _freeClaimed;
    return claimed.contains(stepId) ? claimed.at(stepId) : nothing;
}

bool BattlePassProgression::HasClaimedReward(int slotId, int rewardProductId, bool premium) const {
    return IsOwnedAlready(rewardProductId) || GetOrDefault(GetClaimed(slotId, premium), rewardProductId, 0) > 0;
}

bool BattlePassProgression::HasClaimedFirstFreeReward(const BattlePass& config) const {
    for (const auto& [step, slot] : config.track) {
        if (slot.GetNumFree() > 0) return HasClaimedReward(step, slot.GetFreeRewards().begin()->first, false);
    }
    return false;
}

int BattlePassProgression::ClaimableKeyCount(const BattlePassSlot& slot, bool premium) const {
    const ItemCounts &claimed = GetClaimed(slot.StepId, premium), &rewards = slot.GetRewards(premium);
    return std::count_if(rewards.begin(), rewards.end(), [&](const auto& reward) {
        return !IsOwnedAlready(reward.first) && !claimed.contains(reward.first);
    });
}

int BattlePassProgression::CountSingleRewards(const BattlePassSlot& slot) const {
    return ClaimableKeyCount(slot, false) + (_premiumUpgrade ? ClaimableKeyCount(slot, true) : 0);
}

int BattlePassProgression::CountRepeats(const BattlePassSlot& slot, int progress) const {
    return std::max(0, slot.GetNumberOfRepeatableClaimsAvailable(GetClaimedRepeatableForStep(slot.StepId), progress));
}

int BattlePassProgression::GetNumberOfClaimableRewards(const BattlePass& config, std::optional<int> myProgress) const {
    const int progress = myProgress.value_or(_totalProgress);
    int count = 0;
    for (const auto& [step, slot] : config.track) {
        if (!slot.HasRequiredProgress(progress)) continue;
        if (!slot.IsRepeatingTier()) {
            count += CountSingleRewards(slot);
        } else if (_premiumUpgrade) {
            count += CountRepeats(slot, progress);
        }
    }
    return count;
}

const BattlePassSlot* BattlePassProgression::GetFirstTierWithClaimableReward(const BattlePass& config,
                                                                             int myProgress) const {
    for (const auto& [step, slot] : config.track) {
        if (!slot.HasRequiredProgress(myProgress) || (slot.IsRepeatingTier() && !_premiumUpgrade)) continue;
        if ((slot.IsRepeatingTier() && CountRepeats(slot, myProgress) > 0) || CountSingleRewards(slot) > 0)
            return &slot;
    }
    return nullptr;
}

bool BattlePassProgression::AreTherePremiumTiersICouldClaimIfUpgraded(const BattlePass& config,
                                                                      std::optional<int> myProgress) const {
    if (_premiumUpgrade) return false;
    const int progress = myProgress.value_or(_totalProgress);
    for (const auto& [step, slot] : config.track) {
        if (!slot.HasRequiredProgress(progress)) continue;
        if ((slot.IsRepeatingTier() ? CountRepeats(slot, progress) : slot.GetNumPremium()) > 0) return true;
    }
    return false;
}

std::optional<BattlePass::Reward> BattlePassProgression::GetFirstUnclaimedRewardInSlot(
    const BattlePassSlot& slot) const {
    for (const bool premium : {false, true}) {
        for (const auto& [id, amount] : slot.GetRewards(premium)) {
            if (!GetClaimed(slot.StepId, premium).contains(id)) return BattlePass::Reward{id, amount, premium};
        }
    }
    return {};
}

}  // namespace Vantrell::Game
