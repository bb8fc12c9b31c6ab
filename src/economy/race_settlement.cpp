/*
 * Turns the outcome of a race into changes of an account or a team, and into the statistics that
 * report them. If a team takes part, SettleTeam has to run first, as SettleRace pays the player's
 * team rank-ups from its result. A Settlement serves one race: Pay runs the steps in a fixed
 * order, and they pass intermediate results on in _gains and _stats. The ForfeitRace functions
 * book a race that was left, as a loss and without statistics.
 */
#include "economy/race_settlement.h"

#include "economy/calendar.h"
#include "economy/claims.h"
#include "economy/quests.h"
#include "economy/season_pass.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/items/item_kinds.h"
#include "simulation/config/progression/progression_tables.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game::Economy {

namespace {

namespace Wire = Qelm::Network::GameServer;
using Qelm::GameMode;
using RankCategory = Qelm::GameConfig::RankCategory;
using Source = Wire::PostGameRewardSource;

const Qelm::GameConfig& Tables() { return *Config::QelmConfig().GameConfig; }

// The best one that the time reaches; 0 for none.
int PercentileOf(const RaceOutcome& race) {
    // The map runs from the lowest percentile up, so the first time that is met is the best. With
    // 10 at 60'000 and 50 at 70'000, a race of 65'000 gives 50.
    for (const auto& [percentile, time] : race.FinishTimes) {
        if (race.Milliseconds <= time) return percentile;
    }
    return 0;
}

// Trophies, medals and Elites points all come from these three sources. Tells their sum.
template <class Reward>
int ListRewards(google::protobuf::RepeatedPtrField<Reward>& list, void (Reward::*setAmount)(int), int forPlace,
                int forTime, int forFinishing) {
    const std::pair<Source, int> parts[] = {{Wire::PLAYER_PODIUM_PLACEMENT, forPlace},
                                            {Wire::PLAYER_FINISH_TIME_PERCENTILE, forTime},
                                            {Wire::PLAYER_COMPLETING_RACE, forFinishing}};
    for (const auto& [source, amount] : parts) {
        // The placement is listed even when it is 0, the other two sources only when they bring
        // something. The sum is the same either way.
        if (amount == 0 && source != Wire::PLAYER_PODIUM_PLACEMENT) continue;
        Reward& reward = *list.Add();
        reward.set_source(source);
        (reward.*setAmount)(amount);
    }
    return forPlace + forTime + forFinishing;
}

class Settlement {
public:
    Settlement(Account& account, const RaceOutcome& race, const Rules& rules)
        : _account(account), _race(race), _rules(rules) {}

    PlayerStats Pay(const TeamStats* team) {
        _stats.set_playerid(_account.Id);
        _stats.set_podiumposition(_race.Place);
        for (const auto& [percentile, time] : _race.FinishTimes) {
            auto& entry = *_stats.add_finishtimepercentiles();
            entry.set_percentile(percentile);
            entry.set_timeinmillis(time);
        }
        // Custom races pay nothing, but still return the times and the place set above. The check
        // for the animal also protects the steps below, which fetch it with at().
        if (_race.Mode == GameMode::CustomGame || !_account.Animals.contains(_race.AnimalId)) return _stats;

        AddTo(_account.GamesPlayed[_race.Mode], 1);
        // Alone, the first two places do not count as lost. In duos the result of the team
        // decides, whatever the place of the runner.
        const bool hasLost = _race.Mode == GameMode::TwoVsTwo ? !_race.HasWon : _race.Place > 2;
        _account.LostInARow = hasLost ? _account.LostInARow + 1 : 0;
        // Elites races leave trophies alone, so _gains.Trophies stays 0 for the quests.
        _race.Mode == GameMode::Elites ? PayElitesPoints() : PayTrophies();
        if (team) PayTeamRankUps(*team);
        PayExperience();
        PayAnimalExperience();
        // Last, because it builds on the steps before it: the level gain in _stats, and the
        // trophies and medals that quests count.
        if (const BattlePass* pass = ActivePass(); pass && HasUnlockedPass(_account)) PayPawTokens(*pass);
        return _stats;
    }

private:
    void PayTrophies() {
        Qelm::AnimalState& animal = _account.Animals.at(_race.AnimalId);
        // Both are read before anything changes, as the limits and the rank difference are
        // measured from them.
        const int held = animal.trophies, rankBefore = animal.rank;
        const int forTime = Tables().TrophiesForFinishTimePercentile(PercentileOf(_race));
        const int forFinishing = Tables().trophiesForCompletingTheRace;
        const int forPlace = _race.Mode == GameMode::TwoVsTwo
                                 ? Tables().TrophiesForDuosPlacement({_race.Place, _race.PlaceOfMate}, held)
                                 : Tables().TrophiesForPlacement(_race.Mode, _race.Place, held);
        // The client adds what is listed, so the list itself has to respect both ends of the ladder.
        const int change =
            std::clamp(forPlace + forTime + forFinishing, -held, std::max(0, Tables().MaxProgressionPerAnimal - held));
        // The placement takes up what the limits cut off, so the three entries still add up to the
        // change. With 3 held and parts of -8, 1 and 1, the change is -3 instead of -6, and the
        // placement is listed as -5.
        _gains.Trophies = ListRewards(*_stats.mutable_trophiesrewards(), &Wire::TrophiesReward::set_trophies,
                                      change - forTime - forFinishing, forTime, forFinishing);
        _account.SetTrophies(animal, held + change);

        ItemCounts rewards;
        // Goes up one rank at a time, so that a jump over several ranks collects the reward of
        // each. Fewer trophies do not lower the rank in this loop.
        while (animal.rank < Tables().GetRankFromTrophies(animal.trophies)) {
            AddRankUp(rewards, ++animal.rank, RankCategory::Animal);
        }
        auto& patch = *_stats.mutable_animalrankpatch();
        patch.set_animalid(animal.id);
        patch.set_rankdiff(animal.rank - rankBefore);
        patch.set_rankproduct(animal.rank);
        PayItems(Wire::PLAYER_ANIMAL_RANK_UP, rewards);
    }

    void PayElitesPoints() {
        const int points =
            ListRewards(*_stats.mutable_elitespointsrewards(), &Wire::ElitesPointsReward::set_elitespoints,
                        Tables().ElitesPointsForPlacement(_race.Place),
                        Tables().ElitesPointsForFinishTimePercentile(PercentileOf(_race)),
                        Tables().elitesPointsForCompletingTheRace);
        AddTo(_account.Elites.ElitesPoints, points);
        // The best is kept apart from the current points and cannot fall here.
        _account.Bests.ElitesPoints = std::max(_account.Bests.ElitesPoints, _account.Elites.ElitesPoints);
    }

    // Each new team climbs the ranks again, so each rank pays a player only so often.
    void PayTeamRankUps(const TeamStats& team) {
        _gains.Medals = team.medalspatch().medalsdiff();
        _gains.MedalsHeld = team.medalspatch().medalsproduct();
        _account.Bests.Medals = std::max(_account.Bests.Medals, _gains.MedalsHeld);

        ItemCounts rewards;
        const int reached = team.teamrankpatch().rankproduct();
        // Runs over the newly gained ranks: reaching 7 with a difference of 2 pays for 6 and 7.
        // Without a gain the loop does not run.
        for (int rank = reached - team.teamrankpatch().rankdiff() + 1; rank <= reached; ++rank) {
            const int most = Tables().MaxDuosRankUpRewards.GetMaxDuosRewardsForRank(rank);
            // Counted in the account, not in the team, so the limit also holds across teams.
            int& paid = _account.TeamRankUpsPaid[rank];
            if (paid < most) {
                ++paid;
                AddRankUp(rewards, rank, RankCategory::Team);
            }
            // Overwritten by each rank, so what remains is the number left for the highest one
            // reached.
            _stats.set_duosrankuprewardsleft(most - paid);
        }
        PayItems(Wire::TEAM_RANK_UP, rewards);
    }

    // The client reads one entry for each source, so several ranks share theirs.
    static void AddRankUp(ItemCounts& rewards, int rank, RankCategory category) {
        const auto* rankUp = Tables().TryGetRankUpReward(rank, category);
        if (!rankUp) return;
        for (const auto& [id, count] : rankUp->Reward) rewards[id] += count;
    }

    void PayItems(Source source, const ItemCounts& items) {
        // No entry at all for a source that has brought nothing.
        if (items.empty()) return;
        _account.Grant(items);
        auto& reward = *_stats.add_itemsrewards();
        reward.set_source(source);
        for (const auto& [id, count] : items) {
            auto& item = *reward.add_items();
            item.set_itemid(id);
            item.set_amount(count);
        }
    }

    void PayExperience() {
        const AwardConfiguration& awards = Config::Awards();
        const int gained = Tables().GetExperienceForPlacement(_race.Mode, _race.Place), levelBefore = _account.Level;
        AddTo(_account.Experience, gained);
        while (_account.Level < awards.MaxAccountLevel &&
               _account.Experience >= awards.GetXpRequiredToLevel(_account.Level)) {
            // Experience counts within the current level, so what a level costs is taken off on
            // leaving it. If level 4 needs 100 and level 5 needs 150, holding 270 at level 4 ends
            // at level 6 with 20.
            _account.Experience -= awards.GetXpRequiredToLevel(_account.Level++);
        }
        _stats.mutable_playerlevelpatch()->set_leveldiff(_account.Level - levelBefore);
        _stats.mutable_playerlevelpatch()->set_levelproduct(_account.Level);
        // The difference is what the race gave, while the product is what is left after level-ups.
        // The product can therefore be lower than before the race.
        _stats.mutable_playerexperiencepatch()->set_experiencediff(gained);
        _stats.mutable_playerexperiencepatch()->set_experienceproduct(_account.Experience);
    }

    // Each doubler doubles one point or token. Tells how many were used.
    int UseDoublers(int doublerId, int amount) {
        // Limited by both sides: 30 earned with 12 doublers uses 12 and makes 42 in total, 12
        // earned with 30 doublers leaves 18.
        const int used = std::min(amount, _account.Count(doublerId));
        _account.Inventory[doublerId] -= used;
        return used;
    }

    void PayAnimalExperience() {
        const int item = ItemKinds::GetAnimalExperienceProductId(_race.AnimalId);
        const int earned = Tables().GetAnimalExperienceForPlacement(_race.Mode, _race.Place);
        const bool isGrown = GameConfiguration::AnimalIsMaxLevel(_account.Animals.at(_race.AnimalId).level);
        // A fully grown animal still gets its experience, but no doublers are spent on it.
        const int doubled = isGrown ? 0 : UseDoublers(Items::AnimalExperienceDoubler, earned);
        _account.Grant(item, earned + doubled);

        auto& reward = *_stats.add_animalexperiencerewards();
        reward.set_fromdoubler(doubled);
        reward.set_total(earned + doubled);
        auto& state = *_stats.mutable_animalexperiencestate();
        state.set_experiencediff(earned + doubled);
        // Read after the grant and after the doublers were used, so both products show the new
        // state.
        state.set_experienceproduct(_account.Count(item));
        state.set_experiencedoublerdiff(-doubled);
        state.set_experiencedoublerproduct(_account.Count(Items::AnimalExperienceDoubler));
    }

    void PayPawTokens(const BattlePass& pass) {
        // Tokens that have come in by waiting must be in the buffer before the race draws on it.
        RefillPawTokens(_account);
        const int fromBuffer =
            std::min(Tables().GetPawTokensForPlacement(_race.Mode, _race.Place), _account.PawTokenBuffer);
        _account.PawTokenBuffer -= fromBuffer;
        // Doublers apply to what the buffer really gave, not to what the placement was worth.
        const int doubled = UseDoublers(Items::PawTokenDoubler, fromBuffer);
        auto& forPlace = *_stats.add_pawtokenrewards();
        forPlace.set_frombuffer(fromBuffer);
        forPlace.set_fromdoubler(doubled);
        forPlace.set_total(fromBuffer + doubled);

        int total = forPlace.total();
        // These come on top, without drawing on the buffer or on doublers. With 20 from the buffer
        // and 5 doublers the placement gives 25, and a doubled weekend adds another 20.
        // AdvanceQuests writes progress and patches as it is evaluated, so it must be called once
        // for a race.
        const std::pair<Source, int> extras[] = {
            {Wire::EVENT, ArePawTokensDoubled(_rules) ? fromBuffer : 0},
            {Wire::PLAYER_LEVEL_UP, _stats.playerlevelpatch().leveldiff() * Tables().PawTokensOnLevelUp},
            {Wire::PLAYER_QUEST_COMPLETED,
             AdvanceQuests(_account, pass, _race, _gains, _stats) * pass.progressPerQuest}};
        for (const auto& [source, tokens] : extras) {
            if (tokens == 0) continue;
            auto& reward = *_stats.add_pawtokenrewards();
            reward.set_source(source);
            reward.set_total(tokens);
            total += tokens;
        }
        _account.Grant(Items::PawTokens, total);

        auto& patch = *_stats.mutable_battlepasspatch();
        patch.set_battlepassid(pass.id);
        patch.set_progressiondiff(total);
        patch.set_progressionproduct(_account.Passes[pass.id].Progress);
        auto& state = *_stats.mutable_pawtokenstate();
        state.set_buffer(_account.PawTokenBuffer);
        state.set_doubler(_account.Count(Items::PawTokenDoubler));
        state.set_timer(_account.PawTokensRefilledAt);
        state.set_tokens(patch.progressionproduct());
    }

    Account& _account;
    const RaceOutcome& _race;
    const Rules& _rules;
    RaceGains _gains;
    PlayerStats _stats;
};

}  // namespace

TeamStats SettleTeam(TeamStanding& team, const RaceOutcome& race) {
    // A copy, because medals and rank are reported as differences from the standing before the
    // race.
    const TeamStanding before = team;
    TeamStats stats;
    const int medals =
        ListRewards(*stats.mutable_medalrewards(), &Wire::MedalReward::set_medals,
                    Tables().MedalsForPlacement(race.Mode, {race.Place, race.PlaceOfMate}, team.Medals, false),
                    Tables().MedalsForFinishTimePercentile(PercentileOf(race)), Tables().medalsForCompletingTheRace);
    team.SetMedals(team.Medals + medals);
    ++(race.HasWon ? team.Wins : team.Losses);

    stats.set_podiumposition(race.HasWon ? 1 : 2);
    // Measured on the standing itself, so the difference is what the team's medals really changed
    // by.
    stats.mutable_medalspatch()->set_medalsdiff(team.Medals - before.Medals);
    stats.mutable_medalspatch()->set_medalsproduct(team.Medals);
    stats.mutable_teamrankpatch()->set_rankdiff(team.Rank - before.Rank);
    stats.mutable_teamrankpatch()->set_rankproduct(team.Rank);
    return stats;
}

PlayerStats SettleRace(Account& account, const RaceOutcome& race, const Rules& rules, const TeamStats* team) {
    return Settlement(account, race, rules).Pay(team);
}

void ForfeitRace(Account& account, GameMode mode, int animalId) {
    // The same exceptions as in Pay, so a forfeit books nothing where a finished race would pay
    // nothing.
    if (mode == GameMode::CustomGame || !account.Animals.contains(animalId)) return;
    AddTo(account.GamesPlayed[mode], 1);
    AddTo(account.LostInARow, 1);
    Qelm::AnimalState& animal = account.Animals.at(animalId);
    // The amount is added, so a penalty has to come as a negative number.
    account.SetTrophies(animal, animal.trophies + GameConfiguration::GetDisconnectionTrophies(mode, animal.trophies));
}

void ForfeitRace(TeamStanding& team) {
    // Valued as third and fourth place, the two lowest of a duos race with two teams, and with the
    // last argument true where SettleTeam passes false.
    team.SetMedals(team.Medals + Tables().MedalsForPlacement(GameMode::TwoVsTwo, {3, 4}, team.Medals, true));
    ++team.Losses;
}

}  // namespace Vantrell::Game::Economy
