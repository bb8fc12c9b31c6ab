// Spending money against the local server, also when things go wrong.
#include <gmock/gmock.h>

#include "app/online/social_server.h"
#include "app/screens/scene_manager.h"
#include "journeys/journey.h"
#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/store/store.h"
#include "support/log_capture.h"
#include "ui/buying/currency_top_off.h"

namespace Vantrell::Game {
namespace {

void SetOnTheServer(Journey& game, int itemId, int count) {
    game.EditAccount([&](Backend::Player& player) { player.Inventory[itemId] = count; });
}

void Give(Journey& game, int itemId, int count) {
    SetOnTheServer(game, itemId, count);
    Storage::Inventory->SetItem(itemId, count);
}

// On the screen, in the model and on the server.
void ExpectPurse(Journey& game, int coins, int gems) {
    game->RunFor(1);
    const char* counters = game.Sees("Preview/Buy") ? "Preview/CurrencyBar" : "Shop/Currencies";
    EXPECT_EQ(game->TextOf(counters), Format("{0}\n{1}", coins, gems));
    EXPECT_EQ(game.Account().Count(Items::Coins), coins);
    EXPECT_EQ(game.Account().Count(Items::Gems), gems);
}

TEST(Journey, TheShopKeepsThePurseRight) {
    Journey game;
    game.BeginAsNewPlayer();
    Give(game, Items::Coins, 200);
    Give(game, Items::Gems, 60);

    // Too little money: the top-off sells coins, and a double tap buys them once.
    game->Tap("MainMenu/Shop");
    game->RunFor(1);
    game.TapWhenThere("Tabs/GemPacks");
    game.TapWhenThere("gems1");
    game.TapWhenThere("Preview/Buy");
    game.TapTwice("TopOff/Buy");
    game.SeeRewardsThrough();
    ExpectPurse(game, 450, 42);
    EXPECT_FALSE(CurrencyTopOff::IsTopOffActive());

    // A refusal: the server thinks the player poorer for a moment.
    LogCapture log;
    log.Allow({"ErrorCallback for Prewarm request"});
    SetOnTheServer(game, Items::Coins, 0);
    game.TapWhenThere("Preview/Buy");
    game->RunFrames(15);
    EXPECT_THAT(game->TextOf("FloatMessage"), testing::HasSubstr("nothing was paid"));
    SetOnTheServer(game, Items::Coins, 450);
    ExpectPurse(game, 450, 42);
    game.TapWhenThere("Preview/Buy");
    game.SeeRewardsThrough();
    ExpectPurse(game, 150, 47);

    // The connection ends after the server has sold, and before its answer arrives.
    Give(game, Items::Coins, 5000);
    const int price = Storage::Store->TryGetOfferInSlot("accessories-1")->Product->Price;
    game.TapWhenThere("Tabs/Clothes");
    game.TapWhenThere("accessories-1");
    game.WaitFor("Preview/Buy");
    game->RunFrames(12);
    game.IsServerHanging = true;
    game->Tap("Preview/Buy");
    game->RunFrames(2);
    game.IsServerHanging = false;
    game.WaitUntil("the sale", [&] { return game.Account().Count(Items::Coins) < 5000; });
    ASSERT_EQ(Storage::Inventory->GetItemCount(Items::Coins), 5000);
    SocialServer::Instance().Connect();
    game.SeeRewardsThrough();
    game.TapWhenThere("MainMenu/Shop");  // a lost connection closes all screens
    game.TapWhenThere("Tabs/Clothes");
    ExpectPurse(game, 5000 - price, 47);
    EXPECT_THAT(game->TextOf("accessories-1"), testing::HasSubstr("Yours"));

    // And the shop still sells.
    const int look = *Storage::Store->TryGetOfferInSlot("accessories-2")->FirstContentId();
    game.TapWhenThere("accessories-2");
    game.TapWhenThere("Preview/Buy");
    game.SeeRewardsThrough();
    game.TapWhenThere("Preview/Buy");  // now it says "Wear"
    game.TapWhenThere("Tabs/Today");
    game.TapWhenThere("free-1");
    game.WaitUntil("the gift", [&] { return game->TextOf("free-1").ends_with("Claimed"); });
    game.TapWhenThere("ad-1");
    game.TapWhenThere("HouseVideo/Collect");
    game.SeeRewardsThrough();
    Give(game, Items::Gems, 300);
    const Store::Offer bargain = Storage::Store->TryGetOfferInSlot("chest-1");
    game.TapAlong("chest-1", "Preview/Buy");
    game.SeeRewardsThrough();
    EXPECT_EQ(bargain->ChargesLeft, *bargain->ChargesMax - 1);
    ExpectPurse(game, Storage::Inventory->GetItemCount(Items::Coins), Storage::Inventory->GetItemCount(Items::Gems));
    game->Press(Key::Escape);
    game.WaitFor("MainMenu/PlayButton");
    EXPECT_THAT(game.Account().Animals.at(1000).outfit, testing::Contains(look));
}

}  // namespace
}  // namespace Vantrell::Game
