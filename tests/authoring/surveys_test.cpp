/*
 * Checks how figures relate rather than their exact values: people must win more races with better
 * play and weaker rivals, and the animals' ratings must agree with the speeds they run at.
 */
#include <gtest/gtest.h>

#include "authoring/surveys/people.h"
#include "simulation/config/avatar_config.h"
#include "support/test_race.h"

namespace Vantrell::Authoring {
namespace {

using namespace Qelm;
using enum BotDifficultySetting;

// Few races, so only clear differences count. `author people` gives the figures.
TEST(People, WinMoreOftenTheBetterTheyPlayAndTheWeakerTheirRivalsAre) {
    const RacePlan plan{.Races = 3, .Threads = 2};
    const int fair = WinsOfPeople(plan, PlayStyle::Fair, Easy);
    const int beginner = WinsOfPeople(plan, PlayStyle::Beginner, Easy);
    EXPECT_GT(fair, beginner);
    EXPECT_GT(beginner, WinsOfPeople(plan, PlayStyle::Blind, Easy));
    EXPECT_GT(fair, WinsOfPeople(plan, PlayStyle::Fair, Expert));
}

TEST(Animals, AreRatedAsTheyRun) {
    for (const AvatarConfig* one : ShippedRaceConfig().Avatars) {
        const auto& [speed, mobility, utility] = one->OverviewStepConfig;
        // With a fixed total, a point more in one rating has to be taken from another.
        EXPECT_EQ(static_cast<int>(speed) + static_cast<int>(mobility) + static_cast<int>(utility), 14)
            << one->name << " isn't rated like the others as a whole";
        for (const AvatarConfig* other : ShippedRaceConfig().Avatars) {
            // Equal ratings are skipped, and with them the animal itself, so animals rated alike
            // may still differ in speed.
            if (speed <= other->OverviewStepConfig.Speed) continue;
            EXPECT_GT(one->RunBehavior.MaxSpeed, other->RunBehavior.MaxSpeed) << one->name << ", " << other->name;
        }
    }
}

}  // namespace
}  // namespace Vantrell::Authoring
