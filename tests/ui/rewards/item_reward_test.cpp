/*
 * Drives the item reward screen, and the drop table beside it, through a running TestGame. Rewards
 * arrive by Give, which fills the inventory and loads the screen, or as answers of a fake server,
 * to which the fixture connects the screen. The tests then let game time pass, tap or press keys,
 * and read back the texts and which parts are active. Many expectations are about time, so the
 * amounts given to RunFor lie just before or after the moment at which the screen should act.
 */
#include "ui/rewards/item_reward.h"

#include <gmock/gmock.h>

#include "app/online/missed_answers.h"
#include "app/online/reveals.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/items/outfit.h"
#include "model/messages/animals.h"
#include "model/messages/rewards.h"
#include "platform/text/languages.h"
#include "platform/touch/touch_input.h"
#include "support/fake_servers.h"
#include "support/log_capture.h"
#include "support/screens/previews.h"
#include "ui/rewards/drop_table_info.h"
#include "ui/rewards/unlocks.h"
#include "ui/shop/shoppers.h"

namespace Vantrell::Game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The members are built in the order of their declaration: the game, then the sign-in, then the
// subscriptions that turn answers into rewards. They are destroyed in reverse, so the
// subscriptions end while the game still exists.
class RewardScreen : public testing::Test {
protected:
    void Tap() { game.Tap("ItemReward/Stage"); }
    static bool IsOpen() { return SceneManager::IsSceneLoaded(Scene::ItemReward); }
    // The first check covers a screen that is closed, for which the answer is false. On an open
    // screen the path must exist, since the result of Find is dereferenced.
    bool Shows(const std::string& path) {
        return game.World.Scenes.Find("ItemReward") && game.Find("ItemReward/" + path)->IsActive();
    }

    // The inventory is filled before the screen loads, as the screen works back from the new
    // amounts to the old ones. With 300 coins stored and 50 given, it starts counting at 250.
    void Give(const std::vector<UnpackOperation>& operations, bool showSummary = false) {
        for (const UnpackOperation& operation : operations) Storage::Inventory->AddItems(operation.Rewards, false);
        ItemReward::Load(operations, showSummary);
    }

    // What a player meets who waits for each step and then goes on, until the screen closes.
    std::vector<std::string> PlayThrough() {
        std::vector<std::string> seen;
        // Waits before the first look as well as between steps, so that each step has settled when
        // it is read. The limit of 20 texts ends the loop if the screen doesn't close.
        for (game.RunFor(4.5); IsOpen() && seen.size() < 20; game.RunFor(4.5)) {
            if (Shows("Summary")) {
                seen.push_back(game.TextOf("Tiles"));
                game.Tap("Done");
            } else if (!Shows("Products")) {
                // With neither a summary nor products in sight, a closed chest is waiting for its
                // tap.
                seen.push_back(game.TextOf("Container"));
                Tap();
            } else if (game.CanTouch("Next")) {
                // Cards with a Next button are unlocks, which have a title, or show a name among
                // their facts. Other cards go on with a tap on the stage.
                seen.push_back(game.TextOf(Shows("UnlockCard") ? "UnlockCard/Title" : "Facts/Name"));
                game.Tap("Next");
            } else {
                seen.push_back(game.TextOf("Front/Name"));
                Tap();
            }
        }
        return seen;
    }

    // Opens the screen ahead of the answer, before the request is sent. Both calls get the same
    // object, because the screen tells its own request from an equal one.
    Request Ask(Request request) {
        ItemReward::Prewarm(request);
        SocialServer::Instance().SendRequest(request);
        return request;
    }

    TestGame game;
    FakeServers& server = SignIn();
    const std::vector<Subscription> answers = ConnectRewardsToAnswers();
};

TEST_F(RewardScreen, ItemsKeepTheServersOrderAndBoxesOfDoublersAreEmptied) {
    using List = std::vector<ItemRewardData::Item>;
    // Entries with a count of 0 are dropped and the rest keep their order. In the third case the
    // box's 100 doublers join the single one already listed: 1 + 100 = 101, in the place of the
    // first entry.
    const std::pair<ItemCounts, List> cases[] = {
        {{{3005, 1}, {102, 0}, {101, 50}}, {{3005, 1}, {101, 50}}},
        {{{203, 2}}, {{202, 100}}},
        {{{202, 1}, {101, 5}, {203, 1}}, {{202, 101}, {101, 5}}},
    };
    for (const auto& [rewards, items] : cases) EXPECT_EQ(ItemRewardData(0, rewards).Items, items);
}

TEST_F(RewardScreen, EachChestComesBeforeItsItemsAndTheSummaryAfterAll) {
    const LogCapture log;
    // The second operation names 101, which is no chest, so its cards follow without a "Tap to
    // open!". Items 103 and 9999 get neither a card nor a tile. Coins from two operations stay
    // apart in the summary, as +50 and +7.
    Give({{13001, 0, {{3003, 1}, {103, 4}, {101, 50}, {9999, 1}}},
          {101, 0, {{1001, 1}, {209, 1}}},
          {13003, 0, {{7500, 1}, {101, 7}}}},
         true);
    EXPECT_THAT(PlayThrough(),
                ElementsAre("Tap to open!", "Straw Hat", "Coins", "Rabbit", "You can slam now!", "Tap to open!",
                            "Shockwave", "Coins", "Straw Hat\n+50\nCoins\nRabbit\nSlam\nShockwave\n+7\nCoins"));
    EXPECT_THAT(log.Lines(), testing::Contains(HasSubstr("Unhandled currency in the Item Reward! 103")));
}

TEST_F(RewardScreen, WithNothingToShowItClosesAtOnce) {
    // An item the screen doesn't know leaves it without any card, and it must be gone within two
    // frames.
    Give({{0, 0, {{9999, 1}}}});
    game.RunFrames(2);
    EXPECT_FALSE(IsOpen());
}

TEST_F(RewardScreen, TheFirstTapTurnsACardAndTheSecondMovesOn) {
    // Of three items, two remain while the first card is shown and one after the second tap.
    Give({{0, 0, {{3009, 1}, {102, 5}, {101, 50}}}});
    game.RunFrames(2);
    EXPECT_FALSE(Shows("LookCard/Front"));
    Tap();
    game.RunFrames(1);
    EXPECT_EQ(game.TextOf("LookCard/Front"), "Orchard Crown\nLegendary");
    EXPECT_EQ(game.TextOf("Remainder"), "2");
    Tap();
    game.RunFrames(1);
    EXPECT_EQ(game.TextOf("Remainder"), "1");
}

TEST_F(RewardScreen, OnlyCardsMoveOnByThemselvesAndEachHasItsFullTime) {
    Give({{13001, 0, {{101, 50}, {2001, 1}, {102, 5}}}}, true);
    // A chest doesn't open by itself, however long it is left.
    game.RunFor(12);
    ASSERT_FALSE(Shows("Products"));
    Tap();
    game.RunFor(15.5);
    Tap();
    game.RunFor(4.5);
    EXPECT_THAT(game.TextOf("NewAnimal"), testing::AllOf(HasSubstr("A new skin!"), HasSubstr("A skin for the Fox")));
    game.Tap("Next");
    game.RunFor(4.5);
    EXPECT_EQ(game.TextOf("Front/Name"), "Gems");
    // A dialogue covers the card, so 30 seconds must not move it on, although 12 are enough once
    // the dialogue is gone.
    ModalDialogue::Show("MISC/OK", "MISC/OK");
    game.RunFor(30);
    EXPECT_FALSE(Shows("Summary")) << "the player can't see the card";
    ModalDialogue::Unload();
    game.RunFor(12);
    EXPECT_TRUE(Shows("Summary"));
}

TEST_F(RewardScreen, ALookWaitsUntilThePlayerHasDecidedWhetherToWearIt) {
    Give({{0, 0, {{3003, 1}}}});
    // Far longer than an ordinary card stays, yet the hat's card must still be open because
    // nothing has been chosen.
    game.RunFor(20);
    ASSERT_TRUE(IsOpen());
    game.Tap("LookCard/Wear");
    // The choice starts the card's time: it is still open after 4.5 seconds and closed after 6.5.
    game.RunFor(4.5);
    EXPECT_TRUE(IsOpen());
    game.RunFor(2);
    EXPECT_FALSE(IsOpen());
}

TEST_F(RewardScreen, EscapeAndEnterLeadThroughEverything) {
    TouchInput::Get().AllowsMultiTouch = false;  // as over the main menu
    for (const Key key : {Key::Escape, Key::Enter}) {
        Give({{13001, 0, {{101, 50}, {1001, 1}, {206, 1}}}}, true);
        // The limit of 30 presses turns a screen that gets stuck into a failed expectation instead
        // of an endless loop.
        for (int presses = 0; presses < 30 && IsOpen(); ++presses) {
            game.RunFor(0.2);
            game.Press(key);
            game.RunFrames(2);
        }
        EXPECT_FALSE(IsOpen());
    }
}

TEST_F(RewardScreen, RewardsThatComeMeanwhileFollowTheOthers) {
    Give({{0, 0, {{101, 50}}}});
    Give({{0, 0, {{102, 5}}}}, true);  // before the screen is there
    game.RunFrames(3);
    // Asking for a chest while the screen is in use, and being refused, must neither close it nor
    // lose the cards that wait.
    Ask(ApplyProductRequest{13001});
    server.Refuse<ApplyProductRequest>(1);
    Give({{0, 0, {{105, 8}}}});
    // One of the three calls asked for a summary, and that is enough for a single summary of all
    // three.
    EXPECT_THAT(PlayThrough(), ElementsAre("Coins", "Gems", "Sparks", "+50\nCoins\n+5\nGems\n+8\nSparks"));

    Give({{0, 0, {{101, 4}, {102, 2}}}}, true);
    game.RunFor(12);
    Give({{0, 0, {{105, 3}}}}, true);  // during the summary
    // A summary that is already up keeps its contents. What came during it gets its own card and
    // then its own summary.
    EXPECT_THAT(PlayThrough(), ElementsAre("+4\nCoins\n+2\nGems", "Sparks", "+3\nSparks"));
}

TEST_F(RewardScreen, OpensAheadOnlyForWhatItIsToShow) {
    Stock({OfferOf("doublers", {{202, 30}}), OfferOf("hat and coins", {{101, 5}, {3005, 1}})});
    const std::pair<Request, bool> cases[] = {
        {PurchaseStoreOfferRequest{"doublers"}, false},
        {PurchaseStoreOfferRequest{"hat and coins"}, true},
        {ClaimBattlePassRewardRequest{.RewardProductId = Items::Coins}, false},
        {ClaimBattlePassRewardRequest{.RewardProductId = 3005}, true},
        {ClaimRunnersRoadRewardRequest{"savings"}, false},
        {ClaimRunnersRoadRewardRequest{"slam"}, true},
    };
    // Nothing is sent here; the request alone has to tell what it will bring. Coins or doublers by
    // themselves open nothing, whereas a hat does, even with coins beside it.
    for (const auto& [request, isShown] : cases) {
        ItemReward::Prewarm(request);
        EXPECT_EQ(IsOpen(), isShown) << request.Serialize();
        // Closes the screen, so that the next case doesn't find it open from this one.
        SceneManager::Reset();
    }
}

TEST_F(RewardScreen, OpenedAheadItWaitsForItsOwnAnswerButNotForEver) {
    LogCapture log;
    log.Allow({"ItemReward ErrorCallback for Prewarm request"});
    // Sent without opening anything, so this request is older than the one the screen waits for
    // and is refused first.
    SocialServer::Instance().SendRequest(ApplyProductRequest{13001});
    Ask(ApplyProductRequest{13001});
    game.RunFor(1);
    server.Refuse<ApplyProductRequest>(1);  // an equal request, but another one
    EXPECT_TRUE(IsOpen());
    server.Refuse<ApplyProductRequest>(1);
    EXPECT_FALSE(IsOpen());

    Ask(ClaimRunnersRoadRewardRequest{"slam"});
    server.Refuse<ClaimRunnersRoadRewardRequest>(1);
    EXPECT_FALSE(IsOpen());

    Ask(ApplyProductRequest{13001});
    // The wait ends between 4.8 and 5.3 seconds. The answer that comes afterwards is still shown
    // in full.
    game.RunFor(4.8);
    EXPECT_TRUE(IsOpen());
    game.RunFor(0.5);
    EXPECT_FALSE(IsOpen());
    server.Answer<ApplyProductRequest>(ApplyProductResponse{{{101, 120}}});
    EXPECT_THAT(PlayThrough(), ElementsAre("Tap to open!", "Coins", "+120\nCoins"));
}

TEST_F(RewardScreen, WhatWasAnsweredAsTheConnectionBrokeIsShownAfterTheNextLogin) {
    // Moves the account out of the server and leaves it empty, since this test answers the logins
    // itself in order to add missed answers.
    AuthenticationResponse account = *std::exchange(server.Account, {});
    // Breaks the connection, which closes the screen opened ahead, then logs in again. Without a
    // purchase the login brings no missed answer, as if the request had been lost on its way.
    const auto reconnect = [&](const std::optional<PurchaseItemResponse>& purchase) {
        server.GoOffline();
        game.RunFrames(2);
        EXPECT_FALSE(IsOpen());
        server.IsReachable = true;
        SocialServer::Instance().Connect();
        game.RunFrames(3);
        Request asked = PurchaseItemRequest();
        // The login lists the numbers of the requests still unanswered. A new request with the
        // first of these numbers lets Response::To build the answer to the lost one.
        asked.SequenceNumber = server.Last<AuthenticationRequest>().MissedAnswers.value().front();
        // The account is shared by both calls, so answers from an earlier login must be cleared.
        account.MissedAnswers.clear();
        if (purchase) account.MissedAnswers.push_back({Response::To(asked, *purchase).Serialize()});
        server.Answer<AuthenticationRequest>(account);
        game.RunFrames(3);
    };
    Ask(PurchaseItemRequest{13001});
    reconnect({});  // the server has never heard of it
    EXPECT_FALSE(IsOpen());

    Ask(PurchaseItemRequest{13001});
    // With this scene marked as loaded the reward is held back; it appears a few frames after the
    // reset.
    SceneManager::MarkSceneAsLoaded(Scene::PreGame);
    reconnect(PurchaseItemResponse{{{101, 120}, {105, 8}}, {{13001, 0, {{101, 120}, {105, 8}}}}});
    EXPECT_FALSE(IsOpen()) << "over a search";
    SceneManager::Reset();
    game.RunFrames(3);
    EXPECT_THAT(PlayThrough(), ElementsAre("Tap to open!", "Coins", "Sparks", "+120\nCoins\n+8\nSparks"));
}

TEST_F(RewardScreen, ACardThatIsLeftInTheFrameThatRestartsTheGameWasSeen) {
    SocialServer::Instance().SendRequest(PurchaseItemRequest{3005});
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{3005, 1}}});
    game.RunFor(4.5);
    // True as long as the card has not been seen; the OnSeen event below is what makes it false.
    EXPECT_TRUE(AskForMissedAnswers());
    SceneManager::Load(Scene::SoftRestart, LoadMode::Single);
    // Runs between the change of scene and OnSeen, so the card must count as seen even in this
    // order.
    RevealWhatWaits();
    ItemReward::OnSeen.Raise({});
    EXPECT_FALSE(AskForMissedAnswers());
}

TEST_F(RewardScreen, AmountsCountUpFromWhatThePlayerHadBefore) {
    // Both experience rewards are stored before the first card shows, yet that card starts at 0
    // and the second at 6. The screen must therefore subtract the cards still to come as well.
    // With the last 100 the bar passes 25, so the animal can level up.
    Give({{0, 0, {{101, 50}, {8000, 6}}}, {0, UnpackOperation::OwnsEverythingInPool, {{8000, 100}}}});
    game.RunFor(1);
    EXPECT_EQ(game.TextOf("Counters"), "250");
    game.RunFor(3);
    EXPECT_EQ(game.TextOf("Counters"), "300");
    Tap();
    game.RunFor(0.7);
    EXPECT_EQ(game.TextOf("Counters"), "");
    EXPECT_EQ(game.TextOf("ExperienceCard/Bar"), "0 / 25");
    game.RunFor(3);
    EXPECT_FALSE(Shows("CanLevelUp") || Shows("NothingNew"));
    Tap();
    game.RunFor(0.7);
    EXPECT_EQ(game.TextOf("ExperienceCard/Bar"), "6 / 25");
    game.RunFor(3);
    EXPECT_TRUE(Shows("CanLevelUp") && Shows("NothingNew"));
}

TEST_F(RewardScreen, AHatCanBePutOnAtOnceWhichHoldsItsCardForAMoment) {
    Give({{0, 0, {{3003, 1}, {10003, 1}}}});
    game.RunFor(1.5);
    game.Tap("Wear");
    // The second tap must not send the outfit again, hence a single request below.
    game.Tap("Wear");
    EXPECT_EQ(Utils::Extensions::GetAccessory(Storage::Animals->GetCurrent(), AccessoryIndex::Head), 3003);
    EXPECT_EQ(server.Sent<SetAnimalOutfitRequest>().size(), 1u);
    // Comes right after the hat was put on and must not turn the page yet; the same tap 1.5
    // seconds later does.
    Tap();
    game.RunFor(1.5);
    EXPECT_EQ(game.TextOf("Front/Name"), "Straw Hat");
    Tap();
    game.RunFor(1.5);
    EXPECT_EQ(game.TextOf("Front/Name"), "Lucky Clover");
    EXPECT_FALSE(Shows("Wear"));
}

TEST_F(RewardScreen, EveryUnlockHasItsWordsItsIconAndItsLoop) {
    // Ids are written to the failure message, which tells which unlock lacks a part. The ASSERT
    // also keeps a null unlock from being dereferenced below.
    for (const int id : {206, 208, 209, 210, 211, 215, 218}) {
        const Unlock* unlock = FindUnlock(id);
        ASSERT_TRUE(unlock && unlock->GetIcon() && FindTemplate(Format("RunnersRoad/{0}", id))) << id;
        for (const char* term : {unlock->NameTerm, unlock->TitleTerm, unlock->DescriptionTerm})
            EXPECT_TRUE(IsKnownTerm(term)) << term;
    }
}

TEST_F(RewardScreen, AnAbilityHasItsCardAndItsPopupAlsoWithoutAReward) {
    // Loads the scenes directly, without ItemReward::Load, so they have to manage without reward
    // data.
    SceneManager::Load(Scene::AnimalAbilityOverlay);
    game.RunFor(1);
    game.Press(Key::Escape);
    EXPECT_FALSE(game.CanTouch("Next"));
    game.RunFor(1.5);
    game.Tap("Next");

    SceneManager::Load(Scene::AnimalPowerUpAbilityPopup);
    game.RunFor(1);
    EXPECT_THAT(game.TextOf("InfoPopup"), HasSubstr("Ability Lesson"));
    game.Press(Key::Escape);
    game.RunFor(1);
    // Holds only if the popup and the ability's card before it have both closed.
    EXPECT_EQ(SceneManager::GetLoadedScenesCount(), 0);
}

TEST_F(RewardScreen, TheDropTableListsTheLikeliestFirstAndEachRowOnce) {
    using enum GachaCategoryUserFacingType;
    using enum GachaPoolPickerType;
    DropTableInfo::Load(13002);
    game.RunFrames(2);
    EXPECT_EQ(server.Last<GetLootChestLikelihoodsRequest>().LootChestProductId, 13002);
    // The weighted chances add up to 100: 60 + 20 + 20. They are given out of order, so the table
    // has to sort them. The final 1 is the number in "And 1 surprise".
    const GetLootChestLikelihoodsResponse odds{{{{Accessory, Weighted, 20, 2},
                                                 {Gems, Random, 50},
                                                 {AnimalExperience, Weighted, 60},
                                                 {Animal, Weighted, 20},
                                                 {Coins, Guaranteed, 100}}},
                                               1};
    server.Answer<GetLootChestLikelihoodsRequest>(odds);  // the login has asked about another chest
    EXPECT_EQ(game.TextOf("Rows"), "");
    server.Answer<GetLootChestLikelihoodsRequest>(odds);
    game.RunFor(0.5);
    const std::string rows = game.TextOf("Rows");
    // The same odds once more, this time unasked: the rows must not be added a second time.
    server.Push(RequestTypes::Normal::GetLootChestLikelihoods, odds);
    game.RunFor(0.5);
    EXPECT_EQ(game.TextOf("Rows"), rows);
    EXPECT_EQ(rows,
              "Every Silver Hamper holds\nCoins\nSparks\nAnd 1 surprise out of these\nExperience for an "
              "animal\n60.00%\nAn animal\n20.00%\n"
              "Something rare to wear\n20.00%");
}

}  // namespace
}  // namespace Vantrell::Game
