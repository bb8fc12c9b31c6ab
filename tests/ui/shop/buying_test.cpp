/*
 * The tests tap buttons or call the guard, look at what the fake server was sent, and then choose
 * when and how it answers, so the time between a request and its answer can be checked as well as
 * the end. SignInShopper fills the storage before anything is opened, and a test that needs
 * another balance or other offers changes them after that call. Frames or seconds of game time are
 * run where a screen has to catch up with changed storage. The later tests follow the video button
 * through the offers it leads to.
 */
#include <gmock/gmock.h>

#include "model/messages/rewards.h"
#include "shoppers.h"
#include "ui/buying/buy_buttons.h"
#include "ui/buying/watch_ad.h"
#include "ui/rewards/item_reward.h"

namespace Vantrell::Game {
namespace {

// The three buttons, and a flag that their success raises.
ButtonsBuyGameplay& ShowBuyButtons(TestGame& game, int productId) {
    // The flag starts inactive, so finding it active later proves that onBought has run. A scene
    // in which it began active would let the tests pass without a purchase.
    game.Files["scenes/counter.json"] = R"json({"objects": [{"components": [{"component": "Canvas"}], "children": [
        {"template": "Buying/Buttons", "onBought": "#flag.SetActive(true)"},
        {"name": "Flag", "id": "flag", "active": false}]}]})json";
    game.Open("Counter");
    auto& buttons = *FindComponent<ButtonsBuyGameplay>();
    buttons.Refresh(productId);
    game.RunFrames(1);
    return buttons;
}

TEST(PurchaseGuard, SendsNothingTwiceAndAlwaysTellsHowItEnded) {
    TestGame game;
    FakeServers& server = SignInShopper(game);
    // The rival stands for a second button with a guard of its own. Its refusals show that a
    // product already being bought is blocked across guards, and the refusal of 9002 shows that a
    // busy guard takes no second product either.
    PurchaseGuard guard, rival;
    std::vector<PurchaseOutcome> outcomes;
    const auto send = [&] {
        return guard.Send(PurchaseItemRequest{9001}, [&](PurchaseOutcome outcome) { outcomes.push_back(outcome); });
    };

    EXPECT_TRUE(send());
    // The rival tries once before and once after the server is asked what it was sent, which
    // covers both stages of a pending request.
    EXPECT_FALSE(rival.Send(PurchaseItemRequest{9001}));  // it is queued
    EXPECT_EQ(server.Sent<PurchaseItemRequest>().size(), 1u);
    EXPECT_FALSE(rival.Send(PurchaseItemRequest{9001}));  // it is sent
    EXPECT_FALSE(guard.Send(PurchaseItemRequest{9002}));
    server.Refuse<PurchaseItemRequest>(PurchaseItemResponse::CanNotReceiveProduct);

    // The guard has to be free again after a refusal, or this second attempt would return false.
    EXPECT_TRUE(send());
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{Items::Coins, 250}}});

    EXPECT_TRUE(send());
    game.RunFrames(1);
    // The request is already on its way when the connection goes, so its outcome is Lost. The
    // attempt made while offline returns false and reports nothing: send is called four times, but
    // there are three outcomes.
    server.GoOffline();
    game.RunFrames(1);
    EXPECT_FALSE(send());
    EXPECT_THAT(outcomes,
                testing::ElementsAre(PurchaseOutcome::Refused, PurchaseOutcome::Bought, PurchaseOutcome::Lost));
}

TEST(PurchaseGuard, SellsNothingThatComesFreeSoon) {
    TestGame game;
    FakeServers& server = SignInShopper(game);
    PurchaseGuard guard;
    const auto buyRaccoon = [&] { return guard.Send(PurchaseItemRequest{ItemKinds::GetAnimalBuyWithCoinsId(1006)}); };
    // One level short of the level that the dialogue names. The guard refuses before a request
    // exists, so the server must have seen nothing.
    Storage::Account->SetLevel(19);
    EXPECT_FALSE(buyRaccoon());
    game.Settle();
    EXPECT_THAT(game.TextOf("ModalDialogue"), testing::HasSubstr("level 20"));
    EXPECT_TRUE(server.Sent<PurchaseItemRequest>().empty());
    // Ten levels short, the same purchase goes through. The test leaves open where between 10 and
    // 19 the guard starts to object.
    Storage::Account->SetLevel(10);
    EXPECT_TRUE(buyRaccoon());
}

TEST(BuyButtons, ShowTheWaysInWhichSomethingCanBeBought) {
    TestGame game;
    SignInShopper(game);
    ButtonsBuyGameplay& buttons = ShowBuyButtons(game, 1002);
    // One set of buttons goes through the whole table, so a price left over from the product
    // before would show up. After 1002 with its coin and gem prices comes 1000, which has no price
    // at all, and the unknown id 999'999 must end empty instead of failing.
    for (const auto& [productId, prices] :
         {std::pair{1002, "3000\n200"}, {1000, ""}, {13001, "15"}, {9011, "300"}, {999'999, ""}}) {
        buttons.Refresh(productId);
        game.RunFrames(1);
        EXPECT_EQ(game.TextOf("BuyButtons"), prices) << productId;
    }
}

TEST(BuyButtons, OnlyGemsLeadToTheTopOffAndOnlySuccessIsTold) {
    TestGame game;
    FakeServers& server = SignInShopper(game);
    std::vector<std::pair<int, int>> shortfalls;
    const auto following = Inventory::OnInsufficientFunds.Subscribe(
        [&](int currency, int price) { shortfalls.emplace_back(currency, price); });
    ShowBuyButtons(game, 1002);
    // The shopper has 1840 coins and 30 gems, too little for 3000 coins and for 200 gems. Both
    // taps fall short, yet just the gem one is reported.
    game.Tap("WithCoins");
    game.Tap("WithGems");
    EXPECT_THAT(shortfalls, testing::ElementsAre(std::pair(Items::Gems, 200)));

    // Exactly the price is enough. The second tap comes while the first purchase is unanswered and
    // must not send another request.
    Storage::Inventory->SetItem(Items::Gems, 200);
    game.Tap("WithGems");
    game.Tap("WithGems");
    EXPECT_EQ(server.Sent<PurchaseItemRequest>().size(), 1u);
    server.Refuse<PurchaseItemRequest>(PurchaseItemResponse::CanNotReceiveProduct);
    EXPECT_FALSE(game.Find("Flag")->IsActive());

    // The refusal has freed the buttons, so the same tap sends again. Once the animal is owned, no
    // way to buy it is left and the text is empty.
    game.Tap("WithGems");
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{1002, 1}}});
    EXPECT_TRUE(game.Find("Flag")->IsActive());
    EXPECT_EQ(game.TextOf("BuyButtons"), "");
}

TEST(BuyButtons, ThePriceOfASaleIsTheOneThatIsPaid) {
    TestGame game;
    // Ten gems cover the sale price of 9 but not the regular 15, so the tap can succeed only if
    // the sale price is the one compared with the balance. What remains is 10 - 9 = 1.
    FakeServers& server = SignInShopper(game, 0, 10);
    // The video offer holds the same basket and comes first, so taking the first offer that
    // contains the product would find one without a price.
    Stock({OfferOf("ad-1", {{13001, 1}}), OfferOf("sale-1", {{13001, 1}}, {{Items::Gems, 9}})});
    ShowBuyButtons(game, 13001);
    EXPECT_EQ(game.TextOf("WithGems"), "15\n9");
    game.Tap("WithGems");
    EXPECT_EQ(server.Last<PurchaseStoreOfferRequest>().OfferId, "sale-1");
    server.Answer<PurchaseStoreOfferRequest>(PurchaseItemResponse{{{13001, 1}}});
    EXPECT_EQ(Storage::Inventory->GetItemCount(Items::Gems), 1);
    // The sale had a single charge. With that used up, the regular price stands alone again.
    EXPECT_EQ(game.TextOf("WithGems"), "15");
}

// Goes as far as the claim and leaves the server's answer to the caller, who can check the state
// before and after it.
void WatchTheVideo(TestGame& game, std::string_view path) {
    game.Tap(path);
    game.RunFor(6);
    game.TapAndSettle("HouseVideo/Collect");
}

TEST(Videos, ComeOneAfterTheOther) {
    TestGame game;
    FakeServers& server = SignInShopper(game);
    const auto rewards = ConnectRewardsToAnswers();
    OpenShop(game);
    EXPECT_EQ(game.TextOf("WatchVideo"), "+9");
    // Changed while the shop is open: the button has to read the bank again within a frame, not
    // just when the shop opens.
    Storage::Progression->DailyGemBankState->AccumulatedValue = 12;  // a new day
    game.RunFrames(1);
    EXPECT_EQ(game.TextOf("WatchVideo"), "+12");
    WatchTheVideo(game, "WatchVideo");
    server.Answer<ClaimDailyRewardRequest>(ClaimDailyRewardResponse{{{Items::Gems, 9}}});
    game.RunFor(2);
    EXPECT_TRUE(CloseRewards());
    game.RunFor(3);
    // With the gems claimed, the button moves on to the next video offer, ad-1, whose single
    // basket gives the +1.
    EXPECT_EQ(game.TextOf("WatchVideo"), "+1");  // the basket

    WatchTheVideo(game, "ad-2");
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::ItemReward));  // it would wait in vain for doublers
    server.Answer<PurchaseStoreOfferRequest>(PurchaseItemResponse{{{202, 30}}});
    EXPECT_THAT(game.TextOf("ad-2"), testing::HasSubstr("Claimed"));
    EXPECT_FALSE(VideoAdQueue::IsVideoSlotAvailable(VideoType::DailyOfferPawTokenDoubler));
}

TEST(Videos, ShowTheirDoublersWhereverTheShopIsScrolled) {
    TestGame game;
    FakeServers& server = SignInShopper(game);
    // With the bank claimed and ad-1 taken out, ad-2 is the one video left, so WatchVideo has to
    // lead to its 30 items although the shop was opened at the gems.
    Storage::Progression->DailyGemBankState->Claimed = true;
    std::vector<StoreOffer> offers = UsualOffers();
    std::erase_if(offers, [](const StoreOffer& offer) { return offer.Slot == "ad-1"; });
    Stock(offers);
    OpenShop(game, ShopScrollTarget::Gems);
    WatchTheVideo(game, "WatchVideo");
    server.Answer<PurchaseStoreOfferRequest>(PurchaseItemResponse{{{202, 30}}});
    EXPECT_THAT(game.TextOf("Videos/Slot"), testing::HasSubstr("+30\n"));
}

TEST(Videos, ComeBackWithTheNextDaysOffers) {
    TestGame game;
    SignInShopper(game);
    Storage::Progression->DailyGemBankState->Claimed = true;
    // An empty stock and a claimed bank leave no video to watch. The offers that follow must
    // revive the button without the shop being opened again.
    Stock({});
    OpenShop(game);
    EXPECT_FALSE(game.CanTouch("WatchVideo"));
    Stock(UsualOffers());
    game.RunFrames(20);
    EXPECT_TRUE(game.CanTouch("WatchVideo"));
}

TEST(Videos, AreNotOfferedWhileNoneIsReady) {
    TestGame game;
    SignInShopper(game);
    // Takes away the videos that SignInShopper has put into the world, before the shop opens.
    InWorld<std::optional<HouseVideos>>().reset();
    OpenShop(game);
    game.Tap("ad-1");
    EXPECT_TRUE(game.Find("ad-1/Loading")->IsActive());
    // No meta means that the tap has not started a video. It shows the loading sign instead, which
    // has to go by itself once videos are back.
    EXPECT_FALSE(AdInterface::Instance().GetLastMeta());
    EXPECT_FALSE(game.CanTouch("WatchVideo"));

    InWorld<std::optional<HouseVideos>>().emplace();
    game.RunFrames(20);
    EXPECT_FALSE(game.Find("ad-1/Loading")->IsActive());
    EXPECT_TRUE(game.CanTouch("WatchVideo"));
}

}  // namespace
}  // namespace Vantrell::Game
