/*
 * Lines runners up at chosen distances and checks which catch-up threshold applies to each, then
 * which status effects a catch-up timer touches and at what ratio.
 */
#include <gtest/gtest.h>

#include "field.h"
#include "simulation/config/effects/status_effect_config.h"

namespace Vantrell::Qelm {
namespace {

using Threshold = CatchUpConfig::Threshold;

TEST(CatchUp, TheLeaderIsMeasuredByItsLeadAndTheOthersByTheLeader) {
    CatchUpConfig config;
    config.Leader = {{Units(0)}, {Units(25)}};
    config.BehindLeader = {{Units(0)}, {Units(20)}, {Units(50)}};
    TestRace race({.runners = 4});
    const auto thresholdOf = [&](int runner) {
        // Comparing addresses shows which entry was chosen even where two hold equal values, so
        // the function must return a reference into the config.
        return &config.GetActiveThreshold(race.Runner(runner), race.Session(), 0);
    };

    // The leader is 10 ahead, short of 25. The others are 10, 35 and 60 behind him, which selects
    // the entries from 0, 20 and 50.
    LineUp(race, {100, 90, 65, 40});
    EXPECT_EQ(thresholdOf(0), &config.Leader[0]);
    EXPECT_EQ(thresholdOf(1), &config.BehindLeader[0]);
    EXPECT_EQ(thresholdOf(2), &config.BehindLeader[1]);
    EXPECT_EQ(thresholdOf(3), &config.BehindLeader[2]);

    // Runner 0 no longer counts as leader here, so runner 1 is measured by his own lead.
    LineUp(race, {401, 95});
    EXPECT_EQ(thresholdOf(0), &Threshold::Default) << "ahead of the acting leader";
    EXPECT_EQ(thresholdOf(1), &config.Leader[1]);

    LineUp(race, {403, 402, 401});
    EXPECT_EQ(CatchUpConfig::DetermineActingLeader(race.Session(), 0), nullptr);
    EXPECT_EQ(thresholdOf(3), &config.BehindLeader[0]) << "the last one has nobody to compare with";

    race.Session().Onboarding = true;
    EXPECT_EQ(thresholdOf(3)->PassiveAbilityCharge, Fixed(0));
}

TEST(CatchUp, ExclusionBeatsAnEffectsKindAndItsKindBeatsItsId) {
    // Effect 2 is listed with a ratio and also excluded, and exclusion wins. Effect 1 gets 0.5 as
    // a Slow, and its own 0.25 only when its kind is not listed.
    const CatchUpConfig::EffectTimerProperties timer{.AffectedStatusEffectsToRatios = {{Effect::Slow, Units(0.5)}},
                                                     .SpecificEffects = {{1, Units(0.25)}, {2, Units(0.25)}},
                                                     .ExcludedEffects = {2}};
    const struct {
        int id;
        Effect kind;
        std::optional<Fixed> ratio;
    } cases[] = {{1, Effect::Slow, Units(0.5)},
                 {1, Effect::Freeze, Units(0.25)},
                 {2, Effect::Slow, {}},
                 {3, Effect::Freeze, {}}};
    for (const auto& [id, kind, ratio] : cases) {
        StatusEffectConfig effect;
        effect.Id = id;
        effect.Type = kind;
        EXPECT_EQ(timer.AffectsStatusEffect(effect), ratio) << id;
    }
}

}  // namespace
}  // namespace Vantrell::Qelm
