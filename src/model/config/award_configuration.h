// What the player earns outside races, and when. Experiments may replace parts of it for this player.
#pragma once

#include <algorithm>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "foundation/collections/ordered_map.h"
#include "foundation/json/fields.h"
#include "foundation/time/date_time.h"
#include "model/config/config_file.h"
#include "model/config/runners_road.h"
#include "model/items/item_counts.h"
#include "model/season/elites_reward.h"
#include "simulation/config/progression/experience_config.h"

namespace Vantrell::Game {

// For progress in a sibling game, granted once.
struct CrossPromoRewards {
    // Lists the rewards as text; a table without entries leaves out its title too.
    std::string ToString() const;

    // A single set that depends on no step, whereas the two tables below hold one set for each
    // step, by its number.
    ItemCounts GuaranteedRewards;
    OrderedMap<int, ItemCounts> MasterLevelRewards;
    OrderedMap<int, ItemCounts> PrestigeRewards;
    // The keys are given as text because they differ from the members' names in their first
    // letter.
    static constexpr auto Fields() {
        return FieldList(Field("guaranteedRewards", &CrossPromoRewards::GuaranteedRewards),
                         Field("masterLevelRewards", &CrossPromoRewards::MasterLevelRewards),
                         Field("prestigeRewards", &CrossPromoRewards::PrestigeRewards));
    }
};

// Filled from JSON through Fields, after which Init applies the experiments. Before Init the
// tables are those of the file alone, so what is read from them then may differ from what the
// player gets.
class AwardConfiguration : public ConfigFile {
public:
    // Gems that wait for a player who was away, by the number of days.
    struct DailyGemBankConfig {
        int GetValue(int dayIndex) const;  // beyond the table, that of its nearest end
        // Entry 0 belongs to day index 0. Without entries, GetValue gives 0.
        std::vector<int> Values;
        static constexpr auto Fields() { return FieldList(Field<&DailyGemBankConfig::Values>()); }
    };
    struct DailyRewardConfig {
        int Reward = 0;
        static constexpr auto Fields() { return FieldList(Field<&DailyRewardConfig::Reward>()); }
    };

    // For friends who have joined, and for the level that an invited player has reached.
    struct ReferentRewardConfig {
        int Id = 0;
        ItemCounts Rewards;
        // How many friends it takes in total, not how many more than for the step before.
        int Invited = 0;
        static constexpr auto Fields() {
            return FieldList(Field("id", &ReferentRewardConfig::Id), Field("reward", &ReferentRewardConfig::Rewards),
                             Field("invited", &ReferentRewardConfig::Invited));
        }
    };
    struct InviteeRewardConfig {
        int Id = 0;
        ItemCounts Rewards;
        // The counterpart of Invited for the other side, which is why the two kinds of step are
        // separate types.
        int LevelRequirement = 0;
        static constexpr auto Fields() {
            return FieldList(Field("id", &InviteeRewardConfig::Id), Field("reward", &InviteeRewardConfig::Rewards),
                             Field("levelRequirement", &InviteeRewardConfig::LevelRequirement));
        }
    };
    // Shares the list, its key and the search between both sides. A step type has to have a member
    // Rewards that can be asked for an item's id.
    template <class RewardConfig>
    struct ReferralRewards {
        // Tells whether some step gives the item, whatever its amount and whether or not the
        // player has reached that step.
        bool IsFriendReferralReward(int itemId) const {
            return std::any_of(Rewards.begin(), Rewards.end(),
                               [&](const auto& step) { return step.Rewards.contains(itemId); });
        }
        std::vector<RewardConfig> Rewards;
        static constexpr auto Fields() { return FieldList(Field("rewards", &ReferralRewards::Rewards)); }
    };
    struct ReferentConfig : ReferralRewards<ReferentRewardConfig> {
        // The index is the place in Rewards, not the step's Id, and one outside the list throws
        // std::out_of_range. With steps at 1, 3 and 5 friends, 3 or 4 friends unlock the first
        // two.
        bool HasUnlockedStep(int index, int friendsInvited) const {
            return friendsInvited >= Rewards.at(index).Invited;
        }
    };
    using InviteeConfig = ReferralRewards<InviteeRewardConfig>;
    struct ReferralConfig {
        // An item that either side can get counts, so the answer doesn't tell which of them gives
        // it.
        bool IsFriendReferralReward(int itemId) const {
            return Referent.IsFriendReferralReward(itemId) || Invitee.IsFriendReferralReward(itemId);
        }
        ReferentConfig Referent;
        InviteeConfig Invitee;
        static constexpr auto Fields() {
            return FieldList(Field("referent", &ReferralConfig::Referent), Field("invitee", &ReferralConfig::Invitee));
        }
    };
    // How one of them stands for this player, as the server tells.
    struct ReferralReward {
        // Holds the state of a step and not its items, which stay in the configuration.
        int Id = 0;
        bool Completed = false;
        bool Claimed = false;
        static constexpr auto Fields() {
            return FieldList(Field("id", &ReferralReward::Id), Field("m", &ReferralReward::Completed),
                             Field("c", &ReferralReward::Claimed));
        }
    };

    // Found in two ways: by its name, which is the key in AdPlacements, and by type and offerSlot
    // together, for which GetPlacementIdFromOfferCategoryAndSlot searches. If two share both, the
    // first in the table is taken.
    struct AdPlacement {
        std::string offerSlot;
        std::string placementId;
        std::string type;  // the category of the offer
        ItemCounts reward;
        int maxPerDay = 0;
        static constexpr auto Fields() {
            return FieldList(Field<&AdPlacement::offerSlot>(), Field<&AdPlacement::placementId>(),
                             Field<&AdPlacement::type>(), Field<&AdPlacement::reward>(),
                             Field<&AdPlacement::maxPerDay>());
        }
    };

    // Keeps the texts as they were written and parses them at each call. Start and end are read
    // independently, without a check of their order: a window from 22:00 to 02:00 gives 22 hours
    // and 2 hours, so its end is the smaller one.
    struct ElitesPlayWindow {
        // Since midnight; nothing for a text that is no time.
        std::optional<TimeSpan> GetStartTime() const { return TimeOfDay(_startTimeUtc); }
        std::optional<TimeSpan> GetEndTime() const { return TimeOfDay(_endTimeUtc); }
        // Also takes a full date with a time, of which the date is dropped.
        static std::optional<TimeSpan> TimeOfDay(const std::string& text);

        std::string _region;
        std::string _startTimeUtc;
        std::string _endTimeUtc;
        static constexpr auto Fields() {
            return FieldList(Field("region", &ElitesPlayWindow::_region),
                             Field("startTimeUtc", &ElitesPlayWindow::_startTimeUtc),
                             Field("endTimeUtc", &ElitesPlayWindow::_endTimeUtc));
        }
    };
    struct PositionRange {
        // Both ends belong to the range: 1 to 3 covers three positions. As positions count from 0,
        // a range left at its defaults covers just the first place.
        bool Within(int position) const { return Min <= position && position <= Max; }
        int Min = 0;
        int Max = 0;
        static constexpr auto Fields() {
            return FieldList(Field("min", &PositionRange::Min), Field("max", &PositionRange::Max));
        }
    };
    struct ElitesRewardConfig {
        // The type is qualified because the member has the same name, which hides the type within
        // this struct.
        AwardConfiguration::PositionRange PositionRange;
        ItemCounts Reward;
        static constexpr auto Fields() {
            return FieldList(Field("positionRange", &ElitesRewardConfig::PositionRange),
                             Field("reward", &ElitesRewardConfig::Reward));
        }
    };
    struct ElitesConfig {
        // A view into _rewardCollection and not a copy: it mustn't be used after the table is
        // changed or destroyed. Empty for a league type without an entry.
        std::span<const ElitesRewardConfig> GetRewardConfigs(ElitesLeagueType leagueType) const;
        // With ranges 0 to 0 and 1 to 3, position 3 gets the second reward and position 4 gets
        // nothing.
        ItemCounts GetReward(ElitesLeagueType leagueType, int position) const;  // counted from 0; empty for none

        int DayOneTicketReward = 0;
        int NormalTicketReward = 0;
        int UniqueMapIntervalDays = 0;
        int GlobalLeaderboardSize = 0;
        int DivisionSize = 0;
        int GamesPlayedBeforeMatchmaking = 0;
        int NumberOfPlayWindows = 0;  // of a cycle, one a day
        int PlayWindowHours = 0;
        std::vector<ElitesPlayWindow> OpenPlayWindows;
        // A key has to be spelled exactly as ToText gives the league type, as otherwise its
        // rewards aren't found. Within a list, earlier entries take precedence.
        OrderedMap<std::string, std::vector<ElitesRewardConfig>> _rewardCollection;  // by the league type's name
        static constexpr auto Fields() {
            return FieldList(Field("dayOneTicketReward", &ElitesConfig::DayOneTicketReward),
                             Field("normalTicketReward", &ElitesConfig::NormalTicketReward),
                             Field("uniqueMapIntervalDays", &ElitesConfig::UniqueMapIntervalDays),
                             Field("globalLeaderboardSize", &ElitesConfig::GlobalLeaderboardSize),
                             Field("divisionSize", &ElitesConfig::DivisionSize),
                             Field("gamesPlayedBeforeMatchmaking", &ElitesConfig::GamesPlayedBeforeMatchmaking),
                             Field("numberOfPlayWindows", &ElitesConfig::NumberOfPlayWindows),
                             Field("playWindowHours", &ElitesConfig::PlayWindowHours),
                             Field("openPlayWindows", &ElitesConfig::OpenPlayWindows),
                             Field("rewardCollection", &ElitesConfig::_rewardCollection));
        }
    };
    // Exists for the nesting in the JSON, where the settings of Elites are an object inside
    // gameModeConfigs.
    struct GameModeConfigs {
        AwardConfiguration::ElitesConfig ElitesConfig;
        static constexpr auto Fields() { return FieldList(Field("elitesConfig", &GameModeConfigs::ElitesConfig)); }
    };

    void Init() override;  // with the experiments that the player is in now

    // To leave a level, and to reach one from the start. Beyond the highest level, the largest int.
    int GetXpRequiredToLevel(int level) const;
    // The sum of what the levels below cost, so level 1 and lower need 0.
    int GetTotalXpRequiredForLevel(int level) const;

    // Empty when there is none.
    std::string GetPlacementIdFromOfferCategoryAndSlot(std::string_view offerCategory,
                                                       std::string_view offerSlot) const;
    // Static, as the caller passes the table, such as one of the two compensation tables below. An
    // amount equal to a threshold reaches it; below the lowest one the result is 0.
    static int CalculatePawtokenCompensation(int overThresholdAmount,
                                             const OrderedMap<int, int>& compensationDictionary);

    int Version = 0;
    DailyGemBankConfig DailyGemBank;
    // Init throws if a downloaded configuration leaves this without steps. An experiment replaces
    // it whole, and only with a road that has steps.
    RunnersRoadConfig RunnersRoad;
    ReferralConfig Referral;
    // By name. An experiment's placement with the same name takes over all fields, so one it
    // leaves out isn't filled from the file.
    OrderedMap<std::string, AdPlacement> AdPlacements;
    DailyRewardConfig PawTokenDoublerVideos;
    // The limit for GetXpRequiredToLevel. Left at 0, it makes level 1 already count as beyond the
    // highest.
    int MaxAccountLevel = 0;
    GameModeConfigs GameModes;
    // Paw tokens for what a season's reset takes away, by the amount that is taken at least.
    OrderedMap<int, int> TrophiesResetCompensation;
    // Separate from the table for trophies, so the same amount may bring a different number of
    // tokens.
    OrderedMap<int, int> MedalsResetCompensation;
    Game::CrossPromoRewards CrossPromoRewards;

    // An entry without a text takes its key from the member, so renaming such a member changes
    // what is read from the file.
    static constexpr auto Fields() {
        return FieldList(
            Field<&AwardConfiguration::Version>(), Field("dailyGemBank", &AwardConfiguration::DailyGemBank),
            Field("runnersRoad", &AwardConfiguration::RunnersRoad), Field("referral", &AwardConfiguration::Referral),
            Field("adPlacements", &AwardConfiguration::AdPlacements),
            Field("dailyPawTokenDoublerVideos", &AwardConfiguration::PawTokenDoublerVideos),
            Field<&AwardConfiguration::MaxAccountLevel>(),
            Field("experienceConfig", &AwardConfiguration::_experienceConfig),
            Field("gameModeConfigs", &AwardConfiguration::GameModes),
            Field<&AwardConfiguration::TrophiesResetCompensation>(),
            Field<&AwardConfiguration::MedalsResetCompensation>(), Field<&AwardConfiguration::CrossPromoRewards>());
    }

private:
    // Has to run after RunnersRoad.Init in Init: it prepares its own road and then overwrites the
    // loaded one.
    void SetupRunnersRoadExperiment();
    // Merges by name, unlike the road's experiment, which replaces everything.
    void SetupAdPlacementExperiment();

    // Private so that reads go through GetXpRequiredToLevel, which handles level 0 and levels
    // above MaxAccountLevel before it asks the curve.
    Qelm::ExperienceConfig _experienceConfig;
};

}  // namespace Vantrell::Game
