/*
 * Looks up what a finished race pays and where the totals put a player on the ladders. For
 * trophies and medals, the mode picks a table, BracketOf picks the row for the amount held, and
 * ForPlace or ForPlaces picks the column. Experience and paw tokens have one row per mode and skip
 * the bracket step. FindFault checks the bracket tables before such lookups rely on them. The
 * store and runner's road lookups at the end are independent of this.
 */
#include "simulation/config/progression/progression_tables.h"

#include <algorithm>
#include <numeric>

#include "foundation/json/write_json.h"

namespace Vantrell::Qelm {

namespace {

constexpr std::string_view quickPlay = "quickplay";
constexpr std::string_view elites = "elites";
constexpr std::string_view duos = "2v2";

const std::vector<int>& BracketOf(const GameConfig::Brackets& brackets, int held) {
    // FindBracket would give a negative amount the lowest bracket, so it is turned away before the
    // call.
    const std::vector<int>* amounts = held < 0 ? nullptr : GameConfig::FindBracket(brackets, held);
    if (!amounts) throw std::out_of_range(Format("no bracket holds {0}", held));
    return *amounts;
}

int ForPlace(const std::vector<int>& amounts, int placement) {
    if (placement < 1 || placement > std::ssize(amounts))
        throw std::out_of_range(Format("there is no place {0}", placement));
    return amounts[placement - 1];
}

// Places that no team can have count as the first pair.
int ForPlaces(const std::vector<int>& amounts, GameConfig::Placements placements) {
    // The array is a copy, so sorting it leaves the caller's alone. It makes the order of the two
    // runners irrelevant: {3, 1} becomes {1, 3}, which is column 1.
    std::ranges::sort(placements);
    const auto& combos = GameConfig::DuosPlacementCombos;
    const auto combo = std::ranges::find(combos, placements);
    return amounts.at(combo == combos.end() ? 0 : combo - combos.begin());
}

int ExperienceFor(const GameConfig::ByMode<std::vector<int>>& tables, GameMode mode, int placement) {
    // Elites has no experience row of its own here and is paid from the quick play one.
    if (mode == GameMode::QuickPlay || mode == GameMode::Elites) return ForPlace(tables.at(quickPlay), placement);
    return mode == GameMode::TwoVsTwo ? ForPlace(tables.at(duos), placement) : 0;
}

// The key has to match exactly; a percentile between two entries gives 0, not the nearest amount.
int AmountOrZero(const OrderedMap<int, int>& amounts, int key) { return amounts.contains(key) ? amounts.at(key) : 0; }

}  // namespace

std::string GameConfig::FindFault() const {
    const struct {
        std::string_view field;
        const ByMode<Brackets>& tables;
        std::string_view mode;
        size_t columns;
    } needed[] = {{"Trophies", Trophies, quickPlay, 4},
                  {"Trophies", Trophies, duos, DuosPlacementCombos.size()},
                  {"Medals", Medals, duos, DuosPlacementCombos.size()}};
    // Stops at the first fault. A row may be wider than needed, but a narrower one would make a
    // column lookup throw later.
    for (const auto& [field, tables, mode, columns] : needed) {
        if (!tables.contains(mode) || tables.at(mode).empty()) return Format("{0}.{1}: is missing", field, mode);
        // Starting at -1 lets the first bracket end at 0 and rejects a negative one. Brackets of
        // 100, 200 and 200 fail at the second 200.
        int before = -1;
        for (const auto& [highest, amounts] : tables.at(mode)) {
            if (highest <= before) return Format("{0}.{1}.{2}: the brackets must ascend", field, mode, highest);
            if (amounts.size() < columns) {
                return Format("{0}.{1}.{2}: {3} amounts were expected", field, mode, highest, columns);
            }
            before = highest;
        }
    }
    return {};
}

int GameConfig::TrophiesForPlacement(GameMode mode, int placement, int currentTrophies) const {
    if (mode != GameMode::QuickPlay && mode != GameMode::TwoVsTwo) return 0;
    return ForPlace(BracketOf(Trophies.at(mode == GameMode::QuickPlay ? quickPlay : duos), currentTrophies), placement);
}

int GameConfig::TrophiesForDuosPlacement(Placements placements, int currentTrophies) const {
    // A negative total is raised to 0, since BracketOf would throw for it.
    return ForPlaces(BracketOf(Trophies.at(duos), std::max(currentTrophies, 0)), placements);
}

int GameConfig::MedalsForPlacement(GameMode mode, Placements placements, int currentMedals,
                                   bool bothDisconnected) const {
    if (mode != GameMode::TwoVsTwo) return 0;
    const std::vector<int>& amounts = BracketOf(Medals.at(duos), currentMedals);
    if (!bothDisconnected) return ForPlaces(amounts, placements);
    // The inner min makes the loss at least 1, and the outer max keeps it within what the team
    // holds. A last amount of -5 with 3 medals gives -3, an amount of 2 with 10 medals gives -1,
    // and with no medals the result is 0.
    return std::max(std::min(-1, amounts.at(amounts.size() - 1)), -currentMedals);
}

int GameConfig::GetExperienceForPlacement(GameMode mode, int placement) const {
    return ExperienceFor(Experience, mode, placement);
}

int GameConfig::GetAnimalExperienceForPlacement(GameMode mode, int placement) const {
    return ExperienceFor(AnimalExperience, mode, placement);
}

int GameConfig::GetPawTokensForPlacement(GameMode mode, int placement) const {
    // Elites has its own row for paw tokens, so it must be caught before ExperienceFor, which
    // would read the quick play row.
    return mode == GameMode::Elites ? ForPlace(PawTokens.at(elites), placement)
                                    : ExperienceFor(PawTokens, mode, placement);
}

int GameConfig::ElitesPointsForPlacement(int placement) const { return ForPlace(ElitesPoints.at(elites), placement); }

int GameConfig::TrophiesForFinishTimePercentile(int percentile) const {
    return AmountOrZero(trophiesForFinishTimePercentiles, percentile);
}

int GameConfig::MedalsForFinishTimePercentile(int percentile) const {
    return AmountOrZero(medalsForFinishTimePercentiles, percentile);
}

int GameConfig::ElitesPointsForFinishTimePercentile(int percentile) const {
    return AmountOrZero(elitesPointsForFinishTimePercentiles, percentile);
}

int GameConfig::FindRank(std::span<const Rank> ranks, int count) {
    // Searching from the back finds the highest rank reached, which holds only while the ranks
    // ascend. With ranks at 0, 100 and 250, a count of 120 gives the Id of the second.
    const auto rank =
        std::find_if(ranks.rbegin(), ranks.rend(), [&](const Rank& rank) { return count >= rank.TrophiesRequired; });
    return rank == ranks.rend() ? 1 : rank->Id;
}

const std::vector<int>* GameConfig::FindBracket(const Brackets& brackets, int held) {
    const Brackets::value_type *fitting = nullptr, *highest = nullptr;
    for (const auto& bracket : brackets) {
        // A bracket's key is the most it covers, inclusive. With keys 100, 200 and 300, holding
        // 100 fits the first, 101 the second, and 350 none, so it falls back to the highest.
        // Taking the smallest fitting key makes the result independent of the map's order.
        if (bracket.first >= held && (!fitting || bracket.first < fitting->first)) fitting = &bracket;
        if (!highest || bracket.first > highest->first) highest = &bracket;
    }
    // A fitting bracket without amounts also falls back to the highest, whose own list may be
    // empty too.
    if (fitting && !fitting->second.empty()) return &fitting->second;
    return highest ? &highest->second : nullptr;
}

const GameConfig::RankUpReward* GameConfig::TryGetRankUpReward(int rank, RankCategory category) const {
    for (const RankUpReward& reward : category == RankCategory::Animal ? RankUpRewards : RankUpRewardTeams) {
        // An entry with an empty reward is passed over, so a later one with the same Id can still
        // be found.
        if (reward.Id == rank && !reward.Reward.empty()) return &reward;
    }
    return nullptr;
}

std::string GameConfig::ToString() const { return IndentJson(WriteJson(*this)); }

int StoreConfig::GetExperienceNeededToLevelToNextLevel(int currentLevel) const {
    const std::vector<int>& perLevel = animalUpgradeConfig.AnimalXPRequirementsPerLevel;
    return currentLevel < 1 || currentLevel > std::ssize(perLevel) ? 0 : perLevel[currentLevel - 1];
}

int StoreConfig::GetExperienceNeededForMaxLevelForAnimalLevel(int level) const {
    const std::vector<int>& perLevel = animalUpgradeConfig.AnimalXPRequirementsPerLevel;
    if (level < 1 || level > std::ssize(perLevel)) return 0;
    // Sums from this level's step to the end of the table: with steps of 10, 20 and 30, level 2
    // needs 20 + 30 = 50.
    return std::accumulate(perLevel.begin() + (level - 1), perLevel.end(), 0);
}

std::string StoreConfig::ToString() const { return IndentJson(WriteJson(*this)); }

bool RunnersRoadConfig::HasUnlockedRunnerPassProgression(std::span<const std::string> completedSteps) const {
    // Just the first step that unlocks the pass counts; completing a later one with the same flag
    // doesn't.
    const auto step = std::ranges::find_if(steps, &RunnersRoadStep::unlocksRunnerPass);
    return step == steps.end() || std::ranges::find(completedSteps, step->id) != completedSteps.end();
}

}  // namespace Vantrell::Qelm
