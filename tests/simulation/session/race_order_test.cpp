/*
 * Puts runners at chosen positions and checks which drop table the session picks for one of them
 * and in what order it lists them. A table is recognised by its address within the race's config,
 * so an equal table from elsewhere would not pass. The lookup depends on each runner's place,
 * which a test either writes into the state by hand or lets a step of the rules work out.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "support/log_capture.h"
#include "support/test_race.h"

namespace Vantrell::Qelm {

namespace {

// Names the table that the runner would roll on: "close 2", "far 0", "catch-up".
std::string TableFor(TestRace& race, int runner) {
    const DropTableConfig& config = race.Config().DropTableConfig;
    const DropTableSet& set =
        race.Session().GetGameMode() == GameMode::TwoVsTwo ? config.DropTable2v2 : config.DropTable4vs;
    const DropTable* table = race.Session().GetDropTable(race.Runner(runner), 0);
    // The loop counts by the close list but reads the far list at the same index, so the far list
    // must be at least as long. A null table matches no address and ends as "none".
    for (size_t i = 0; i < set.CloseDropTableByPositionIndex.size(); ++i) {
        if (table == &set.CloseDropTableByPositionIndex[i]) return Format("close {0}", i);
        if (table == &set.FarDropTableByPositionIndex[i]) return Format("far {0}", i);
    }
    return table == &set.CatchUpTable ? "catch-up" : "none";
}

}  // namespace

TEST(RaceOrder, ChoosesADropTableByPlaceAndDistanceToTheRivals) {
    QelmConfig config = ShippedRaceConfig();
    // The leader is measured against the runner behind, with a limit of 10, and the last runner
    // against the one ahead, with a limit of 20. So 100 to 89 is 11 and far, while 80 to 60 is 20
    // and still close. Past 40 the last runner gets the catch-up table: 80 to 39 does, 80 to 40
    // does not.
    config.DropTableConfig.FarAheadThreshold = Units(20);
    config.DropTableConfig.FarBehindThreshold = Units(10);
    config.DropTableConfig.CatchUpThreshold = Units(40);
    using enum GameMode;
    const struct {
        std::vector<int> x;  // of the runners, who lie in the order of their indices
        int asking;
        std::string table;
        int finished = 0;
        GameMode mode = QuickPlay;
    } cases[] = {
        {{100, 90, 80, 70}, 0, "close 0"},
        {{100, 89, 80, 70}, 0, "far 0"},
        {{100, 80, 70, 60}, 1, "far 1"},  // between two, the thresholds themselves count as far
        {{100, 81, 70, 60}, 1, "close 1"},
        {{100, 80, 71, 60}, 1, "close 1"},
        {{100, 90, 80, 60}, 3, "close 3"},
        {{100, 90, 80, 59}, 3, "far 3"},
        {{100, 90, 80, 40}, 3, "far 3"},
        {{100, 90, 80, 39}, 3, "catch-up"},
        {{500, 90, 85, 70}, 1, "close 0", 1},  // the leader has finished
        {{100}, 0, "close 0"},
        {{100, 95, 50, 40}, 1, "far 0", 0, TwoVsTwo},  // the mate ahead is no rival
        {{100, 95, 90, 69}, 3, "far 2", 0, TwoVsTwo},
    };
    for (const auto& [x, asking, table, finished, mode] : cases) {
        TestRace race({.runners = static_cast<int>(x.size()), .mode = mode, .config = &config});
        for (int i = 0; i < std::ssize(x); ++i) {
            race.State(i).BodyState.Position.X = Units(x[i]);
            race.State(i).RacePosition = i + 1;
            race.State(i).FinishedRace = i < finished;
        }
        EXPECT_EQ(TableFor(race, asking), table) << testing::PrintToString(x);
    }
}

TEST(RaceOrder, IsThatOfJoiningUntilTheRulesHaveRun) {
    TestRace race({.runners = 3});
    EXPECT_EQ(race.Session().GetPlayersByRacePosition(0), race.Session().GetAllPlayers());
    EXPECT_EQ(TableFor(race, 2), "close 0");

    race.Place(2, Units(20, 0.7));
    race.Step();
    EXPECT_THAT(race.Session().GetPlayersByRacePosition(0),
                testing::ElementsAre(&race.Runner(2), &race.Runner(0), &race.Runner(1)));
}

TEST(RaceOrder, ReportsAPlaceThatTheTablesLack) {
    QelmConfig config = ShippedRaceConfig();
    config.DropTableConfig.DropTable4vs.CloseDropTableByPositionIndex.resize(1);
    TestRace race({.runners = 2, .config = &config});
    // Without this step the runner would have no place yet and would be looked up as "close 0",
    // which still exists.
    race.Step();
    LogCapture log;
    EXPECT_EQ(race.Session().GetDropTable(race.Runner(1), 0), nullptr);
    EXPECT_THAT(log.Lines(), testing::ElementsAre("error Game:There is no drop table for place 2"));
}

}  // namespace Vantrell::Qelm
