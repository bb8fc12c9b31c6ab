/*
 * Builds the message that tells one finisher what the race was worth. CreatePlayerStats looks up
 * the rewards for the place and then, if the player's earlier progress is known, has AddTotals
 * work out the new totals from it. Lastly it adds the finish times of the map. Nothing is stored
 * here: the progress passed in is read and not changed.
 */
#include "standin/race/race_statistics.h"

#include "simulation/config/progression/progression_tables.h"

namespace Vantrell::StandIn {

namespace {

using Qelm::Network::GameServer::PostGamePlayerStatsMessage;

void AddTotals(PostGamePlayerStatsMessage& stats, const PlayerProgress& before, int experience, int animalExperience,
               const Qelm::AwardConfig& awards) {
    // Experience counts from the start of the current level, so each level gained takes its price
    // off what is left. At level 3 with 80, a gain of 150 and prices of 100 and 120 leave 230,
    // then 130, then 10 at level 5. At MaxAccountLevel the loop ends and the rest is kept.
    int level = before.Level, left = before.Experience + experience;
    for (; level < awards.MaxAccountLevel && left >= awards.experienceConfig.GetXpRequiredToLevel(level); ++level) {
        left -= awards.experienceConfig.GetXpRequiredToLevel(level);
    }
    stats.mutable_playerlevelpatch()->set_leveldiff(level - before.Level);
    stats.mutable_playerlevelpatch()->set_levelproduct(level);
    stats.mutable_playerexperiencepatch()->set_experiencediff(experience);
    stats.mutable_playerexperiencepatch()->set_experienceproduct(left);

    auto& animal = *stats.mutable_animalexperiencestate();
    animal.set_experiencediff(animalExperience);
    animal.set_experienceproduct(before.AnimalExperience + animalExperience);
    animal.set_experiencedoublerproduct(before.AnimalExperienceDoublers);
}

}  // namespace

PostGamePlayerStatsMessage CreatePlayerStats(const MatchFile::Player& player, int place, int mapId,
                                             const Rewards& rewards, const Qelm::QelmConfig& config) {
    const auto forPlace = [&](const Rewards::ByPlace& table) {
        // A place outside the table takes the nearest entry: of three entries, place 5 reads index
        // 2 and place 0 reads index 0.
        return table[std::clamp<int>(place, 1, table.size()) - 1];
    };

    // A reward that names no source is for the place on the podium.
    PostGamePlayerStatsMessage stats;
    stats.set_playerid(player.Id);
    stats.set_podiumposition(place);
    stats.add_trophiesrewards()->set_trophies(forPlace(rewards.Trophies));
    stats.add_pawtokenrewards()->set_total(forPlace(rewards.PawTokens));
    stats.add_animalexperiencerewards()->set_total(forPlace(rewards.AnimalExperience));
    if (player.Progress) {
        AddTotals(stats, *player.Progress, rewards.PlayerExperience, forPlace(rewards.AnimalExperience),
                  *config.AwardConfig);
    }
    // Without times for the map the list stays empty. Otherwise time i belongs to percentile i.
    if (const auto times = rewards.FinishTimes.find(mapId); times != rewards.FinishTimes.end()) {
        for (size_t i = 0; i < Rewards::Percentiles.size(); ++i) {
            auto& entry = *stats.add_finishtimepercentiles();
            entry.set_percentile(Rewards::Percentiles[i]);
            entry.set_timeinmillis(times->second[i]);
        }
    }
    return stats;
}

}  // namespace Vantrell::StandIn
