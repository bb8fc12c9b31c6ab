// Quick fingers: what going back undoes happens at once, and any other press counts for the screen that the player saw
// when aiming.
#include <algorithm>
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "avatars/carousel/avatar_scroll_view.h"
#include "journeys/journey.h"

namespace Vantrell::Game {
namespace {

using testing::ElementsAre;

void BeginWithAllScreens(Journey& game) {
    game.BeginAsNewPlayer();
    game.EditAccount([](Backend::Player& player) { Journey::MakeRegular(player, 30); });
    game.StartAgain();
    game.WaitForMainMenu();
}

void ExpectMenuAlone(Journey& game) {
    game->RunFor(1);
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::MainMenu));
    EXPECT_FALSE(game->World.IsQuitting());
}

bool IsOnMenu() { return SceneManager::GetLoadedScenes() == std::vector{Scene::MainMenu}; }

void WaitForResults(Journey& game) {
    game->Clock.Set(game->Clock.UtcNow() - TimeSpan::FromHours(3));  // what waits goes by the steady clock
    game.StartRace();
    game.RunRace();
    game->Tap("Exit/Results");
    game.WaitUntil("the results", [] { return SceneManager::IsSceneLoaded(Scene::PostGame); });
    game->RunFor(2);
}

// Two of those who aren't friends yet would like to be.
void AskForFriendship(Backend::World& world, Backend::Player& player) {
    player.FriendRequests.clear();
    for (const auto& [id, other] : world.Players.All()) {
        if (player.FriendRequests.size() < 2 && other.IsResident && !player.Friends.contains(id))
            player.FriendRequests.push_back(id);
    }
}

int FindMiddleRow(TestStage& stage) {
    return stage.Find("Carousel")->GetComponent<AvatarScrollView>()->FindNearestView(0.5f, 0.5f)->ItemIndex;
}

TEST(Journey, AQuickHandNeedsNoTapTwice) {
    Journey game;
    BeginWithAllScreens(game);
    int row = 0;
    size_t friends = 0;
    const auto open = [&](auto... way) { game->TapAndSettle(way...); };
    const struct {
        std::string deed;
        std::function<std::vector<Vector2>()> begin;  // and where to tap; the last place again and again
        int needed;
        std::function<bool()> isDone;
    } deeds[] = {
        {"from the powerups to the menu",
         [&] {
             open("Left/Animals", "Carousel", "Details/Powerups");
             return std::vector{game->PlaceOf("BackButton")};
         },
         3, IsOnMenu},
        {"from an animal to the menu",
         [&] {
             open("Left/Animals", "Carousel");
             return std::vector{game->PlaceOf("BackButton")};
         },
         2, IsOnMenu},
        {"out of the name window, and of the settings",
         [&] {
             open("Top/Settings", "Settings/Rename");
             return std::vector{game->PlaceOf("SetUsername/CloseButton"), game->PlaceOf("Settings/BackButton")};
         },
         2, IsOnMenu},
        {"to the fourth animal from here",
         [&] {
             open("Left/Animals");
             row = FindMiddleRow(*game);
             const auto* next = game->Find("Carousel")->GetComponent<AvatarScrollView>()->FindView(row + 1);
             return std::vector{GetScreenRect(next->Root->GetTransform()).Center()};
         },
         4, [&] { return FindMiddleRow(*game) == row + 4; }},
        {"two requests for friendship",
         [&] {
             game.EditAccount([&](Backend::Player& player) { AskForFriendship(game.Server->GetWorld(), player); });
             game.SignInAgain();
             friends = game.Account().Friends.size();
             open("Right/Inbox");
             return std::vector{game->PlaceOf("FriendRequest/Accept")};
         },
         2, [&] { return game.Account().Friends.size() == friends + 2; }},
        {"past the results",
         [&] {
             WaitForResults(game);
             return std::vector{game->PlaceOf("PostGame/Continue")};
         },
         2, IsOnMenu},
    };
    for (const double pause : {0.27, 0.4}) {
        for (const auto& [deed, begin, needed, isDone] : deeds) {
            SCOPED_TRACE(Format("{0}, every {1} seconds", deed, pause));
            const std::vector<Vector2> places = begin();
            int taps = 0;
            while (taps < 12 && !isDone()) {
                game->TapAt(places[std::min<size_t>(taps++, places.size() - 1)]);
                game->RunFrames(static_cast<int>(pause * TestStage::FramesPerSecond) - 2);
            }
            EXPECT_EQ(taps, needed);
            game->RunFor(1);
            while (!IsOnMenu()) game->TapAndSettle("BackButton");
        }
    }
}

TEST(Journey, Hurry) {
    Journey game;
    BeginWithAllScreens(game);
    const auto repeat = [&](int times, const std::function<void()>& press) {
        for (; times > 0; --times) {
            press();
            game->RunFor(0.4);
        }
    };

    WaitForResults(game);
    game.WaitFor("PostGame/Continue", 30);
    const Vector2 goOn = game->PlaceOf("PostGame/Continue");  // where the menu has "Race!"
    repeat(2, [&] { game->TapAt(goOn); });
    ExpectMenuAlone(game);

    game->TapAndSettle("Settings", "Settings/Credits");
    repeat(8, [&] { game->Press(Key::Escape); });
    ExpectMenuAlone(game);

    for (int hint = 0; hint < 2; ++hint) {
        game->RunFor(3);
        game->Press(Key::Escape);
        game->RunFor(1);
        EXPECT_GT(GetScreenRect(game->Find("MainMenu/Leaving/Words")->GetTransform()).Size.X, 200);
    }
    game->Press(Key::Escape);
    game->RunFrames(1);
    EXPECT_TRUE(game->World.IsQuitting()) << "after the hint has been read";
}

}  // namespace
}  // namespace Vantrell::Game
