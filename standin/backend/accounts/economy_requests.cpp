// Purchases and claims. Their rules are the economy's; here they only get the form of their answers.
#include "economy/claims.h"
#include "economy/quests.h"
#include "economy/season_pass.h"
#include "economy/shop.h"
#include "model/items/item_kinds.h"
#include "model/messages/matchmaking.h"
#include "standin/backend/routes.h"

namespace Vantrell::Game::Backend {

namespace {

// Builds an answer whose first two members are the rewards and the chests, in that order. The haul
// is taken by value so that both lists can be moved out of it. Answer can't be deduced from the
// argument, so each caller names it.
template <class Answer>
Answer Telling(Economy::Haul haul) {
    return {std::move(haul.Rewards), std::move(haul.Chests)};
}

void AddShopRoutes(Routes& routes) {
    routes.Add(+[](Call& call, const PurchaseItemRequest& request) {
        // Buying for another player isn't supported, so a request that names one is refused before
        // anything is paid.
        Require(!request.TargetPlayerId, Codes::NotImplemented);
        const BattlePass* season = Economy::ActivePass();
        // A request that names a pass goes through only while that pass is the active one; with no
        // active pass any such request is refused. One that names no pass isn't tied to a season.
        Require(!request.BattlePassId || (season && season->id == request.BattlePassId),
                Codes::PurchaseItemNotUnlocked);
        return Telling<PurchaseItemResponse>(Economy::Buy(call.Me(), request.ProductId, request.Amount, call.Rules()));
    });
    routes.Add(+[](Call& call, const GetStoreOffersRequest&) {
        return GetStoreOffersResponse{Economy::TodaysOffers(call.Me(), call.Rules())};
    });
    routes.Add(+[](Call& call, const PurchaseStoreOfferRequest& request) {
        return Telling<PurchaseItemResponse>(Economy::BuyOffer(call.Me(), request.OfferId, call.Rules()));
    });
    routes.Add(+[](Call& call, const ApplyProductRequest& request) {
        return Telling<ApplyProductResponse>(Economy::OpenOwnChest(call.Me(), request.ProductId, call.Rules()));
    });
    routes.Add(+[](Call& call, const GetLootChestLikelihoodsRequest& request) {
        return Economy::DescribeChest(call.Look(call.PlayerId), request.LootChestProductId, call.Rules());
    });
    routes.Add(+[](Call& call, const LevelUpAnimalRequest& request) {
        LevelUpAnimalResponse change = call.Me().LevelUp(request.AnimalId, request.TargetLevel, request.CurrencyType);
        // Levelling up yields the rewards, and Receive then hands them to the player. Its result
        // replaces the list, so the client is told what was received and not what was promised.
        change.Rewards = Economy::Receive(call.Me(), change.Rewards, call.Rules()).Rewards;
        return change;
    });
    routes.Add(+[](Call& call, const GetCurrencyAmountRequest& request) {
        // Elites tickets are kept in the player's Elites record instead of among the counted
        // items, so they need a case of their own.
        const bool ofTickets = request.CurrencyId == Items::ElitesTickets;
        return GetCurrencyAmountResponse{ofTickets ? call.Me().Elites.CurrentElitesTickets
                                                   : call.Me().Count(request.CurrencyId)};
    });
}

void AddSeasonRoutes(Routes& routes) {
    routes.Add(+[](Call& call, const ClaimBattlePassRewardRequest& request) {
        return Telling<ClaimBattlePassRewardResponse>(Economy::ClaimPassReward(call.Me(), request, call.Rules()));
    });
    routes.Add(+[](Call& call, const ClaimAllBattlePassRewardsRequest& request) {
        return Telling<ClaimAllBattlePassRewardsResponse>(
            Economy::ClaimAllPassRewards(call.Me(), request.BattlePassId, call.Rules()));
    });
    routes.Add(+[](Call& call, const GetBattlePassQuestsRequest& request) {
        return GetBattlePassQuestsResponse{Economy::Quests(call.Me(), Economy::PassWithId(request.BattlePassId))};
    });
    routes.Add(+[](Call& call, const GetRunnersRoadStatusRequest&) {
        // The road is measured in levels, whatever its fields are called.
        GetRunnersRoadStatusResponse status{call.Me().ClaimedRoadSteps, {}, call.Me().Level};
        for (const auto& [id, isFavourite] : call.Me().Friends) {
            // A friend whose account isn't found is left out, so the list may be shorter than the
            // player's list of friends.
            if (const Player* one = call.World.Players.Find(id))
                status.FriendStatuses.push_back({id, one->Level, one->Icon});
        }
        return status;
    });
    routes.Add(+[](Call& call, const ClaimRunnersRoadRewardRequest& request) {
        // The claim stands in a statement of its own before the answer is built, so that the steps
        // in the answer are read after it and include the new one.
        const Economy::Haul haul = Economy::ClaimRoadStep(call.Me(), request.Id, call.Rules());
        return ClaimRunnersRoadRewardResponse{haul.Rewards, call.Me().ClaimedRoadSteps};
    });
    routes.Add(+[](Call& call, const ClaimElitesTicketsRequest&) {
        return ClaimElitesTicketsResponse{Economy::ClaimElitesTickets(call.Me()), Items::ElitesTickets};
    });
    routes.Add(+[](Call&, const GetNumberOfElitesWindowsClosedRequest&) {
        // The count comes from the cycle alone, which is why the call goes unused.
        return GetNumberOfElitesWindowsClosedResponse{Economy::ElitesCycle().NumberOfWindowsClosed};
    });
    routes.Add(+[](Call&, const ClaimCrossPromotionRequest&) {
        throw Economy::Refusal(ClaimCrossPromotionResponse::ErrorCodes::NotEligible);  // no other game is known here
    });
}

void AddDailyRoutes(Routes& routes) {
    routes.Add(+[](Call& call, const ClaimDailyRewardRequest& request) {
        // Of the reward types this message can name, the gem video is the one paid out here;
        // others are refused.
        Require(request.Type == RewardType::GemVideo, Codes::NothingToClaim);
        // Values in braces are worked out from left to right, so the videos left are counted after
        // the claim. Swapping the two would tell the number from before it.
        return ClaimDailyRewardResponse{Economy::ClaimGemBank(call.Me()), Economy::VideosLeft(call.Me())};
    });
    routes.Add(+[](Call& call, const UpdateDailyGemBankLoginRequest&) {
        return UpdateDailyGemBankLoginResponse{Economy::GemBank(call.Me()), Economy::VideosLeft(call.Me())};
    });
    routes.Add(+[](Call& call, const RefreshPawTokenBufferRequest&) {
        // The refill needs its own line. The answer lists the buffer first, so with the call
        // placed inside the braces the buffer would be read before it was refilled.
        const int64_t next = Economy::RefillPawTokens(call.Me());
        return RefreshPawTokenBufferResponse{call.Me().PawTokenBuffer, next};
    });
    routes.Add(+[](Call& call, const RefreshNewMapsRequest&) {
        return RefreshNewMapsResponse{Economy::MapPools(call.Me(), call.Rules())};
    });
    routes.Add(+[](Call& call, const ClaimNewMapsRequest& request) {
        // The claim comes before MapPools is asked, so the pools in the answer show the state
        // after it.
        const int tokens = Economy::ClaimNewMaps(call.Me(), request.GameMode, request.BattlePassId, call.Rules());
        return ClaimNewMapsResponse{request.GameMode, tokens, Economy::MapPools(call.Me(), call.Rules()),
                                    tokens > 0 ? Items::PawTokens : 0};
    });
}

}  // namespace

// The groups above are local to this file, so a new one takes effect only once it is called from
// here.
void AddEconomyRoutes(Routes& routes) {
    AddShopRoutes(routes);
    AddSeasonRoutes(routes);
    AddDailyRoutes(routes);
}

}  // namespace Vantrell::Game::Backend
