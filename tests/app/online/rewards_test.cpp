/*
 * Answers purchases and reward claims, then compares the inventory, the analytics events and the
 * reward screens with what the server granted. The player starts with 250 coins and 30 gems, which
 * the expected sums build on. An entry in the shown list is one screen, written as the opened
 * item, or 0 for loose rewards, followed by its contents; "summary" is a screen of its own. The
 * last test follows a league reset that is held back until the main menu is free to show it.
 */
#include "model/messages/rewards.h"

#include "app/online/answers/ranking_reset.h"
#include "app/online/authentication.h"
#include "app/online/online_test.h"
#include "model/items/animals.h"
#include "model/messages/animals.h"
#include "model/messages/friends.h"
#include "model/store/store.h"

namespace Vantrell::Game {

namespace {

class Purchases : public SignedInTest {
protected:
    // Doubled braces are how Format writes single ones, so the server sends a message with m 211
    // around the JSON that is passed in.
    void Offer(std::string_view offers) { server->Say(Format(R"({{"m": 211, "offers": {0}}})", offers)); }
};

TEST_F(Purchases, CostTheirPriceTimesTheAmountAndPassOverUnknownRewards) {
    Storage::Inventory->SetItem(Items::Gems, 70);
    // Three times 20 gems is 60, which leaves 10 of the 70, and 750 coins join the first 250. The
    // unknown reward 999999 still appears on the screen but gets no event of its own.
    Exchange(PurchaseItemRequest{9001, 3}, PurchaseItemResponse{{{101, 750}, {999999, 1}}});
    EXPECT_EQ(CountOf(Items::Gems), 10);
    EXPECT_EQ(CountOf(Items::Coins), 1000);
    EXPECT_THAT(shown, ElementsAre(R"(0 {"101":750,"999999":1})", "summary"));
    EXPECT_THAT(Events(), ElementsAre(HasSubstr("=60"), HasSubstr("=750"), HasSubstr("buy_coins")));

    // The server has the last word on what the player could afford.
    Exchange(PurchaseItemRequest{9001}, PurchaseItemResponse{{{101, 250}}});
    // Another one costs 20 gems and only 10 are left, so no gems are taken, yet the 250 coins are
    // still added.
    EXPECT_EQ(CountOf(Items::Gems), 10);
    EXPECT_EQ(CountOf(Items::Coins), 1250);
}

TEST_F(Purchases, AreNotShownWhereTheirScreenCelebratesThem) {
    Exchange(PurchaseItemRequest{36001}, PurchaseItemResponse{{{36001, 1}}});
    SceneManager::MarkSceneAsLoaded(Scene::AnimalDetails_Loadout);
    // Reward 7101 is granted here and again below, with the loadout scene loaded both times. Only
    // the purchase made through the coin id stays silent, so the product that was bought decides,
    // not the reward.
    Exchange(PurchaseItemRequest{ItemKinds::GetPowerupBuyWithCoinsId(7101)}, PurchaseItemResponse{{{7101, 1}}});
    EXPECT_THAT(shown, IsEmpty());

    Exchange(PurchaseItemRequest{ItemKinds::GetAnimalBuyWithCoinsId(1001)}, PurchaseItemResponse{{{1001, 1}}});
    EXPECT_TRUE(Storage::Animals->HasAnimalState(1001));
    Exchange(PurchaseItemRequest{7101}, PurchaseItemResponse{{{7101, 1}}});
    EXPECT_THAT(shown, ElementsAre(R"(0 {"1001":1})", R"(0 {"7101":1})"));
    EXPECT_TRUE(Storage::Account->IsOnboardingStepCompleted(OnboardingSetting::PurchaseFirstPowerup));
}

TEST_F(Purchases, OfOffersUseAChargeAndShowAllButMoney) {
    Offer(R"([{"_id": "gift", "chargesLeft": 1, "product": {"Contents": {"102": 5}}},
              {"_id": "hat", "product": {"Contents": {"3001": 1}, "Costs": {"101": 100}}}])");
    Exchange(PurchaseStoreOfferRequest{"gift"}, PurchaseItemResponse{{{102, 5}}});
    // The single charge is spent by the claim, so the offer counts as purchased and is no longer
    // among the claimable free ones.
    EXPECT_TRUE(Storage::Store->TryGetOffer("gift")->Purchased());
    EXPECT_EQ(Storage::Store->GetClaimableFreeOffers().Count(), 0);
    EXPECT_THAT(Events(), ElementsAre(HasSubstr("claim_free_shop_offer itemId=102 itemName=5 Gems"),
                                      HasSubstr("Shop Offer Free")));

    Exchange(PurchaseStoreOfferRequest{"hat"}, PurchaseItemResponse{{{3001, 1}}});
    EXPECT_EQ(CountOf(Items::Coins), 150);
    // Events() gives only what came since it was last called; otherwise the two events of the gift
    // would still be in this list.
    EXPECT_THAT(Events(), ElementsAre(HasSubstr("=Hat")));

    // An offer that storage does not know still hands over its rewards and shows them, and leaves
    // a warning with its id. The 5 gems of the gift are missing from the shown list because money
    // alone gets no screen here.
    Exchange(PurchaseStoreOfferRequest{"gone"}, PurchaseItemResponse{{{6001, 1}}});
    EXPECT_THAT(shown, ElementsAre(R"(0 {"3001":1})", R"(0 {"6001":1})"));
    EXPECT_THAT(Warnings(), ElementsAre(HasSubstr("OfferId:gone")));
}

TEST_F(Purchases, AChestThatIsOpenedIsUsedUp) {
    Storage::Inventory->AddItem(13001, 2, false);
    // The first list is what the player receives, and the second only tells which chest held what.
    // Coins therefore rise by 5 to 255, not by another 2 + 3, while each opening gets its own
    // screen. One of the two chests is used up.
    Exchange(ApplyProductRequest{13001},
             ApplyProductResponse{{{101, 5}}, {{13001, 0, {{101, 2}}}, {13001, 0, {{101, 3}}}}});
    EXPECT_EQ(CountOf(13001), 1);
    EXPECT_EQ(CountOf(Items::Coins), 255);
    EXPECT_THAT(shown, ElementsAre(R"(13001 {"101":2})", R"(13001 {"101":3})", "summary"));
}

TEST_F(Purchases, AChestSaysThatItHeldNothingNewHoweverItCame) {
    Storage::Inventory->AddItem(13001, 1, false);
    const std::vector<UnpackOperation> unpacked{{13001, UnpackOperation::OwnsEverythingInPool, {{101, 5}}}};
    Exchange(ApplyProductRequest{13001}, ApplyProductResponse{{{101, 5}}, unpacked});
    Exchange(PurchaseItemRequest{13001}, PurchaseItemResponse{{{101, 5}}, unpacked});
    // Both ways mark the chest as holding nothing new, but only the chest opened from the
    // inventory is followed by a summary.
    EXPECT_THAT(shown, ElementsAre(R"(13001 {"101":5} nothing new)", "summary", R"(13001 {"101":5} nothing new)"));
}

TEST_F(Purchases, ALevelsBasketIsOpenedBeforeThePlayersEyes) {
    const int level = ItemKinds::GetAnimalUpgradeId(1000, 2);
    // The level itself is among the rewards but gets no screen; only the basket that came with it
    // does.
    Exchange(PurchaseItemRequest{level}, PurchaseItemResponse{{{level, 1}, {101, 7}}, {{13001, 0, {{101, 7}}}}});
    EXPECT_THAT(shown, ElementsAre(R"(13001 {"101":7})"));
}

TEST_F(Purchases, ALevelComesWithItsAnswer) {
    // The first list holds the rewards and the second the costs, so the price is taken from the
    // answer: 30 - 5 leaves 25 gems, and 250 - 90 leaves 160 coins. With no rewards, as here,
    // nothing is shown.
    Exchange(LevelUpAnimalRequest{1000, 2, Items::Gems}, LevelUpAnimalResponse{{}, {{102, 5}}});
    EXPECT_THAT(shown, IsEmpty());
    EXPECT_THAT(Events(), Contains(HasSubstr("level=2 currency=gems")));
    Exchange(LevelUpAnimalRequest{1000, 3, Items::Coins}, LevelUpAnimalResponse{{{2001, 1}}, {{101, 90}}});
    EXPECT_EQ(Storage::Animals->GetLevel(1000), 3);
    EXPECT_THAT((std::array{CountOf(Items::Gems), CountOf(Items::Coins), CountOf(2001)}), ElementsAre(25, 160, 1));
    EXPECT_THAT(shown, ElementsAre(R"(0 {"2001":1})"));
}

class Claims : public SignedInTest {
protected:
    // The active pass is dereferenced unchecked, so the signed-in state must contain one before
    // these tests are built.
    BattlePassProgression& pass = Storage::BattlePass->TryGetActiveBattlePass()->Progression;
};

TEST_F(Claims, OfOneTierAreRecordedAndRepeatsCounted) {
    Exchange(ClaimBattlePassRewardRequest{1, 1, false, 101}, ClaimBattlePassRewardResponse{{{101, 100}}});
    Exchange(ClaimBattlePassRewardRequest{1, 2, false, 13001},
             ClaimBattlePassRewardResponse{{{3001, 1}}, {{13001, 0, {{3001, 1}}}}});
    Exchange(ClaimBattlePassRewardRequest{1, 3, true, 102}, ClaimBattlePassRewardResponse{{{102, 2}}});
    Exchange(ClaimBattlePassRewardRequest{7, 1, false, 101}, ClaimBattlePassRewardResponse{{{101, 100}}});
    // A claimed basket is recorded under its own id, 13001, and not under the 3001 it contained.
    // The claim for pass 7 leaves no trace: only one payment of 100 reaches the 250 coins, and the
    // record holds steps of pass 1 alone.
    EXPECT_EQ(WriteJson(pass.GetFreeClaimedRewards()), R"({"1":{"101":100},"2":{"13001":1}})");
    EXPECT_EQ(pass.GetClaimedRepeatableForStep(3), 1);
    EXPECT_EQ(CountOf(Items::Coins), 350);
    EXPECT_THAT(shown, ElementsAre(R"(13001 {"3001":1})"));
}

TEST_F(Claims, OfAllTiersLeaveNothingToClaim) {
    pass.SetPremium(true);
    pass.SetTotalProgress(360);
    const BattlePass& track = Storage::BattlePass->TryGetActiveBattlePass()->Config;
    Exchange(ClaimAllBattlePassRewardsRequest{1}, ClaimAllBattlePassRewardsResponse());
    // An answer without rewards marks nothing as claimed, so all 7 remain. The next answer does
    // carry rewards and brings the number to 0.
    EXPECT_EQ(pass.GetNumberOfClaimableRewards(track), 7);

    Exchange(ClaimAllBattlePassRewardsRequest{1}, ClaimAllBattlePassRewardsResponse{{{101, 105}, {102, 6}}});
    EXPECT_EQ(pass.GetNumberOfClaimableRewards(track), 0);
    EXPECT_THAT(Events(), Contains(HasSubstr("repeatedClaimCount=3")));
    EXPECT_THAT(shown, ElementsAre(R"(0 {"101":105,"102":6})", "summary"));
}

TEST_F(Claims, OfAllTiersShowTheLooseRewardsAndThenEachBasket) {
    Exchange(ClaimAllBattlePassRewardsRequest{1},
             ClaimAllBattlePassRewardsResponse{{{1001, 1}, {101, 340}, {3001, 1}},
                                               {{13001, 0, {{101, 120}}}, {13002, 0, {{101, 20}, {3001, 1}}}}});
    // The first list holds totals, with the contents of the baskets included. Of 340 coins 120 and
    // 20 lie in baskets, so 200 are shown as loose, and 3001 drops out because its only piece is
    // in basket 13002.
    EXPECT_THAT(shown, ElementsAre(R"(0 {"1001":1,"101":200})", R"(13001 {"101":120})", R"(13002 {"101":20,"3001":1})",
                                   "summary"));
}

TEST_F(Claims, QuestsArePairedWithTheirDays) {
    Exchange(GetBattlePassQuestsRequest{1},
             GetBattlePassQuestsResponse{{Qelm::BpQuestEntry(), {}, Qelm::BpQuestEntry()}});
    // Three entries arrive, two are kept and QuestCount gives 1, so the two counts cannot stand in
    // for each other.
    EXPECT_EQ(Storage::BattlePass->Quests.Count(), 2);
    EXPECT_EQ(Storage::BattlePass->QuestCount(), 1);
}

TEST_F(Claims, ARoadStepGivesItsRewardOrShowsItsUnlockInstead) {
    for (const char* step : {"coins", "chest", "clans", "pass"}) {
        Exchange(ClaimRunnersRoadRewardRequest{step},
                 ClaimRunnersRoadRewardResponse{{{101, 40}}, {"coins", "clans", step}});
    }
    // All four answers carry 40 coins, but only "coins" and "chest" pay them out. "clans" and
    // "pass" show an unlock instead, and the plain coins get no screen.
    EXPECT_EQ(CountOf(Items::Coins), 250 + 2 * 40);
    EXPECT_THAT(shown, ElementsAre(R"(13001 {"101":40})", R"(0 {"218":1})", R"(0 {"215":1})"));
    EXPECT_THAT(Events(),
                testing::IsSupersetOf({"unlock_clans", "claim_runners_road_reward level=2 productId=101 amount=40"}));
    EXPECT_EQ(server->Last<GetBattlePassQuestsRequest>().BattlePassId, 1);

    Exchange(GetRunnersRoadStatusRequest(), GetRunnersRoadStatusResponse{{"coins", "chest", "duos"}});
    // The new list lacks "clans", yet clans stay unlocked from the claim above. The current step
    // is the first one missing from the list, which is "clans" here.
    EXPECT_TRUE(Storage::Account->HasUnlockedClans && Storage::Account->HasUnlocked2v2);
    EXPECT_EQ(Storage::Account->CurrentRunnersRoadStep, "clans");
}

TEST_F(Claims, AGiftIsShownButAnElitesRewardEndsItsMessage) {
    server->Say(R"({"m": 215, "a": [{"_id": "gift"},
                                    {"_id": "elites", "h": {"actionType": "ElitesRewardPopup", "actionData": {}}}]})");
    Exchange(ClaimDirectMessageRewardRequest{"gift"}, ClaimDirectMessageResponse{"gift", {{102, 1}}});
    SceneManager::MarkSceneAsLoaded(Scene::ElitesEndOfSeason);
    Exchange(ClaimDirectMessageRewardRequest{"elites"}, ClaimDirectMessageResponse{"elites", {{102, 1}}});
    // Both gems are paid, but only the gift is shown. Its message stays, while the elites message
    // is deleted after its claim, with the season's end scene loaded.
    EXPECT_EQ(CountOf(Items::Gems), 32);
    EXPECT_THAT(shown, ElementsAre(R"(0 {"102":1})"));
    EXPECT_EQ(Storage::DirectMessages->Count(), 1);
    EXPECT_EQ(server->Last<DeleteDirectMessageRequest>().Id, "elites");

    // With g already true, the elites message is deleted as soon as it arrives, without a new
    // claim. The gift has the same mark and stays.
    server->Say(R"({"m": 215, "a": [{"_id": "gift", "g": true},
                                    {"_id": "unheard", "g": true, "h": {"actionType": "ElitesRewardPopup"}}]})");
    EXPECT_EQ(Storage::DirectMessages->Count(), 1) << "its answer was lost";
    EXPECT_EQ(server->Last<DeleteDirectMessageRequest>().Id, "unheard");
}

TEST_F(Claims, AVideoEmptiesTheGemBank) {
    Exchange(ClaimDailyRewardRequest::CreateClaimGemVideo(), ClaimDailyRewardResponse{{{102, 9}}, {1}});
    EXPECT_EQ(CountOf(Items::Gems), 39);
    EXPECT_EQ(WriteJson(*Storage::Progression->DailyGemBankState), R"({"e":true,"c":6,"f":0})");
    EXPECT_EQ(Storage::Progression->DailyRewards->RemainingDailyGemVideos, 1);
}

TEST_F(Claims, TicketsAndNewMapsJoinTheElitesCycle) {
    GameModeStorage& elites = *Storage::GameModeStorage;
    elites.ElitesCycleTimeData.ElitesCycleNumber = 8;
    // Neither tickets in another currency nor zero tickets count as joining, so the preference
    // keeps its default of -1. Three tickets of 214 then store cycle 8.
    for (const ClaimElitesTicketsResponse claim : {ClaimElitesTicketsResponse{3, 101}, {0, 214}})
        Exchange(ClaimElitesTicketsRequest(), claim);
    EXPECT_EQ(ReadPreference(LastElitesCycleJoinedKey, -1), -1);
    Exchange(ClaimElitesTicketsRequest(), ClaimElitesTicketsResponse{3, 214});
    EXPECT_EQ(ReadPreference(LastElitesCycleJoinedKey, -1), 8);
    Exchange(GetCurrencyAmountRequest{214}, GetCurrencyAmountResponse{1});
    Exchange(GetCurrencyAmountRequest{101}, GetCurrencyAmountResponse{9});
    // The amount of 1 for currency 214 replaces the ticket number but not ticketsClaimed, and the
    // 9 of currency 101 is ignored.
    EXPECT_EQ(WriteJson(elites.ElitesPlayerCycleState), R"({"tickets":1,"ticketsClaimed":3,"elitesPoints":0})");

    elites.ElitesCycleTimeData.ElitesCycleNumber = 9;
    Exchange(ClaimNewMapsRequest{Qelm::GameMode::Elites, 1}, ClaimNewMapsResponse{Qelm::GameMode::Elites, 10, {}, 104});
    EXPECT_EQ(ReadPreference(LastElitesCycleJoinedKey, -1), 9);
    EXPECT_EQ(pass.GetTotalProgress(), 10);
}

TEST_F(Claims, ALeaguesResetWaitsForTheMainMenu) {
    std::vector<std::function<void()>> popups;
    // Popups are collected instead of opened, so the test decides when, or whether, one runs.
    game.Hooks.QueuePopup = [&](int, std::function<void()> open) { popups.push_back(std::move(open)); };
    std::vector<int> compensations;
    const Subscription resets = AnswerEvents::OnRankingReset.Subscribe(
        [&](const RankingResetData& reset) { compensations.push_back(reset.TrophyCompensation); });
    Storage::Animals->Get(1000).trophies = 130;

    server->Push(Normal::UpdateLeagueCycleNotification, UpdateLeagueCycleResponse());
    const ClampAnimalProgressionResponse first{{{1000, 30}}, {}, 0, 7}, second{{{1000, 60}, {1001, 40}}, {}, 0, 8};
    server->Answer<ClampAnimalProgressionRequest>(first);
    server->Push(Normal::ClampAnimalProgression, first);  // by another login
    // The reset is only queued, once despite its second arrival, and the trophies stay at 130.
    // Running the popup applies it: 130 - 30 = 100.
    EXPECT_EQ(Storage::Animals->GetTrophies(1000), 130);
    ASSERT_EQ(popups.size(), 1u);
    popups.front()();
    popups.clear();
    EXPECT_EQ(Storage::Animals->GetTrophies(1000), 100);

    Open(Scene::MainMenu);
    Open(Scene::AnimalDetails);
    server->Push(Normal::ClampAnimalProgression, first);  // nobody has read it to its end
    ASSERT_EQ(popups.size(), 1u) << "not behind another screen";
    popups.clear();
    SceneManager::Unload(Scene::AnimalDetails);
    server->Push(Normal::ClampAnimalProgression, first);
    // Marking the reset as seen reports cycle 7 to the server. From then on a repeat of cycle 7 is
    // dropped, even if the server sent it before it got the report.
    CountRankingResetAsSeen();
    EXPECT_EQ(server->Last<KnowsRankingResetRequest>().Cycle, 7);
    server->Push(Normal::ClampAnimalProgression, first);  // before the server has heard of that
    Exchange(ClampAnimalProgressionRequest(), ClampAnimalProgressionResponse());
    server->Push(Normal::ClampAnimalProgression, second);
    // The first 50 comes from running the popup and the second from the push on the free main
    // menu. The cleared popup, the repeat after it was seen and the empty answer add nothing, and
    // cycle 8 gives 200.
    EXPECT_THAT(compensations, ElementsAre(50, 50, 200));
}

}  // namespace

}  // namespace Vantrell::Game
