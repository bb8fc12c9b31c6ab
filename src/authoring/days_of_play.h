// Plays the first days of a new player through the tables of the economy, to see how quickly levels rise, whether coins
// run dry, and how often there is something new. The player comes on the first day of a season, and takes what is left
// of it on the first evening of the next. Nothing is random: places follow each other as the habits say.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Vantrell::Authoring {

struct PlayerHabits {
    std::string_view name;
    int racesADay;
    int daysAWeek;
    int videosADay;                  // of those that bring a reward
    std::span<const int> places;     // in which the races end, from the first again after the last
    std::optional<int> elitesPlace;  // of who races there once a week: on the board, counted from 0
};
extern const PlayerHabits ordinaryPlayer;
extern const PlayerHabits eagerPlayer;
extern const PlayerHabits faithfulPlayer;

struct PlayedDay {
    int day = 0;  // from 1 on
    int accountLevel = 0;
    int bestAnimalLevel = 0;
    int trophies = 0;  // of the best animal
    int season = 0, seasonTier = 0;
    int coins = 0, gems = 0, sparks = 0;    // left in the evening
    int coinsEarned = 0;                    // so far
    int coinsWanted = 0, sparksWanted = 0;  // the price of all that is still missing; more than that lies idle
    int animals = 0, powerups = 0, looks = 0;
    int goals = 0;  // reached: levels, steps of the road, quests, tiers, and things that were saved up for
    std::vector<std::string> news;  // what came on this day
};

// Only those on which the player plays. Config holds the tables. Throws when a change of seasons loses a reward or pays
// one twice, and when something is for sale shortly before it comes free.
std::vector<PlayedDay> PlayFirstDays(const PlayerHabits& habits, int days);

}  // namespace Vantrell::Authoring
