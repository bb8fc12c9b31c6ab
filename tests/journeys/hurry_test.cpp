// Quick fingers: what going back undoes happens at once, and any other press counts for the screen that the player saw
// when aiming.
#include <algorithm>
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "avatars/carousel/avatar_scroll_view.h"
#include "journeys/journey.h"
#include "platform/lists/scroller.h"

namespace Vantrell::Game {
namespace {

using testing::ElementsAre;

// The account is changed on the server, so the game has to start again to see it.
void BeginWithAllScreens(Journey& game) {
    game.BeginAsNewPlayer();
    game.EditAccount([](Backend::Player& player) { Journey::MakeRegular(player, 30); });
    game.StartAgain();
    game.WaitForMainMenu();
}

// The second that passes first gives a press that still has an effect time to show it.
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
    // Leaves by the button that leads on to the results, not to the menu.
    game->Tap("Exit/Results");
    game.WaitUntil("the results", [] { return SceneManager::IsSceneLoaded(Scene::PostGame); });
    game->RunFor(2);
}

// Two of those who aren't friends yet would like to be.
void AskForFriendship(Backend::World& world, Backend::Player& player) {
    // Emptied first, so that there are two requests at most, however often this is called on the
    // same player. Residents who are friends already are passed over.
    player.FriendRequests.clear();
    for (const auto& [id, other] : world.Players.All()) {
        if (player.FriendRequests.size() < 2 && other.IsResident && !player.Friends.contains(id))
            player.FriendRequests.push_back(id);
    }
}

int FindMiddleRow(TestStage& stage) {
    // The halves stand for the middle, both in the list and in the view, so this is the row that
    // the player sees in the centre.
    return stage.Find("Carousel")->GetComponent<AvatarScrollView>()->FindNearestView(0.5f, 0.5f)->ItemIndex;
}

TEST(Journey, AQuickHandNeedsNoTapTwice) {
    Journey game;
    BeginWithAllScreens(game);
    int row = 0;
    size_t friends = 0;
    const auto open = [&](auto... way) { game->TapAndSettle(way...); };
    // Each deed opens its screens and hands back the places to tap, measured once before the first
    // tap. What is checked is the exact number of taps: one more means that a tap was lost, one
    // less that a tap did too much.
    const struct {
        std::string deed;
        std::function<std::vector<Vector2>()> begin;  // and where to tap; the last place again and again
        int needed;
        std::function<bool()> isDone;
    } deeds[] = {
        {"from the powerups to the menu",
         [&] {
             open("Left/Animals", "Carousel", "Details/Powerups");
             // Three screens deep, so three taps. They all go to the place where the button was on
             // the last screen, so it has to be in the same place on the others.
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
             // Two windows, two places: the first tap closes the upper one, and the second must
             // already count for the one below.
             return std::vector{game->PlaceOf("SetUsername/CloseButton"), game->PlaceOf("Settings/BackButton")};
         },
         2, IsOnMenu},
        {"to the fourth animal from here",
         [&] {
             open("Left/Animals");
             row = FindMiddleRow(*game);
             // The place of the neighbour next to the middle one. Each tap brings another animal
             // there, so four taps on the same spot go from row 2 to row 6, for instance.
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
             // When the first request is accepted, the next one must move up to the same place for
             // the second tap to hit it.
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
            // The limit of 12 turns a deed that never succeeds into a wrong count instead of an
            // endless loop.
            while (taps < 12 && !isDone()) {
                // With two places, the taps go to places 0, 1, 1 and so on.
                game->TapAt(places[std::min<size_t>(taps++, places.size() - 1)]);
                game->RunFrames(static_cast<int>(pause * TestStage::FramesPerSecond) - 2);
            }
            EXPECT_EQ(taps, needed);
            game->RunFor(1);
            while (!IsOnMenu()) game->TapAndSettle("BackButton");
        }
    }
}

// What the first of two clicks opens, the second one leaves as it is, however harmless its button is.
TEST(Journey, ADoubleClickOpensAndDoesNoMore) {
    Journey game;
    BeginWithAllScreens(game);
    // Gives back a function, as the question is asked only after both clicks.
    const auto isOpen = [](Scene scene) { return [scene] { return SceneManager::IsSceneLoaded(scene); }; };
    // The way leads to the screen, the opener is clicked twice, and then the condition must hold.
    // For the inbox, both requests must still be there: the second click mustn't have accepted
    // one.
    const struct {
        std::vector<std::string> way;
        std::string opener;
        std::function<bool()> holds;
    } cases[] = {
        {{}, "MainMenu/PlayButton", isOpen(Scene::PreGame)},
        {{"Top/Settings"}, "Currencies/Language", isOpen(Scene::LanguageSelect)},
        {{}, "Right/Inbox", [&] { return game.Account().FriendRequests.size() == 2; }},
        {{"Right/Clan"}, "Clans/Invitations", isOpen(Scene::Friends)},
    };
    for (const double pause : {0.3, 0.4, 0.5}) {
        for (const auto& [way, opener, holds] : cases) {
            SCOPED_TRACE(Format("{0}, twice within {1} seconds", opener, pause));
            // Renewed in every round, so that the inbox begins with its two requests whatever
            // happened before.
            game.EditAccount([&](Backend::Player& player) { AskForFriendship(game.Server->GetWorld(), player); });
            game.SignInAgain();
            for (const std::string& step : way) game->TapAndSettle(step);
            // Measured once, so the second click falls on whatever has appeared there in the
            // meantime.
            const Vector2 place = game->PlaceOf(opener);
            game->TapAt(place);
            game->RunFrames(static_cast<int>(pause * TestStage::FramesPerSecond) - 2);
            game->TapAt(place);
            game->RunFor(1);
            EXPECT_TRUE(holds());
            for (; !IsOnMenu(); game->RunFor(1)) game->Press(Key::Escape);
        }
    }
}

// A flick, and a tap that stops the list, at any moment until it creeps.
TEST(Journey, ATapThatStopsAListPressesNothing) {
    Journey game;
    BeginWithAllScreens(game);
    game.EditAccount([&](Backend::Player& player) {
        // With plenty of coins and gems a stray press on an offer would succeed, and so be
        // noticed.
        for (const int currency : {Items::Coins, Items::Gems}) player.Inventory[currency] = 50000;
        for (const auto& [id, other] : game.Server->GetWorld().Players.All()) {
            // Up to ten requests, to make the list long enough to be flung.
            if (other.IsResident && player.FriendRequests.size() < 10) player.FriendRequests.push_back(id);
        }
    });
    game.SignInAgain();
    const struct {
        std::vector<std::string> way;
        std::string list;
        Vector2 flick;
        std::string place;  // of what would cost most; none: the middle
    } cases[] = {
        {{"Left/Animals"}, "Carousel", {-500, 0}, "Offers/Coins"},
        {{"Left/Shop"}, "Stalls", {-500, 0}},
        {{"Left/Leaderboards"}, "Board/List", {0, 250}},
        {{"Right/Inbox"}, "Sections/View", {0, 250}, "FriendRequest/Accept"},
        {{"Top/Road"}, "Land/Steps", {500, 0}},
    };
    // What a stray press could change: the open screens, the goods and the number of requests.
    // Comparing it as texts makes a failure readable.
    const auto describe = [&] {
        std::vector<std::string> all;
        for (const Scene scene : SceneManager::GetLoadedScenes()) all.push_back(ToText(scene));
        for (const auto& [item, count] : game.Account().Inventory) all.push_back(Format("{0} of {1}", count, item));
        all.push_back(Format("{0} requests", game.Account().FriendRequests.size()));
        return all;
    };
    for (const auto& [way, list, flick, place] : cases) {
        for (const std::string& step : way) game->TapAndSettle(step);
        game->RunFor(2);
        // Measured while the list rests; where no place is named, the list's own is used.
        const Vector2 tap = game->PlaceOf(place.empty() ? list : place);
        const auto before = describe();
        const auto* scroller = game->Find(list)->GetComponent<Scroller>();
        int stops = 0;
        for (const int frames : {1, 4, 8, 12, 16, 20, 24}) {
            SCOPED_TRACE(Format("{0}, stopped after {1} frames", list, frames));
            // Flings back and forth by the number of stops so far, so that the list doesn't run up
            // against its end. A round that is passed over leaves the direction as it was.
            game->Fling(list, stops % 2 == 0 ? flick : -flick);
            game->RunFrames(frames);
            // A list that has come to rest by itself is no case for this test, since a tap on it
            // may press something.
            if (!scroller->IsSwinging()) continue;
            ++stops;
            game->TapAt(tap);
            game->RunFor(1);
            EXPECT_EQ(describe(), before);
        }
        // At least three of the seven moments must have caught the list moving, or the test would
        // have shown little.
        EXPECT_GT(stops, 2) << list;
        while (!IsOnMenu()) game->TapAndSettle("BackButton");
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
    // Measured on the results, then pressed four times. Two quick taps are enough to get to the
    // menu, so the others land on its race button and must not start a race.
    const Vector2 goOn = game->PlaceOf("PostGame/Continue");  // where the menu has "Race!"
    repeat(4, [&] {
        using Kind = InputEvent::Kind;  // a quick click begins and ends in one frame
        for (const Kind kind : {Kind::TouchDown, Kind::TouchUp}) game->World.AddInput({.kind = kind, .place = goOn});
    });
    ExpectMenuAlone(game);

    game->TapAndSettle("Settings", "Settings/Credits");
    // More than the credits and the settings need. The rest arrive on the menu, where they must
    // not quit the game.
    repeat(8, [&] { game->Press(Key::Escape); });
    ExpectMenuAlone(game);

    // Escape on the menu shows a hint first. The second one comes four seconds after the first and
    // again gives just the hint; the one after the loop follows within a second and quits.
    for (int hint = 0; hint < 2; ++hint) {
        game->RunFor(3);
        game->Press(Key::Escape);
        game->RunFor(1);
        // The width shows that the hint is really laid out and not merely present.
        EXPECT_GT(GetScreenRect(game->Find("MainMenu/Leaving/Words")->GetTransform()).Size.X, 200);
    }
    game->Press(Key::Escape);
    game->RunFrames(1);
    EXPECT_TRUE(game->World.IsQuitting()) << "after the hint has been read";
}

}  // namespace
}  // namespace Vantrell::Game
