/*
 * Checks how parameters of experiments are read and how a player is placed in a group. Experiments
 * reach Abba in two ways: as a finished list with SetExperiments, or worked out on the device by
 * LoadLocalExperiments from the configuration, the player id and the overrides. Hence the id, the
 * configuration and the overrides have to be set before loading.
 */
#include "model/account/experiments.h"

#include <gmock/gmock.h>

#include "model/account/local_experiments.h"
#include "model/account/player_account.h"
#include "model/config/application_config.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

TEST(Experiments, GiveTheFirstValueOfAParameter) {
    FreshModel model;
    Abba& abba = *Storage::Abba;
    EXPECT_FALSE(abba.IsParameterTrueInAnyExperiment("info"));
    abba.SetExperiments(ReadJson<std::vector<ExperimentDTO>>(R"([
        {"id":"a","group":{"index":1,"parameters":{"info":false,"rtt":"fast","lead":"7","maps":"true","none":null}}},
        {"id":"b","hasConfigChanges":true,"group":{"parameters":{"info":true,"curve":{"x":[1,2]}}}}])",
                                                             "test"));

    // Experiment "a" says false and "b" says true: the first that has the parameter decides, in
    // spite of the method's name.
    EXPECT_FALSE(abba.IsParameterTrueInAnyExperiment("info"));
    // "fast" is no number, so the fallback is used and the log tells of it, while "7" in quotes is
    // read as 7.
    EXPECT_EQ(abba.GetExperimentParameterOrFallback("rtt", 150), 150);
    EXPECT_THAT(model.Log.Lines().back(), testing::HasSubstr("experiment parameter rtt"));
    EXPECT_EQ(abba.GetExperimentParameterOrFallback("lead", 5), 7);
    EXPECT_EQ(abba.GetExperimentParameterOrFallback("none", 5), 5);
    EXPECT_TRUE(abba.IsParameterTrueInAnyExperiment("maps"));
    EXPECT_EQ(abba.TryGetExperimentParameter<RawJson>("curve"), RawJson{R"({"x":[1,2]})"});
    EXPECT_EQ(abba.TryGetExperiment("a")->Group.Index, 1);
    EXPECT_EQ(abba.TryGetExperiment("c"), nullptr);
    EXPECT_TRUE(ApplicationConfig::Instance().FlagRefreshConfig);
}

TEST(Experiments, PlaceAPlayerByTheHashOfSaltAndId) {
    EXPECT_EQ(Experiment::GetGroupIndex("abc", "123"), 67);  // its hash begins with a negative number
    EXPECT_EQ(Experiment::GetGroupIndex("salt", "me"), 0);

    FreshModel model;
    Storage::Account->SetPlayerId("123");
    // range_min belongs to the group and range_max doesn't. The player's 67 therefore misses group
    // 0, which ends before 67, and falls into group 1.
    const std::string groups =
        R"("groups": [{"index": 0, "range_max": 67}, {"index": 1, "range_min": 67, "range_max": 68}])";
    model.Configure("Dynamic/experiments", R"([{"id": "abc", )" + groups + R"(}, {"id": "forced", )" + groups + "}]");
    model.Configure("Dynamic/experiments-dev", R"([{"id": "forced", "groups": [{"index": 8}, {"index": 9}]}])");
    model.Hooks.IsForTester = [] { return true; };
    ExperimentOverrides::SetGroupOverride("forced", 1);
    Storage::Abba->LoadLocalExperiments();
    ASSERT_EQ(Storage::Abba->GetExperiments().size(), 2u);
    EXPECT_EQ(Storage::Abba->TryGetExperiment("abc")->Group.Index, 1);
    // The entry for testers replaces the one with the same id, so two experiments remain. The
    // override 1 is a position in the list of groups, which is why it gives the group with index
    // 9.
    EXPECT_EQ(Storage::Abba->TryGetExperiment("forced")->Group.Index, 9);
    EXPECT_EQ(model.Preferences.GetInt("abba_override_forced-group"), 1);

    ExperimentOverrides::WipeGroupOverride("forced");
    EXPECT_THROW(Storage::Abba->LoadLocalExperiments(), std::runtime_error);  // no group has a range
}

}  // namespace

}  // namespace Vantrell::Game
