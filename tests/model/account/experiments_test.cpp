#include "model/account/experiments.h"

#include <gmock/gmock.h>

#include "model/config/application_config.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

TEST(Experiments, GiveTheFirstValueOfAParameter) {
    FreshModel model;
    Abba& abba = *Storage::Abba;
    EXPECT_FALSE(abba.IsParameterTrueInAnyExperiment("info"));
    abba.SetExperiments(ReadJson<std::vector<ExperimentDTO>>(R"([
        {"id":"a","group":{"index":1,"parameters":{"info":false,"rtt":"fast"}}},
        {"id":"b","hasConfigChanges":true,"group":{"parameters":{"info":true,"curve":{"x":[1,2]}}}}])",
                                                             "test"));

    EXPECT_FALSE(abba.IsParameterTrueInAnyExperiment("info"));
    EXPECT_EQ(abba.GetExperimentParameterOrFallback("rtt", 150), 150);
    EXPECT_THAT(model.Log.Lines().back(), testing::HasSubstr("experiment parameter rtt"));
    EXPECT_EQ(abba.TryGetExperimentParameter<RawJson>("curve"), RawJson{R"({"x":[1,2]})"});
    EXPECT_EQ(abba.TryGetExperiment("a")->Group.Index, 1);
    EXPECT_EQ(abba.TryGetExperiment("c"), nullptr);
    EXPECT_TRUE(ApplicationConfig::Instance().FlagRefreshConfig);
}

}  // namespace

}  // namespace Vantrell::Game
