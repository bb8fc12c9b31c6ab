/*
 * Checks the dialogues that tell a player of trouble around the start: a server that fails, a
 * damaged world, a second game of the same player, and preferences that are lost or can't be
 * saved. Each test reports a trouble, lets the game settle, reads the dialogue and accepts it.
 * Where there are two things to tell, the second appears after the first has been accepted.
 */
#include "game/start/troubles.h"

#include <fstream>
#include <gmock/gmock.h>

#include "app/screens/modal_dialogue.h"
#include "support/log_capture.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {
namespace {

using testing::HasSubstr;

TEST(Troubles, AServerThatCannotStartSaysWhyAndMayBeTriedAgain) {
    TestGame game;
    int starts = 0;
    // One report with two troubles: the broken world is told first, then the failure. Both are
    // accepted, yet the server is started again just once.
    TellOfServer({.Failure = "port 9000 is taken", .BrokenWorld = "world.broken"}, [&] { ++starts; });
    for (const char* words : {"world.broken", "port 9000 is taken"}) {
        game.Settle();
        EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr(words));
        game.Tap("AcceptButton");
    }
    EXPECT_EQ(starts, 1);
}

TEST(Troubles, AWorldThatWasDamagedTellsHowOldItsRestoredPartIs) {
    // The age is in seconds: 720 of them are 12 minutes. An age of 0 gets words without a time.
    for (const auto& [age, words] : {std::pair(0, "All that could still be read"), {720, "12 minutes ago"}}) {
        TestGame game;
        TellOfServer({.MendedFrom = age}, [] {});
        game.Settle();
        EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr(words));
        game.Tap("AcceptButton");
        game.Settle();
        EXPECT_FALSE(ModalDialogue::IsShowing());
    }
}

TEST(Troubles, ASecondGameOfAPlayerNamesAnotherOne) {
    // The suggested profile must differ from the player's own: ann by default, but ben for who is
    // ann already. Who came by a link gets another text.
    for (const auto& [options, other] :
         {std::pair(GameOptions{}, "--profile ann"),
          {GameOptions{.Profile = "ann"}, "--profile ben"},
          {GameOptions{.Link = "https://a.example/?b"}, "again with another name:\n--profile friend1"}}) {
        TestGame game;
        TellOfOtherGame(options);
        game.Settle();
        EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr(other));
        game.Tap("AcceptButton");
        EXPECT_TRUE(game.World.IsQuitting());
    }
}

TEST(Troubles, PreferencesThatAreLostOrCannotBeSavedAreToldOf) {
    TestGame game;
    LogCapture log;
    log.Allow({"preferences"});
    const std::filesystem::path file = game.Device.PersistentFolder() / "preferences.json";
    // A lone brace is no valid JSON, so the preferences count as broken as soon as they are
    // loaded.
    std::ofstream(file) << "{";
    SavedPreferences preferences(file);
    const Subscription news = TellOfPreferences(preferences);
    // Raised by hand, as no saving fails here. The dialogues come in the order of the loop: the
    // broken file, then the folder that can't be written to.
    preferences.OnCannotSave.Raise();
    for (const std::string& path : {preferences.GetBrokenFile().string(), file.parent_path().string()}) {
        game.Settle();
        EXPECT_THAT(game.TextOf("ModalDialogue"), HasSubstr(path));
        game.Tap("AcceptButton");
    }
}

}  // namespace
}  // namespace Vantrell::Game
