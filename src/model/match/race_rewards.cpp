/*
 * Carries the server's statistics of a finished race into the stored model and collects the
 * figures that describe the gains. SettleRace guards the whole, and ApplyRaceRewards runs the
 * steps: quest patches of another season are dropped, then the player's message is applied, then
 * the team's. Many values arrive as new totals and are simply set, but trophies, elites points,
 * quest progress, wins and losses are added to what is stored, so a second run would count them
 * twice. The steps share Storage, and some read there what an earlier step has written, so their
 * order matters.
 */
#include "model/match/race_rewards.h"

#include "foundation/log.h"
#include "foundation/within_int.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/account/progression.h"
#include "model/account/statistics.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/config/game_configuration.h"
#include "model/hooks.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/match/game_session_data.h"
#include "model/match/teams_state.h"
#include "model/season/battle_pass_state.h"
#include "model/season/game_mode_storage.h"
#include "model/storage.h"
#include "model/store/reward_map.h"

namespace Vantrell::Game {

namespace {

namespace Wire = Qelm::Network::GameServer;
using Core::Log::Loggers;
using PlayerStats = Wire::PostGamePlayerStatsMessage;
using TeamStats = Wire::PostGameTeamStatsMessage;
using Source = Wire::PostGameRewardSource;
using enum Wire::PostGameRewardSource;

// How the analytics name each source, by its number.
constexpr struct {
    // A row's position is the number of its source, so the rows have to stay in the order of the
    // enum's values. A {0} in the name is filled with a rank by RecordName.
    std::string_view name, category;
} records[] = {{"Podium Placement", "Game Reward"},
               {"Player Level Up", "Player Level Up"},
               {"Animal Rank {0}", "Animal Rank Up"},
               {"Top Percentile", "Game Reward"},
               {"Finished Race", "Game Reward"},
               {"Team Rank {0}", "Team Rank Up"},
               {"Event", "Game Reward"},
               {"Quest Completed", "Quest Completed"}};

// Fills the rank into the source's name: with rank 5, "Animal Rank {0}" becomes "Animal Rank 5".
// The rank stays 1 when the message has no patch for it, and names without {0} ignore it.
std::string RecordName(Source source, const PlayerStats& stats) {
    int rank = 1;
    if (source == PLAYER_ANIMAL_RANK_UP && stats.has_animalrankpatch()) rank = stats.animalrankpatch().rankproduct();
    if (source == TEAM_RANK_UP) {
        // The team's rank isn't in the player's message, so it is read from the session data,
        // where the team's message must already be. If that message is missing, an error is logged
        // and the reward is still recorded, with rank 1.
        const auto& team = Storage::GameSessionData->TeamResultProgression;
        if (!team) Loggers::System.Error("On reporting team reward, has no team progression reference");
        if (team && team->has_teamrankpatch()) rank = team->teamrankpatch().rankproduct();
    }
    return Format(records[source].name, rank);
}

// An empty entry when the source has none.
template <class Reward>
const Reward& First(const google::protobuf::RepeatedPtrField<Reward>& rewards, Source source) {
    // The result refers into the message, or to protobuf's shared default instance, so it can be
    // used as long as the message lives and callers need no check: a missing source reads as 0 or
    // as an empty list.
    const auto first =
        std::find_if(rewards.begin(), rewards.end(), [&](auto& each) { return each.source() == source; });
    return first == rewards.end() ? Reward::default_instance() : *first;
}

// The amount can be whatever std::invoke takes: a getter of the message, a lambda or
// std::identity. The sum goes through SumWithinInt at each step, since an overflow of plain int
// addition is undefined.
int Sum(const auto& rewards, auto amount) {
    int sum = 0;
    for (const auto& reward : rewards) sum = SumWithinInt(sum, std::invoke(amount, reward));
    return sum;
}

// Collects the items of the source's first entry by id. An id that is listed twice keeps its last
// amount: 2 and then 3 leave 3, not 5.
ItemCounts ItemsOf(const PlayerStats& stats, Source source) {
    ItemCounts items;
    for (const Wire::Item& item : First(stats.itemsrewards(), source).items()) items[item.itemid()] = item.amount();
    return items;
}

// Adds the trophies of all entries to the current animal and takes over its new rank. The total
// can exceed the three named parts, as it includes other sources too. The items for the rank are
// just described here; GrantItemsAndCountTokens hands them out.
ProgressionStats::TrophyProgression ApplyTrophiesAndRank(const PlayerStats& stats) {
    const auto& rewards = stats.trophiesrewards();
    ProgressionStats::TrophyProgression figures{
        First(rewards, PLAYER_FINISH_TIME_PERCENTILE).trophies(), First(rewards, PLAYER_COMPLETING_RACE).trophies(),
        First(rewards, PLAYER_PODIUM_PLACEMENT).trophies(), Sum(rewards, &Wire::TrophiesReward::trophies),
        ItemsOf(stats, PLAYER_ANIMAL_RANK_UP)};
    // Has to be asked before the rank changes below. Afterwards the animal that has just reached
    // the highest rank could itself count as elite, and the first time would go unnoticed.
    const bool hadElite = Storage::Animals->HasEliteAnimal();
    Qelm::AnimalState& animal = Storage::Animals->GetCurrent();
    animal.trophies = SumWithinInt(animal.trophies, figures.TotalTrophiesEarned);
    Storage::Progression->LastGameTrophiesGained = figures.TotalTrophiesEarned;
    // Without a patch the default instance gives a difference of 0, so the stored rank is kept.
    if (stats.animalrankpatch().rankdiff() != 0) {
        animal.rank = stats.animalrankpatch().rankproduct();
        figures.FirstTimeEliteRankUp = animal.rank == GameConfiguration::GetMaxRank() && !hadElite;
        Current<Hooks>().LogAnimalRankUp(animal.rank, animal.id);
    }
    return figures;
}

// Sets the new level and experience and works out the gain from the account itself. Experience is
// counted within a level, so its plain difference would be wrong across a level up.
ProgressionStats::LevelProgression ApplyLevel(const PlayerStats& stats) {
    PlayerAccount& account = *Storage::Account;
    // Reads the account anew at each call, once before and once after the setters. If level 2
    // begins at 100 and level 3 at 200, going from level 2 with 90 to level 3 with 10 is 210 - 190
    // = 20 gained.
    const auto allExperience = [&] {
        return int64_t{Config::Awards().GetTotalXpRequiredForLevel(account.Level())} + account.Experience();
    };
    const int experienceBefore = account.Experience();
    const int64_t allBefore = allExperience();
    const auto& level = stats.playerlevelpatch();
    const int experience = stats.playerexperiencepatch().experienceproduct();
    // Each value is set only if its patch came, as the default of 0 would otherwise wipe the
    // account's level or experience.
    if (stats.has_playerlevelpatch()) account.SetLevel(level.levelproduct());
    if (stats.has_playerexperiencepatch()) account.SetExperience(experience);
    const int gained = Storage::Progression->LastGameExperienceGained = SumWithinInt(allExperience(), -allBefore);
    // The level and the new experience come from the message, so a missing patch shows as 0 here
    // although the account keeps its value.
    return {level.levelproduct(), level.leveldiff(), experienceBefore, experience, gained};
}

// The message names new totals, which replace the inventory's counts. The figures keep the
// message's own numbers, without the lower limit of 0 that the inventory gets.
ProgressionStats::AnimalExperienceStateProgression ApplyAnimalExperience(const PlayerStats& stats) {
    const auto& state = stats.animalexperiencestate();
    if (stats.has_animalexperiencestate()) {
        const int animalId = Storage::Animals->AnimalId();
        // A negative total is stored as 0: -3 becomes 0, while 40 stays 40.
        Storage::Inventory->SetItem(Qelm::ItemIdIndices::GetAnimalExperienceProductId(animalId),
                                    std::max(state.experienceproduct(), 0));
        Storage::Inventory->SetItem(Items::AnimalExperienceDoubler, std::max(state.experiencedoublerproduct(), 0));
        Current<Hooks>().LogAnimalEnoughXPToLevelUp(animalId, state.experienceproduct());
    }
    // Also runs without a state, and then writes 0, so that the gain of an earlier race doesn't
    // remain.
    Storage::Progression->LastGameAnimalExperienceGained = state.experiencediff();
    return {state.experiencediff(), state.experienceproduct(), state.experiencedoublerdiff(),
            state.experiencedoublerproduct()};
}

// Takes over the doublers, buffer and timer when the message has them, and splits the earned
// tokens by source. The tokens themselves aren't put into the inventory here.
ProgressionStats::BonusProgression ApplyPawTokens(const PlayerStats& stats) {
    if (stats.has_pawtokenstate()) {
        const auto& state = stats.pawtokenstate();
        const TimeSpan interval = TimeSpan::FromMinutes(Config::Game().PawTokensBufferBumpIntervalInMin);
        Storage::Inventory->SetItem(Items::PawTokenDoubler, std::max(state.doubler(), 0));
        Storage::Progression->SetPawTokenBuffer(state.buffer());
        // The stored time lies one interval after the one in the message: with an interval of 30
        // minutes, 12:00 is stored as 12:30.
        Storage::Progression->SetPawTokenTimer(
            (DateTime::FromUnixMilliseconds(state.timer()) + interval).UnixMilliseconds());
    }
    const auto tokens = [&](Source source) { return First(stats.pawtokenrewards(), source).total(); };
    const auto& forPlace = First(stats.pawtokenrewards(), PLAYER_PODIUM_PLACEMENT);
    // Stores the tokens for the place without the doublers' part: a total of 20 with 8 from
    // doublers gives 12. The PlacementTokens returned below keep the full 20.
    Storage::Progression->LastGamePawTokensPlacementTokens =
        SumWithinInt(forPlace.total(), -int64_t{forPlace.fromdoubler()});
    return {.BestTimeTokens = tokens(PLAYER_FINISH_TIME_PERCENTILE),
            .LevelUpTokens = tokens(PLAYER_LEVEL_UP),
            .AnimalRankUpTokens = tokens(PLAYER_ANIMAL_RANK_UP),
            .PlacementTokens = tokens(PLAYER_PODIUM_PLACEMENT),
            .EventDoublePawTokens = tokens(EVENT),
            .QuestTokens = tokens(PLAYER_QUEST_COMPLETED),
            .DoublersConsumed = Sum(stats.pawtokenrewards(), &Wire::PawTokenReward::fromdoubler)};
}

// Walks through the sources by number, first to hand out their items and then to report their
// tokens. The cast relies on the records having one row for each source, in the enum's order.
void GrantItemsAndCountTokens(const PlayerStats& stats) {
    for (size_t number = 0; number < std::size(records); ++number) {
        const auto source = static_cast<Source>(number);
        const ItemCounts items = ItemsOf(stats, source);
        if (!items.empty()) ApplyRewardMap(items, RecordName(source, stats), records[source].category);
    }
    for (size_t number = 0; number < std::size(records); ++number) {
        const auto source = static_cast<Source>(number);
        const int tokens = First(stats.pawtokenrewards(), source).total();
        // Reports the amount including the doublers' part. A source without an entry has 0 and is
        // left out.
        if (tokens > 0) LogCurrencyEarn(Items::PawTokens, tokens, records[source].category, RecordName(source, stats));
    }
}

void ApplySeasonPass(const PlayerStats& stats) {
    BattlePassState& passes = *Storage::BattlePass;
    if (stats.has_battlepasspatch()) {
        const auto& patch = stats.battlepasspatch();
        // The patch holds the new total, so it is set and not added, whereas the quests below
        // receive differences.
        passes.GetBattlePassProgression(patch.battlepassid(), true)->SetTotalProgress(patch.progressionproduct());
        Storage::Progression->LastGamePawTokensGained = patch.progressiondiff();
    }
    for (const auto& patch : stats.questprogressionpatches()) {
        const int day = patch.activequestindex(), objective = patch.objectiveindex();
        // The indices come from the server and the quests from storage, so both are checked before
        // use. With 7 days, an index of 7 or -1 gives no entry, and the patch is skipped without
        // stopping the others.
        Qelm::BpQuestEntry* entry = day >= 0 && day < passes.Quests.Count() ? passes.Quests[day].Entry.get() : nullptr;
        if (!entry || objective < 0 || objective >= std::ssize(entry->quests)) continue;
        int& progression = entry->quests[objective].progression;
        // Progress of 3 and a difference of 2 make 5. Applying the same patch again would make 7.
        progression = SumWithinInt(progression, patch.progressiondelta());
    }
}

// A race that a season's end has met is paid in the next one, but the player's quests are still those of the last.
void DropQuestsOfAnotherSeason(PlayerStats& stats) {
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    // Patches are dropped only when both passes are known and differ. Without an active pass or a
    // pass patch they stay. This must come before ApplySeasonPass, which finds quests by index
    // alone and could otherwise credit the wrong one.
    if (pass && stats.has_battlepasspatch() && stats.battlepasspatch().battlepassid() != pass->Config.id)
        stats.clear_questprogressionpatches();
}

// Adds the sum of all entries to the stored points. The three named parts can come to less than
// the total: 4, 2 and 1 with 3 from another source make 10.
ProgressionStats::ElitesPointsProgression ApplyElitesPoints(const PlayerStats& stats) {
    const auto& rewards = stats.elitespointsrewards();
    const int earned = Sum(rewards, &Wire::ElitesPointsReward::elitespoints);
    int& points = Storage::GameModeStorage->ElitesPlayerCycleState.ElitesPoints;
    points = SumWithinInt(points, earned);
    return {First(rewards, PLAYER_PODIUM_PLACEMENT).elitespoints(),
            First(rewards, PLAYER_FINISH_TIME_PERCENTILE).elitespoints(),
            First(rewards, PLAYER_COMPLETING_RACE).elitespoints(), earned};
}

// Looks for the exact percentile, without interpolating. The 0 for a missing one matters to
// PercentileInfo::IsInvalid, which holds when all three times are 0.
int FinishTimeAt(const PlayerStats& stats, int percentile) {
    for (const auto& entry : stats.finishtimepercentiles()) {
        if (entry.percentile() == percentile) return entry.timeinmillis();
    }
    return 0;
}

// Applies the player's message part by part. The steps that set inventory counts outright come
// before GrantItemsAndCountTokens; after it, they would overwrite what the rewards had changed in
// the same items.
ProgressionStats ApplyPlayerStats(const PlayerStats& stats) {
    ProgressionStats figures;
    figures.Trophies = ApplyTrophiesAndRank(stats);
    figures.Level = ApplyLevel(stats);
    figures.AnimalExperienceState = ApplyAnimalExperience(stats);
    figures.BonusAnimalExperience = {First(stats.animalexperiencerewards(), PLAYER_PODIUM_PLACEMENT).total()};
    figures.Bonus = ApplyPawTokens(stats);
    GrantItemsAndCountTokens(stats);
    ApplySeasonPass(stats);
    figures.ElitesPoints = ApplyElitesPoints(stats);
    // The order is that of the struct's members: the average, for which the 50th percentile
    // stands, then the top 1 and the top 10 percent.
    figures.Percentiles = {FinishTimeAt(stats, 50), FinishTimeAt(stats, 1), FinishTimeAt(stats, 10)};
    return figures;
}

// Takes over medals and rank of the lobby's teams. It has to run before ApplyToOwnTeam, or it
// would put the lobby's values back over the patched ones.
void RefreshTeams(const Wire::LobbyState& lobby) {
    for (const auto& entry : lobby.teams()) {
        Team& team = Storage::Teams->GetOrCreateTeam({entry.playera_id(), entry.playerb_id()});
        team.Medals = entry.medals();
        team.Rank = entry.rank();
    }
}

// The lobby lists team mates side by side.
const Team* ApplyToOwnTeam(const TeamStats& stats, const Wire::LobbyState& lobby) {
    // Goes by pairs, 0 with 1 and 2 with 3. The bound leaves out a last player without a mate: of
    // three players, just the first two are looked at.
    for (int first = 0; first + 1 < lobby.players_size(); first += 2) {
        const TeamsState::PlayerIds pair = {lobby.players(first).playerid(), lobby.players(first + 1).playerid()};
        if (std::ranges::count(pair, Storage::Account->PlayerId()) == 0) continue;
        Team& team = Storage::Teams->GetOrCreateTeam(pair);
        if (stats.has_medalspatch()) team.Medals = stats.medalspatch().medalsproduct();
        if (stats.has_teamrankpatch()) team.Rank = stats.teamrankpatch().rankproduct();
        // Comes after the patch so that the new medals count: a best of 120 and medals now at 125
        // make 125.
        team.BestMedals = std::max(team.BestMedals, team.Medals);
        // The comparison adds 1 or 0. A position other than 1 or 2, such as the 0 of an unset
        // field, counts as neither win nor loss.
        team.Wins += stats.podiumposition() == 1;
        team.Losses += stats.podiumposition() == 2;
        if (stats.teamrankpatch().rankdiff() > 0) Current<Hooks>().LogTeamRankUp(team.Rank);
        auto& best = Storage::Statistics->BestMedalsCached;
        if (team.Medals > best) best.Set(team.Medals);
        return &team;
    }
    // The player isn't in a full pair of the lobby; DescribeMedals then makes do with the patches.
    return nullptr;
}

// The own team, where there is one, has its values also without their patches.
ProgressionStats::MedalProgression DescribeMedals(const TeamStats& team, const PlayerStats& player, const Team* own) {
    const auto& patch = team.medalspatch();
    // The previous medals are worked back from the present ones: 21 with a gain of 16 gives 5. For
    // the own team this needs the patch to be applied already. Without a patch the gain is 0, and
    // previous and present medals are equal. The rewards for a rank come from the player's
    // message, not the team's.
    return {.PlacementMedals = First(team.medalrewards(), PLAYER_PODIUM_PLACEMENT).medals(),
            .BestTimeMedals = First(team.medalrewards(), PLAYER_FINISH_TIME_PERCENTILE).medals(),
            .FinishedMedals = First(team.medalrewards(), PLAYER_COMPLETING_RACE).medals(),
            .TotalMedalsEarned = patch.medalsdiff(),
            .PreviousMedals = SumWithinInt(own ? own->Medals : patch.medalsproduct(), -int64_t{patch.medalsdiff()}),
            .Rank = own ? own->Rank : team.teamrankpatch().rankproduct(),
            .RankDiff = team.teamrankpatch().rankdiff(),
            .RankUpRewards = ItemsOf(player, TEAM_RANK_UP),
            .RankUpRewardsLeft = player.duosrankuprewardsleft()};
}

}  // namespace

// The medals are filled in whatever the game mode, unlike in ApplyRaceRewards. Don't count on the
// parts adding up: the elites points do, with 4 + 2 + 1 = 7, but the trophies' parts make 10
// beside a total of 214.
ProgressionStats ProgressionStats::Create() {
    return {.Level = {.LevelTotal = 3, .LevelDelta = 1, .XpBefore = 11, .XpTotal = 26, .XpDelta = 15},
            .Trophies = {.BestTime = 2, .Finished = 1, .Placement = 7, .TotalTrophiesEarned = 214},
            .Percentiles = {.AverageMillis = 1600, .Top1PercentileMillis = 1200, .Top10PercentileMillis = 1300},
            .AnimalExperienceState = {.XpDelta = 16, .XpTotal = 40, .XpDoublerDelta = 8, .XpDoublerTotal = 10},
            .BonusAnimalExperience = {.Placement = 16},
            .ElitesPoints = {.ElitesPointsFromPlacement = 4,
                             .ElitesPointsFromPercentile = 2,
                             .ElitesPointsFromFinishRace = 1,
                             .TotalElitesPointsEarned = 7},
            .Bonus = {.BestTimeTokens = 22,
                      .LevelUpTokens = 4,
                      .AnimalRankUpTokens = 10,
                      .PlacementTokens = 17,
                      .TeamRankUpTokens = 4,
                      .EventDoublePawTokens = 8,
                      .QuestTokens = 100,
                      .DoublersConsumed = 12},
            .Medals = MedalProgression{.PlacementMedals = 16,
                                       .BestTimeMedals = 3,
                                       .FinishedMedals = 1,
                                       .TotalMedalsEarned = 16,
                                       .PreviousMedals = 5,
                                       .Rank = 1,
                                       .RankUpRewardsLeft = 6}};
}

// DoublersConsumed is left out because the sources already contain it. The made-up figures give 22
// + 4 + 17 + 10 + 4 + 8 + 100 = 165.
int ProgressionStats::BonusProgression::GetDelta() const {
    return Sum(std::array{BestTimeTokens, LevelUpTokens, PlacementTokens, AnimalRankUpTokens, TeamRankUpTokens,
                          EventDoublePawTokens, QuestTokens},
               std::identity());
}

std::string ProgressionStats::ToString() const {
    std::string text;
    // Writes one section: the title between dashes, a line such as "BestTime: 2" for each figure,
    // and an empty line to part it from the next.
    const auto add = [&](std::string_view record, std::initializer_list<std::pair<std::string_view, int>> figures) {
        text += Format("--{0}--\n", record);
        for (const auto& [name, figure] : figures) text += Format("{0}: {1}\n", name, figure);
        text += "\n";
    };
    // clang-format off
    add("BonusProgression", {{"BestTimeTokens", Bonus.BestTimeTokens}, {"DoublersConsumed", Bonus.DoublersConsumed},
        {"LevelUpTokens", Bonus.LevelUpTokens}, {"PlacementTokens", Bonus.PlacementTokens},
        {"AnimalRankUpTokens", Bonus.AnimalRankUpTokens}, {"TeamRankUpTokens", Bonus.TeamRankUpTokens},
        {"QuestTokens", Bonus.QuestTokens}});
    add("LevelProgression", {{"LevelDelta", Level.LevelDelta}, {"LevelTotal", Level.LevelTotal},
        {"XpBefore", Level.XpBefore}, {"XpDelta", Level.XpDelta}, {"XpTotal", Level.XpTotal}});
    // The medals are absent without a team's statistics, and reading an empty optional would be
    // undefined.
    if (Medals) {
        add("MedalProgression", {{"MedalsEarnedFromPlacement", Medals->PlacementMedals},
            {"TotalMedalsEarned", Medals->TotalMedalsEarned}, {"PreviousMedals", Medals->PreviousMedals}});
    }
    add("TrophyProgression", {{"BestTime", Trophies.BestTime}, {"Finished", Trophies.Finished},
        {"Placement", Trophies.Placement}, {"TotalTrophiesEarned", Trophies.TotalTrophiesEarned}});
    add("PercentileInfo", {{"AverageMillis", Percentiles.AverageMillis},
        {"Top1PercentileMillis", Percentiles.Top1PercentileMillis},
        {"Top10PercentileMillis", Percentiles.Top10PercentileMillis}});
    const AnimalExperienceStateProgression& animal = AnimalExperienceState;
    add("AnimalExperienceStateProgression", {{"XpDelta", animal.XpDelta}, {"XpTotal", animal.XpTotal},
        {"XpDoublerDelta", animal.XpDoublerDelta}, {"XpDoublerTotal", animal.XpDoublerTotal}});
    add("BonusAnimalExperienceRewards", {{"Placement", BonusAnimalExperience.Placement}});
    // clang-format on
    return text;
}

// Nothing here prevents a second run, which would add the race's gains again; SettleRace is the
// guarded way in.
ProgressionStats ApplyRaceRewards() {
    GameSessionData& race = *Storage::GameSessionData;
    // Changes the stored message itself, so later readers don't find the dropped quests either.
    if (race.PlayerResultProgression) DropQuestsOfAnotherSeason(*race.PlayerResultProgression);
    ProgressionStats figures;
    if (race.PlayerResultProgression) {
        figures = ApplyPlayerStats(*race.PlayerResultProgression);
    } else {
        Loggers::Scene.Error("No results message!");
    }

    if (const auto& team = race.TeamResultProgression) {
        if (race.LobbyState) RefreshTeams(*race.LobbyState);
        // Only a team that came together gets its stored values, wins and losses changed from the
        // team's message. For others the medals are described from the message alone.
        const bool cameTogether = race.LobbyState && race.Playing2V2AsPremadeTeam;
        const Team* own = cameTogether ? ApplyToOwnTeam(*team, *race.LobbyState) : nullptr;
        // Without the player's message an empty one stands in, so the rewards for the rank are
        // empty and those left are 0.
        figures.Medals = DescribeMedals(*team, race.PlayerResultProgression.value_or(PlayerStats()), own);
    } else if (race.Playing2V2AsPremadeTeam && Storage::GameSettings->IsTeamGameMode()) {
        Loggers::Scene.Error("No teams result message!");
    }
    return figures;
}

void SettleRace() {
    GameSessionData& race = *Storage::GameSessionData;
    // Earned doubles as the mark that the race is settled.
    if (race.Earned) return;
    ProgressionStats figures = ApplyRaceRewards();
    // With neither message Earned stays empty, and a later call tries again. One message is enough
    // to close the race, and another that arrives afterwards isn't applied, so call this once
    // GameSessionData::HasStatistics is true.
    if (race.PlayerResultProgression || race.TeamResultProgression) race.Earned = std::move(figures);
}

}  // namespace Vantrell::Game
