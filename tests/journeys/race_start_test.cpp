// From the main menu towards a race, and the ways back.
#include <gmock/gmock.h>

#include "app/screens/modal_dialogue.h"
#include "journeys/journey.h"
#include "support/log_capture.h"

namespace Vantrell::Game {

namespace {

// Reads it, closes it, and finds the menu ready for the next race.
void ExpectDialogueThenRace(Journey& game, const std::string& words, double seconds) {
    game.WaitUntil("the dialogue", ModalDialogue::IsShowing, seconds);
    game->RunFor(1);
    EXPECT_THAT(game->TextOf("ModalDialogue"), testing::HasSubstr(words));
    game->Press(Key::Escape);
    game->RunFor(1);
    game.StartRace();
}

TEST(Journey, ASearchIsCancelled) {
    Journey game;
    game.BeginAsNewPlayer();
    game->Tap("MainMenu/PlayButton");
    game->RunFor(0.4);
    game->Press(Key::Escape);
    game.WaitUntil(
        "the note", [] { return FindObject("FloatMessage") != nullptr; }, 5);
    EXPECT_THAT(game->TextOf("FloatMessage"), testing::HasSubstr("called off"));
    game->RunFor(1);
    game.StartRace();
}

TEST(Journey, ASearchTimesOutOnAServerThatHangs) {
    Journey game;
    game.BeginAsNewPlayer();
    game.IsServerHanging = true;
    game->Tap("MainMenu/PlayButton");
    game.WaitUntil("the dialogue", ModalDialogue::IsShowing, 25);
    game.IsServerHanging = false;
    ExpectDialogueThenRace(game, "didn't answer", 0);
}

TEST(Journey, ARestartedServerHasForgottenTheSearch) {
    Journey game;
    game.BeginAsNewPlayer();
    game->Tap("MainMenu/PlayButton");
    game->RunFor(0.4);

    LogCapture log;
    log.Allow({"Disconnected", "onnection"});
    game.KillServer();
    game->RunFor(2);
    game.StartServer();
    game.WaitForConnection();
    ExpectDialogueThenRace(game, "couldn't be started", 3);
}

}  // namespace

}  // namespace Vantrell::Game
