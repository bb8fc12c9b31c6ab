#include "game/start/options.h"

#include <gmock/gmock.h>

#include "support/child_program.h"

namespace Vantrell::Game {
namespace {

using Words = std::vector<std::string_view>;

TEST(GameOptions, AreRead) {
    const auto options = GameOptions::Read(Words{"--tester", "--profile", "ann-2", "--link", "https://a.example/?b"});
    ASSERT_TRUE(options);
    EXPECT_TRUE(options->ForTesters);
    EXPECT_EQ(options->Profile, "ann-2");
    EXPECT_EQ(options->Link, "https://a.example/?b");
}

TEST(GameOptions, RefuseWhatIsUnknownIncompleteOrLeadsOutOfTheFolder) {
    for (const Words& words :
         {Words{"race"}, Words{"--profile"}, Words{"--profile", "../ann"}, Words{"--profile", ""}}) {
        EXPECT_FALSE(GameOptions::Read(words)) << words.back();
    }
}

// A game whose log goes to another program must not vanish with that one.
TEST(TheGame, OutlivesWhoeverReadsWhatItPrints) {
    ChildProgram game("vantrell", {"--help"});
    game.HangUp();
    EXPECT_EQ(game.WaitForItsEnd(), 0);
}

}  // namespace
}  // namespace Vantrell::Game
