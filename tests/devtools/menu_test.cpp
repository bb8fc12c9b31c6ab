/*
 * Tests the testers' commands, the menus that send them and the slider. Most tests sign in to fake
 * servers, act through CheatingUtils or by typing and tapping, and then count the requests or
 * answer them by hand. A command stays open until the test calls Answer, Refuse or LosePost, so
 * the state in between can be checked too.
 */
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "devtools/controls/option_picker.h"
#include "devtools/controls/slider.h"
#include "devtools/menu/cheating_utils.h"
#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/messages/error_codes.h"
#include "model/messages/test_commands.h"
#include "support/fake_servers.h"
#include "support/log_capture.h"
#include "support/screens/previews.h"

namespace Vantrell::Game {

namespace {

using Secure = RequestTypes::Secure;

// Ctrl+A selects the old text so that typing replaces it. Enter confirms the value, and one frame
// lets it take effect.
void Overwrite(TestGame& game, std::string_view field, std::string text) {
    game.Tap(field);
    game.World.AddInput({.kind = InputEvent::Kind::KeyDown, .letter = 'a', .withControl = true});
    game.Type(std::move(text));
    game.Press(Key::Enter);
    game.RunFrames(1);
}

TEST(TestCommands, ChangeTheModelOnlyWhenTheServerAgrees) {
    TestGame game;
    FakeServers& server = SignIn();
    LogCapture log;
    const int level = Storage::Account->Level();
    // Three equal requests are open at once: one is refused, one is lost and one is granted. The
    // level moves only with the third, and the first two log an error each.
    for (int i = 0; i < 3; ++i) CheatingUtils::SetAccountLevel(level + 5);
    server.Refuse<SetAccountLevelRequest>(1);
    server.LosePost<SetAccountLevelRequest>();
    EXPECT_EQ(Storage::Account->Level(), level);
    EXPECT_THAT(log.Lines(), testing::Contains(testing::HasSubstr("Error cheating: ")).Times(2));
    server.Answer(Secure::CheatingSetAccountLevel, 0);
    EXPECT_EQ(Storage::Account->Level(), level + 5);
}

TEST(TestCommands, TellWhyTheyDidNothing) {
    for (const auto& [errorCode, told] : {std::pair{SocialServerErrorCodes::NotImplemented, "takes no test commands"},
                                          std::pair{SocialServerErrorCodes::PlayerDoNotOwnAnimal, "refused"}}) {
        TestGame game;
        FakeServers& server = SignIn();
        LogCapture log;
        CheatingUtils::SetAccountLevel(7);
        server.Refuse<SetAccountLevelRequest>(errorCode);
        game.RunFrames(5);
        EXPECT_THAT(game.TextOf("Message"), testing::HasSubstr(told));
    }
}

TEST(TestCommands, AWipeStopsAtItsFirstFailure) {
    TestGame game;
    FakeServers& server = SignIn();
    const Task<> wipe = CheatingUtils::WipeInventory();
    // The refused AddItems request ends the task, so the wipe request that would follow it is not
    // sent.
    server.Refuse<AddItemsRequest>(1);
    EXPECT_TRUE(wipe.HasEnded());
    EXPECT_EQ(server.Count(Secure::CheatingWipeInventory), 0);
}

TEST(TestersMenu, AValueIsSentOnlyWithinItsBounds) {
    // An animal's level goes from above 0 to 10 and an account's up to 50. 1.5 isn't whole, and
    // 99999999999 is more than an int of 32 bits can hold, so neither is sent.
    const struct {
        std::string dialog, typed;
        Secure command;
        int sent;
    } cases[] = {
        {"SetAllAnimalLevels", "0", Secure::CheatingSetAnimalLevel, 0},
        {"SetAllAnimalLevels", "11", Secure::CheatingSetAnimalLevel, 0},
        {"SetAnimalLevel", "10", Secure::CheatingSetAnimalLevel, 1},
        {"SetAccountLevel", "50", Secure::CheatingSetAccountLevel, 1},
        {"SetAccountLevel", "51", Secure::CheatingSetAccountLevel, 0},
        {"SetAccountExperience", "1.5", Secure::CheatingSetAccountExperience, 0},
        {"SetAnimalTrophies", "99999999999", Secure::CheatingSetTrophies, 0},
    };
    TestGame game;
    FakeServers& server = SignIn();
    SceneManager::Load(Scene::DevMenu);
    game.RunFrames(20);
    for (const auto& [dialog, typed, command, sent] : cases) {
        // The counts run on through all the rows, which share one menu and server, so each row
        // looks at the increase.
        const int before = server.Count(command);
        Overwrite(game, dialog + "/TextField", typed);
        EXPECT_EQ(server.Count(command) - before, sent) << dialog << " " << typed;
    }
}

TEST(TestersMenu, TheAnimalsScreenSendsWhatDiffersWhenItCloses) {
    TestGame game;
    FakeServers& server = SignIn();
    SceneManager::Load(Scene::DevMenu_AnimalState);
    game.RunFrames(20);
    EXPECT_EQ(game.TextOf("Special/Picker"), "None");
    Overwrite(game, "Level/TextField", "99");
    // Entering the value sends nothing yet. Closing the screen does: 99 arrives as 10, the highest
    // level, and the untouched loadout isn't sent.
    EXPECT_EQ(server.Count(Secure::CheatingSetAnimalLevel), 0);
    game.Press(Key::Escape);
    game.RunFrames(20);
    EXPECT_EQ(server.Last<SetAnimalLevelRequest>().NewLevels.at(Storage::Animals->AnimalId()), 10);
    EXPECT_EQ(server.Count(Secure::CheatingSetPowerupLoadout), 0);
}

TEST(TestersMenu, AScreenOpensAsALinkWouldOpenItAndAnExceptionEndsNothing) {
    TestGame game;
    ShowPreview("Testers/Screens", game);
    game.Find("Scene")->GetComponentInChildren<OptionPicker>()->SelectByText("Animals");
    LogCapture log;
    game.Tap("Crash");
    EXPECT_THAT(log.Lines(), testing::Contains(testing::HasSubstr("A tester has asked for this exception")));

    // The link waits for the main menu. Animals isn't loaded straight after the tap, but it is
    // within two seconds of loading the menu.
    game.Tap("Open/Link");
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::Animals));
    SceneManager::Load(Scene::MainMenu, LoadMode::Single);
    game.RunFor(2);
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::Animals));
}

TEST(Slider, FollowsTheFingerWithinItsRange) {
    TestGame game;
    game.Files["scenes/knob.json"] = R"({"objects": [{"components": [{"component": "Canvas"}], "children": [
        {"template": "Testers/Slider", "least": 10, "most": 20, "isWhole": true}]}]})";
    game.Open("Knob");
    const Slider& slider = *FindComponent<Slider>();
    // The tap lands in the middle, halfway from 10 to 20. The drag of 900 goes past the right end,
    // and the value stops at 20.
    game.Tap("Slider");
    EXPECT_EQ(slider.GetValue(), 15);
    game.Drag("Slider", {900, 0});
    EXPECT_EQ(slider.GetValue(), 20);
}

}  // namespace

}  // namespace Vantrell::Game
