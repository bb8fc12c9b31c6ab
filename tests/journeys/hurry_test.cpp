// Quick fingers: a press counts for the screen that the player saw when aiming.
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "journeys/journey.h"

namespace Vantrell::Game {
namespace {

using testing::ElementsAre;

TEST(Journey, Hurry) {
    Journey game;
    game.BeginAsNewPlayer();
    game.EditAccount([](Backend::Player& player) { Journey::MakeRegular(player, 30); });
    game.StartAgain();
    game.WaitForMainMenu();
    const auto expectMenuAlone = [&] {
        game->RunFor(1);
        EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::MainMenu));
        EXPECT_FALSE(game->World.IsQuitting());
    };
    const auto repeat = [&](int times, const std::function<void()>& press) {
        for (; times > 0; --times) {
            press();
            game->RunFor(0.4);
        }
    };

    game->Clock.Set(game->Clock.UtcNow() - TimeSpan::FromHours(3));  // what waits goes by the steady clock
    game.StartRace();
    game.RunRace();
    game->Tap("Exit/Results");
    game.WaitFor("PostGame/Continue", 30);
    const Vector2 goOn = game->PlaceOf("PostGame/Continue");  // where the menu has "Race!"
    repeat(3, [&] { game->TapAt(goOn); });
    expectMenuAlone();

    game->TapAndSettle("Settings", "Settings/Credits");
    repeat(8, [&] { game->Press(Key::Escape); });
    expectMenuAlone();

    game->RunFor(3);
    game->Press(Key::Escape);
    game->RunFor(1);
    game->Press(Key::Escape);
    game->RunFrames(1);
    EXPECT_TRUE(game->World.IsQuitting()) << "after the hint has been read";
}

}  // namespace
}  // namespace Vantrell::Game
