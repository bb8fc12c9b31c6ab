/*
 * Answers questions about rewards, experience and ad placements from the loaded tables, after Init
 * has fitted them to this player's experiments. Init takes over the experience curve, merges the
 * ad placements, and prepares the runners road before an experiment may replace it. An experiment
 * whose value can't be read leaves the loaded table in place and logs a warning. Most lookups
 * answer a miss with an empty or zero value, so callers have to expect that.
 */
#include "model/config/award_configuration.h"

#include <algorithm>

#include "foundation/text/value_text.h"
#include "foundation/within_int.h"
#include "model/account/experiments.h"
#include "model/storage.h"

namespace Vantrell::Game {

using Core::Log::Loggers;

namespace {

// Nothing without the experiment; a warning too when its parameter is of no use.
template <class T>
std::optional<T> ReadExperiment(const ExperimentDTO* experiment, std::string_view parameter, std::string_view what) {
    if (!experiment) return {};
    auto value = experiment->Group.TryRead<T>(parameter);
    if (!value) Loggers::Config.Warn("Failed to parse {0} from experiment {1}", what, experiment->Id);
    return value;
}

std::string RewardLine(std::string_view header, const ItemCounts& rewards) {
    const auto describe = [](const auto& reward) { return Format(" [{0} x {1} ({1})]", reward.second, reward.first); };
    return Format("\t\t{0}:\t{1}\n", header, Utils::Extensions::ToSv(rewards, "", describe));
}

std::string RewardLines(std::string_view title, const OrderedMap<int, ItemCounts>& rewardsByStep) {
    std::string lines = rewardsByStep.empty() ? "" : Format("\t{0}:\n", title);
    for (const auto& [step, rewards] : rewardsByStep) lines += RewardLine(std::to_string(step), rewards);
    return lines;
}

}  // namespace

std::string CrossPromoRewards::ToString() const {
    const std::string guaranteed =
        GuaranteedRewards.empty() ? "" : "\nGuaranteed:\n" + RewardLine("", GuaranteedRewards);
    return "OXA Cross Promotion Rewards:\n" + guaranteed + RewardLines("Prestige", PrestigeRewards) +
           RewardLines("Master Level", MasterLevelRewards);
}

int AwardConfiguration::DailyGemBankConfig::GetValue(int dayIndex) const {
    // With the values 5, 10 and 20, day 7 gives 20 and day -1 gives 5. The test for an empty table
    // has to come first, as the upper bound would be -1, below the lower one.
    return Values.empty() ? 0 : Values[std::clamp<int>(dayIndex, 0, std::ssize(Values) - 1)];
}

std::optional<TimeSpan> AwardConfiguration::ElitesPlayWindow::TimeOfDay(const std::string& text) {
    auto time = DateTime::Parse(text);
    // The text may be a time alone, so a date is put before it for parsing. Which date doesn't
    // matter, as the subtraction below takes it away: 18:30:00 gives 18 and a half hours.
    if (!time) time = DateTime::Parse("2000-01-01T" + text);
    if (!time) return {};
    return *time - DateTime(time->Year(), time->Month(), time->Day());
}

std::span<const AwardConfiguration::ElitesRewardConfig> AwardConfiguration::ElitesConfig::GetRewardConfigs(
    ElitesLeagueType leagueType) const {
    const auto rewards = _rewardCollection.find(ToText(leagueType));
    if (rewards == _rewardCollection.end()) return {};
    return rewards->second;
}

ItemCounts AwardConfiguration::ElitesConfig::GetReward(ElitesLeagueType leagueType, int position) const {
    for (const ElitesRewardConfig& config : GetRewardConfigs(leagueType)) {
        // The first range that fits wins, so where ranges overlap their order in the file decides.
        if (config.PositionRange.Within(position)) return config.Reward;
    }
    return {};
}

void AwardConfiguration::Init() {
    const Abba& abba = *Storage::Abba;
    if (auto curve = ReadExperiment<Qelm::ExperienceConfig>(abba.TryGetExperimentWithParameter("xp_curve"), "xp_curve",
                                                            "xp curve")) {
        // Replaces the curve as a whole; nothing of the loaded one is merged in.
        _experienceConfig = std::move(*curve);
    }
    SetupAdPlacementExperiment();
    RunnersRoad.Init();
    // Without a road nothing would ever be unlocked. The shipped one is checked where it is written.
    if (RunnersRoad.Steps.empty() && GetLocation() == ConfigFileLocation::Downloaded) {
        // Thrown before the experiment is looked at, so a downloaded file without steps is refused
        // even if an experiment would bring a road.
        throw std::runtime_error("downloaded Config/Dynamic/awards.json: runnersRoad.steps: none is for this player");
    }
    SetupRunnersRoadExperiment();
}

void AwardConfiguration::SetupRunnersRoadExperiment() {
    const ExperimentDTO* experiment = Storage::Abba->TryGetExperimentWithParameter("runners_road");
    if (!experiment) return;
    // A value that can't be read becomes a road without steps, so both cases end in the warning
    // below.
    auto road = experiment->Group.TryRead<RunnersRoadConfig>("runners_road").value_or(RunnersRoadConfig());
    road.Init();
    if (road.Steps.empty())
        return Loggers::Config.Warn("Failed to parse runners road steps from experiment {0}", experiment->Id);
    // Moved in only once it is known to have steps; until then the road of the file stays.
    RunnersRoad = std::move(road);
}

void AwardConfiguration::SetupAdPlacementExperiment() {
    const auto placements = ReadExperiment<decltype(AdPlacements)>(Storage::Abba->TryGetExperiment("ad_placements"),
                                                                   "adPlacements", "ad placements");
    if (!placements) return;
    // Placements of the same name are replaced whole, new ones are added, and the others stay as
    // loaded.
    for (const auto& [name, placement] : *placements) AdPlacements[name] = placement;
}

int AwardConfiguration::GetXpRequiredToLevel(int level) const {
    if (level > MaxAccountLevel) {
        Loggers::Config.Error("Trying to get experience value beyond max level");
        // A cost that stands for out of reach, so that a comparison with the player's experience
        // needs no special case.
        return INT32_MAX;
    }
    return level == 0 ? 0 : _experienceConfig.GetXpRequiredToLevel(level);
}

int AwardConfiguration::GetTotalXpRequiredForLevel(int level) const {
    int64_t total = 0;
    // Adds the cost of leaving each level below the wanted one. If levels 1 and 2 cost 100 and
    // 200, level 3 takes 300 and level 1 takes 0. The sum has 64 bits, as one more step can carry
    // it past an int, and the loop stops there, which also keeps a level far too high from logging
    // an error for each step.
    for (int left = 1; left < level && total < INT32_MAX; ++left) total += GetXpRequiredToLevel(left);
    return WithinInt(total);
}

std::string AwardConfiguration::GetPlacementIdFromOfferCategoryAndSlot(std::string_view offerCategory,
                                                                       std::string_view offerSlot) const {
    for (const auto& [name, placement] : AdPlacements) {
        if (placement.type == offerCategory && placement.offerSlot == offerSlot) return placement.placementId;
    }
    return {};
}

int AwardConfiguration::CalculatePawtokenCompensation(int overThresholdAmount,
                                                      const OrderedMap<int, int>& compensationDictionary) {
    int tokens = 0;
    for (const auto& [threshold, compensation] : compensationDictionary) {
        // Takes the largest compensation among the thresholds reached, not their sum. With 5 from
        // 100 and 12 from 200, an amount of 150 gives 5, 200 gives 12 and 99 gives 0.
        if (threshold <= overThresholdAmount) tokens = std::max(tokens, compensation);
    }
    return tokens;
}

}  // namespace Vantrell::Game
