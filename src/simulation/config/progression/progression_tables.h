// What a finished race is worth, and the ladders that this climbs: trophies, medals, experience, ranks. No frame
// depends on these tables. The model reads the same three files with records of its own, for what the menus need.
// Places count from 1. A place or a number of trophies that a table lacks throws std::out_of_range.
#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "foundation/collections/ordered_map.h"
#include "simulation/config/game_mode.h"
#include "simulation/config/progression/experience_config.h"

namespace Vantrell::Qelm {

struct MaxRankRewardsDictionary : OrderedMap<int, int> {
    int GetMaxDuosRewardsForRank(int rank) const { return contains(rank) ? at(rank) : 10; }
};

struct GameConfig {
    using Placements = std::array<int, 2>;  // of a team's runners, in either order
    // For who holds up to so many trophies or medals, ascending: the amount for each place or pair of places.
    using Brackets = OrderedMap<int, std::vector<int>>;
    template <class Table>
    using ByMode = OrderedMap<std::string, Table>;  // "quickplay", "elites", "2v2"
    enum class RankCategory { Animal, Team };

    struct Rank {
        int Id = 0;
        std::string Name;
        int TrophiesRequired = 0;
        static constexpr auto Fields() {
            return FieldList(Field<&Rank::Id>(), Field<&Rank::Name>(), Field<&Rank::TrophiesRequired>());
        }
    };
    struct RankUpReward {
        int Id = 0;                   // the rank
        OrderedMap<int, int> Reward;  // item id and count
        static constexpr auto Fields() { return FieldList(Field<&RankUpReward::Id>(), Field<&RankUpReward::Reward>()); }
    };
    struct ForcedBotGamesConfig {
        int LossesRequired = 0;
        int QualifyMinTrophies = 0;
        int QualifyMaxTrophies = 0;
        static constexpr auto Fields() {
            using Self = ForcedBotGamesConfig;
            return FieldList(Field<&Self::LossesRequired>(), Field<&Self::QualifyMinTrophies>(),
                             Field<&Self::QualifyMaxTrophies>());
        }
    };

    // The columns of the "2v2" brackets.
    static constexpr std::array<Placements, 6> DuosPlacementCombos{{{1, 2}, {1, 3}, {2, 3}, {1, 4}, {2, 4}, {3, 4}}};

    // The last rank that so many trophies or medals reach, and the first one if none.
    static int FindRank(std::span<const Rank> ranks, int count);
    // The amounts for who holds so many: beyond the last bracket, those of the last one. Null when there are no
    // brackets.
    static const std::vector<int>* FindBracket(const Brackets& brackets, int held);

    std::string FindFault() const;  // the field and what is wrong with it; empty when the brackets are sound

    // Each gives 0 for a mode that has no such reward.
    int TrophiesForPlacement(GameMode mode, int placement, int currentTrophies) const;
    int TrophiesForDuosPlacement(Placements placements, int currentTrophies) const;
    // A team that has left loses at least one medal, if it has one.
    int MedalsForPlacement(GameMode mode, Placements placements, int currentMedals, bool bothDisconnected) const;
    int GetExperienceForPlacement(GameMode mode, int placement) const;
    int GetAnimalExperienceForPlacement(GameMode mode, int placement) const;
    int GetPawTokensForPlacement(GameMode mode, int placement) const;
    int ElitesPointsForPlacement(int placement) const;

    int TrophiesForFinishTimePercentile(int percentile) const;
    int MedalsForFinishTimePercentile(int percentile) const;
    int ElitesPointsForFinishTimePercentile(int percentile) const;

    int GetRankFromTrophies(int count) const { return FindRank(Ranks, count); }
    int GetRankFromMedals(int count) const { return GetRankFromTrophies(count); }
    const RankUpReward* TryGetRankUpReward(int rank, RankCategory category) const;  // null when it gives nothing

    std::string ToString() const;

    int MaxAnimalLevel = 0;
    int MaxProgressionPerAnimal = 0;
    int MaxProgressionPerAnimalAfterReset = 0;
    MaxRankRewardsDictionary MaxDuosRankUpRewards;
    int PawTokensOnLevelUp = 0;
    int PawTokensBufferCap = 0;
    int PawTokensBufferBumpIntervalInMin = 0;
    int PawTokensBufferBumpValue = 0;
    int trophiesForCompletingTheRace = 0;
    int medalsForCompletingTheRace = 0;
    int elitesPointsForCompletingTheRace = 0;
    OrderedMap<int, int> trophiesForFinishTimePercentiles;
    OrderedMap<int, int> medalsForFinishTimePercentiles;
    OrderedMap<int, int> elitesPointsForFinishTimePercentiles;
    std::vector<Rank> Ranks;  // ascending
    std::vector<RankUpReward> RankUpRewards;
    std::vector<RankUpReward> RankUpRewardTeams;
    ByMode<Brackets> Trophies;
    ByMode<Brackets> Medals;
    ByMode<std::vector<int>> ElitesPoints;
    ByMode<std::vector<int>> Experience;
    ByMode<std::vector<int>> PawTokens;
    ByMode<std::vector<int>> AnimalExperience;
    int BotGamesBeforeHumans = 0;
    std::vector<ForcedBotGamesConfig> ForcedBotGamesConfigs;

    static constexpr auto Fields() {
        using Self = GameConfig;
        return FieldList(
            Field<&Self::MaxAnimalLevel>(), Field<&Self::MaxProgressionPerAnimal>(),
            Field<&Self::MaxProgressionPerAnimalAfterReset>(), Field<&Self::MaxDuosRankUpRewards>(),
            Field<&Self::PawTokensOnLevelUp>(), Field<&Self::PawTokensBufferCap>(),
            Field<&Self::PawTokensBufferBumpIntervalInMin>(), Field<&Self::PawTokensBufferBumpValue>(),
            Field<&Self::trophiesForCompletingTheRace>(), Field<&Self::medalsForCompletingTheRace>(),
            Field<&Self::elitesPointsForCompletingTheRace>(), Field<&Self::trophiesForFinishTimePercentiles>(),
            Field<&Self::medalsForFinishTimePercentiles>(), Field<&Self::elitesPointsForFinishTimePercentiles>(),
            Field<&Self::Ranks>(), Field<&Self::RankUpRewards>(), Field<&Self::RankUpRewardTeams>(),
            Field<&Self::Trophies>(), Field<&Self::Medals>(), Field<&Self::ElitesPoints>(), Field<&Self::Experience>(),
            Field<&Self::PawTokens>(), Field<&Self::AnimalExperience>(), Field<&Self::BotGamesBeforeHumans>(),
            Field<&Self::ForcedBotGamesConfigs>());
    }
};

struct StoreConfig {
    struct Animal {
        std::string title;
        bool preOwned = false;
        int rarity = 0;
        static constexpr auto Fields() {
            return FieldList(Field<&Animal::title>(), Field<&Animal::preOwned>(), Field<&Animal::rarity>());
        }
    };
    struct AnimalUpgradeConfig {
        std::vector<int> AnimalXPRequirementsPerLevel;  // entry 0: from level 1 to 2
        static constexpr auto Fields() {
            return FieldList(Field<&AnimalUpgradeConfig::AnimalXPRequirementsPerLevel>());
        }
    };

    static constexpr int getPawTokenDoublerId() { return 202; }
    static constexpr int GetAnimalExperienceDoublerId() { return 212; }
    static constexpr int GetGenericAnimalExperienceId() { return 213; }

    // Both give 0 for a level that the table lacks.
    int GetExperienceNeededToLevelToNextLevel(int currentLevel) const;
    int GetExperienceNeededForMaxLevelForAnimalLevel(int level) const;

    std::string ToString() const;

    OrderedMap<std::string, Animal> animals;
    AnimalUpgradeConfig animalUpgradeConfig;

    static constexpr auto Fields() {
        return FieldList(Field<&StoreConfig::animals>(), Field<&StoreConfig::animalUpgradeConfig>());
    }
};

struct RunnersRoadConfig {
    struct RunnersRoadStep {
        std::string id;
        bool unlocksRunnerPass = false;
        static constexpr auto Fields() {
            return FieldList(Field<&RunnersRoadStep::id>(), Field<&RunnersRoadStep::unlocksRunnerPass>());
        }
    };

    // Also when no step has to unlock it.
    bool HasUnlockedRunnerPassProgression(std::span<const std::string> completedSteps) const;

    std::vector<RunnersRoadStep> steps;

    static constexpr auto Fields() { return FieldList(Field<&RunnersRoadConfig::steps>()); }
};

struct AwardConfig {
    int MaxAccountLevel = 0;
    ExperienceConfig experienceConfig;
    RunnersRoadConfig runnersRoad;

    static constexpr auto Fields() {
        return FieldList(Field<&AwardConfig::MaxAccountLevel>(), Field<&AwardConfig::experienceConfig>(),
                         Field<&AwardConfig::runnersRoad>());
    }
};

}  // namespace Vantrell::Qelm
