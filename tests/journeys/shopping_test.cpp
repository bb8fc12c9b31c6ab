// What a player buys and chooses is what runs in the next race, and is still so after a restart.
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "avatars/builder/animal_mesh.h"
#include "journeys/journey.h"
#include "journeys/reveal_check.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "race/actors/actor.h"
#include "race/driver/game_controller.h"
#include "simulation/entities/player_entity.h"
#include "ui/menu/onboarding/onboarding_prompter.h"

namespace Vantrell::Game {
namespace {

// Buys, levels up and dresses animals by tapping through the menus, and checks that the outcome is
// still there after another start, and in one test also in the race. Possessions takes a picture
// of the inventory and the current animal, which is compared across the restart. On the way the
// prompts are checked on the screens that lead to the next step. The last two tests break the line
// during a level-up and leave it to RevealCheck to compare what was shown with what came, so it
// has to be there before the account is begun.
void ExpectPromptOn(Journey& game, std::string_view screen, OnboardingSetting step) {
    const auto prompts = game->Find(screen)->GetComponentsInChildren<OnboardingPrompter>();
    const auto leadsOn = [&](const OnboardingPrompter* one) {
        return one->GetOnboardingStep() == step && one->IsVisible();
    };
    EXPECT_TRUE(std::ranges::any_of(prompts, leadsOn)) << screen << " has no prompt for " << ToText(step);
}

// Expects the same prompt on all three screens, from the menu to the animal's details, and leaves
// the details open for the next taps.
void VisitSelectedAnimal(Journey& game, OnboardingSetting prompted) {
    ExpectPromptOn(game, "MainMenu", prompted);
    game.TapAlong("MainMenu/Animals");
    ExpectPromptOn(game, "Carousel", prompted);
    game.TapAlong("Carousel");  // it stands in the middle
    ExpectPromptOn(game, "Details", prompted);
}

auto Possessions() {
    ItemCounts items = Storage::Inventory->GetCopy();
    std::map<int, int> held(items.begin(), items.end());
    // An item used up may stay in the list with a count of zero or be missing from it. Both mean
    // the same, so zeros are dropped before two pictures are compared.
    std::erase_if(held, [](const auto& item) { return item.second == 0; });
    return std::pair(held, WriteJson(Storage::Animals->GetCurrent()));
}

TEST(Journey, Shopping) {
    constexpr int fox = 1000, strawHat = 3003, shield = 7100;
    Journey game;
    game.BeginAsNewPlayer();
    game.StartRace();
    game.RunRace();
    game.LeaveResults();

    // Instead of the races that it takes to save up, and of the days until the shop has that hat.
    game.EditAccount([&](Backend::Player& player) {
        player.Grant({{Items::Coins, 2000}, {Items::Gems, 20}, {ItemKinds::GetAnimalExperienceProductId(fox), 85}});
        // The hat is put into a slot the shop already has, so that the taps below find it under a
        // fixed name.
        std::ranges::find(player.Offers, "accessories-1", &Economy::Offer::Slot)->Contents = {{strawHat, 1}};
    });
    game.StartAgain();
    game.WaitForMainMenu();

    // Read after the grant and the restart. The basket has to cost gems, and the lower count
    // further down proves it.
    const int gems = Storage::Inventory->GetItemCount(Items::Gems);
    game.TapAlong("MainMenu/Shop", "Tabs/Clothes", "accessories-1", "Preview/Buy");
    game.SeeRewardsThrough();
    game->Press(Key::Escape);  // the preview offers to put it on
    game.TapAlong("Tabs/Baskets", "baskets1", "Preview/Buy");
    game.SeeRewardsThrough();
    EXPECT_LT(Storage::Inventory->GetItemCount(Items::Gems), gems);
    game.TapAlong("Shop/BackButton");

    // The prompts lead to the level, and from there to the first powerup.
    VisitSelectedAnimal(game, OnboardingSetting::LevelUpToLvl2);
    game.TapAlong("Owned/LevelUp");
    ExpectPromptOn(game, "LevelUpPopup", OnboardingSetting::LevelUpToLvl2);
    game.TapAlong("LevelUpPopup/WithCoins");
    game.SeeRewardsThrough();
    ExpectPromptOn(game, "Details", OnboardingSetting::PurchaseFirstPowerup);
    game.TapAlong("Details/Powerups", "Places/Defence", "Options/7100", "Panel/Buy", "Confirm/WithSparks");
    game.SeeRewardsThrough();
    game.TapAlong("Loadout/BackButton", "Owned/LevelUp", "LevelUpPopup/WithCoins");
    game.TapWhenThere("UnlockCard/Next", 10);  // what the new level teaches
    game.TapAlong("Details/Wardrobe", "Tabs/Head", "Grid/3003", "Outfit/BackButton", "Details/Select");

    // Taken when the hat is on and the powerup is bought, so the comparison covers the choices as
    // well as the purchases.
    const auto bought = Possessions();
    game.StartAgain();
    game.WaitForMainMenu();
    EXPECT_EQ(Possessions(), bought);

    game.StartRace();
    const GameController& race = *GameController::Instance();
    // The two level-ups above lead to level 3. Level and powerup are read from the simulation and
    // the hat from the built figure, since each could go wrong without the others.
    EXPECT_EQ(race.LocalPlayerEntity->Outfit.level, 3);
    EXPECT_EQ(race.LocalPlayerEntity->Outfit.powerupLoadout.Defensive(), shield);
    EXPECT_EQ(race.LocalPlayerActor->GetObject()->GetComponentInChildren<ConstructedAnimal>()->Rig.HeadId, strawHat);
}

TEST(Journey, ALevelsBasketIsOpenedAndASkinCanBeTakenOff) {
    constexpr int fox = 1000, lanternFox = 2002, basket = 13001;
    Journey game;
    game.BeginAsNewPlayer();
    game.EditAccount([&](Backend::Player& player) {
        player.Grant({{Items::Coins, 350}, {ItemKinds::GetAnimalExperienceProductId(fox), 160}, {lanternFox, 1}});
        // One level below the one that brings the basket, with the coins and experience for the
        // step already granted.
        player.Animals.at(fox).level = 4;
        player.Animals.at(fox).SetOutfitItem(Qelm::OutfitIndex::Skin, lanternFox);
    });
    game.StartAgain();
    game.WaitForMainMenu();

    game.TapAlong("MainMenu/Animals", "Carousel", "Owned/LevelUp", "LevelUpPopup/WithCoins");
    EXPECT_TRUE(game->Find("ItemReward/Container")->IsActive()) << "the basket comes before its contents";
    game.SeeRewardsThrough();
    // The basket is opened as part of the level-up, so only its contents may stay in the
    // inventory.
    EXPECT_FALSE(Storage::Inventory->HasItem(basket));
    game.TapAlong("Details/Wardrobe", "Tabs/Skin");
    game.IsServerHanging = true;  // and never hears of the choice
    game.TapAlong("Grid/2002", "Outfit/BackButton");
    // Choosing the skin that is already worn takes it off, and the animal's own id stands in its
    // place.
    EXPECT_EQ(Storage::Animals->GetCurrent().Skin(), fox);

    const auto kept = Possessions();
    // The server was hanging when the skin came off, so the choice has to outlast the end of both
    // sides for the pictures to match.
    game.StartAfterBothDie();
    game.WaitForMainMenu();
    EXPECT_EQ(Possessions(), kept);
}

// The server has opened a level's basket, and the line breaks before the player hears of it.
void LoseTheAnswerToALevel(bool isKilled) {
    constexpr int fox = 1000;
    Journey game;
    const RevealCheck reveals(game);
    game.BeginAsNewPlayer();
    game.EditAccount([&](Backend::Player& player) {
        player.Grant({{Items::Coins, 350}, {ItemKinds::GetAnimalExperienceProductId(fox), 160}});
        player.Animals.at(fox).level = 4;
    });
    game.StartAgain();
    game.WaitForMainMenu();

    game.TapAlong("MainMenu/Animals", "Carousel", "Owned/LevelUp");
    game.GetNetwork().Delay = TimeSpan::FromSeconds(1);
    game.TapWhenThere("LevelUpPopup/WithCoins");
    // Asks the server's account and not the client's, so the cut comes when the level is given but
    // the answer is still held up for its second.
    game.WaitUntil("the level", [&] { return game.Account().Animals.at(fox).level == 5; });
    game.GetNetwork().CutStreams();
    // Without the delay taken back, the next login and all that follows would be slowed as well.
    game.GetNetwork().Delay = {};
    if (isKilled) game.StartAfterBothDie();
    game.WaitFor("ItemReward/Container", 30);
    reveals.CompareWithWhatCame();
}

TEST(Journey, WhatComesAsTheConnectionBreaksIsRevealedAfterTheNextLogin) { LoseTheAnswerToALevel(/*isKilled=*/false); }
TEST(Journey, WhatComesAsTheGameIsKilledIsRevealedAfterTheNextStart) { LoseTheAnswerToALevel(/*isKilled=*/true); }

}  // namespace
}  // namespace Vantrell::Game
