#include "model/store/coming_gifts.h"

#include "model/account/player_account.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

Prospects Prospects::OfThePlayer() {
    const PlayerAccount& account = *Storage::Account;
    Prospects prospects{account.Level(), account.ClaimedRunnersRoadSteps()};
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    if (!pass || !account.HasUnlockedRunnerPass) return prospects;
    prospects.Pass = &pass->Config;
    prospects.PassProgress = pass->Progression.GetTotalProgress();
    prospects.IsPremium = pass->Progression.HasPremium();
    return prospects;
}

std::optional<ComingGift> FindComingGift(int itemId, const Prospects& prospects) {
    constexpr int levelsAhead = 5, tiersAhead = 10;                       // about a week of play
    if (!ItemKinds::CheckRunnerPassRewardInInventory(itemId)) return {};  // of coins and baskets there is never enough
    for (const RunnersRoadStep& step : Config::Awards().RunnersRoad.Steps) {
        if (step.AccountLevelRequired <= prospects.Level + levelsAhead && step.Reward &&
            step.Reward->contains(itemId) && !RunnersRoadConfig::HasUnlockedStep(prospects.ClaimedRoadSteps, step.Id))
            return ComingGift{.RoadLevel = step.AccountLevelRequired};
    }
    if (!prospects.Pass) return {};
    int ahead = 0;
    for (const auto& [tier, slot] : prospects.Pass->track) {
        if (!slot.HasRequiredProgress(prospects.PassProgress) && ++ahead > tiersAhead) break;
        const bool isComing =
            slot.GetRewards(false).contains(itemId) || (prospects.IsPremium && slot.GetRewards(true).contains(itemId));
        if (isComing) return ComingGift{.PassTier = tier};
    }
    return {};
}

ItemCounts PriceOfGift(int itemId) {
    const Product* product = StoreConfiguration::GetProduct(itemId);
    if (!product || !product->IsForSale() || !ItemKinds::CheckRunnerPassRewardInInventory(itemId)) return {};
    if (product->Kind == ProductKind::Animal) return {{Items::Coins, Config::Store().AnimalCoinPrice}};
    return product->Costs.value_or(ItemCounts());
}

}  // namespace Vantrell::Game
