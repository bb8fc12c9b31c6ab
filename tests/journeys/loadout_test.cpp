// What is chosen on the loadout screen reaches the server, and is what the animal races with.
#include <gmock/gmock.h>

#include "journeys/journey.h"
#include "model/account/player_account.h"
#include "model/items/item_kinds.h"
#include "race/driver/game_controller.h"
#include "simulation/entities/player_entity.h"

namespace Vantrell::Game {
namespace {

void GoToDetails(Journey& game) {
    game.TapWhenThere("MainMenu/Animals");
    game->RunFrames(30);
    game->TapAt(game->PlaceOf("Carousel"));  // the selected animal stands in its middle
    game->RunFrames(15);
}

void TapAll(Journey& game, std::initializer_list<const char*> ways) {
    for (const char* way : ways) {
        game.TapWhenThere(way);
        game->RunFrames(15);
    }
}

TEST(Journey, AChosenLoadoutRunsInTheNextRace) {
    constexpr int popGrenade = 7002, shield = 7100, hat = 3003;
    Journey game;
    game.BeginAsNewPlayer();
    const std::string playerId = Storage::Account->PlayerId();
    game.Server->GetWorld().Transact([&] {
        ItemCounts& inventory = game.Server->GetWorld().Players.Edit(playerId).Inventory;
        inventory[Items::Sparks] = 30;
        inventory[popGrenade] = inventory[hat] = 1;
    });
    game.StartAgain();
    game.WaitForMainMenu();

    // The game dies before a screen has sent what it shows as chosen.
    GoToDetails(game);
    TapAll(game, {"Details/Wardrobe", "Tabs/Head", "Grid/3003"});
    game.StartAfterBothDie();
    game.WaitForMainMenu();
    EXPECT_EQ(game.Server->GetWorld().Players.At(playerId).Animals.at(1000).Head(), hat);
    GoToDetails(game);
    TapAll(game, {"Details/Powerups", "Options/7002"});
    game.StartAfterBothDie();
    game.WaitForMainMenu();

    GoToDetails(game);
    TapAll(game, {"Details/Powerups", "Places/Defence", "Options/7100", "Panel/Buy", "Confirm/WithSparks",
                  "ItemReward/Next"});
    for (const char* screen : {"Loadout", "Details", "Animals"}) game.TapWhenThere(screen + std::string("/BackButton"));
    game.WaitForMainMenu();

    const auto isChosen = testing::ElementsAre(popGrenade, shield, 0, 7200, 7401, 0, 0);
    EXPECT_THAT(game.Server->GetWorld().Players.At(playerId).Animals.at(1000).powerupLoadout, isChosen);
    game.StartRace();
    EXPECT_THAT(GameController::Instance()->LocalPlayerEntity->Outfit.powerupLoadout, isChosen);
}

}  // namespace
}  // namespace Vantrell::Game
