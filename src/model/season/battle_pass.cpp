#include "model/season/battle_pass.h"

#include <algorithm>
#include <cmath>

#include "foundation/time/clock.h"
#include "foundation/within_int.h"
#include "model/season/battle_pass_progression.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

bool BattlePass::IsActive() const { return IsActive(UnixNow()); }

bool BattlePass::HasEnded() const { return UnixNow() >= GetEndDateInMillis(); }

int64_t BattlePass::GetRemainingSeconds() const {
    return std::max<int64_t>(0, GetEndDateInMillis() - UnixNow()) / 1000;
}

int BattlePass::CountSeasonsThatTakeTurns() const {
    const TimeSpan length = endTime - startTime;
    return length > TimeSpan() ? WithinInt(TimeSpan::FromDays(returnsAfterDays).Ticks() / length.Ticks()) : 0;
}

int BattlePass::GetLastIdBefore(int64_t now) const {
    const int seasons = CountSeasonsThatTakeTurns();
    if (seasons < 1) return id;
    const double turns = (DateTime::FromUnixMilliseconds(now) - startTime).TotalDays() / returnsAfterDays;
    return WithinInt(id + seasons * static_cast<int64_t>(std::floor(turns)));
}

std::optional<BattlePass> BattlePass::ReturnAs(int otherId) const {
    const int seasons = CountSeasonsThatTakeTurns();
    if (seasons < 1 || otherId < 1 || (otherId - id) % seasons != 0) return {};
    const TimeSpan later = TimeSpan::FromDays(returnsAfterDays) * ((otherId - id) / seasons);
    BattlePass other = *this;
    other.returnOf = GetFirstId();
    other.id = otherId;
    other.startTime += later;
    other.endTime += later;
    return other;
}

Qelm::BattlePassConfig::BarStatus BattlePass::GetActiveBarStatus(int totalProgression,
                                                                 const BattlePassProgression& progression) const {
    const int total = std::max(0, totalProgression);
    const BattlePassSlot *active = GetActiveSlot(total), *next = GetNextRequired(total);
    if (!next) return {};
    if (next == active)
        return active->GetProgressToNextUnlock(total, progression.GetClaimedRepeatableForStep(active->StepId));
    return {total - active->GetRequiredProgress(), next->GetRequiredProgress() - active->GetRequiredProgress(),
            next->StepId};
}

bool BattlePass::CanClaim(int tier, int rewardProductId, bool premium, const BattlePassProgression& progression) const {
    const BattlePassSlot* slot = GetSlotByKey(tier);
    const int total = progression.GetTotalProgress();
    if (!slot || !slot->HasRequiredProgress(total) || (premium && !progression.HasPremium())) return false;
    if (slot->IsRepeatingTier())
        return slot->CanClaimRepeatingTier(progression.GetClaimedRepeatableForStep(tier), total);
    return !progression.HasClaimedReward(tier, rewardProductId, premium);
}

std::optional<BattlePass::Reward> BattlePass::TryGetMostValuableItemInTier(int tier) const {
    const BattlePassSlot* slot = GetSlotByKey(tier);
    if (!slot) return {};
    std::optional<Reward> best;
    for (const bool premium : {false, true}) {
        for (const auto& [id, amount] : slot->GetRewards(premium)) {
            if (!best || GetRewardValueRanked(id) > GetRewardValueRanked(best->ProductId))
                best = Reward{id, amount, premium};
        }
    }
    return best;
}

int BattlePass::GetRewardValueRanked(int productId) {
    if (ItemKinds::IsAnimal(productId)) return 10;
    if (ItemKinds::IsPowerup(productId)) return 9;
    if (ItemKinds::IsSkin(productId)) return StoreConfiguration::GetSkinRarity(productId) + 5;
    if (ItemKinds::IsAccessory(productId)) return StoreConfiguration::GetAccessoryRarity(productId) + 3;
    return productId == Items::Gems ? 2 : productId == Items::Coins ? 0 : 1;
}

}  // namespace Vantrell::Game
