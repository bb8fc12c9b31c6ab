// What a race has earned. The race server's statistics name the player's new values; here they enter the model, and
// become the figures with which the results tell how each came about.
// Of a list of rewards, one source has the amount of its first entry, and a total is the sum of all entries.
#pragma once

#include <optional>
#include <string>

#include "model/items/item_counts.h"

namespace Vantrell::Game {

// A figure that the server hasn't named is 0.
struct ProgressionStats {
    static ProgressionStats Create();  // made-up figures for a race without a server
    std::string ToString() const;      // for the log

    struct LevelProgression {
        int LevelTotal = 0, LevelDelta = 0;
        int XpBefore = 0, XpTotal = 0;  // each within its level
        int XpDelta = 0;
    };
    struct TrophyProgression {
        int BestTime = 0, Finished = 0, Placement = 0, TotalTrophiesEarned = 0;
        ItemCounts RankUpRewards;
        bool FirstTimeEliteRankUp = false;
    };
    struct PercentileInfo {
        bool IsInvalid() const { return AverageMillis == 0 && Top1PercentileMillis == 0 && Top10PercentileMillis == 0; }
        int AverageMillis = 0, Top1PercentileMillis = 0, Top10PercentileMillis = 0;
    };
    struct AnimalExperienceStateProgression {
        int XpDelta = 0, XpTotal = 0, XpDoublerDelta = 0, XpDoublerTotal = 0;
    };
    struct BonusAnimalExperienceRewards {
        int GetDelta() const { return Placement; }
        int Placement = 0;  // the part of the gain that is for the place
    };
    struct ElitesPointsProgression {
        int ElitesPointsFromPlacement = 0, ElitesPointsFromPercentile = 0, ElitesPointsFromFinishRace = 0;
        int TotalElitesPointsEarned = 0;
    };
    struct BonusProgression {
        int GetDelta() const;  // all paw tokens; what doublers added is part of each source's
        int BestTimeTokens = 0, LevelUpTokens = 0, AnimalRankUpTokens = 0, PlacementTokens = 0;
        int TeamRankUpTokens = 0, EventDoublePawTokens = 0, QuestTokens = 0, DoublersConsumed = 0;
    };
    struct MedalProgression {
        int PlacementMedals = 0, BestTimeMedals = 0, FinishedMedals = 0, TotalMedalsEarned = 0, PreviousMedals = 0;
        int Rank = 0, RankDiff = 0;
        ItemCounts RankUpRewards;
        int RankUpRewardsLeft = 0;
    };

    LevelProgression Level;
    TrophyProgression Trophies;
    PercentileInfo Percentiles;
    AnimalExperienceStateProgression AnimalExperienceState;
    BonusAnimalExperienceRewards BonusAnimalExperience;
    ElitesPointsProgression ElitesPoints;
    BonusProgression Bonus;
    std::optional<MedalProgression> Medals;  // with the statistics of a team only
};

// Applies the statistics that GameSessionData holds, the player's and then the team's.
ProgressionStats ApplyRaceRewards();

// Does so once for each race, and keeps the figures there. Some statistics are what a race adds, so this comes before a
// login replaces the player's values with new ones, which contain the race.
void SettleRace();

}  // namespace Vantrell::Game
