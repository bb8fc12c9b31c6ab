/*
 * Opens the details of one animal and checks what they show and sell: the parts of the screen, the
 * popup for a level and the popup with the numbers. SignInKeeper sets up the player, and
 * OpenDetails loads the screen and taps its way to the part in question. A request stays open
 * until the test answers or refuses it, so the state in between can be checked as well. Tests that
 * look at rewards connect them before the answer and hold on to the connection until the end.
 */
#include <gmock/gmock.h>

#include "model/messages/error_codes.h"
#include "support/log_capture.h"
#include "support/screens/previews.h"
#include "ui/animals/keepers.h"
#include "ui/rewards/item_reward.h"
#include "widgets/bars/lag_progress_bar.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {
namespace {

using testing::HasSubstr;

// A hidden part still has to be found, as the result is used without a check; IsActive then tells
// whether it shows.
bool IsShownInDetails(TestGame& game, const std::string& path) { return game.Find("Details/" + path)->IsActive(); }

TEST(AnimalDetails, ComparesAnAnimalWithTheOthers) {
    TestGame game;
    SignInKeeper(game);
    OpenDetails(game, Cheetah, {"About/Numbers"});
    const auto countBlips = [&](const std::string& matter) {
        return std::ranges::count_if(game.Find(matter + "/Blips")->GetChildren(), &SceneObject::IsActiveSelf);
    };
    EXPECT_EQ(countBlips("TopSpeed"), 3);
    EXPECT_EQ(countBlips("Climbing"), 1);
}

TEST(AnimalDetails, ShowsWhatFitsHowThePlayerStandsToTheAnimal) {
    // The cases share one game and run in this order, so what prepare does stays for the later
    // ones. The last case relies on that: the penguin was lent by the case before it, and only the
    // player's right to borrow is taken away.
    const struct {
        const char* what;
        int animalId;
        void (*prepare)();
        std::set<std::string> shown;
    } cases[] = {
        {"owned", Fox, [] {}, {"Select", "Wardrobe", "Growth/Big", "Owned/LevelUp", "Trophies"}},
        {"ready for a level",
         Bear,
         [] {},
         {"Select", "Wardrobe", "Growth/Big", "Owned/LevelUp", "Owned/Ready", "Trophies"}},
        {"fully grown", Rabbit, [] { Adopt(Rabbit, 10); }, {"Select", "Wardrobe", "Growth/Small", "Trophies"}},
        {"for sale", Cheetah, [] {}, {"ForSale/Buy"}},
        {"by a friend", Chameleon, [] {}, {"ForSale/Invite"}},
        {"trained before it is bought",
         1004,
         [] { GiveExperience(1004, 99); },
         {"ForSale/Buy", "Growth/Small", "Trophies"}},
        {"on loan",
         Penguin,
         [] { LendAnimal(Penguin); },
         {"ForSale/Buy", "Select", "Wardrobe", "Growth/Small", "Loan", "Trophies"}},
        {"on loan to others",
         Penguin,
         [] { Storage::Account->HasUnlockedFreeAnimalRotation = false; },
         {"ForSale/Buy"}},
    };
    TestGame game;
    SignInKeeper(game);
    for (const auto& [what, animalId, prepare, expected] : cases) {
        prepare();
        AnimalUpgrade::Load(animalId);
        game.RunFrames(2);
        std::set<std::string> shown;
        for (const char* part : {"Select", "Wardrobe", "Trophies", "Loan", "Growth/Big", "Growth/Small",
                                 "Owned/LevelUp", "Owned/Ready", "ForSale/Buy", "ForSale/Invite"}) {
            if (IsShownInDetails(game, part)) shown.insert(part);
        }
        // Whole sets are compared, so a part that shows though it should not fails too. A new part
        // has to be in the list above before a case can expect it.
        EXPECT_EQ(shown, expected) << what;
        SceneManager::Unload(Scene::AnimalDetails);
        game.RunFrames(1);
    }
}

TEST(AnimalDetails, ABoughtAnimalCanBeChosenAndTheServerHearsOfIt) {
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    const auto rewards = ConnectRewardsToAnswers();
    OpenDetails(game, Cheetah, {"ForSale/Buy", "BuyAnimalPopup/WithCoins"});
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{Cheetah, 1}}});
    game.RunFor(1);
    EXPECT_TRUE(CloseRewards());
    game.Settle();
    EXPECT_FALSE(IsShownInDetails(game, "BuyAnimalPopup"));
    // Scene::Animals is not open beneath here, and the request is out right after the tap, without
    // the wait seen in the carousel's test of a choice from the details.
    game.Tap("Details/Select");
    EXPECT_EQ(server.Last<SelectAnimalRequest>().AnimalId, Cheetah);
    game.RunFor(1);  // in which it poses
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::AnimalDetails));
}

TEST(AnimalDetails, TheLoadoutOfAnAnimalOnLoanIsFixed) {
    TestGame game;
    SignInKeeper(game);
    LendAnimal(Penguin);
    OpenDetails(game, Penguin, {"Details/Powerups"});
    EXPECT_TRUE(IsShownInDetails(game, "FixedLoadout"));
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::AnimalDetails_Loadout));
}

TEST(AnimalDetails, FollowTheEndOfALoan) {
    TestGame game;
    SignInKeeper(game);
    LendAnimal(Penguin);
    OpenDetails(game, Penguin);
    EXPECT_TRUE(IsShownInDetails(game, "Loan"));
    // LendAnimal lends for 76 hours, so 77 passes the end by one. Nothing loads the screen again;
    // it has to notice by itself.
    game.Clock.Advance(TimeSpan::FromHours(77));
    game.RunFrames(2);
    for (const char* part : {"Loan", "Select"}) EXPECT_FALSE(IsShownInDetails(game, part)) << part;
}

TEST(AnimalDetails, TheFirstAnimalOnLoanAsksToBeTried) {
    TestGame game;
    ShowPreview("Details/FirstLoan", game);
    EXPECT_THAT(game.TextOf("TryMe"), HasSubstr("free"));
    game.TapAndSettle("Details/Select");
    EXPECT_EQ(Storage::Animals->AnimalId(), Penguin);
}

TEST(AnimalDetails, ALevelThatNeedsNoExperienceHasAnEmptyBar) {
    TestGame game;
    SignInKeeper(game);
    // The fox has 10 experience and this level needs none, so dividing one by the other gives
    // nothing usable and the bar must show 0.
    Storage::Animals->Get(Fox).level = 0;
    SceneManager::Load(Scene::AnimalDetails);  // as a link does, without an animal
    game.Settle();
    EXPECT_EQ(game.Find("Growth/Experience")->GetComponent<LagProgressBar>()->FillAmount(), 0);
    game.TapAndSettle("About/Passive");
    EXPECT_THAT(game.TextOf("PopupBubble"), HasSubstr("Comes at level 1"));
}

TEST(LevelUp, WaitsForExperience) {
    TestGame game;
    SignInKeeper(game);
    OpenDetails(game, Fox, {"Owned/LevelUp"});
    EXPECT_FALSE(IsShownInDetails(game, "LevelUpPopup"));
    EXPECT_THAT(game.TextOf("FloatMessage"), HasSubstr("fill its bar"));
}

TEST(LevelUp, TooFewGemsAskForTheWholePrice) {
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    std::pair<int, int> lacking;
    // The callback writes into lacking. The subscription is declared after it and is therefore
    // destroyed first.
    const Subscription shortfall = Inventory::OnInsufficientFunds.Subscribe([&](int id, int price) {
        lacking = {id, price};
    });
    OpenDetails(game, Bear, {"Owned/LevelUp", "LevelUpPopup/WithGems"});
    // 35 is the whole price, not the part of it that is missing.
    EXPECT_EQ(lacking, std::pair(Items::Gems, 35));
    EXPECT_TRUE(server.Sent<LevelUpAnimalRequest>().empty());
}

TEST(LevelUp, TooFewCoinsAreTold) {
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    // Replaces the coins from the sign-in. The level costs 550, so with 520 the bubble must name
    // 30.
    Storage::Inventory->SetItem(Items::Coins, 520);
    OpenDetails(game, Bear, {"Owned/LevelUp", "LevelUpPopup/WithCoins"});
    EXPECT_THAT(game.TextOf("PopupBubble"), HasSubstr("you need 30 more"));
    EXPECT_TRUE(server.Sent<LevelUpAnimalRequest>().empty());
}

TEST(LevelUp, IsAskedForOnceAndAgainAfterARefusal) {
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    const auto rewards = ConnectRewardsToAnswers();
    LogCapture log;
    log.Allow({"ErrorCallback for Prewarm request"});
    OpenDetails(game, Bear, {"Owned/LevelUp"});
    EXPECT_THAT(game.TextOf("LevelUpPopup/Rewards"), HasSubstr("Bear"));
    auto& coins = *game.Find("LevelUpPopup/WithCoins")->GetComponent<QelmButton>();
    // Both clicks land before another frame runs, so the first has to block the second at once.
    coins.FakeClick();
    coins.FakeClick();
    ASSERT_EQ(server.Sent<LevelUpAnimalRequest>().size(), 1u);
    game.Settle();
    server.Refuse<LevelUpAnimalRequest>(SocialServerErrorCodes::PurchaseItemNotUnlocked);
    game.Settle();
    EXPECT_THAT(game.TextOf("FloatMessage"), HasSubstr("Nothing was spent"));

    // The refusal must free the button again. The bear is still at level 5, so the new request
    // aims at 6.
    game.TapAndSettle("Owned/LevelUp", "LevelUpPopup/WithCoins");
    EXPECT_EQ(server.Last<LevelUpAnimalRequest>().TargetLevel, 6);
    // The second list is what the level cost: 240 of the bear's 262 experience leaves 22, shown
    // against the 340 that the level after needs.
    server.Answer<LevelUpAnimalRequest>(LevelUpAnimalResponse{{{2007, 1}}, {{Items::Coins, 550}, {8003, 240}}});
    CloseRewards();
    game.Settle();
    EXPECT_FALSE(IsShownInDetails(game, "LevelUpPopup"));
    EXPECT_EQ(game.TextOf("Growth/Experience"), "22 / 340");
    EXPECT_EQ(game.TextOf("Growth/NextReward"), "60");
}

TEST(AnimalNumbers, SellsOneLevelAtThePriceOnItsButton) {
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    const auto rewards = ConnectRewardsToAnswers();
    // Makes 1261 experience, enough for the 240 of this level and the 340 of the next, so a lack
    // of experience is not what keeps the two taps below from selling two levels.
    GiveExperience(Bear, 999);
    OpenDetails(game, Bear, {"About/Numbers"});
    EXPECT_EQ(game.TextOf("Popup/Upgrade"), "550\n6");
    EXPECT_THAT(game.TextOf("Popup/TopSpeed"), HasSubstr("14.60 m/s"));  // as many decimals as each other animal has
    game.TapAndSettle("Popup/Upgrade", "Popup/Upgrade");
    ASSERT_EQ(server.Sent<PurchaseItemRequest>().size(), 1u);
    EXPECT_EQ(server.Last<PurchaseItemRequest>().ProductId, 20036);
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{2007, 1}, {20036, 1}}});
    game.RunFor(1);
    EXPECT_EQ(Storage::Animals->GetLevel(Bear), 6);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::AnimalDetails_Info));
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::ItemReward));
    // The reward covers the details at this point; the confetti may start only after CloseRewards.
    EXPECT_FALSE(IsShownInDetails(game, "Confetti")) << "the animal waits with its joy until it can be seen";
    CloseRewards();
    game.Settle();
    EXPECT_TRUE(IsShownInDetails(game, "Confetti"));
}

TEST(AnimalNumbers, SellsNothingWithoutCoinsOrWithoutTheAnimal) {
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    // One coin below the price of 550, the closest case in which the button must refuse.
    Storage::Inventory->SetItem(Items::Coins, 549);
    OpenDetails(game, Bear, {"About/Numbers"});
    EXPECT_NE(game.Find("Popup/Upgrade/Label")->GetComponent<Text>()->GetColor(), Color::White);
    game.TapAndSettle("Popup/Upgrade");
    EXPECT_THAT(game.TextOf("FloatMessage"), HasSubstr("coins"));
    EXPECT_TRUE(server.Sent<PurchaseItemRequest>().empty());

    SceneManager::UnloadAll();
    // Experience alone does not make the animal the player's: the cheetah has 99 and the upgrade
    // stays hidden.
    GiveExperience(Cheetah, 99);
    OpenDetails(game, Cheetah, {"About/Numbers"});
    EXPECT_FALSE(game.Find("Popup/Upgrade")->IsActive());
}

}  // namespace
}  // namespace Vantrell::Game
