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
    const WinsOfPeople wins = SurveyPeople({.Map = 1, .Races = 16, .Threads = 2});
    EXPECT_GT(wins.Percent(PlayStyle::Fair, Easy), wins.Percent(PlayStyle::Beginner, Easy) + 20) << TellPeople(wins);
    EXPECT_GT(wins.Percent(PlayStyle::Beginner, Easy), wins.Percent(PlayStyle::Blind, Easy)) << TellPeople(wins);
    EXPECT_GT(wins.Percent(PlayStyle::Fair, Easy), wins.Percent(PlayStyle::Fair, Expert) + 20) << TellPeople(wins);
}

TEST(Animals, AreRatedAsTheyRun) {
    for (const AvatarConfig* one : ShippedRaceConfig().Avatars) {
        const auto& [speed, mobility, utility] = one->OverviewStepConfig;
        EXPECT_EQ(static_cast<int>(speed) + static_cast<int>(mobility) + static_cast<int>(utility), 14)
            << one->name << " isn't rated like the others as a whole";
        for (const AvatarConfig* other : ShippedRaceConfig().Avatars) {
            if (speed <= other->OverviewStepConfig.Speed) continue;
            EXPECT_GT(one->RunBehavior.MaxSpeed, other->RunBehavior.MaxSpeed) << one->name << ", " << other->name;
        }
    }
}

}  // namespace
}  // namespace Vantrell::Authoring
