// The season pass: its rewards, one by one or all at once, and its quests.
#include "app/online/answer_table.h"
#include "app/online/answers/granting.h"
#include "model/config/config.h"
#include "model/items/inventory.h"
#include "model/messages/rewards.h"
#include "model/season/battle_pass_configuration.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/coming_gifts.h"
#include "model/store/reward_map.h"

namespace Vantrell::Game {

namespace {

// The old count is read before it is raised, because the analytics number the repeats from it:
// with 2 claimed before and a count of 3, they report repeats 3, 4 and 5. A count of 0 reports
// none. A tier without premium rewards is counted but not reported.
void RecordRepeats(BattlePassProgression& progression, const BattlePassSlot& tier, int count) {
    const int before = progression.GetClaimedRepeatableForStep(tier.StepId);
    progression.IncRepeatingTierCounter(tier.StepId, count);
    if (tier.GetNumPremium() == 0) return;
    const auto [productId, amount] = *tier.GetPremiumRewards().begin();
    for (int repeat = 1; repeat <= count; ++repeat) {
        BattlePassState::AnalyticsSendClaimedNewTierReward(progression.BattlePassId, tier.StepId, productId, amount,
                                                           /*premium=*/true, before + repeat);
    }
}

void ClaimTier(Answer<ClaimBattlePassRewardResponse> claim) {
    const std::vector<UnpackOperation>& unpacked = claim->UnpackOperations;
    LogUnpacked("Received RP reward unpack: ", unpacked);
    const auto* request = claim.To<ClaimBattlePassRewardRequest>();
    const BattlePass* pass = request ? Config::BattlePassConfig().GetBattlePass(request->BattlePassId) : nullptr;
    // The answer doesn't say which pass or tier it is for, the request does. Without it, or with a
    // pass the configuration lacks, nothing is recorded or applied.
    if (!pass) return;
    const auto progression = Storage::BattlePass->GetBattlePassProgression(pass->id, /*addIfMissing=*/true);

    // A chest counts as claimed, not what was in it, and so does what came as its price.
    const ItemCounts claimed = claim->RewardMap.contains(request->RewardProductId)
                                   ? claim->RewardMap
                                   : ItemCounts{{request->RewardProductId, 1}};
    // If product 900 is a chest that held 50 of item 7, the reward map has no 900, so one 900 is
    // recorded here. The 50 still reach the player through ApplyRewardMap below.
    for (const auto& [id, amount] : claimed)
        progression->ClaimReward(request->SlotToClaim, id, amount, request->IsPremium);
    const BattlePassSlot* tier = pass->GetSlotByKey(request->SlotToClaim);
    if (tier && tier->IsRepeatingTier()) RecordRepeats(*progression, *tier, 1);
    // Raised once, after the rewards and the repeats are both recorded, so that listeners don't
    // see a tier half claimed.
    progression->TriggerOnUpdate();

    ApplyRewardMap(claim->RewardMap,
                   Format("Claim {0} Tier {1}", request->IsPremium ? "Premium" : "Free", request->SlotToClaim),
                   "Battle Pass");
}

// What was claimed before is recorded once more. That does no harm: only whether it was claimed is ever asked.
void RecordRewards(BattlePassProgression& progression, const BattlePassSlot& tier, bool premium) {
    for (const auto& [id, amount] : tier.GetRewards(premium)) {
        // Items for which HasWonForGood is true are left out of the record.
        if (!HasWonForGood(id)) progression.ClaimReward(tier.StepId, id, amount, premium);
    }
}

void ClaimAllTiers(Answer<ClaimAllBattlePassRewardsResponse> claim) {
    LogUnpacked("Received RP claim all reward unpack: ", claim->UnpackOperations);
    const auto* request = claim.To<ClaimAllBattlePassRewardsRequest>();
    const BattlePass* pass = request ? Config::BattlePassConfig().GetBattlePass(request->BattlePassId) : nullptr;
    // An empty reward map means that nothing was claimed, so no tier may be marked as claimed
    // either.
    if (!pass || claim->RewardMap.empty()) return;
    const auto progression = Storage::BattlePass->GetBattlePassProgression(pass->id, /*addIfMissing=*/true);

    const int progress = progression->GetTotalProgress();
    for (const auto& [step, tier] : pass->track) {
        if (!tier.HasRequiredProgress(progress)) continue;
        // The answer doesn't list tiers, so the loop works out from the progress which ones were
        // claimed. A repeating tier is counted only with premium; without it, the tier goes on to
        // RecordRewards like the others, for its free rewards.
        if (tier.IsRepeatingTier() && progression->HasPremium()) {
            const int claimedBefore = progression->GetClaimedRepeatableForStep(step);
            // The maximum keeps a negative number of open claims from lowering the counter.
            RecordRepeats(*progression, tier,
                          std::max(0, tier.GetNumberOfRepeatableClaimsAvailable(claimedBefore, progress)));
            continue;
        }
        RecordRewards(*progression, tier, /*premium=*/false);
        if (progression->HasPremium()) RecordRewards(*progression, tier, /*premium=*/true);
    }
    progression->TriggerOnUpdate();

    ApplyRewardMap(claim->RewardMap, "Claim All Rewards", "Battle Pass");
}

void StoreQuests(Answer<GetBattlePassQuestsResponse> answer) {
    const auto* request = answer.To<GetBattlePassQuestsRequest>();
    if (!request) return;
    const BattlePass* pass = Config::BattlePassConfig().GetBattlePass(request->BattlePassId);
    if (!pass) {
        return Core::Log::Loggers::NetworkSocial.Warn(
            "Tried to get BattlePass Quests for a BattlePass I don't know about. Id: {0}", request->BattlePassId);
    }
    std::vector<BattlePassState::QuestDay> days;
    // A day needs both an entry and a picker: 5 entries and 3 pickers give 3 days.
    for (size_t day = 0; day < std::min(answer->QuestEntries.size(), pass->QuestPickers.size()); ++day) {
        // A day without a quest still takes its place, with a null entry, so that the later days
        // keep their own pickers.
        const std::optional<Qelm::BpQuestEntry>& entry = answer->QuestEntries[day];
        days.push_back({entry ? std::make_shared<Qelm::BpQuestEntry>(*entry) : nullptr, pass->QuestPickers[day]});
    }
    Storage::BattlePass->Quests.ClearWith(std::move(days));
    // The active pass is told of the change, even if the quests were asked for another one.
    if (const auto active = Storage::BattlePass->TryGetActiveBattlePass()) active->Progression.TriggerOnUpdate();
}

}  // namespace

void AddSeasonPassAnswers(AnswerTable& table) {
    table.On<ClaimBattlePassRewardResponse>({ClaimTier});
    table.On<ClaimAllBattlePassRewardsResponse>({ClaimAllTiers});
    table.On<GetBattlePassQuestsResponse>({StoreQuests});
}

}  // namespace Vantrell::Game
