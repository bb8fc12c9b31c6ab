/*
 * Sets up small configurations and checks the game rules computed from them: ranks, losses for
 * leaving a race, experience, the steps of the road, rewards and settings. Most expected values
 * follow from the tables given in the test or its fixture, the others from those of SmallEconomy.
 * Rules are asked through static calls or the current configuration, so the model must be alive
 * first. An experiment in the award configuration takes effect only on a reload, whereas the limit
 * of simulation frames follows it at once.
 */
#include <gmock/gmock.h>

#include "model/account/friend_referral_manager.h"
#include "model/account/player_account.h"
#include "model/config/application_config.h"
#include "model/config/award_configuration.h"
#include "model/config/game_configuration.h"
#include "model/config/logger_config.h"
#include "model/config/network_config.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

namespace {

using Qelm::GameMode;
using Rules = GameConfiguration;
using testing::HasSubstr;

TEST(Ranks, FollowFromTrophies) {
    SmallEconomy model;
    // A negative count still means rank 1, and 30 trophies are the first that give rank 2. Rank 3
    // is the last, which -1 marks in place of a number of trophies.
    const struct { int trophies, rank, toNext; } cases[] = {{-1, 1, 30}, {29, 1, 30}, {30, 2, 50}, {5000, 3, -1}};
    for (const auto& [trophies, rank, toNext] : cases) {
        EXPECT_EQ(Rules::GetRankFromTrophies(trophies), rank);
        EXPECT_EQ(Rules::GetTrophiesRequiredToRankUp(rank), toNext);
        EXPECT_EQ(Rules::IsFinalTrophyRank(rank), toNext == -1);
    }
    EXPECT_EQ(Rules::GetElitesPointsForPlacement(2), 5);
    // A placement without points gives 0 and no error.
    EXPECT_EQ(Rules::GetElitesPointsForPlacement(5), 0);
}

TEST(Ranks, LeavingARaceCostsWhatTheLastPlaceDoesAndNeverGains) {
    SmallEconomy model;
    const struct {
        GameMode mode;
        // The change is zero or negative. In QuickPlay it is 0 at 20 trophies and -8 at 100, and
        // then stays at -10 from 150 to 400.
        int trophies, change;
    } cases[] = {{GameMode::QuickPlay, 20, 0},    {GameMode::QuickPlay, 100, -8}, {GameMode::QuickPlay, 150, -10},
                 {GameMode::QuickPlay, 400, -10}, {GameMode::TwoVsTwo, 50, -5},   {GameMode::Elites, 50, 0}};
    for (const auto& [mode, trophies, change] : cases)
        EXPECT_EQ(Rules::GetDisconnectionTrophies(mode, trophies), change);
}

TEST(GameConfiguration, OnlyAnExperimentLetsARaceRunFurtherAhead) {
    FreshModel model;
    model.Configure("Static/gameConfig", R"({"MaxSimulationFramesAhead": 9})");
    // The 9 from the configuration is never the answer here. Without a value in the experiment the
    // limit is 5, a number replaces it, and a value of another type counts as none.
    const std::pair<std::string, int> cases[] = {{"{}", 5}, {R"({"value": 7})", 7}, {R"({"value": "far"})", 5}};
    for (const auto& [parameters, frames] : cases) {
        model.TakePartIn("max_simulation_frames_ahead", parameters);
        EXPECT_EQ(Rules::GetMaxSimulationFramesAhead(), frames);
    }
}

class Awards : public testing::Test, public FreshModel {
protected:
    // One set of tables serves all the tests below, so a changed number here moves several
    // expected values. Step d belongs to a variant that the player isn't in, and is therefore
    // missing from the road.
    Awards() {
        Configure("Dynamic/awards", R"({"MaxAccountLevel": 6, "dailyGemBank": {"Values": [6, 9]},
            "experienceConfig": {"experienceRequirements": [10, 20, 30, 100], "experienceIncrement": 5},
            "runnersRoad": {"steps": [
                {"id": "a", "accountLevelRequired": 4}, {"id": "b", "accountLevelRequired": 5, "unlocks2v2": true},
                {"id": "c", "accountLevelRequired": 6},
                {"id": "d", "unlocksSpecial": true, "abVariant": {"RemoteConfigId": "x", "Variant": 2}}]},
            "adPlacements": {"gems": {"type": "deal", "offerSlot": "ad-1", "placementId": "first"}},
            "referral": {"referent": {"rewards": [{"id": 1, "invited": 1}, {"id": 2, "reward": {"1001": 1}}]}},
            "gameModeConfigs": {"elitesConfig": {"openPlayWindows": [{"startTimeUtc": "18:30"}],
                "rewardCollection": {"Global": [{"positionRange": {"min": 1, "max": 3}}]}}},
            "CrossPromoRewards": {"guaranteedRewards": {"101": 5}, "prestigeRewards": {"2": {"102": 1}}}})");
    }
};

TEST_F(Awards, ExperienceAddsUpButNeverWraps) {
    Log.Allow({"beyond max level"});
    // A level costs the sum of all steps before it, so level 3 takes 10 + 20 = 30. After the table
    // ends each step costs 5 more than the last: level 7 takes 160 + 105 + 110 = 375. From level 8
    // on the answer is the largest int, and no sum that could overflow.
    const std::pair<int, int> cases[] = {{1, 0}, {3, 30}, {7, 375}, {8, INT32_MAX}, {INT32_MAX, INT32_MAX}};
    for (const auto& [level, total] : cases) EXPECT_EQ(Config::Awards().GetTotalXpRequiredForLevel(level), total);
}

TEST_F(Awards, TheRoadShowsHowNearTheNextStepIs) {
    const RunnersRoadConfig& road = Config::Awards().RunnersRoad;
    Storage::Account->SetLevel(4);
    Storage::Account->SetExperience(50);
    // At level 4 the next level takes 100, so 50 points put step b at 0.5. Step a is reached, c
    // comes only after b and shows 0, and d has no progress at all because it isn't on the road.
    const std::pair<std::string, std::optional<float>> cases[] = {{"a", 1}, {"b", 0.5}, {"c", 0}, {"d", {}}};
    for (const auto& [step, progress] : cases) EXPECT_EQ(road.GetProgressionForStep(step), progress);
    Storage::Account->SetExperience(150);
    // Even with 150 of 100 points the step stays just short of 1, because the level itself hasn't
    // been reached.
    EXPECT_EQ(road.GetProgressionForStep("b"), 0.99f);
    // The pair holds the levels of the steps around the given one, with 0 before the first step.
    // Level 7 lies beyond the last step and gives two zeros.
    EXPECT_EQ(road.GetMinMax(1), std::pair(0, 4));
    EXPECT_EQ(road.GetMinMax(5), std::pair(4, 5));
    EXPECT_EQ(road.GetMinMax(7), std::pair(0, 0));
    EXPECT_EQ(road.GetAccountLevelToUnlock2v2(), 5);
    EXPECT_EQ(road.GetUnlockSpecialStepIndex(), -1);
}

TEST_F(Awards, ExperimentsCountFromTheNextReloadUnlessTheyAreBroken) {
    // Puts one value from each of the three parts that the experiment can replace into a string:
    // the curve, the road and the advertisements.
    const auto state = [] {
        const AwardConfiguration& awards = Config::Awards();
        return Format("{0} {1} {2}", awards.GetXpRequiredToLevel(1), awards.RunnersRoad.Steps.size(),
                      awards.GetPlacementIdFromOfferCategoryAndSlot("deal", "ad-1"));
    };
    EXPECT_EQ(state(), "10 3 first");
    TakePartIn("ad_placements", R"({"xp_curve": {"baseExperiencePerLevel": 7}, "runners_road": {"steps": [{}]},
        "adPlacements": {"gems": {"type": "deal", "offerSlot": "ad-1", "placementId": "second"}}})");
    // Taking part changes nothing yet, as the tables were built when the configuration was loaded.
    EXPECT_EQ(state(), "10 3 first");
    Config::Reload();
    EXPECT_EQ(state(), "7 1 second");

    // A curve that is a number and a road without steps are both unusable. The configured values
    // return, not those of the experiment before.
    TakePartIn("ad_placements", R"({"xp_curve": 3, "runners_road": {"steps": []}})");
    Config::Reload();
    EXPECT_EQ(state(), "10 3 first");
    EXPECT_THAT(Log.Lines(), testing::Contains(HasSubstr("from experiment ad_placements")).Times(3));
}

TEST_F(Awards, AnswerFromTheirTables) {
    const AwardConfiguration& awards = Config::Awards();
    // An index outside the table is moved to its nearest end, here the first value 6 or the last
    // value 9.
    EXPECT_EQ(awards.DailyGemBank.GetValue(-3), 6);
    EXPECT_EQ(awards.DailyGemBank.GetValue(99), 9);
    // The highest threshold not above 250 decides, which is 200 with 15. Nothing is interpolated
    // or added up.
    EXPECT_EQ(awards.CalculatePawtokenCompensation(250, {{100, 5}, {200, 15}, {300, 40}}), 15);
    EXPECT_TRUE(awards.Referral.IsFriendReferralReward(1001));
    // The upper end of the range belongs to it.
    EXPECT_TRUE(awards.GameModes.ElitesConfig.GetRewardConfigs(ElitesLeagueType::Global)[0].PositionRange.Within(3));
    EXPECT_EQ(awards.GameModes.ElitesConfig.OpenPlayWindows[0].GetStartTime(), TimeSpan::FromHours(18.5));
    EXPECT_EQ(awards.CrossPromoRewards.ToString(),
              "OXA Cross Promotion Rewards:\n\nGuaranteed:\n\t\t:\t [5 x 101 (101)]\n\tPrestige:\n\t\t2:\t [1 x 102 "
              "(102)]\n");
}

TEST_F(Awards, ReferralRewardsAreClaimedOneAfterTheOther) {
    FriendReferralManager& referrals = *Storage::FriendReferralManager;
    referrals.UpdateReferralRewards({1, true, true});
    // The last flag marks a reward as claimed. Reward 1 is done, so the open ones are 2 and the
    // invitee's 10, which makes two.
    referrals.UpdateReferralRewards({2, true, false});
    referrals.UpdateInviteeRewards({10, true, false});
    EXPECT_EQ(referrals.GetNumberOfUnclaimedRewards(), 2);
    EXPECT_EQ(referrals.GetNextReferralReward()->Id, 2);
    // An update for a known id replaces its state. All referral rewards are now claimed although
    // the invitee's is still open, so the two kinds are counted apart.
    referrals.UpdateReferralRewards({2, true, true});
    EXPECT_TRUE(referrals.HasClaimedAllReferralRewards());
}

TEST(Settings, NameTheEntryPointAndTheLevelsOfTheLog) {
    using namespace Core::Log;
    FreshModel model;
    model.Configure("Settings/NetworkConfig",
                    R"({"ProductionPostUrl": "https://entry", "OverriddenAddress": "here", "UseHttp": true})");
    EXPECT_EQ(NetworkConfig::Instance().EntryPointPostUrl(), "https://entry");
    NetworkConfig::Instance().OverrideEntryPointAddress = true;
    // The override replaces the whole configured address. UseHttp decides the scheme, and the port
    // is added.
    EXPECT_EQ(NetworkConfig::Instance().EntryPointPostUrl(), "http://here:6389");

    model.Configure("Settings/LoggerConfig",
                    R"({"Loggers": [{"Name": "Shop", "Level": 4}, {"Name": "Ads"}, {"Name": "Moon"}]})");
    LoggerConfig::SetupLoggers();
    // The exchange also sets the level back, because the loggers are global and would carry it
    // into later tests. The other two entries, one without a level and one with an unknown name,
    // leave no line in the log.
    EXPECT_EQ(Loggers::Shop.level.exchange(LogLevel::Info), LogLevel::Error);
    EXPECT_THAT(model.Log.Lines(), testing::ElementsAre(HasSubstr("Changing level for Shop")));
}

}  // namespace

}  // namespace Vantrell::Game
