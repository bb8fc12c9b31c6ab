// What a new player may run into before the first real race.
#include <gmock/gmock.h>

#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "journeys/journey.h"
#include "model/account/player_account.h"
#include "race/driver/game_controller.h"

namespace Vantrell::Game {
namespace {

// Waits for the button before it reads the text, since the dialogue may still be on its way. A
// wrong text is only noted by EXPECT_THAT, so the journey still taps and goes on. The last second
// lets the dialogue close before the caller types again.
void AnswerDialogue(Journey& game, std::string_view words, std::string_view button) {
    game.WaitFor(button);
    EXPECT_THAT(game->TextOf("ModalDialogue"), testing::HasSubstr(std::string(words)));
    game.TapWhenThere(button);
    game->RunFor(1);
}

// Nothing but keys goes into the field: it must be ready again after each dialogue.
TEST(Journey, ANewcomersFirstNameIsRefusedAndGivenAgain) {
    Journey game;
    game.TapWhenThere("Gdpr/Accept");
    game.WaitFor("Editing/Name");
    game->RunFrames(12);
    game->Type("Admin");
    game->Press(Key::Enter);
    AnswerDialogue(game, "Admin", "ModalDialogue/CancelButton");
    // Cancel has left "Admin" in the field, so one letter more makes the "Admins" that the next
    // dialogue must quote.
    game->Type("s");
    game->Press(Key::Enter);
    AnswerDialogue(game, "Admins", "ModalDialogue/AcceptButton");
    AnswerDialogue(game, "isn't allowed", "ModalDialogue/AcceptButton");

    // The refused name still stands in the field: six presses for the six letters of "Admins".
    for (int letter = 0; letter < 6; ++letter) game->Press(Key::Backspace);
    game->Type("Tan");
    // A tap outside the field between the halves of the name must not cost it the keys: "Tan" and
    // "sy" still have to make "Tansy".
    game->TapAt({5, 5});  // beside the card
    game->RunFor(1);
    game->Type("sy");
    // Read now, because the editing screen is gone by the time the account can be asked for its
    // code.
    const std::string code = game->TextOf("Editing/OwnCode");
    game.TapWhenThere("Editing/Free");
    AnswerDialogue(game, "Tansy", "ModalDialogue/AcceptButton");
    game.WaitUntil("the tutorial", [] { return !SceneManager::IsSceneLoaded(Scene::SetUsername); });
    EXPECT_EQ(Storage::Account->Username(), "Tansy");
    EXPECT_EQ(code, Format("#{0}", Storage::Account->UsernameCode()));
}

// The menu's hint about the first real race must go while a fun race is chosen, and come back
// afterwards, as such a race doesn't count as a real one.
TEST(Journey, ANewcomerFindsBackFromFunRaces) {
    Journey game;
    game.BeginAsNewPlayer();
    EXPECT_TRUE(game->TextOf("MainMenu").find("first real race") != std::string::npos);
    game.TapAlong("ModeButton", "Cards/Custom");
    game.WaitForMainMenu();
    EXPECT_TRUE(game->TextOf("MainMenu").find("first real race") == std::string::npos);
    game.TapWhenThere("MainMenu/PlayButton");
    game.WaitUntil(
        "the race", [] { return GameController::Instance() != nullptr; }, 30);
    EXPECT_EQ(GameController::Instance()->GetGameMode(), Qelm::GameMode::CustomGame);
    game.RunRace();
    game->Tap("Exit/Results");
    game.WaitUntil(
        "the results", [&] { return game->TextOf("PostGame").find("wait in a Quick Race") != std::string::npos; }, 30);
    game.TapWhenThere("PostGame/Continue", 30);
    game.WaitForMainMenu();
    // Nobody has tapped the mode again: the way back from the results must have set it.
    EXPECT_THAT(game->TextOf("ModeButton"), testing::HasSubstr("Quick Race"));
    EXPECT_TRUE(game->TextOf("MainMenu").find("first real race") != std::string::npos);
}

}  // namespace
}  // namespace Vantrell::Game
