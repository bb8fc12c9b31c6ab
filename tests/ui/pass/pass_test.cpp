/*
 * Plays the pass screen against a fake server: claiming, buying the upgrade, buying tiers, the
 * countdown and the end of the season. A test signs a SeasonPlayer in, taps through the screen,
 * and then checks both the requests that were sent and what is shown. Requests stay open until the
 * test answers or refuses them, which is how taps made in the meantime are tested. Time passes
 * only when the test runs the game or sets its clock.
 */
#include <gmock/gmock.h>

#include "avatars/players/rewards/pass_preview.h"
#include "model/messages/purchases.h"
#include "season_player.h"
#include "support/log_capture.h"
#include "ui/pass/reward_track.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

namespace {

using testing::HasSubstr;

// Holds the game and finds cells of the reward track by tier and lane, where a lane is "Frees" or
// "Goldens".
class SeasonPass : public testing::Test {
protected:
    SceneObject& CellOf(int tier, std::string_view lane) {
        // The tier serves as the row index, which holds for tiers 0 to 35. The view is
        // dereferenced unchecked, so the row must have one at that moment.
        return *FindComponent<RunnerPassRewardListAdapter>()->FindView(tier)->Root->FindByName(lane)->GetChild(0);
    }

    void TapCell(int tier, std::string_view lane) {
        // Every row uses the same lane names, so the cell gets a name of its own, such as
        // "Goldens7", for the tap to find. The lane keeps its name, and so CellOf still finds the
        // cell afterwards.
        CellOf(tier, lane).Name = Format("{0}{1}", lane, tier);
        game.Tap(CellOf(tier, lane).Name);
    }

    template <class Asked>
    int Count(FakeServers& server) {
        return server.Count(Asked::RequestType);
    }

    TestGame game;
};

TEST_F(SeasonPass, OpensAtTheFirstRewardThatWaitsAndClaimsItOnce) {
    FakeServers& server = SeasonPlayer().OpenPass(game);
    EXPECT_EQ(PassPreview::LastPreviewed().StepId, 1);
    EXPECT_TRUE(Storage::BattlePass->HasSeenBattlePass(1));

    TapCell(1, "Goldens");
    EXPECT_THAT(game.TextOf("Preview"), HasSubstr("Golden Pass"));
    TapCell(1, "Frees");
    // The first claim is still unanswered here, so this tap must not send a second one.
    TapCell(1, "Frees");
    EXPECT_EQ(Count<ClaimBattlePassRewardRequest>(server), 1);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::ItemReward)) << "coins only fly";

    server.Answer<ClaimBattlePassRewardRequest>(ClaimBattlePassRewardResponse{{{Items::Coins, 150}}});
    // Gives the coins time to arrive, after which the counter includes the 150 just granted.
    game.RunFor(3);
    EXPECT_TRUE(CellOf(1, "Frees").FindByName("Claimed")->IsActive());
    EXPECT_EQ(game.TextOf("Pass/Coins"), "400");
}

TEST_F(SeasonPass, ACellWaitsUntilTheRevealIsClosed) {
    FakeServers& server = SeasonPlayer{.IsPremium = true}.OpenPass(game);
    TapCell(0, "Goldens");
    server.Answer<ClaimBattlePassRewardRequest>(ClaimBattlePassRewardResponse{{{3009, 1}}});
    game.RunFor(0.5);
    // The server has already granted the item, yet the cell isn't marked while the reveal covers
    // the track.
    EXPECT_FALSE(CellOf(0, "Goldens").FindByName("Claimed")->IsActive());
    SceneManager::Unload(Scene::ItemReward);
    game.RunFor(0.2);
    EXPECT_TRUE(CellOf(0, "Goldens").FindByName("Claimed")->IsActive());
}

TEST_F(SeasonPass, ClaimsEverythingWithOneRequestAndNothingOffline) {
    FakeServers& server = SeasonPlayer().OpenPass(game);
    game.Tap("ClaimAll");
    game.Tap("ClaimAll");
    game.RunFor(1);
    SceneManager::Unload(Scene::ItemReward);
    game.RunFor(0.1);
    // The request of the first tap is still open, so even after the reveal is gone the count stays
    // at one.
    game.TapAndSettle("ClaimAll");
    game.RunFor(1);
    EXPECT_EQ(Count<ClaimAllBattlePassRewardsRequest>(server), 1);

    server.Refuse<ClaimAllBattlePassRewardsRequest>(141);
    server.GoOffline();
    // Clicks the component directly, so the handler runs whether or not the button could be
    // touched at this moment.
    FindObject("ClaimAll")->GetComponent<QelmButton>()->FakeClick();
    game.RunFor(1);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::ItemReward));
}

TEST_F(SeasonPass, ClaimsEverythingForWhoLeavesAtOnce) {
    FakeServers& server = SeasonPlayer().OpenPass(game);
    SceneManager::Load(Scene::MainMenu);
    game.Settle();
    FindObject("ClaimAll")->GetComponent<QelmButton>()->FakeClick();
    game.RunFor(0.2);
    // The pass goes away 0.2 seconds after the click, and the claim must still reach the server
    // exactly once.
    SceneManager::Unload(Scene::Pass);
    game.RunFor(1);
    EXPECT_EQ(Count<ClaimAllBattlePassRewardsRequest>(server), 1);
}

TEST_F(SeasonPass, AFailedUpgradeFreesItsButtonsAndTheBundleGlidesOn) {
    FakeServers& server = SeasonPlayer{.Gems = 500}.OpenPass(game);
    // Starts from the quests tab on purpose: the last check wants the track up to date for a
    // player who wasn't looking at it.
    game.TapAndSettle("QuestsTab", "Pass/Unlock", "Bundle/Buy");
    EXPECT_THAT(game.TextOf("Confirmation"), HasSubstr("480"));
    // The bundle's purchase is now under way, so the tap on the other offer must not bring up a
    // confirmation.
    game.TapAndSettle("Confirmation/Confirm", "Plain/Buy");
    EXPECT_FALSE(game.CanTouch("Confirmation/Confirm"));

    server.Refuse<PurchaseItemRequest>(405);
    // The refusal has to release the buttons, or this second attempt would send nothing and the
    // count would stay at one.
    game.TapAndSettle("Bundle/Buy", "Confirmation/Confirm");
    EXPECT_EQ(Count<PurchaseItemRequest>(server), 2);
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{35002, 1}}});
    game.RunFor(2);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::PassUpgrade));
    EXPECT_FALSE(game.CanTouch("Pass/Unlock"));
    EXPECT_EQ(PassPreview::LastPreviewed().StepId, 13);
    EXPECT_FALSE(CellOf(13, "Goldens").FindByName("Lock")->IsActive());  // seen also by who came from the quests
}

TEST_F(SeasonPass, WhoIsShortOfGemsIsAskedForNothing) {
    SeasonPlayer{.Gems = 200}.OpenPass(game);
    // Declared before the subscription and so destroyed after it, because the handler holds this
    // vector by reference.
    std::vector<std::pair<int, int>> shortfalls;
    const Subscription funds = Inventory::OnInsufficientFunds.Subscribe([&](int currency, int price) {
        shortfalls.push_back({currency, price});
    });
    game.TapAndSettle("Pass/Unlock", "Plain/Buy");
    // The plain upgrade costs 250 and the player has 200. The shortfall is reported with the full
    // price, not with the missing 50.
    EXPECT_THAT(shortfalls, testing::ElementsAre(std::pair(Items::Gems, 250)));
    EXPECT_FALSE(game.CanTouch("Confirmation/Confirm"));
}

TEST_F(SeasonPass, OffersNoBundleOfMoreTiersThanAreLeft) {
    // So close to the end of the track, fewer tiers are left than the bundle contains, while the
    // plain upgrade is still on offer.
    SeasonPlayer{.Progress = 2805}.OpenPass(game);
    game.TapAndSettle("Pass/Unlock");
    EXPECT_TRUE(game.CanTouch("Plain/Buy"));
    EXPECT_FALSE(game.CanTouch("Bundle/Buy"));
}

TEST_F(SeasonPass, SellsTheTiersUpToThePreviewedOneOnce) {
    FakeServers& server = SeasonPlayer{.IsPremium = true, .ClaimedUpTo = 4}.OpenPass(game);
    EXPECT_FALSE(game.CanTouch("SkipTo"));
    TapCell(7, "Goldens");
    // The player stands on tier 4, so tier 7 is three tiers away, and 105 makes 35 for each.
    EXPECT_THAT(game.TextOf("SkipTo"), HasSubstr("105"));
    game.TapAndSettle("SkipTo");
    EXPECT_THAT(game.TextOf("AdvanceTiers"), HasSubstr("3 tiers"));
    // Remembered now so that the same spot can be pressed again after the answer, whether or not
    // the button is still there.
    const Vector2 pay = game.PlaceOf("AdvanceTiers/Pay");
    game.TapAt(pay);
    // A second click before the answer, which must not buy the tiers twice.
    game.Find("AdvanceTiers/Pay")->GetComponent<QelmButton>()->FakeClick();
    EXPECT_EQ(server.Last<PurchaseItemRequest>().Amount, 3);
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{36001, 3}}});
    game.TapAt(pay);
    game.RunFor(2);
    EXPECT_EQ(Count<PurchaseItemRequest>(server), 1);
    // Three tiers from tier 4 lead to tier 7, and the preview then moves on to the one after it.
    EXPECT_EQ(PassPreview::LastPreviewed().StepId, 8);
}

TEST_F(SeasonPass, SellsNoTiersThatWereReachedMeanwhile) {
    FakeServers& server = SeasonPlayer{.IsPremium = true, .ClaimedUpTo = 4}.OpenPass(game);
    TapCell(7, "Goldens");
    game.TapAndSettle("SkipTo");
    // Raises the progress behind the open dialog, past tier 7. Paying has to look at the progress
    // as it is now, not as it was when the dialog opened.
    PassProgress().SetTotalProgress(400);
    game.TapAndSettle("AdvanceTiers/Pay");
    EXPECT_EQ(Count<PurchaseItemRequest>(server), 0);
}

TEST_F(SeasonPass, TheStepperStopsAtTheLastTierThatDoesNotRepeat) {
    // This progress stands on tier 30, and tier 34 is the last that doesn't repeat, so at most
    // four tiers can be bought.
    FakeServers& server = SeasonPlayer{.Progress = 2505, .IsPremium = true, .ClaimedUpTo = 30}.OpenPass(game);
    game.TapAndSettle("Pass/BuyTiers");
    // The presses build on each other: 1 is the lower bound, "All" jumps to 4, another "Plus"
    // stays there, and "Minus" leaves 3 to be paid for.
    const std::pair<const char*, const char*> presses[] = {
        {"Minus", "1"}, {"Plus", "2"}, {"All", "4"}, {"Plus", "4"}, {"Minus", "3"}};
    for (const auto& [button, count] : presses) {
        game.Tap(Format("PassPurchaseTier/{0}", button));
        EXPECT_EQ(game.TextOf("PassPurchaseTier/Counter"), count) << button;
    }
    EXPECT_EQ(game.Find("Goods")->GetChildCount(), 5);
    game.Tap("PassPurchaseTier/Pay");
    game.Find("PassPurchaseTier/Pay")->GetComponent<QelmButton>()->FakeClick();
    EXPECT_EQ(Count<PurchaseItemRequest>(server), 1);
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{36001, 3}}});
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::PassPurchaseTier));
    // Tier 30 plus the three bought ones.
    EXPECT_EQ(ShownPass::Active()->ActiveSlot().StepId, 33);
}

TEST_F(SeasonPass, TheCountdownWarnsInTheLastTenthAndWaitsInALongSeason) {
    // Moves the end by text replacement, giving a season of 365 days from 2026-05-08.
    SeasonPlayer{.Changes = {{"2026-06-05", "2027-05-08"}}}.OpenPass(game);
    const Text& time = *game.Find("Header/Timer/Time")->GetComponent<Text>();
    const Color calm = time.GetColor();
    EXPECT_FALSE(time.IsWorking());
    // A tenth of 365 days is 36.5. On April 1 there are 37 days left until May 8, so the colour is
    // still calm, and on April 2 there are 36, so it has changed.
    for (const auto& [day, isCalm] : {std::pair(DateTime(2027, 4, 1), true), {DateTime(2027, 4, 2), false}}) {
        game.Clock.Set(day);
        game.RunFrames(1);
        EXPECT_TRUE(time.IsWorking());
        EXPECT_EQ(time.GetColor() == calm, isCalm);
    }
}

TEST_F(SeasonPass, TheEndOffersAnotherTryWhereNoAnswerComes) {
    // The season ends three seconds into that noon, so it runs out while the pass is open.
    FakeServers& server = SeasonPlayer{.Changes = {{"2026-06-05T00:00:00", "2026-05-17T12:00:03"}}}.SignIn(game);
    // With the intro marked as seen, the menu button leads to the pass itself.
    Storage::BattlePass->SetHasSeenBattlePassIntro(1, true);
    OpenMenu(game);
    game.TapAndSettle("MainMenu/Pass");
    game.RunFor(3);
    game.Press(Key::Escape);
    game.RunFor(1);
    EXPECT_FALSE(game.CanTouch("SoftRestartRequest/Later"));
    game.TapAndSettle("SoftRestartRequest/Claim");
    EXPECT_EQ(Count<ClaimAllBattlePassRewardsRequest>(server), 1);
    // No answer is given. The claim button is still blocked after 13 seconds and free again after
    // 15, so the wait ends in between.
    game.RunFor(13);
    EXPECT_FALSE(game.CanTouch("SoftRestartRequest/Claim"));
    game.RunFor(2);
    EXPECT_TRUE(game.CanTouch("SoftRestartRequest/Claim") && game.CanTouch("SoftRestartRequest/Later"));
}

TEST_F(SeasonPass, WhatCantBeClaimedAtTheEndIsOfferedAgainTheNextDay) {
    LogCapture log;
    // The refused claim below may write this line, which is expected here.
    log.Allow({"ItemReward ErrorCallback for Prewarm request"});
    FakeServers& server = SeasonPlayer().SignIn(game);
    server.Account.reset();  // no login helps
    game.Clock.Set(DateTime(2026, 7, 1));
    // Has the model choose its pass anew on each call, so that the clock and an earlier refusal
    // count, and returns the title, which ends in the season's number.
    const auto offered = [] {
        Storage::BattlePass->SetActiveBattlePass();
        return ShownPass::Active()->TitleTerm();
    };
    EXPECT_THAT(offered(), testing::EndsWith("1"));
    OpenMenu(game);
    game.TapAndSettle("SoftRestartRequest/Claim");
    server.Refuse<ClaimAllBattlePassRewardsRequest>(1);
    game.RunFor(1);
    game.Tap("SoftRestartRequest/Later");
    // After the refusal and "Later", the ended season gives way to the current one, but just for
    // that day.
    EXPECT_THAT(offered(), testing::EndsWith("2")) << "the season in force";
    game.Clock.Advance(TimeSpan::FromDays(1));
    EXPECT_THAT(offered(), testing::EndsWith("1"));
}

}  // namespace

}  // namespace Vantrell::Game
