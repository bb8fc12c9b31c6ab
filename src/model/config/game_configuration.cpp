/*
 * Answers questions about ranks, trophies and rewards from the current configuration. The static
 * methods ask Config::Game at each call, so they follow a reload, and for the same reason no Init
 * may call them. What the configuration doesn't list gives a fallback such as 0, -1, null or the
 * caller's default, not an exception.
 */
#include "model/config/game_configuration.h"

#include <algorithm>

#include "model/account/experiments.h"
#include "model/storage.h"

namespace Vantrell::Game {

using Qelm::GameMode;

namespace {

// The pointer leads into the current set, so it must not be kept across a reload.
const Rank* FindRank(auto&& fits) {
    const std::vector<Rank>& ranks = Config::Game().Ranks;
    const auto rank = std::find_if(ranks.begin(), ranks.end(), fits);
    return rank == ranks.end() ? nullptr : &*rank;
}

}  // namespace

int RankRewardDictionary::GetLastPlaceValue(int ranking) const {
    const std::vector<int>* changes = Qelm::GameConfig::FindBracket(*this, ranking);
    // The last change in a bracket belongs to the last place, and a gain is cut to 0: {30, 10, -8}
    // gives -8, {30, 10, 2} gives 0.
    return changes && !changes->empty() ? std::min(changes->back(), 0) : 0;
}

const RankRewardDictionary* RankRewards::GetGameModeRewardDictionary(GameMode gameMode) const {
    return gameMode == GameMode::QuickPlay ? &QuickPlay : gameMode == GameMode::TwoVsTwo ? &TwoVsTwo : nullptr;
}

int GameConfiguration::GetRankFromTrophies(int trophies) {
    return Qelm::GameConfig::FindRank(Config::Game().Ranks, trophies);
}

int GameConfiguration::GetTrophiesRequiredForRank(int rank) {
    const Rank* found = FindRank([&](const Rank& other) { return other.Id == rank; });
    return found ? found->TrophiesRequired : 0;
}

int GameConfiguration::GetTrophiesRequiredToRankUp(int currentRank) {
    const std::vector<Rank>& ranks = Config::Game().Ranks;
    if (currentRank <= 1) return ranks.size() < 2 ? 0 : ranks[1].TrophiesRequired;
    // Runs from the last rank down to index 1, so next - 1 stays in range. With ids 1, 2, 3 that
    // require 0, 100, 250 trophies, rank 2 gives 250 - 100 = 150, and rank 3 has no successor and
    // gives -1.
    for (size_t next = ranks.size(); next-- > 1;) {
        if (ranks[next].Id - 1 == currentRank) return ranks[next].TrophiesRequired - ranks[next - 1].TrophiesRequired;
    }
    return -1;
}

bool GameConfiguration::IsFinalTrophyRank(int rank) {
    const std::vector<Rank>& ranks = Config::Game().Ranks;
    // Goes by the place in the list, while GetMaxRank compares the ids in whatever order they
    // stand.
    return !ranks.empty() && ranks.back().Id == rank;
}

int GameConfiguration::GetMaxRank() {
    int highest = 0;
    for (const Rank& rank : Config::Game().Ranks) highest = std::max(highest, rank.Id);
    return highest;
}

const Rank* GameConfiguration::GetEliteRank() {
    return FindRank([](const Rank& rank) { return rank.Name == ELITE_RANK_NAME; });
}

bool GameConfiguration::IsEliteRank(int rank) {
    const Rank* elite = GetEliteRank();
    // Ranks above the elite one count too. Without a rank of that name, none is elite.
    return elite && rank >= elite->Id;
}

int GameConfiguration::GetDisconnectionTrophies(GameMode gameMode, int currentTrophiesMedals) {
    // TwoVsTwo is looked up by medals and other modes by trophies, so the caller must pass the
    // matching number. A mode without brackets costs 0.
    const RankRewards& rewards = gameMode == GameMode::TwoVsTwo ? Config::Game().Medals : Config::Game().Trophies;
    const RankRewardDictionary* brackets = rewards.GetGameModeRewardDictionary(gameMode);
    return brackets ? brackets->GetLastPlaceValue(currentTrophiesMedals) : 0;
}

int GameConfiguration::GetMaxTeamRankUpRewards(int rank, int defaultValue) {
    const OrderedMap<int, int>& most = Config::Game().MaxDuosRankUpRewards;
    return most.contains(rank) ? most.at(rank) : defaultValue;
}

std::span<const int> GameConfiguration::GetElitesPointsForPlacementList() {
    const auto& points = Config::Game().ElitesPoints;
    return points.contains("elites") ? points.at("elites") : std::span<const int>();
}

int GameConfiguration::GetElitesPointsForPlacement(int placement) {
    const std::span<const int> points = GetElitesPointsForPlacementList();
    // Places count from 1: with {10, 6, 3}, place 1 gives 10 and place 3 gives 3, while 0 and 4
    // give 0. An absent list is an empty span, so every place gives 0.
    return placement >= 1 && placement <= std::ssize(points) ? points[placement - 1] : 0;
}

int GameConfiguration::GetMaxSimulationFramesAhead() {
    const ExperimentDTO* experiment = Storage::Abba->TryGetExperiment(Experiments::MaxSimulationFramesAhead);
    // The experiment's value wins. The constant stands in when there is no experiment or its group
    // has no readable "value".
    return experiment ? experiment->Group.TryRead<int>("value").value_or(MaxSimulationFramesAhead)
                      : MaxSimulationFramesAhead;
}

}  // namespace Vantrell::Game
