/*
 * Checks how the words of a command line become the game's options, which of them are refused, and
 * that the program itself ends well when nobody reads its output any more.
 */
#include "game/start/options.h"

#include <gmock/gmock.h>

#include "support/child_program.h"

namespace Vantrell::Game {
namespace {

TEST(GameOptions, AreRead) {
    const auto options =
        GameOptions::Read(CommandLine({"--tester", "--profile", "ann-2", "--link", "https://a.example/?b"}));
    EXPECT_TRUE(options.ForTesters);
    EXPECT_EQ(options.Profile, "ann-2");
    EXPECT_EQ(options.Link, "https://a.example/?b");
}

TEST(GameOptions, RefuseWhatIsUnknownIncompleteOrLeadsOutOfTheFolder) {
    // In turn: a stray word, a missing value, an option where the value should be, a path as a
    // profile, and an empty name.
    for (const std::vector<std::string>& words : std::vector<std::vector<std::string>>{
             {"race"}, {"--profile"}, {"--profile", "--tester"}, {"--profile", "../ann"}, {"--profile", ""}}) {
        EXPECT_THROW(GameOptions::Read(CommandLine(words)), std::invalid_argument) << words.back();
    }
}

// A game whose log goes to another program must not vanish with that one.
TEST(TheGame, OutlivesWhoeverReadsWhatItPrints) {
    ChildProgram game("vantrell", {"--help"});
    // Writing to a pipe without a reader raises SIGPIPE, which by default ends the writer; the 0
    // below shows that it got through.
    game.HangUp();
    EXPECT_EQ(game.WaitForItsEnd(), 0);
}

}  // namespace
}  // namespace Vantrell::Game
