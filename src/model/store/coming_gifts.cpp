/*
 * Works out whether an item is soon to come as a reward, what it is worth, and whether an owned
 * one was won. OfThePlayer gathers the player's level, claimed steps and pass into a Prospects;
 * FindComingGift then needs only that record and the configuration, not the player's storage.
 * HasWonForGood builds on PriceOfGift and searches the claimed rewards only for things that have a
 * price.
 */
#include "model/store/coming_gifts.h"

#include <algorithm>

#include "foundation/time/clock.h"
#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/season/battle_pass_configuration.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

Prospects Prospects::OfThePlayer() {
    const PlayerAccount& account = *Storage::Account;
    Prospects prospects{account.Level()};
    for (const RunnersRoadStep& step : Config::Awards().RunnersRoad.Steps) {
        if (account.HasClaimedRunnersRoadStep(step.Id)) prospects.ClaimedRoadSteps.push_back(step.Id);
    }
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    // Pass stays null here, and FindComingGift then looks at the road alone.
    if (!pass || !account.HasUnlockedRunnerPass) return prospects;
    prospects.Pass = &pass->Config;
    prospects.PassProgress = pass->Progression.GetTotalProgress();
    prospects.IsPremium = pass->Progression.HasPremium();
    return prospects;
}

std::optional<ComingGift> FindComingGift(int itemId, const Prospects& prospects) {
    constexpr int levelsAhead = 5, tiersAhead = 10;  // about a week of play
    constexpr int64_t secondsAWeek = 7 * 86'400;
    if (!ItemKinds::CheckRunnerPassRewardInInventory(itemId)) return {};  // of coins and baskets there is never enough
    for (const RunnersRoadStep& step : Config::Awards().RunnersRoad.Steps) {
        // At level 12 this reaches steps up to level 17. There is no lower bound, so a step of a
        // level already passed counts too while it is unclaimed.
        if (step.AccountLevelRequired <= prospects.Level + levelsAhead && step.Reward &&
            step.Reward->contains(itemId) && !RunnersRoadConfig::HasUnlockedStep(prospects.ClaimedRoadSteps, step.Id))
            return ComingGift{.RoadLevel = step.AccountLevelRequired};
    }
    if (!prospects.Pass) return {};
    // Time beyond a week doesn't count, so the limit below is never more than ten tiers.
    const int64_t secondsLeft = std::min(secondsAWeek, prospects.Pass->GetRemainingSeconds());
    int ahead = 0;
    for (const auto& [tier, slot] : prospects.Pass->track) {
        // Only tiers not yet reached are counted. With half a week left, 10 * 302,400 / 604,800
        // allows 5, and the sixth ends the search. Multiplying first matters, as secondsLeft /
        // secondsAWeek alone would be 0 for anything under a week. The count relies on the track
        // running in order of its tiers.
        if (!slot.HasRequiredProgress(prospects.PassProgress) && ++ahead > tiersAhead * secondsLeft / secondsAWeek)
            break;
        const bool isComing =
            slot.GetRewards(false).contains(itemId) || (prospects.IsPremium && slot.GetRewards(true).contains(itemId));
        if (isComing) return ComingGift{.PassTier = tier};
    }
    return {};
}

ItemCounts PriceOfGift(int itemId) {
    const Product* product = StoreConfiguration::GetProduct(itemId);
    if (!product || !product->IsForSale() || !ItemKinds::CheckRunnerPassRewardInInventory(itemId)) return {};
    // Animals share one price from the configuration; their own Costs aren't asked.
    if (product->Kind == ProductKind::Animal) return {{Items::Coins, Config::Store().AnimalCoinPrice}};
    return product->Costs.value_or(ItemCounts());
}

bool HasWonForGood(int itemId) {
    if (!ItemKinds::CheckRunnerPassRewardInInventory(itemId) || !Storage::Inventory->HasItem(itemId)) return false;
    if (PriceOfGift(itemId).empty()) return true;
    const BattlePass* current = Config::BattlePassConfig().GetActiveBattlePass(UnixNow());
    const auto isInside = [&](const auto& claimed) { return claimed.second.contains(itemId); };
    // Goes back from the active season to season 1, skipping those without a container. With no
    // active season the loop doesn't run, and the answer is false.
    for (int season = current ? current->id : 0; season > 0; --season) {
        const auto* pass = Storage::BattlePass->GetContainer(season);
        if (pass && (std::ranges::any_of(pass->progression->GetFreeClaimedRewards(), isInside) ||
                     std::ranges::any_of(pass->progression->GetPremiumClaimedRewards(), isInside)))
            return true;
    }
    return false;
}

}  // namespace Vantrell::Game
