/*
 * Checks how coins and other items reach their on-screen counter: flying pieces, floating amounts,
 * and the lookup of the counter to fly to. The fixture opens a purse holding 100 coins, and Win
 * books new coins before it starts their flight, so the inventory is ahead of the displayed text
 * until pieces land. The tests then advance game time and compare the text with the amount owned.
 */
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "model/items/inventory.h"
#include "support/screens/test_game.h"
#include "widgets/currency/floating_text.h"
#include "widgets/currency/flying_reward.h"
#include "widgets/currency/rect_transform_tracker.h"

namespace Vantrell::Game {

namespace {

class Currency : public testing::Test {
protected:
    Currency() {
        game.Files["scenes/purse.json"] = R"({"objects": [{"template": "Widgets/Screen", "hasCurrencies": true}]})";
        game.Files["scenes/itemreward.json"] = R"({"objects": [{"components": [{"component": "Canvas"}], "children": [
            {"name": "Chest", "rectangle": {"size": [100, 100]}}]}]})";
        Storage::Inventory->SetItem(Items::Coins, 100);
        game.Open("Purse");
    }

    // The coins are owned before the flight starts, so a flight cut short can lose no money, only
    // its display.
    void Win(int coins, SceneObject& from) {
        Storage::Inventory->AddItem(Items::Coins, coins, false);
        FlyReward(from.GetTransform(),
                  {.ProductId = Items::Coins,
                   .Amount = coins,
                   .OnArrival = [this](float) { shown.push_back(std::stoi(game.TextOf("Coins"))); },
                   .OnComplete = [this] { ++completions; }});
    }

    TestGame game;
    std::vector<int> shown;
    int completions = 0;
};

// Both changes and the loading of the reward screen happen before a frame runs, so the counter
// still reads 100 and later goes straight to 150 without stopping at 120.
TEST_F(Currency, TheCounterWaitsForTheScreenOfAReward) {
    Storage::Inventory->SetItem(Items::Coins, 120);
    Storage::Inventory->SetItem(Items::Coins, 150);
    SceneManager::Load(Scene::ItemReward);
    game.RunFrames(5);
    EXPECT_EQ(game.TextOf("Coins"), "100");
    SceneManager::Unload(Scene::ItemReward);
    game.RunFrames(1);
    EXPECT_EQ(game.TextOf("Coins"), "150");
}

TEST_F(Currency, EveryPieceArrivesAndTheCounterCountsAlong) {
    Win(5, *game.Find("Content"));
    game.RunFor(0.5);
    EXPECT_EQ(game.TextOf("Coins"), "100");
    game.RunFor(2);
    EXPECT_THAT(shown, testing::ElementsAre(101, 102, 103, 104, 105));
    EXPECT_EQ(completions, 1);
}

// A million coins become 16 pieces. Only the number of arrivals is compared, because std::stoi
// stops at the comma of a text such as "1,000,100".
TEST_F(Currency, AFortuneFliesAsAHandfulAlsoWhenFramesAreLong) {
    Win(1'000'000, *game.Find("Content"));
    for (int frame = 0; frame < 10; ++frame) game.World.RunFrame(TimeSpan::FromSeconds(1));
    EXPECT_EQ(shown.size(), 16u);
    EXPECT_EQ(game.TextOf("Coins"), "1,000,100");
}

// Destroying the source mid-flight still completes the reward once and leaves the counter at 100 +
// 50 = 150.
TEST_F(Currency, AFlightThatEndsEarlyLeavesTheOwnedAmount) {
    game.Open("ItemReward");
    Win(50, *game.Find("Chest"));
    game.RunFrames(3);
    game.Find("Chest")->Destroy();
    game.RunFrames(3);
    EXPECT_EQ(game.TextOf("Coins"), "150");
    EXPECT_EQ(completions, 1);

    game.Open("ItemReward");
    Win(50, *game.Find("Chest"));
    game.RunFrames(3);
    // The screen was opened twice in this test, so it is unloaded twice.
    SceneManager::Unload("ItemReward");
    SceneManager::Unload("ItemReward");
    game.RunFrames(3);
    EXPECT_EQ(game.TextOf("Coins"), "200");
}

TEST_F(Currency, RewardsFlyToTheNewestCounterThatIsShown) {
    const Transform* older = RectTransformTracker::GetRectTransform(Items::Coins);
    game.Open("Purse");
    Transform* newer = RectTransformTracker::GetRectTransform(Items::Coins);
    EXPECT_NE(newer, older);
    newer->GetObject()->SetActive(false);
    EXPECT_EQ(RectTransformTracker::GetRectTransform(Items::Coins), older);
    EXPECT_FALSE(RectTransformTracker::HasRectTransform(Items::PawTokens));
}

// Zero spawns nothing, and the sign picks the object: FloatingGain or FloatingLoss. The Ref turns
// false once its object is destroyed, which shows that the text removes itself.
TEST_F(Currency, AnAmountFloatsUpWithItsSignAndGoes) {
    SceneObject& parent = *game.Find("Content");
    EXPECT_FALSE(FloatingText::TrySpawn(parent, Items::Coins, 0));
    const Ref<SceneObject> gain = FloatingText::TrySpawn(parent, Items::Gems, 5);
    FloatingText::TrySpawn(parent, Items::Coins, -3);
    game.RunFor(0.5);
    EXPECT_EQ(game.TextOf("FloatingGain"), "+5");
    EXPECT_EQ(game.TextOf("FloatingLoss"), "-3");
    game.RunFor(2);
    EXPECT_FALSE(gain);
}

}  // namespace

}  // namespace Vantrell::Game
