/*
 * Opens the screens for new ranks and for the reset of ranks directly, without a race before them,
 * and follows each until it closes. A test hands over arguments or shows a preview, lets game time
 * pass, and compares the texts and loaded scenes before and after a press. Several checks depend
 * on timing, so changing the length of an animation or a delay can mean changing the waits here.
 */
#include <gmock/gmock.h>

#include "support/fake_servers.h"
#include "support/log_capture.h"
#include "support/screens/previews.h"
#include "ui/results/ranks/rank_rewards.h"
#include "ui/results/ranks/ranking_reset.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {
namespace {

class RankScreens : public testing::Test {
protected:
    TestGame game;
};

TEST_F(RankScreens, TheLadderMovesFromTheOldRankToTheNew) {
    // One sign for each rung: passed, current, still to come.
    const auto rungs = [&] {
        std::string signs;
        for (SceneObject* rung : game.Find("Ladder")->GetChildren()) {
            // The ladder has children that aren't rungs, and these must not add a sign.
            if (rung->Name != "Rung") continue;
            signs += rung->FindByName("Behind")->IsActive() ? 'x' : rung->FindByName("Current")->IsActive() ? 'O' : '.';
        }
        return signs;
    };
    OpenScreen(RankUpArguments{.OldRank = 2, .NewRank = 5});
    game.RunFor(0.3);
    // The old rank is still current at first: rung 1 is passed and rung 2 is marked. A second
    // later four are passed and rung 5 is marked.
    EXPECT_EQ(rungs(), "xO........");
    game.RunFor(1);
    EXPECT_EQ(rungs(), "xxxxO.....");
    game.Press(Key::Escape);
    game.RunFrames(2);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::RankUp));
}

TEST_F(RankScreens, ThePressThatOpensTheDetailsOfTheTopRankCannotCloseThem) {
    OpenScreen(RankUpArguments{.OldRank = 2, .NewRank = 10, .ReachedEliteForFirstTime = true, .AnimalName = "Fox"});
    game.RunFor(1);
    EXPECT_EQ(game.TextOf("RankUp"), "Your Fox has reached the top!\nGo on");
    game.Tap("RankUp/Next");
    // Comes right after the tap that opened the details and has to be ignored; the same tap works
    // half a second later.
    game.Tap("RankUp/Done");
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::RankUp));
    game.RunFor(0.5);
    game.Tap("RankUp/Done");
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::RankUp));
}

TEST_F(RankScreens, RewardsWaitForTheLastChestButNotForEver) {
    FakeServers& servers = SignIn();
    TeamRankedUp::Load(5, 6, {{101, 500}, {13001, 1}, {13002, 2}, {99999, 7}}, 4);
    game.RunFor(1);
    // The list runs backwards from the order given, a count of one isn't written, and the unknown
    // item 99999 is left out.
    EXPECT_EQ(game.TextOf("Rewards"), "+2\nSilver Hamper\nWicker Basket\n+500\nCoins");
    game.Tap("Claim");
    // One request for each kind of chest, not for each chest: the two of 13002 share one, and the
    // coins need none.
    EXPECT_EQ(servers.Sent<ApplyProductRequest>().size(), 2u);
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::ItemReward));
    LogCapture log;
    log.Allow({"ItemReward", "Response"});
    servers.Refuse<ApplyProductRequest>(1);
    game.RunFrames(1);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::ItemReward)) << "it was opened for the first chest";
    // The screen is still waiting after these 5 seconds, and has given up 1.5 seconds later.
    game.RunFor(5);
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::TeamRankedUp));
    game.RunFor(1.5);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::TeamRankedUp));
}

TEST_F(RankScreens, AResetCountsAnimalsThenTeamsAndEndsInTheMenu) {
    ShowPreview("Ranks/ResetAnimals", game);
    EXPECT_EQ(game.TextOf("Animals/List"), "Fox\n600\nRabbit\n600\nBear\n600\nRaccoon\n600\nKangaroo\n600");
    EXPECT_EQ(game.TextOf("Trophies/Amount"), "350");
    EXPECT_EQ(game.TextOf("Tokens/Amount"), "120");

    game.Tap("RankReset/Continue");
    game.RunFor(2.5);  // into the second team, whose count a press ends
    // The count has not reached 130 yet, so the 130 below is owed to the tap.
    EXPECT_THAT(game.TextOf("Medals"), testing::Not(testing::HasSubstr("130")));
    game.Tap("Duos Team");
    game.RunFrames(2);
    EXPECT_THAT(game.TextOf("Medals"), testing::HasSubstr("130"));
    game.RunFor(2);
    // The teams bring 60 tokens on top of the 120 from the animals.
    EXPECT_EQ(game.TextOf("Tokens/Amount"), "180");
    game.Press(Key::Enter);
    game.RunFrames(3);
    EXPECT_EQ(SceneManager::GetLoadedScenes(), std::vector{Scene::MainMenu});
}

}  // namespace
}  // namespace Vantrell::Game
