/*
 * Works out from the pass and the player's progress what the track shows, without touching a
 * widget or keeping state. GetTierRows lays out the rows, and the state functions mark tiers and
 * rewards. GetQuickJumps places rows against the visible stretch to choose what the edge buttons
 * offer. Slots are compared by address, so they must come from the config of the same pass.
 */
#include "ui/pass/track_rules.h"

#include "model/items/item_kinds.h"

namespace Vantrell::Game {

namespace {

enum class RowPlace { Left, InView, Right, Nowhere };

RowPlace FindRow(const TrackView& view, int row) {
    // Also covers a list whose positions aren't known yet.
    if (row < 0 || row >= std::ssize(view.RowPositions)) return RowPlace::Nowhere;
    const double ahead = view.RowPositions[row] - view.Position;
    // At position 0.5 with margin 0.1, a row at 0.35 is Left and one at 0.55 InView.
    return ahead < -view.Margin ? RowPlace::Left : ahead > view.Margin ? RowPlace::Right : RowPlace::InView;
}

// Ignores whether the tier is reached; the free side is searched first.
std::optional<int> BigUnclaimedRewardInSlot(const ShownPass& pass, const BattlePassSlot& slot) {
    for (const bool premium : {false, true}) {
        for (const auto& [id, amount] : slot.GetRewards(premium)) {
            if (IsPassRewardBig(id) && !pass.Progression->HasClaimedReward(slot.StepId, id, premium)) return id;
        }
    }
    return {};
}

QuickJumps FindClosestBigRewards(const ShownPass& pass, const TrackView& view) {
    QuickJumps closest;
    for (const auto& [step, slot] : pass.Config->track) {
        const std::optional<int> reward = BigUnclaimedRewardInSlot(pass, slot);
        if (!reward) continue;
        const QuickJump jump{InstaScrollType::IconReward, step, *reward};
        const RowPlace place = FindRow(view, step);
        // Steps rise along the track, so a later hit on the left is closer and replaces the
        // earlier one, while the first on the right ends the search.
        if (place == RowPlace::Left) closest.Left = jump;
        if (place == RowPlace::Right) return {closest.Left, jump};
    }
    return closest;
}

}  // namespace

std::vector<TierRow> GetTierRows(const BattlePass& pass) {
    std::vector<TierRow> rows;
    for (const auto& [step, slot] : pass.track) {
        if (rows.empty()) {
            rows.push_back({TierRowKind::First, &slot});
        } else if (slot.IsRepeatingTier()) {
            // Two rows share this slot. Steps 0 to 3 with 3 repeating give five rows, and index
            // still equals step because the repeating tier comes last.
            rows.push_back({TierRowKind::Bonus, &slot});
            rows.push_back({TierRowKind::Repeatable, &slot});
        } else {
            rows.push_back({TierRowKind::Default, &slot});
        }
    }
    return rows;
}

ElementProgressState GetRowProgressState(const ShownPass& pass, const BattlePassSlot& slot) {
    using enum ElementProgressState;
    if (slot.IsRepeatingTier()) return InProgress;
    // Tested before the active tier, so a tier with enough progress is Completed even if active.
    if (slot.HasRequiredProgress(pass.Progress())) return Completed;
    if (&slot == &pass.ActiveSlot()) return IsActive;
    return &slot == &pass.NextSlot() ? InProgress : NotCompleted;
}

bool IsPassRewardBig(int productId) {
    return ItemKinds::IsAnimal(productId) || ItemKinds::IsSkin(productId) || ItemKinds::IsAccessory(productId) ||
           ItemKinds::IsLootChest(productId);
}

// Unlike its row, a reward of the repeating tier is out of reach until that tier is reached.
RewardState GetRewardState(const ShownPass& pass, const BattlePassSlot& slot, int productId, bool premium) {
    const bool canClaim = pass.Config->CanClaim(slot.StepId, productId, premium, *pass.Progression);
    const bool isClaimed =
        !slot.IsRepeatingTier() && pass.Progression->HasClaimedReward(slot.StepId, productId, premium);
    const bool isUpgraded = pass.HasPremium();
    return {.IsClaimable = canClaim && (isUpgraded || !slot.IsRepeatingTier()),
            .IsClaimed = isClaimed,
            .IsMarkedFree = !premium && !isClaimed && !isUpgraded && !canClaim,
            .IsLocked = premium && !isUpgraded && !isClaimed,
            .IsUpcoming = isUpgraded && !isClaimed && !canClaim};
}

int CountOpenRepeats(const ShownPass& pass, const BattlePassSlot& slot) {
    if (!slot.IsRepeatingTier()) return 0;
    return slot.GetNumberOfRepeatableClaimsAvailable(pass.Progression->GetClaimedRepeatableForStep(slot.StepId),
                                                     pass.Progress());
}

QuickJumps GetQuickJumps(const ShownPass& pass, const TrackView& view) {
    using enum InstaScrollType;
    // The tier after the active one, which the player is working towards.
    const int current = pass.ActiveSlot().StepId + 1;
    const bool isRepeating = current == pass.Config->GetTotalNumberOfSlots();
    const RowPlace place = FindRow(view, current);
    if (place == RowPlace::Nowhere) return {};

    QuickJumps jumps = FindClosestBigRewards(pass, view);
    // The way back comes before claimable rewards here. Nothing lies beyond the repeating tier, so
    // the right button then stays empty.
    if (place == RowPlace::Left) return {{TierBadge, current}, isRepeating ? QuickJump() : jumps.Right};
    if (place == RowPlace::Right) jumps.Right = {isRepeating ? Repeatable : TierBadge, current};
    const BattlePassSlot* claimable = pass.FirstClaimableSlot();
    // A reward to claim replaces a big one on the left, but not while it is in view.
    if (claimable && FindRow(view, claimable->StepId) == RowPlace::Left) jumps.Left = {ItemCheck, claimable->StepId};
    return jumps;
}

}  // namespace Vantrell::Game
