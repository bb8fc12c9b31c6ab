/*
 * Moves the carousel of animals by drag, wheel, tap and direct call, and checks which animal is in
 * focus, which is chosen and what the servers are told. A test signs in a player or shows a
 * preview, lets the scene settle, then reads AvatarScrollView, Storage::Animals and the requests
 * kept by FakeServers. Focus and choice are two things: moving the carousel changes the first,
 * while Select or SetAnimal changes the second. Rows are looked up in the second half of the list.
 */
#include <gmock/gmock.h>

#include "app/online/player_choices.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "avatars/carousel/avatar_item.h"
#include "avatars/carousel/avatar_scroll_view.h"
#include "model/items/animals.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "support/screens/previews.h"
#include "ui/animals/keepers.h"

namespace Vantrell::Game {

TEST(Carousel, SortsByEachOrder) {
    const auto row = [](int id, int level, int trophies, int toNextRank, bool isExcluded) {
        AvatarModel model{{}, isExcluded, toNextRank};
        model.State.id = id;
        model.State.level = level;
        model.State.trophies = trophies;
        return model;
    };
    // MostTrophies puts the fewest first, as 10, 30, 50 gives 2, 1, 3, and LeastTrophies turns
    // that round. Levels fall from 6 to 1. By id the excluded row 1 comes after 2 and 3, while by
    // trophies it stays in the middle, so exclusion counts only in the former.
    const std::pair<AvatarSortBy, std::vector<int>> cases[] = {{AvatarSortBy::MostTrophies, {2, 1, 3}},
                                                               {AvatarSortBy::LeastTrophies, {3, 1, 2}},
                                                               {AvatarSortBy::ClosestToNextRank, {3, 2, 1}},
                                                               {AvatarSortBy::AnimalLevel, {2, 1, 3}},
                                                               {AvatarSortBy::AnimalId, {2, 3, 1}}};
    for (const auto& [order, expected] : cases) {
        std::vector models{row(1, 4, 30, 9, true), row(2, 6, 10, 5, false), row(3, 1, 50, 2, false)};
        SortAvatars(models, order);
        std::vector<int> ids;
        for (const AvatarModel& model : models) ids.push_back(model.State.id);
        EXPECT_EQ(ids, expected) << ToText(order);
    }
}

// All animals are there twice, in the order of their ids.
int SecondRowOf(const AvatarScrollView& carousel, int animal) { return carousel.GetItemCount() / 2 + animal - Fox; }

TEST(Carousel, OnlyAnAnimalOfThePlayersCanBeChosenAndItsFocusLasts) {
    TestGame game;
    ShowPreview("Carousel/Collector", game);
    auto& carousel = *FindComponent<AvatarScrollView>();
    // Dragging by 240 moves one row: swipe(-1) drags to the right and takes the focus from 1003 to
    // 1002. The three seconds let the carousel come to rest, and 0 means that nothing is in focus.
    const auto swipe = [&](float rows) {
        game.Drag("Carousel", {-240 * rows, 0});
        game.RunFor(3);
        return carousel.HasSomethingInFocus() ? carousel.GetAnimalInFocus()->id : 0;
    };
    EXPECT_EQ(carousel.GetItemCount(), 2 * std::ssize(StoreConfiguration::GetProducts(ProductKind::Animal)));
    EXPECT_EQ(AvatarScrollView::AnimalInFocus(), 1003);

    EXPECT_EQ(swipe(-1), 1002);
    EXPECT_FALSE(game.Find("Select")->IsActive());
    // Called past the inactive button: the method itself must refuse an animal that the player
    // lacks, and 1003 stays chosen.
    carousel.SelectAnimalInFocus();
    EXPECT_EQ(Storage::Animals->AnimalId(), 1003);

    EXPECT_EQ(swipe(-1), 1001);
    EXPECT_EQ(carousel.FindView(SecondRowOf(carousel, Rabbit))->Root->FindByName("Plate")->GetTransform().GetSize().X,
              460);
    game.Tap("Select");
    EXPECT_EQ(Storage::Animals->AnimalId(), 1001);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::Animals));
}

TEST(Carousel, EachPartOfAnAnimalsRowLeadsToItsDetails) {
    for (const char* part : {"Bear/Stand", "Bear/Upgrade", "Bear/Plate/Stats"}) {
        TestGame game;
        SignInKeeper(game);
        // Chosen before the scene loads, so that the carousel opens at the bear and its row can be
        // tapped.
        Storage::Animals->SetAnimal(Bear);
        SceneManager::Load(Scene::Animals);
        game.Settle();
        auto& carousel = *FindComponent<AvatarScrollView>();
        // Tap paths go by name, so the row gets the one with which the paths above begin.
        carousel.FindView(SecondRowOf(carousel, Bear))->Root->Name = "Bear";
        game.TapAndSettle(part);
        EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::AnimalDetails)) << part;
    }
}

TEST(Carousel, ANotchOfTheWheelIsAnAnimal) {
    TestGame game;
    ShowPreview("Carousel/Collector", game);
    const std::pair<std::vector<float>, int> cases[] = {
        {{1}, 1002}, {{-1, -1, -1}, 1005}, {{0.25f, 0.25f}, 1005}, {{0.5f}, 1004}};
    // The cases run on from one another, starting at 1003. Two quarter notches leave 1005 in
    // focus, and the half after them completes one notch and brings 1004.
    for (const auto& [notches, expected] : cases) {
        for (const float notch : notches) game.TurnWheel("Carousel", notch);
        game.RunFor(1);
        EXPECT_EQ(AvatarScrollView::AnimalInFocus(), expected);
    }

    for (int i = 0; i < 2; ++i) game.TurnWheel("Carousel", -1);
    game.Resize(1680, 720);  // on its way; it shows the chosen one again
    game.RunFor(1);
    EXPECT_EQ(AvatarScrollView::AnimalInFocus(), 1003);
    // Counted from 1003 again, one notch gives 1004: nothing is left of the two from before the
    // resize.
    game.TurnWheel("Carousel", -1);
    game.RunFor(1);
    EXPECT_EQ(AvatarScrollView::AnimalInFocus(), 1004);
}

TEST(Carousel, OpensOnceAtTheFirstAnimalOnLoanAfterTheNewsOfThem) {
    TestGame game;
    SignInKeeper(game);
    LendAnimal(Penguin);
    AvatarScrollView::OpenNextAtLoans();
    // The first load uses up the wish to open at the loans, so the second opens at the fox, which
    // is still the chosen animal.
    for (const int animal : {Penguin, Fox}) {
        SceneManager::Load(Scene::Animals);
        game.Settle();
        EXPECT_EQ(AvatarScrollView::AnimalInFocus(), animal);
        SceneManager::UnloadAll();
        game.RunFrames(2);
    }
    EXPECT_EQ(Storage::Animals->AnimalId(), Fox);
}

TEST(Carousel, AnAnimalWhoseLoanIsOverRacesNoMore) {
    TestGame game;
    SignInKeeper(game);
    LendAnimal(Penguin);
    SceneManager::Load(Scene::Animals);
    game.Settle();
    auto& carousel = *FindComponent<AvatarScrollView>();
    carousel.Set(Storage::Animals->Get(Penguin));
    EXPECT_TRUE(carousel.CanCustomizeAnimalInFocus());
    // The loan ends without a reload or even a frame, so the next call has to look at the events
    // as they are now.
    Storage::Events->SetEvents({});
    EXPECT_FALSE(carousel.CanCustomizeAnimalInFocus());
}

TEST(Carousel, AChoiceFromTheDetailsOutlastsTheGamesDeath) {
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    SceneManager::Load(Scene::Animals);
    game.Settle();
    OpenDetails(game, Bear);
    game.Tap("Details/Select");
    // No time has passed since the tap: the choice is already noted as unanswered, while the
    // request follows within three seconds.
    EXPECT_EQ(server.Count(SelectAnimalRequest::RequestType), 0);
    EXPECT_TRUE(IsChoiceUnanswered(SelectAnimalRequest{Bear}));
    game.RunFor(3);
    EXPECT_EQ(server.Last<SelectAnimalRequest>().AnimalId, Bear);
}

// The pair holds the path of a buy button and the product id that its purchase must name.
class CarouselSale : public testing::TestWithParam<std::pair<const char*, int>> {};

TEST_P(CarouselSale, TakesTheChosenCurrencyOnceAndGivesTheAnimal) {
    const auto [button, offer] = GetParam();
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    Storage::Inventory->SetItem(Items::Gems, 200);
    Storage::Animals->SetAnimal(Bear);
    SceneManager::Load(Scene::Animals);
    game.Settle();
    game.Drag("Carousel", {240, 0});
    game.RunFor(3);
    auto& carousel = *FindComponent<AvatarScrollView>();
    ASSERT_EQ(carousel.GetAnimalInFocus()->id, Cheetah);
    SceneObject& row = *carousel.FindView(SecondRowOf(carousel, Cheetah))->Root;
    row.Name = "Cheetah";
    // Two taps before any answer must make one purchase, or the player would pay twice.
    game.Tap(button);
    game.Tap(button);
    EXPECT_EQ(server.Count(PurchaseItemRequest::RequestType), 1);
    EXPECT_EQ(server.Last<PurchaseItemRequest>().ProductId, offer);
    server.Answer<PurchaseItemRequest>(PurchaseItemResponse{{{Cheetah, 1}}});
    EXPECT_FALSE(row.FindByName("Offers")->IsActive());
    EXPECT_TRUE(Storage::Inventory->HasItem(Cheetah));
}

INSTANTIATE_TEST_SUITE_P(Carousel, CarouselSale,
                         testing::Values(std::pair("Cheetah/Coins", ItemKinds::GetAnimalBuyWithCoinsId(Cheetah)),
                                         std::pair("Cheetah/Gems", ItemKinds::GetAnimalBuyWithGemsId(Cheetah))));

TEST(Carousel, TellsWhatTheRoadSoonBringsInsteadOfSellingIt) {
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    Storage::Account->SetClaimedRunnersRoadSteps({});
    SceneManager::Load(Scene::Animals);
    game.Settle();
    for (AvatarItem* row : FindComponent<AvatarScrollView>()->GetObject()->GetComponentsInChildren<AvatarItem>()) {
        if (row->AnimalId() == Rabbit) row->OnClickBuyAnimalWithCoins();
    }
    game.Settle();
    EXPECT_TRUE(ModalDialogue::IsShowing());
    EXPECT_EQ(server.Count(PurchaseItemRequest::RequestType), 0);
}

TEST(Carousel, TellsOfTheChoiceOnceWhenItClosesAndOnlyOfANewOne) {
    TestGame game;
    FakeServers& server = SignInKeeper(game);
    LendAnimal(Penguin);
    server.PutInParty({FakeServers::CardOf(FakeServers::PlayerId, "Tansy")});
    // Returns how many requests were sent since the sign-in, not just during this visit.
    const auto choose = [&](std::initializer_list<int> animalIds) {
        SceneManager::Load(Scene::Animals);
        game.Settle();
        for (const int id : animalIds) Storage::Animals->SetAnimal(id);
        game.Press(Key::Escape);
        game.Settle();
        return server.Sent<SelectAnimalRequest>().size();
    };
    // What counts is where the visit ends: bear then fox is back at the start and sends nothing,
    // penguin then bear sends the bear alone.
    EXPECT_EQ(choose({Bear, Fox}), 0u);
    EXPECT_EQ(choose({Penguin, Bear}), 1u);
    EXPECT_EQ(server.Last<SelectAnimalRequest>().AnimalId, Bear);
    EXPECT_EQ(PartyModule::TryGetParty()->GetPlayer(FakeServers::PlayerId)->animalstate().id(), Bear);
    // The penguin was chosen only on the way, yet its loan counts as seen.
    EXPECT_TRUE(Storage::Animals->HasSeenAnimalTryoutSelections(*Storage::Events->IsAnimalIdOnTryout(Penguin)));
}

}  // namespace Vantrell::Game
