// What is chosen on the loadout screen reaches the server, and is what the animal races with.
#include <gmock/gmock.h>

#include "journeys/journey.h"
#include "model/account/player_account.h"
#include "model/items/item_kinds.h"
#include "race/driver/game_controller.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Game {
namespace {

// The selected animal stands in the carousel's middle.
void GoToDetails(Journey& game) { game.TapAlong("MainMenu/Animals", "Carousel"); }

TEST(Journey, AChosenLoadoutRunsInTheNextRace) {
    constexpr int popGrenade = 7002, shield = 7100, hat = 3003;
    Journey game;
    game.BeginAsNewPlayer();
    game.EditAccount([&](Backend::Player& player) {
        player.Inventory[Items::Sparks] = 30;
        player.Inventory[popGrenade] = player.Inventory[hat] = 1;
    });
    game.StartAgain();
    game.WaitForMainMenu();

    // The game dies before a screen has sent what it shows as chosen.
    GoToDetails(game);
    game.TapAlong("Details/Wardrobe", "Tabs/Head", "Grid/3003");
    game.StartAfterBothDie();
    game.WaitForMainMenu();
    EXPECT_EQ(game.Account().Animals.at(1000).Head(), hat);
    GoToDetails(game);
    game.TapAlong("Details/Powerups", "Options/7002");
    game.StartAfterBothDie();
    game.WaitForMainMenu();

    GoToDetails(game);
    game.TapAlong("Details/Powerups", "Places/Defence", "Options/7100", "Panel/Buy", "Confirm/WithSparks",
                  "ItemReward/Next", "Loadout/BackButton", "Details/BackButton", "Animals/BackButton");
    game.WaitForMainMenu();

    const auto isChosen = testing::ElementsAre(popGrenade, shield, 0, 7200, 7401, 0, 0);
    EXPECT_THAT(game.Account().Animals.at(1000).powerupLoadout, isChosen);
    game.StartRace();
    EXPECT_THAT(GameController::Instance()->LocalPlayerEntity->Outfit.powerupLoadout, isChosen);
}

}  // namespace
}  // namespace Vantrell::Game
