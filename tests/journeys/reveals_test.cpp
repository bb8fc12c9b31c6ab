// Each way to get something, and all that can come between the player and the answer.
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "journeys/journey.h"
#include "journeys/reveal_check.h"
#include "model/account/player_account.h"
#include "model/items/item_kinds.h"
#include "model/season/battle_pass_state.h"
#include "standin/backend/accounts/inbox.h"
#include "ui/account/start/soft_restart.h"

namespace Vantrell::Game {
namespace {

// Plays every way of getting something through every mishap, and checks that something is revealed
// when the request came to the server, and nothing when it was lost. One game runs through all 42
// rounds, six ways times seven mishaps, so each round begins by setting the account back. The last
// tap of a way sends the request under the mishap's delay, then the mishap strikes, and on the way
// home whatever is still to be revealed has its chance. Only then are the things counted.
constexpr int season = 5;

struct Way {
    const char* Thing;
    std::vector<const char*> Taps;  // from the main menu; the last one asks for it
    double Pause = 0;               // seconds until it is sent
};
const Way ways[] = {
    {"a step of the road", {"Top/Road", "golden-trunk/Card"}},
    {"all tiers of the pass", {"Season/Pass", "Pass/ClaimAll"}, 0.8},
    {"a letter's gift", {"Right/Inbox", "Rows/Message", "InboxPage/Claim"}},
    {"a basket", {"Left/Shop", "Tabs/Baskets", "baskets1", "Preview/Buy"}},
    {"a level", {"Left/Animals", "Carousel", "Owned/LevelUp", "LevelUpPopup/WithCoins"}},
    {"a level beside its figures", {"Left/Animals", "Carousel", "About/Numbers", "Numbers/Upgrade"}},
};

struct Mishap {
    const char* What;
    double Delay;  // in seconds, of the request and then of its answer
    double Until;
    void (*Happen)(Journey& game) = [](Journey&) {};
    bool HasComeToServer = true;
};
// Until counts from the sending, so with a delay of 1 a cut at 0.5 catches the request under way,
// and one at 1.5 the answer, which is due at 2. The slow line needs 3 + 3 = 6 seconds and is given
// 7.
const Mishap mishaps[] = {
    {"nothing", 0, 0.5},
    {"a slow line", 3, 7},
    {"a line that breaks on the way there", 1, 0.5, [](Journey& game) { game.GetNetwork().CutStreams(); }, false},
    {"a line that breaks on the way back", 1, 1.5, [](Journey& game) { game.GetNetwork().CutStreams(); }},
    {"a server that dies before its answer has come", 1, 1.5,
     [](Journey& game) {
         game.KillServer();
         game.StartServer();
     }},
    {"a restart at the first card", 0, 1,
     [](Journey& game) {
         SoftRestart::Load();
         game.WaitForMainMenu();
     }},
    {"an end of the game at the first card", 0, 1,
     [](Journey& game) {
         game.StartAfterBothDie();
         game.WaitForMainMenu();
     }},
};

// With something to get on each way.
void Prepare(Journey& game) {
    Backend::World& world = game.Server->GetWorld();
    world.Transact([&] {
        Backend::Player& player = world.Players.Edit(Storage::Account->PlayerId());
        player.Level = 30;
        std::erase(player.ClaimedRoadSteps, "golden-trunk");
        player.Passes[season] = {.Progress = 300, .IsPremium = true};
        player.Animals.at(player.SelectedAnimal).level = 4;
        player.Inventory[ItemKinds::GetAnimalExperienceProductId(player.SelectedAnimal)] = 1000;
        for (const int currency : {Items::Coins, Items::Gems}) player.Inventory[currency] = 5000;
        player.FriendRequests.clear();
        player.Inbox.clear();
        Backend::SendMessage(world, player, "WELCOME", {{Items::Coins, 50}, {Items::BronzeChest, 1}});
    });
    // The edit is made in the server's world, so a new connection is forced before the round goes
    // on.
    game.GetNetwork().CutStreams();
    game->RunFrames(2);
    game.WaitForConnection();
}

void GoHome(Journey& game) {
    for (int presses = 0; !game.Sees("MainMenu/PlayButton"); ++presses) {
        // Gives up after 201 presses with ten frames after each, so that a screen which ignores
        // Escape fails the test instead of hanging it.
        if (presses > 200) throw std::runtime_error("There is no way home");
        game->Press(Key::Escape);
        game->RunFrames(10);
    }
}

TEST(Journey, WhateverComesIsRevealedOnce) {
    Journey game;
    const RevealCheck reveals(game);
    game.BeginAsNewPlayer();
    game.EditAccount([](Backend::Player& player) { Journey::MakeRegular(player, 30); });
    Storage::BattlePass->SetHasSeenBattlePassIntro(season, true);
    game.StartAgain();
    game.WaitForMainMenu();
    for (const Mishap& mishap : mishaps) {
        for (const Way& way : ways) {
            SCOPED_TRACE(Format("{0}, and {1}", way.Thing, mishap.What));
            Prepare(game);
            for (const char* tap : way.Taps) {
                // Pointers are compared here, not words, so a way's last tap must not stand
                // earlier in its list as well. Only that tap is delayed.
                if (tap == way.Taps.back()) game.GetNetwork().Delay = TimeSpan::FromSeconds(mishap.Delay);
                game.TapWhenThere(tap);
                if (tap != way.Taps.back()) game->RunFor(0.7);
            }
            // For the pass and a break at 1.5 this makes 0.8 + 1.5 = 2.3 seconds after the tap.
            game->RunFor(way.Pause + mishap.Until);
            mishap.Happen(game);
            game.GetNetwork().Delay = {};
            GoHome(game);
            EXPECT_EQ(reveals.CompareWithWhatCame() > 0, mishap.HasComeToServer);
        }
    }
}

}  // namespace
}  // namespace Vantrell::Game
