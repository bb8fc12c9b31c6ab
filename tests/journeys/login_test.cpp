// One account from two sides: a second game of the same player, and a new login while a screen is open.
#include <fstream>
#include <gmock/gmock.h>

#include "app/online/social_server.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "journeys/journey.h"
#include "model/account/player_account.h"
#include "model/items/inventory.h"
#include "model/storage.h"

namespace Vantrell::Game {
namespace {

using testing::HasSubstr;

// The account is kept with the machine's game service, so that another device finds it.
void UseTheSameMachineAccount(Journey& game) {
    std::ofstream(game.Device.PersistentFolder() / "game_account") << "one and the same";
}

void BeToldThatThePlayerWentOnElsewhere(Journey& game) {
    game.WaitFor("ModalDialogue/AcceptButton", 60);
    EXPECT_THAT(game->TextOf("ModalDialogue"), HasSubstr("You went on elsewhere"));
    game->RunFor(20);
    EXPECT_FALSE(SocialServer::Instance().IsConnected());
    EXPECT_THAT(SceneManager::GetLoadedScenes(), testing::ElementsAre(Scene::ModalDialogue));
}

TEST(Journey, TwoGamesWithOneAccountTakeTurns) {
    Journey::Together(
        [](Journey& game) {
            UseTheSameMachineAccount(game);
            game.BeginAsNewPlayer();
            game.StartRace();
            BeToldThatThePlayerWentOnElsewhere(game);
            game->Tap("ModalDialogue/AcceptButton");
            game.WaitForMainMenu();
            game->RunFor(30);
            EXPECT_TRUE(SocialServer::Instance().IsConnectedAndAuthenticated());
        },
        [](Journey& game) {
            UseTheSameMachineAccount(game);
            game->RunFor(20);  // the other has registered by then
            game.TapWhenThere("Gdpr/Accept");
            game.WaitForMainMenu();
            EXPECT_TRUE(SocialServer::Instance().IsConnectedAndAuthenticated());
            BeToldThatThePlayerWentOnElsewhere(game);
        });
}

// As the player looks into another window for a moment.
void SignInAnew(Journey& game) {
    game->World.Pause();
    game->World.Resume();
    game.WaitForConnection();
}

TEST(Journey, ANewLoginTakesNothingFromTheScreenThatIsOpen) {
    Journey game;
    game.BeginAsNewPlayer();
    game.EditAccount([](Backend::Player& player) {
        Journey::MakeRegular(player, 12);
        player.Grant({{Items::Coins, 900}, {Items::Gems, 120}, {Items::Sparks, 70}, {1001, 1}, {3003, 1}, {2002, 1}});
    });
    game.StartAgain();
    game.WaitForMainMenu();

    const struct {
        std::vector<std::string> way;
        std::string screen;
    } cases[] = {
        {{}, "MainMenu"},
        {{"MainMenu/Shop"}, "Shop"},
        {{"MainMenu/Shop", "Tabs/Clothes", "accessories-1"}, "Shop"},
        {{"MainMenu/Animals"}, "Animals"},
        {{"MainMenu/Animals", "Carousel"}, "Details"},
        {{"MainMenu/Animals", "Carousel", "Details/Powerups"}, "Loadout"},
        {{"MainMenu/Animals", "Carousel", "Details/Wardrobe"}, "Outfit"},
        {{"MainMenu/Pass", "PassIntro/Continue"}, "Pass"},
        {{"Top/Road"}, "RunnersRoad"},
        {{"Top/Profile"}, "PlayerProfile"},
        {{"Top/Settings", "Settings/Rename"}, "SetUsername"},
        {{"Right/Friends"}, "Social"},
        {{"Right/Inbox"}, "Social"},
    };
    for (const auto& [way, screen] : cases) {
        SCOPED_TRACE(testing::PrintToString(way));
        for (const std::string& step : way) game.TapAlong(step);
        game->RunFor(1);
        const std::string before = game->TextOf(screen);
        const std::vector<Scene> open = SceneManager::GetLoadedScenes();
        SignInAnew(game);
        EXPECT_EQ(game->TextOf(screen), before);
        EXPECT_EQ(SceneManager::GetLoadedScenes(), open);
        for (int presses = 0; presses < 6 && !game.Sees("MainMenu/PlayButton"); ++presses) {
            game->Press(Key::Escape);
            game->Settle();
        }
    }
}

}  // namespace
}  // namespace Vantrell::Game
