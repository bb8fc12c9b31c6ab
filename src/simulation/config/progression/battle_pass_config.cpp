/*
 * Works out what a player's total progress opens on a pass's track: the slot reached, the one
 * after it, the claims of a repeating tier and the fill of the bar. The total and the number of
 * earlier claims come in with each call. RepeatsOf turns the total into progress beyond a tier,
 * and NumberOfClaims spends that on the repeat stages. Init has to run after the track is filled,
 * since GetNextRequired, GetProgressionForTiers and the bar read what it sets.
 */
#include "simulation/config/progression/battle_pass_config.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/collections/maps.h"
#include "foundation/within_int.h"

namespace Vantrell::Qelm {

using BattlePass = BattlePassConfig::BattlePass;
using BattlePassSlot = BattlePassConfig::BattlePassSlot;

namespace {

BattlePassConfig::Repeats RepeatsOf(const BattlePassSlot& slot, int totalProgress) {
    if (!slot.IsRepeatingTier()) return {};
    // Negative while the tier isn't reached. The subtraction is done in 64 bits because two ints
    // far apart could overflow.
    return slot._repeatingTier->NumberOfClaims(WithinInt(int64_t{totalProgress} - slot._requiredProgress));
}

}  // namespace

// Buys repeats stage by stage until the progress runs out. With stages of 2 at 100 and then 200
// each, 500 pays for 2 (300 left) and 1 more (100 left), which gives {3, 100, 200}.
BattlePassConfig::Repeats BattlePassConfig::RepeatingTierData::NumberOfClaims(int relativeProgression) const {
    Repeats repeats{0, relativeProgression, 0};
    for (const RepeatingTierConfig& stage : ProgressRequirements) {
        if (stage.ProgressionRequired < 1) break;
        // Negative progress counts as 0 here: a negative quotient would give std::clamp an upper
        // bound below its lower one, which is undefined.
        const int affordable = std::max(0, repeats.RemainingProgression) / stage.ProgressionRequired;
        const bool isLast = &stage == &ProgressRequirements.back();
        const int paid = isLast ? affordable : std::clamp(stage.NumberOfTiers, 0, affordable);
        repeats.Count += paid;
        repeats.RemainingProgression -= paid * stage.ProgressionRequired;
        repeats.NextRequired = stage.ProgressionRequired;
        // A stage bought out exactly goes on to the next one, so NextRequired becomes the new
        // price: 200 in the example above leaves 0 and asks for 200, not 100.
        if (paid < stage.NumberOfTiers) break;
    }
    return repeats;
}

int BattlePassSlot::GetAvailableClaims(int totalProgress) const {
    // The 1 is added even when the tier isn't reached, so callers check HasRequiredProgress first.
    return WithinInt(int64_t{1} + RepeatsOf(*this, totalProgress).Count);
}

int BattlePassSlot::GetNumberOfRepeatableClaimsAvailable(int repeatingTiersClaimedBefore, int totalProgress) const {
    if (!IsRepeatingTier()) throw std::logic_error("Should not ask a non-repeatable tier about this");
    return HasRequiredProgress(totalProgress) ? GetAvailableClaims(totalProgress) - repeatingTiersClaimedBefore : 0;
}

bool BattlePassSlot::CanClaimRepeatingTier(int repeatingTiersClaimedBefore, int totalProgress) const {
    // The check on the left keeps the call on the right from throwing for a plain tier.
    return IsRepeatingTier() && GetNumberOfRepeatableClaimsAvailable(repeatingTiersClaimedBefore, totalProgress) > 0;
}

BattlePassConfig::BarStatus BattlePassSlot::GetProgressToNextUnlock(int totalProgress, int prevClaimedRepeating) const {
    const Repeats repeats = RepeatsOf(*this, totalProgress);
    const int64_t unclaimed = std::max<int64_t>(0, int64_t{repeats.Count} - prevClaimedRepeating);
    // Unclaimed repeats are all valued at the current price: with 30 left over, 3 repeats paid
    // for, 1 claimed and a price of 100, the bar shows 230 of 100.
    return {WithinInt(repeats.RemainingProgression + unclaimed * repeats.NextRequired), repeats.NextRequired, StepId};
}

BattlePassConfig::Rewards BattlePassSlot::GetRepeatingTierReward(int multiply) const {
    return Utils::Extensions::MultipliedValueDict(_premiumRewards, multiply);
}

void BattlePass::Init() {
    for (auto& [step, slot] : track) {
        // The tier before is the one whose key is lower by exactly 1. After a gap in the keys
        // there is none, and the delta is then the whole requirement.
        const BattlePassSlot* before = GetSlotByKey(WithinInt(int64_t{step} - 1));
        slot.StepId = step;
        slot.DeltaProgress = WithinInt(int64_t{slot._requiredProgress} - (before ? before->_requiredProgress : 0));
    }
}

const BattlePassSlot* BattlePass::GetSlotByKey(int key) const {
    const auto slot = track.find(key);
    return slot == track.end() ? nullptr : &slot->second;
}

const BattlePassSlot* BattlePass::GetActiveSlot(int totalProgression) const {
    const BattlePassSlot *reached = nullptr, *highest = nullptr;
    for (const auto& [step, slot] : track) {
        // Later slots overwrite earlier ones, so the order of the track decides here, not the size
        // of the requirement.
        if (slot.HasRequiredProgress(totalProgression)) reached = &slot;
        if (!highest || slot._requiredProgress > highest->_requiredProgress) highest = &slot;
    }
    return reached ? reached : highest;
}

const BattlePassSlot* BattlePass::GetNextRequired(int totalProgression) const {
    const BattlePassSlot* active = GetActiveSlot(totalProgression);
    if (!active) return nullptr;
    if (const BattlePassSlot* next = GetSlotByKey(WithinInt(int64_t{active->StepId} + 1))) return next;
    return active->IsRepeatingTier() ? active : nullptr;
}

std::vector<const BattlePassSlot*> BattlePass::GetAllUncompletedTiers(int totalProgression) const {
    std::vector<const BattlePassSlot*> slots;
    for (const auto& [step, slot] : track) {
        if (!slot.HasRequiredProgress(totalProgression)) slots.push_back(&slot);
    }
    return slots;
}

int BattlePass::GetProgressionForTiers(int totalProgression, int tiers) const {
    std::vector<const BattlePassSlot*> ahead = GetAllUncompletedTiers(totalProgression);
    std::stable_sort(ahead.begin(), ahead.end(),
                     [](auto* a, auto* b) { return a->_requiredProgress < b->_requiredProgress; });
    int64_t progress = 0;
    // Adds whole deltas: with tiers at 100, 250 and 400 and a total of 120, two tiers give 150 +
    // 150 = 300. Asking for more tiers than are left adds just those left.
    for (int i = 0; i < tiers && i < std::ssize(ahead); ++i) progress += ahead[i]->DeltaProgress;
    return WithinInt(progress);
}

std::set<int> BattlePass::GetAllItemRewardIDs() const {
    // The set drops duplicates, so an item that is both a free and a premium reward appears once.
    std::set<int> ids;
    for (const auto& [step, slot] : track) {
        for (const auto& [id, count] : slot._freeRewards) ids.insert(id);
        for (const auto& [id, count] : slot._premiumRewards) ids.insert(id);
    }
    return ids;
}

const BattlePass* BattlePassConfig::GetCurrentBattlePass(int64_t now) const {
    const BattlePass* current = nullptr;
    for (const auto& [id, pass] : BattlePasses) {
        if (pass.IsActive(now)) current = &pass;
    }
    return current;
}

}  // namespace Vantrell::Qelm
