/*
 * Simulates players of different habits and holds their progress against bounds: how fast levels,
 * tiers and coins grow, how long nothing new comes and how much stays unspent. PlayFirstDays
 * returns the days in order, and LongestTime finds the longest run of them that meets a condition.
 * The bounds depend on the balance of the shipped configuration, so new prices or rewards can
 * break them.
 */
#include "authoring/days_of_play.h"

#include <gtest/gtest.h>

#include "model/config/shipped_configuration.h"

namespace Vantrell::Authoring {

namespace {

// A day that isn't quiet sets the count back to 0: quiet, quiet, news, quiet counts 1, 2, 0, 1 and
// gives 2. An empty list gives 0.
int LongestTime(const std::vector<PlayedDay>& days, bool (*isQuiet)(const PlayedDay& day)) {
    int longest = 0, quiet = 0;
    for (const PlayedDay& day : days) {
        quiet = isQuiet(day) ? quiet + 1 : 0;
        longest = std::max(longest, quiet);
    }
    return longest;
}

TEST(DaysOfPlay, AMonthAlwaysHoldsSomethingNewAndLeavesMoreToCome) {
    const Game::ShippedConfiguration configuration;
    const struct {
        const PlayerHabits& habits;
        int level, highestLevel;  // of the account, after a season
        int tier, highestTier;
        int animals, highestAnimals;
        int powerups, highestPowerups;
        int coins, highestCoins;  // earned
    } cases[] = {
        {ordinaryPlayer, 22, 28, 23, 31, 6, 8, 12, 20, 12000, 20000},
        {eagerPlayer, 38, 46, 35, 35, 9, 11, 19, 25, 26000, 45000},
    };
    for (const auto& bounds : cases) {
        SCOPED_TRACE(bounds.habits.name);
        const auto days = PlayFirstDays(bounds.habits, 28);
        const PlayedDay& last = days.back();
        // Both ends belong to the range, so the eager player's tiers, 35 and 35, demand exactly
        // 35.
        const auto expectWithin = [](int low, int value, int high) {
            EXPECT_LE(low, value);
            EXPECT_LE(value, high);
        };
        expectWithin(bounds.level, last.accountLevel, bounds.highestLevel);
        expectWithin(bounds.tier, last.seasonTier, bounds.highestTier);
        expectWithin(bounds.animals, last.animals, bounds.highestAnimals);
        expectWithin(bounds.powerups, last.powerups, bounds.highestPowerups);
        expectWithin(bounds.coins, last.coinsEarned, bounds.highestCoins);
        EXPECT_LE(LongestTime(days, [](const PlayedDay& day) { return day.news.empty(); }), 3);
        EXPECT_GE(days.front().accountLevel, 5);  // the first evening has to be a good one
    }
}

TEST(DaysOfPlay, SeasonsFollowEachOtherAndKeepGoalsNear) {
    const Game::ShippedConfiguration configuration;
    for (const PlayerHabits* habits : {&ordinaryPlayer, &eagerPlayer}) {
        const auto days = PlayFirstDays(*habits, 120);
        // A season has 28 days, and the last day comes 119 after the first: 119 / 28 is 4 and a
        // rest.
        EXPECT_EQ(days.back().season, days.front().season + 4) << habits->name;
        EXPECT_LE(LongestTime(days, [](const PlayedDay& day) { return day.goals == 0; }), 1) << habits->name;
    }
}

TEST(DaysOfPlay, AYearOfThreeRacesADayLeavesSomethingToWantAndNothingIdle) {
    const Game::ShippedConfiguration configuration;
    const auto days = PlayFirstDays(faithfulPlayer, 365);
    EXPECT_GE(days.back().coinsWanted, 10000);
    for (const PlayedDay& day : days) {
        EXPECT_LE(day.coins, 6000) << day.day;
        EXPECT_LE(day.gems, 500) << day.day;
        // The limit is 500 while there is still something to spend sparks on, and 150 afterwards.
        EXPECT_LE(day.sparks, day.sparksWanted > 0 ? 500 : 150) << day.day;  // some powerups wait for others
        constexpr int daysOfASeason = 28, lastWithItsOwnReward = 29;
        // Picks the last day of each season but the first: 56, 84 and so on up to 364.
        if (day.day % daysOfASeason == 0 && day.day > daysOfASeason) {
            EXPECT_GE(day.seasonTier, lastWithItsOwnReward) << day.day;
        }
    }
}

}  // namespace

}  // namespace Vantrell::Authoring
