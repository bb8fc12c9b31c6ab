#include "support/race/tutorial.h"

#include <gmock/gmock.h>

#include "model/preference.h"

namespace Vantrell::Game {
namespace {

constexpr int lastStep = 10;

float SecondsSince(TestGame& game, double start) { return game.World.Time.SinceLaunch - start; }

TEST(Tutorial, TeachesAPupilInAboutAMinute) {
    TestGame game;
    StartTutorial(game);
    PlayTutorialUpTo(game, 3);
    EXPECT_EQ(ReadPreference<int>("Onboarding_State"), 0);

    // Each lesson ends by what the pupil does, long before its time is up.
    for (int step = 4; step <= lastStep; ++step) {
        const double start = game.World.Time.SinceLaunch;
        PlayTutorialUpTo(game, step);
        EXPECT_EQ(Onboarding::Instance()->GetStepIndex(), step);
        EXPECT_LT(SecondsSince(game, start), 18) << "before step " << step;
    }
    EXPECT_EQ(ReadPreference<int>("Onboarding_State"), 1);
    EXPECT_LT(SecondsSince(game, 0), 75);
}

TEST(Tutorial, ATouchHurriesTheMascotOn) {
    for (const bool isHurried : {false, true}) {
        TestGame game;
        StartTutorial(game);
        game.RunFor(1.5);
        if (isHurried) game.TapAndSettle("Mascot/Bubble");
        game.RunFor(0.5);
        EXPECT_EQ(Onboarding::Instance()->GetStepIndex(), isHurried ? 1 : 0);
    }
}

TEST(Tutorial, LetsGoOfWhoOnlyJumps) {
    TestGame game;
    StartTutorial(game);
    PlayTutorialUpTo(game, 5);
    for (int second = 0; second < 130 && Onboarding::Instance()->GetStepIndex() < lastStep; ++second)
        game.RunFrames(30);
    EXPECT_EQ(Onboarding::Instance()->GetStepIndex(), lastStep);
}

}  // namespace
}  // namespace Vantrell::Game
