/*
 * Checks which filter includes which entity as seen from runner 0, in a race without teams and in
 * one of two against two.
 */
#include "simulation/behaviors/filters.h"

#include <gtest/gtest.h>

#include "support/powerup_ids.h"
#include "support/test_race.h"

namespace Vantrell::Qelm {

TEST(EntityFilters, KnowFriendsOnlyInARaceOfTeamsAndNeverIncludePassives) {
    using enum EntityFilters;
    constexpr int passive = 7800;
    for (const GameMode mode : {GameMode::QuickPlay, GameMode::TwoVsTwo}) {
        TestRace race({.runners = 4, .mode = mode});
        const std::pair<const Entity*, EntityFilters> cases[] = {
            {&race.Runner(0), Owner},
            {&race.Runner(1), mode == GameMode::TwoVsTwo ? Friendly : Enemy},
            {&race.Runner(2), Enemy},
            {&race.Spawn(2, Shield, {}), Powerups},
            {&race.Spawn(2, passive, {}), None},
            {race.Session().PowerupBoxes[0], None},
            {nullptr, None},
        };
        // Each filter is tried alone and must include the entity exactly when it is the expected
        // one. None equals none of the four, so passives, boxes and null have to be refused by all
        // of them.
        for (const auto& [other, includedBy] : cases) {
            for (const EntityFilters filter : {Enemy, Friendly, Owner, Powerups}) {
                EXPECT_EQ(SimulationExtensions::Include(filter, race.Runner(0), other, race.Session()),
                          filter == includedBy);
            }
        }
    }
}

}  // namespace Vantrell::Qelm
