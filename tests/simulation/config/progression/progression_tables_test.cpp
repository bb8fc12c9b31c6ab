/*
 * Reads one small configuration from text and checks the lookups that turn a place, a trophy count
 * or a level into rewards. All tests but the last two share that constant object, so a changed
 * number in it can affect several of them. The lookups differ in how they treat gaps: some answer
 * with a default, others throw std::out_of_range.
 */
#include "simulation/config/progression/progression_tables.h"

#include <gtest/gtest.h>

#include "foundation/json/read_json.h"

namespace Vantrell::Qelm {
namespace {

using enum GameMode;

const GameConfig game = ReadJson<GameConfig>(R"({
    "Trophies": {"quickplay": {"20": [1, 2, 3, 4], "100": [11, 12, 13, 14]}, "2v2": {"0": [1, 2, 3, 4, 5, 6]}},
    "Medals": {"2v2": {"10": [1, 2, 3, 4, 5, -25], "100": [1, 2, 3, 4, 5, 6]}},
    "Experience": {"quickplay": [50, 40], "2v2": [30, 20]},
    "PawTokens": {"quickplay": [1], "elites": [2], "2v2": [3]},
    "trophiesForFinishTimePercentiles": {"90": 3},
    "MaxDuosRankUpRewards": {"2": 4},
    "Ranks": [{"Id": 2, "TrophiesRequired": 10}, {"Id": 3, "TrophiesRequired": 30}],
    "RankUpRewards": [{"Id": 2, "Reward": {}}, {"Id": 3, "Reward": {"101": 5}}]
})",
                                             "the test");

TEST(ProgressionTables, ABracketReachesUpToItsThresholdAndTheLastOneHasNoEnd) {
    // A threshold belongs to its own bracket: 20 still reads the first row and 21 the second. Past
    // 100 the second row stays in force.
    for (const auto& [held, gain] : {std::pair{0, 2}, {20, 2}, {21, 12}, {100, 12}, {5000, 12}}) {
        EXPECT_EQ(game.TrophiesForPlacement(QuickPlay, 2, held), gain) << held;
    }
    // Trophies has no table for this mode, which counts as no gain and not as an error.
    EXPECT_EQ(game.TrophiesForPlacement(Elites, 2, 0), 0);
}

TEST(ProgressionTables, TeamsAreRewardedByTheirPairOfPlaces) {
    // The order of the two places is irrelevant, and the six amounts stand for the six pairs that
    // four places allow. Here a negative holding is accepted, unlike in the lookup for single
    // runners.
    EXPECT_EQ(game.TrophiesForDuosPlacement({3, 1}, -5), 2);
    EXPECT_EQ(game.TrophiesForDuosPlacement({4, 4}, 0), 1);
    EXPECT_EQ(game.MedalsForPlacement(TwoVsTwo, {4, 2}, 0, false), 5);
    EXPECT_EQ(game.MedalsForPlacement(QuickPlay, {1, 2}, 0, false), 0);
}

TEST(ProgressionTables, ATeamThatLeavesLosesAMedalButNoMoreThanItHas) {
    // Leaving takes the last amount of the row, whatever the places. With 10 held, -25 is cut to
    // -10, and with nothing held to 0. With 50 held the last amount is a gain of 6, which becomes
    // a loss of 1.
    for (const auto& [held, change] : {std::pair{0, 0}, {10, -10}, {50, -1}}) {
        EXPECT_EQ(game.MedalsForPlacement(TwoVsTwo, {1, 2}, held, true), change) << held;
    }
}

TEST(ProgressionTables, ElitesShareTheExperienceOfQuickPlayButNotItsTokens) {
    EXPECT_EQ(game.GetExperienceForPlacement(Elites, 2), 40);
    EXPECT_EQ(game.GetExperienceForPlacement(TwoVsTwo, 1), 30);
    EXPECT_EQ(game.GetExperienceForPlacement(CustomGame, 1), 0);
    EXPECT_EQ(game.GetPawTokensForPlacement(Elites, 1), 2);
}

TEST(ProgressionTables, WhatATableLacksIsAReportedFailure) {
    // Places count from 1 and each quickplay row has four amounts, so 0 and 5 both miss.
    EXPECT_THROW(game.TrophiesForPlacement(QuickPlay, 0, 0), std::out_of_range);
    EXPECT_THROW(game.TrophiesForPlacement(QuickPlay, 5, 0), std::out_of_range);
    EXPECT_THROW(game.TrophiesForPlacement(QuickPlay, 1, -1), std::out_of_range);
    EXPECT_THROW(game.ElitesPointsForPlacement(1), std::out_of_range);
}

TEST(ProgressionTables, RanksAndTheirRewardsHaveDefaults) {
    EXPECT_EQ(game.GetRankFromTrophies(9), 1);
    EXPECT_EQ(game.GetRankFromTrophies(30), 3);
    // Rank 2 has an entry, but its empty reward is reported as none.
    EXPECT_EQ(game.TryGetRankUpReward(2, GameConfig::RankCategory::Animal), nullptr);
    EXPECT_EQ(game.TryGetRankUpReward(3, GameConfig::RankCategory::Animal)->Reward.at(101), 5);
    EXPECT_EQ(game.TryGetRankUpReward(3, GameConfig::RankCategory::Team), nullptr);
    EXPECT_EQ(game.MaxDuosRankUpRewards.GetMaxDuosRewardsForRank(2), 4);
    // A rank that is not listed gets 10, while an unlisted percentile below gets 0.
    EXPECT_EQ(game.MaxDuosRankUpRewards.GetMaxDuosRewardsForRank(3), 10);
    EXPECT_EQ(game.TrophiesForFinishTimePercentile(90), 3);
    EXPECT_EQ(game.TrophiesForFinishTimePercentile(80), 0);
    // Writing the configuration out and reading it back must lose nothing.
    EXPECT_EQ(ReadJson<GameConfig>(game.ToString(), "its text").ToString(), game.ToString());
}

TEST(ProgressionTables, AnimalLevelsOutsideTheTableNeedNothing) {
    const StoreConfig store{.animals = {}, .animalUpgradeConfig = {{10, 20, 40}}};
    // Level 1 needs 10 for the next step and 10 + 20 + 40 = 70 for all of them. Level 3 still
    // needs the 40, and from level 4 on nothing is left.
    for (const auto& [level, next, all] : {std::tuple{0, 0, 0}, {1, 10, 70}, {3, 40, 40}, {4, 0, 0}}) {
        EXPECT_EQ(store.GetExperienceNeededToLevelToNextLevel(level), next);
        EXPECT_EQ(store.GetExperienceNeededForMaxLevelForAnimalLevel(level), all);
    }
}

TEST(ProgressionTables, TheSeasonPassOpensWithItsStepOfTheRoad) {
    const RunnersRoadConfig road{{{"first", false}, {"pass", true}}};
    const std::string steps[] = {"first", "pass"};
    EXPECT_FALSE(road.HasUnlockedRunnerPassProgression(std::span(steps).first(1)));
    EXPECT_TRUE(road.HasUnlockedRunnerPassProgression(steps));
    // A road without a step that opens the pass must not lock it for good.
    EXPECT_TRUE(RunnersRoadConfig().HasUnlockedRunnerPassProgression({}));
}

}  // namespace
}  // namespace Vantrell::Qelm
