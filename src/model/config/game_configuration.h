// The rules outside a race that don't change with the shop: levels, ranks, trophies and medals.
// The static questions read the current configuration.
#pragma once

#include <algorithm>
#include <span>
#include <string>
#include <vector>

#include "foundation/collections/ordered_map.h"
#include "foundation/json/fields.h"
#include "model/config/config.h"
#include "model/items/item_counts.h"
#include "simulation/config/game_mode.h"
#include "simulation/config/progression/progression_tables.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

using Rank = Qelm::GameConfig::Rank;

// What a race changes, by finishing place: for who has up to so many trophies or medals.
struct RankRewardDictionary : Qelm::GameConfig::Brackets {
    int GetLastPlaceValue(int ranking) const;  // never a gain
};

struct RankRewards {
    const RankRewardDictionary* GetGameModeRewardDictionary(Qelm::GameMode gameMode) const;  // null for other modes

    RankRewardDictionary QuickPlay;
    RankRewardDictionary TwoVsTwo;

    static constexpr auto Fields() {
        return FieldList(Field("quickplay", &RankRewards::QuickPlay), Field("2v2", &RankRewards::TwoVsTwo));
    }
};

class GameConfiguration : public ConfigFile {
public:
    static constexpr std::string_view ELITE_RANK_NAME = "elite";

    static int GetMaxLevel() { return Config::Game().MaxAnimalLevel; }
    static bool AnimalIsMaxLevel(int level) { return level >= GetMaxLevel(); }
    static Qelm::PowerupLoadout GetDefaultPowerupIds() { return Qelm::AnimalState().powerupLoadout; }
    static int GetAnimalLevelRequirementForSpecialPowerups() {
        return Config::Game().AnimalLevelRequirementForSpecialPowerups;
    }
    static bool ShouldAutoEquipFirstSpecialPowerup() { return Config::Game().AutoEquipFirstSpecialPowerup; }

    // Animals rise by trophies and teams by medals, through the same ranks.
    static int GetRankFromTrophies(int trophies);
    static int GetTrophiesRequiredForRank(int rank);          // in all; 0 for an unknown rank
    static int GetTrophiesRequiredToRankUp(int currentRank);  // from its beginning; -1 for the last rank
    static bool IsFinalTrophyRank(int rank);
    static int GetMedalsRequiredForRank(int rank) { return GetTrophiesRequiredForRank(rank); }
    static int GetMedalsRequiredToRankUp(int currentRank) { return GetTrophiesRequiredToRankUp(currentRank); }
    static bool IsFinalMedalRank(int rank) { return IsFinalTrophyRank(rank); }
    static int GetLevelTrophyMin(int rank) { return GetTrophiesRequiredForRank(std::max(rank, 1)); }
    static int GetLevelTrophyMax(int rank) { return GetTrophiesRequiredToRankUp(rank); }
    static int GetMaxRank();
    static const Rank* GetEliteRank();  // null when there is none
    static bool IsEliteRank(int rank);  // or above it
    static int GetMaxTeamRankUpRewards(int rank, int defaultValue);

    static int GetDisconnectionTrophies(Qelm::GameMode gameMode, int currentTrophiesMedals);  // for leaving a race
    static std::span<const int> GetElitesPointsForPlacementList();
    static int GetElitesPointsForPlacement(int placement);  // 1 is the winner's

    // How far a race may run ahead of its server; an experiment may change it.
    static int GetMaxSimulationFramesAhead();
    static float GetMaxSimulationMsAhead() { return static_cast<float>(GetMaxSimulationFramesAhead()) * 33.333332f; }
    static float GetFauxDeathOWDThreshold() { return EnableFauxDeathOWDThreshold; }

    int MaxAnimalLevel = 0;
    int MaxProgressionPerAnimal = 0;
    int MaxProgressionPerAnimalAfterReset = 0;  // trophies that an animal keeps at a season's end
    int MaxProgressionPerTeamAfterReset = 0;    // medals of a team, likewise
    int PawTokensBufferCap = 0;
    int PawTokensBufferBumpValue = 0;  // paw tokens that come at each interval
    int PawTokensBufferBumpIntervalInMin = 0;
    int AnimalLevelRequirementForSpecialPowerups = 0;
    bool AutoEquipFirstSpecialPowerup = false;
    std::vector<int> CrowdSizeForeGround1;
    std::vector<int> CrowdSizeForeGround2;
    std::vector<int> CrowdSizeBackGroundSmall;
    std::vector<int> CrowdSizeBackGroundBig;
    std::vector<Rank> Ranks;  // ascending
    RankRewards Trophies;
    RankRewards Medals;
    OrderedMap<int, int> MaxDuosRankUpRewards;               // by rank
    OrderedMap<std::string, std::vector<int>> ElitesPoints;  // by finishing place, under the key "elites"

    // No file changes these.
    static constexpr int MaxSimulationFramesAhead = 5;
    static constexpr float EnableFauxDeathOWDThreshold = 100;  // milliseconds one way

    static constexpr auto Fields() {
        return FieldList(
            Field<&GameConfiguration::MaxAnimalLevel>(), Field<&GameConfiguration::MaxProgressionPerAnimal>(),
            Field<&GameConfiguration::MaxProgressionPerAnimalAfterReset>(),
            Field<&GameConfiguration::MaxProgressionPerTeamAfterReset>(),
            Field<&GameConfiguration::PawTokensBufferCap>(), Field<&GameConfiguration::PawTokensBufferBumpValue>(),
            Field<&GameConfiguration::PawTokensBufferBumpIntervalInMin>(),
            Field<&GameConfiguration::AnimalLevelRequirementForSpecialPowerups>(),
            Field<&GameConfiguration::AutoEquipFirstSpecialPowerup>(),
            Field<&GameConfiguration::CrowdSizeForeGround1>(), Field<&GameConfiguration::CrowdSizeForeGround2>(),
            Field<&GameConfiguration::CrowdSizeBackGroundSmall>(), Field<&GameConfiguration::CrowdSizeBackGroundBig>(),
            Field<&GameConfiguration::Ranks>(), Field("trophies", &GameConfiguration::Trophies),
            Field("medals", &GameConfiguration::Medals),
            Field("maxDuosRankUpRewards", &GameConfiguration::MaxDuosRankUpRewards),
            Field("elitesPoints", &GameConfiguration::ElitesPoints));
    }
};

}  // namespace Vantrell::Game
