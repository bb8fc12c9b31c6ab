/*
 * Checks the shop from its data up to its screens: which items are listed and what a tap on them
 * does, how the list finds its current stall, and how buying, previews and the currency top-off
 * play together. The tests of the data need no open shop, while the others open it in a TestGame
 * and act through taps. Purchases stay pending until the test answers them, and many checks sit on
 * purpose between the tap and the answer. Where a purchase brings up the reward screen, it has to
 * be closed before what follows it can be seen.
 */
#include <gmock/gmock.h>

#include "model/config/config.h"
#include "model/items/animals.h"
#include "model/items/outfit.h"
#include "model/messages/animals.h"
#include "shoppers.h"
#include "support/log_capture.h"
#include "ui/shop/category_element.h"
#include "ui/shop/item_element.h"
#include "ui/shop/shop_list.h"

namespace Vantrell::Game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using BuyOffer = PurchaseStoreOfferRequest;

// Keeps the order of the items, since the tests compare positions and not just presence.
std::vector<std::string> SlotsOf(const ShopData::ItemCollection& items) {
    std::vector<std::string> slots;
    for (const auto& item : items.Items) slots.push_back(item->Slot);
    return slots;
}

// Dereferences the result unchecked, so the shop has to be loaded when this is called.
Shop& TheShop() { return *BaseScene::TryGetScene<Shop>(); }

std::string CurrentStall() { return TheShop().GetScroller().GetCurrentTarget()->TagList.front(); }

// The reward screen has its own tests.
void CloseRewardScreen(TestGame& game) {
    // The second of game time lets those who wait for the screen to close react before the next
    // check.
    SceneManager::Unload(Scene::ItemReward);
    game.RunFor(1);
}

TEST(ShopData, ListsOffersThenShelvesThenThePass) {
    TestGame game;
    SignInShopper(game);
    std::vector offers{OfferOf("skins-1", {{2002, 1}}, {{Items::Gems, 80}}), OfferOf("free-1", {{105, 5}, {101, 9}}),
                       OfferOf("deal-1", {{101, 5}}), OfferOf("skins-2", {{2008, 1}})};
    // This offer and the hidden one after it must not be listed. The first five slots prove it:
    // the shelves start right behind skins-1, with no room for deal-1 or skins-2.
    offers[2].Category = "main-menu";
    offers[3].Product->Hidden = true;
    Stock(offers);
    // Marks the scene without building it, as ShopData is tested here on its own.
    SceneManager::MarkSceneAsLoaded(Scene::Shop);

    ShopData data;
    const auto items = data.Load().GetItems().Items;
    const auto slots = SlotsOf(data.GetItems());
    EXPECT_THAT(std::vector(slots.begin(), slots.begin() + 5),
                ElementsAre("free-1", "skins-1", "pawTokenDoubler1", "baskets1", "baskets2"));
    EXPECT_EQ(items[0]->Product.Id, 105);  // the first, not the lowest
    EXPECT_EQ(items[1]->DiscountedCost.Amount, 80);
    // The original price may be in another currency than the reduced one: 80 gems now, coins
    // before.
    EXPECT_EQ(items[1]->OriginalCost->begin()->first, Items::Coins);
    EXPECT_EQ(items[2]->Product.Amount, 100);
    // Shelf goods have no limited number of charges, unlike the offers of the day.
    EXPECT_FALSE(items[2]->ChargesMax);
    EXPECT_EQ(items.back()->Category, "runnerPass");

    PassProgress().SetPremium(true);
    // The same ShopData is loaded a second time, so Load has to start afresh and not add to the
    // items it had.
    EXPECT_FALSE(data.Load().GetItems().CategoriesPresent().contains("runnerPass"));
    EXPECT_TRUE(ShopData::GenerateStaticCategory("unknown", "unknown").Items.empty());
}

TEST(ShopData, JudgesWhatATapDoes) {
    TestGame game;
    SignInShopper(game);
    // The hat must count as owned, but the basket must not: baskets can be bought repeatedly, so
    // the two basket cases below still expect a preview and a video.
    Storage::Inventory->AddItems({{3004, 1}, {13001, 1}}, false);
    // The cases state one charge unless they say otherwise, and the claimed gift is the one that
    // does. The dear hat at 9999 coins exceeds the 1840 in hand and still expects a preview, so
    // the balance plays no part in the verdict.
    const struct {
        const char* what;
        StoreOffer offer;
        ShopTap expected;
        int chargesLeft = 1;
    } cases[] = {
        {"a gift", OfferOf("free-1", {{101, 60}}), ShopTap::Claim},
        {"a gift for 0 coins", OfferOf("free-1", {{102, 3}}, {{101, 0}}), ShopTap::Claim},
        {"a claimed gift", OfferOf("free-1", {{101, 60}}), ShopTap::Nothing, 0},
        {"coins that cost gems", OfferOf("xp-1", {{101, 60}}, {{102, 5}}), ShopTap::Preview},
        {"a free basket", OfferOf("free-1", {{13001, 1}}), ShopTap::Preview},
        {"a basket for a video", OfferOf("ad-1", {{13001, 1}}), ShopTap::WatchVideo},
        {"a dear hat", OfferOf("accessories-1", {{3002, 1}}, {{101, 9999}}), ShopTap::Preview},
        {"an owned hat", OfferOf("accessories-1", {{3004, 1}}, {{101, 1}}), ShopTap::Nothing},
        {"an animal", OfferOf("animals-1", {{1002, 1}}, {{101, 1}}), ShopTap::ShowAnimal},
        {"an owned animal", OfferOf("animals-1", {{1000, 1}}, {{101, 1}}), ShopTap::Nothing},
        {"the pass", OfferOf("pass-1", {{35001, 1}}, {{102, 1}}), ShopTap::Nothing},
    };
    for (const auto& one : cases) {
        const auto item = ShopData::GenerateItem(one.offer);
        // OfferOf gives each offer one charge, so the used-up state has to be set on the finished
        // item.
        item->ChargesLeft = one.chargesLeft;
        EXPECT_EQ(JudgeShopTap(*item), one.expected) << one.what;
    }
}

TEST(ShopList, TheLaterOfTwoEquallyNearStallsIsCurrent) {
    // 0.25 is equally far from 0 and 0.5 and goes to index 1, and 0.75 goes to 2 in the same way.
    // These values are exact in binary, so the ties are real ones. Positions beyond the ends, such
    // as -0.1 and 1.2, stay with the first and the last stall.
    const double positions[] = {0, 0.5, 1};
    for (const auto& [position, nearest] : {std::pair{-0.1, 0}, {0.24, 0}, {0.25, 1}, {0.75, 2}, {1.2, 2}})
        EXPECT_EQ(ShopList::GetNearestItemIndex(positions, position), nearest) << position;
    // An empty list also gives 0, which is then no valid index, so a caller has to check for
    // emptiness itself.
    EXPECT_EQ(ShopList::GetNearestItemIndex({}, 0.7), 0);
}

TEST(ShopList, EachTabLeadsToItsStallOnEveryShapeOfScreen) {
    TestGame game;
    SignInShopper(game);
    OpenMenu(game);
    game.TapAndSettle("MainMenu/Gems/More");
    EXPECT_EQ(CurrentStall(), "gems");
    // At a height of 720 these widths are 4:3, 16:9 and 7:3. The shop stays open throughout, so
    // the stalls have to be measured again after each change of size.
    for (const int width : {960, 1280, 1680}) {
        game.Resize(width, 720);
        // Gives the layout time to take on the new size before a tab is tapped.
        game.RunFrames(2);
        for (const auto& [tab, stall] : {std::pair{"Today", "dailyDeals"},
                                         {"SparkPacks", "sparks"},
                                         {"Clothes", "accessories"},
                                         {"GemPacks", "gems"},
                                         {"Animals", "skins"},
                                         {"Baskets", "baskets"}}) {
            game.TapAndSettle(Format("Tabs/{0}", tab));
            EXPECT_EQ(CurrentStall(), stall) << width;
        }
    }
}

TEST(Shop, SellsSparksWhileTheyBuySomething) {
    TestGame game;
    SignInShopper(game);
    // Builds new data on each call, so that it sees what the inventory holds at that moment.
    const auto sellsSparks = [] { return ShopData().Load().GetItems().CategoriesPresent().contains("sparks"); };
    EXPECT_TRUE(sellsSparks());
    // One of each powerup is enough to leave sparks without a use, and their stall disappears.
    for (const Product* powerup : StoreConfiguration::GetProducts(ProductKind::Powerup))
        Storage::Inventory->SetItem(powerup->ProductId, 1);
    EXPECT_FALSE(sellsSparks());
}

TEST(Shop, AsksForNewOffersWhenOneHasExpiredAndRestocks) {
    TestGame game;
    FakeServers& server = SignInShopper(game);
    // One millisecond after the epoch, so long expired. The old offers nevertheless stay on show
    // until the answer arrives, which is why the Clothes tab can still be touched.
    Storage::Store->Offers.front()->ValidTo = 1;
    OpenShop(game);
    EXPECT_TRUE(game.CanTouch("Tabs/Clothes"));

    // The slot xp-9 puts the hat among the daily deals, so after this answer no clothes are left
    // and their tab goes. The text shows the charges, the regular 400 and the reduced 320.
    StoreOffer sale = OfferOf("xp-9", {{3002, 1}}, {{Items::Coins, 320}});
    sale.ChargesLeft = sale.ChargesMax = 3;
    server.Answer<GetStoreOffersRequest>(GetStoreOffersResponse{{sale}});
    game.RunFrames(5);
    EXPECT_FALSE(game.CanTouch("Tabs/Clothes"));
    EXPECT_FALSE(game.CanTouch("free-1"));
    EXPECT_THAT(game.TextOf("xp-9"), HasSubstr("3/3\n400\n320"));

    // Midnight comes while it is open.
    const auto countQuestions = [&] { return server.Sent<GetStoreOffersRequest>().size(); };
    // The offer runs out after 40 seconds: at 39 the one question from the start is still the only
    // one, and at 42 the second has been sent.
    Storage::Store->Offers.front()->ValidTo = game.Clock.UtcNow().UnixMilliseconds() + 40'000;
    game.RunFor(39);
    EXPECT_EQ(countQuestions(), 1u);
    game.RunFor(3);
    EXPECT_EQ(countQuestions(), 2u);
    // The preview opens while that question is unanswered. The offer that then arrives has the
    // same slot but another id, and the id decides, so the preview has to close.
    game.TapAndSettle("xp-9");
    StoreOffer next = sale;
    next.Id = "tomorrow's";
    server.Answer<GetStoreOffersRequest>(GetStoreOffersResponse{{next}});
    game.Settle();
    EXPECT_FALSE(game.CanTouch("Preview/Buy"));
    EXPECT_THAT(game.TextOf("FloatMessage"), HasSubstr("has just ended"));
    // Puts the old offer back, so that the last part has something to buy under xp-9.
    Stock({sale});

    // Or the clock is set back, and the server sells other things.
    LogCapture log;
    PurchaseGuard guard;
    // A refusal that says the product cannot be received counts as a sign of outdated offers, so
    // it triggers the third question although nothing has expired.
    Shop::PurchaseOffer("xp-9", guard);
    server.Refuse<PurchaseStoreOfferRequest>(PurchaseItemResponse::CanNotReceiveProduct);
    EXPECT_EQ(countQuestions(), 3u);
}

TEST(Shop, ABasketThatIsCheaperTodayIsSoOnItsShelfUntilItIsSoldOut) {
    TestGame game;
    FakeServers& server = SignInShopper(game, 0, 900);
    // The same basket stands on the shelf as baskets2 at 50 gems. Buying it there has to use the
    // offer at 7 and send the offer's id.
    Stock({OfferOf("chest-1", {{13002, 1}}, {{Items::Gems, 7}})});
    OpenShop(game, ShopScrollTarget::Offers);
    game.TapAndSettle("baskets2");
    game.Tap("Preview/Buy");
    EXPECT_EQ(server.Last<BuyOffer>().OfferId, "chest-1");

    // Uses up the single charge, after which the shelf asks for 50 again.
    server.Answer<BuyOffer>(PurchaseItemResponse{{{13002, 1}}});
    game.RunFrames(2);
    CloseRewardScreen(game);
    game.TapAndSettle("baskets2");
    EXPECT_EQ(game.TextOf("Preview/Buy"), "50");
}

TEST(Shop, AGiftIsClaimedOnceAndEndsThePrompt) {
    TestGame game;
    FakeServers& server = SignInShopper(game);
    Storage::Account->SetIsOnboardingStepCompleted(OnboardingSetting::ClaimFreeOfferInShop, false);
    OpenShop(game);
    game.Tap("free-1");
    // The second tap comes before the answer and must not claim again.
    game.Tap("free-1");
    EXPECT_EQ(server.Sent<BuyOffer>().size(), 1u);
    // The prompt ends with the tap already, not with the answer.
    EXPECT_TRUE(Storage::Account->IsOnboardingStepCompleted(OnboardingSetting::ClaimFreeOfferInShop));

    server.Answer<BuyOffer>(PurchaseItemResponse{{{Items::Coins, 60}}});
    game.RunFrames(3);
    // The display lags behind the answer while the coins are on their way, and reaches 1840 + 60 =
    // 1900 afterwards.
    EXPECT_EQ(game.TextOf("Currencies/Coins"), "1840");  // they are still to fly
    game.RunFor(4);
    EXPECT_EQ(game.TextOf("Currencies/Coins"), "1900");
    EXPECT_THAT(game.TextOf("free-1"), HasSubstr("Claimed"));
    EXPECT_FALSE(game.Find("Tabs/Today/Badge")->IsActive());
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::ItemReward));
}

TEST(ShopPreview, HearsOnlyOfItsOwnPurchaseAndThenOffersToWearIt) {
    TestGame game;
    FakeServers& server = SignInShopper(game);
    OpenShop(game);
    // Leaves the gift unanswered, so that two purchases are pending once the hat is bought as
    // well.
    game.Tap("free-1");
    game.TapAndSettle("Tabs/Clothes", "accessories-1");
    game.Tap("Preview/Buy");
    CloseRewardScreen(game);

    // Answers the gift, which was sent first. The preview must not take this for its own success,
    // and Escape must not close it while the hat is still pending.
    server.Answer<BuyOffer>(PurchaseItemResponse{{{Items::Coins, 60}}});
    game.Press(Key::Escape);
    game.RunFrames(10);
    EXPECT_EQ(game.TextOf("Preview/Buy"), "400");
    EXPECT_FALSE(game.Find("accessories-1/Sold")->IsActive());

    // Now the hat itself arrives, and the same button turns from buying into wearing.
    server.Answer<BuyOffer>(PurchaseItemResponse{{{3002, 1}}});
    game.RunFrames(2);
    CloseRewardScreen(game);
    EXPECT_EQ(game.TextOf("Preview/Buy"), "Wear");
    game.TapAndSettle("Preview/Buy");
    EXPECT_EQ(Utils::Extensions::GetAccessory(Storage::Animals->GetCurrent(), AccessoryIndex::Head), 3002);
    EXPECT_EQ(server.Sent<SetOutfitRequest>().size(), 1u);
    EXPECT_THAT(game.TextOf("accessories-1"), HasSubstr("Yours"));

    // Another preview after the purchase must not inherit the check from the hat.
    game.TapAndSettle("accessories-2");
    EXPECT_FALSE(game.Find("Preview/Check")->IsActive());
    game.TapAndSettle("Holder/Card");
    EXPECT_THAT(game.TextOf("Holder/Card"), HasSubstr("Reflect the sun"));
}

TEST(ShopPreview, NoBasketPromisesClothesToWhoHasThemAll) {
    TestGame game;
    SignInShopper(game);
    OpenShop(game, ShopScrollTarget::Offers);
    game.TapAndSettle("baskets2");
    EXPECT_THAT(game.TextOf("Preview"), HasSubstr("now and then something to wear"));
    // The preview is closed and opened again around the change of inventory, so the promise is
    // checked as it stands when the preview opens.
    game.Press(Key::Escape);
    game.Settle();
    for (const auto& [id, product] : Config::Store().All) {
        if (ItemKinds::IsAccessory(id)) Storage::Inventory->SetItem(id, 1);
    }
    game.TapAndSettle("baskets2");
    EXPECT_THAT(game.TextOf("Preview"), HasSubstr("nothing left to wear"));
}

TEST(ShopPreview, ASkinOfAStrangerIsExplainedInsteadOfWorn) {
    TestGame game;
    SignInShopper(game);
    OpenShop(game, ShopScrollTarget::Skins);
    game.TapAndSettle("skins-2");
    EXPECT_THAT(game.TextOf("Preview/Shopkeeper"), HasSubstr("Only the Bear can wear this"));
}

TEST(CurrencyTopOff, ChoosesTheCheapestPackThatIsEnough) {
    TestGame game;
    // The pairs lie on the borders: 250 missing coins still fit pack 9001, and one more needs
    // 9002. For 104 there is no pack, and the 0 stands for the null that is returned.
    const struct {
        int currency, missing, pack;
    } cases[] = {{101, 1, 9001},      {101, 250, 9001}, {101, 251, 9002}, {101, 3000, 9004},
                 {101, 99'999, 9006}, {102, 13, 9013},  {105, 31, 9022},  {104, 5, 0}};
    for (const auto& one : cases) {
        const Product* pack = CurrencyTopOff::TryGetTopOffCurrencyProduct(one.currency, one.missing);
        EXPECT_EQ(pack ? pack->ProductId : 0, one.pack) << one.currency << " " << one.missing;
    }
}

TEST(CurrencyTopOff, WorksOverAnyScreenAlsoWhenItIsAskedForTwice) {
    TestGame game;
    FakeServers& server = SignInShopper(game, 100, 30);
    OpenMenu(game);
    int completions = 0;
    const auto following = CurrencyTopOff::OnCurrencyTopOffPurchaseCompleted.Subscribe([&] { ++completions; });
    // The second number is the price, not the gap. With 100 coins in hand a price of 100 leaves
    // nothing missing, so no top-off may open.
    Inventory::TriggerInsufficientFunds(Items::Coins, 100);
    EXPECT_FALSE(CurrencyTopOff::IsTopOffActive());

    // 700 - 100 = 600 coins are missing, and the pack for that costs more gems than the 30 in
    // hand.
    Inventory::TriggerInsufficientFunds(Items::Coins, 700);
    game.RunFrames(15);
    EXPECT_FALSE(game.CanTouch("TopOff/Buy")) << "48 gems are too many, and gems would cost coins";
    EXPECT_EQ(game.TextOf("Ways/Shortfall"), "Coins: you need 600 more");

    // Asked again while the first top-off is open. Now 300 - 100 = 200 are missing, so the small
    // pack of 250 has to replace the earlier view.
    Inventory::TriggerInsufficientFunds(Items::Coins, 300);
    game.RunFrames(15);
    game.Tap("TopOff/Buy");
    EXPECT_EQ(server.Last<PurchaseItemRequest>().ProductId, 9001);
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{Items::Coins, 250}}});
    game.RunFrames(15);
    // Completion is reported when the reward screen has been closed, not when the answer arrives.
    EXPECT_EQ(completions, 0);
    CloseRewardScreen(game);
    EXPECT_EQ(completions, 1);
    EXPECT_FALSE(CurrencyTopOff::IsTopOffActive());
}

TEST(CurrencyTopOff, LeadsToAnotherPackOnceAndElseToWhereThingsAreEarned) {
    TestGame game;
    SignInShopper(game, 1500, 0);
    OpenMenu(game);
    OpenShop(game, ShopScrollTarget::Gems);
    // Built on the current balance, so that exactly 30 sparks are missing whatever the player
    // started with. Without gems for that pack, the top-off moves on to one for gems.
    Inventory::TriggerInsufficientFunds(Items::Sparks, Storage::Inventory->GetItemCount(Items::Sparks) + 30);
    game.Settle();
    game.TapAndSettle("TopOff/Buy");
    EXPECT_EQ(game.TextOf("Offer/Shortfall"), "Gems: you need 15 more");

    // With so few coins the gems can no longer be bought, and the top-off shows ways to earn them
    // instead.
    Storage::Inventory->SetItem(Items::Coins, 50);
    Inventory::TriggerInsufficientFunds(Items::Gems, 15);
    game.Settle();
    game.TapAndSettle("Ways/Gifts");
    game.RunFor(1);
    EXPECT_FALSE(CurrencyTopOff::IsTopOffActive());
    EXPECT_TRUE(game.CanTouch("free-1"));
    // A blank screen is enough here, since the test checks just that the road is loaded and the
    // shop is gone.
    AddBlankScreen(game, Scene::RunnersRoad);
    Inventory::TriggerInsufficientFunds(Items::Gems, 15);
    game.Settle();
    game.TapAndSettle("Ways/Road");
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::RunnersRoad));
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::Shop));

    SceneManager::Load(Scene::Shop, LoadMode::Single);  // over no main menu
    game.RunFor(1);
    Inventory::TriggerInsufficientFunds(Items::Gems, 15);
    game.Settle();
    // Single mode has removed the main menu, so this way has to load it and cannot count on it
    // lying underneath.
    game.TapAndSettle("Ways/Races");
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::MainMenu));
}

TEST(CurrencyTopOff, ComesAgainWhileThePreviewIsStillTooDear) {
    TestGame game;
    FakeServers& server = SignInShopper(game, 0, 900);
    // The answer below brings 15,000 coins towards a price of 15,100, so 100 are still missing and
    // the top-off has to return by itself.
    Stock({OfferOf("xp-1", {{3002, 1}}, {{Items::Coins, 15'100}})});
    OpenShop(game);
    for (const char* path : {"xp-1", "Preview/Buy", "TopOff/Buy"}) game.TapAndSettle(path);
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{Items::Coins, 15'000}}});
    game.RunFrames(2);
    CloseRewardScreen(game);
    EXPECT_EQ(game.TextOf("TopOff/Shortfall"), "Coins: you need 100 more");
    // Escape closes the top-off but must leave the preview beneath it open, with its price
    // unchanged.
    game.Press(Key::Escape);
    game.RunFrames(15);
    EXPECT_EQ(game.TextOf("Preview/Buy"), "15,100");
}

}  // namespace
}  // namespace Vantrell::Game
