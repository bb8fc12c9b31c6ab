/*
 * Checks how a race is decided: places, the finish, the team mode, the counters of a long lead and
 * the rescue of fallen runners. The tests put runners at chosen X with LineUp or Place, let the
 * rules run for a frame or more and read the outcome from the session or a runner's state. Within
 * a race the calls build on one another, as a runner who has crossed the line stays finished in
 * later frames. The line lies at 400, and runners 0 and 1 form one team in the team mode, 2 and 3
 * the other.
 */
#include <gmock/gmock.h>
#include <set>

#include "field.h"
#include "simulation/behaviors/rules/game_modes.h"

namespace Vantrell::Qelm {
namespace {

using testing::ElementsAre;

constexpr double finish = 400;

// Element i is the place of runner i, not the runner on place i. Reads offset 0, the current
// frame.
std::vector<int> Places(TestRace& race) {
    std::vector<int> places;
    for (const PlayerEntity* runner : race.Session().GetAllPlayers()) places.push_back(runner->GetRacePosition(0));
    return places;
}

// Needs a race in the team mode, since the pointer is dereferenced without a check.
const DuosBehavior& Duos(TestRace& race) { return *race.Session().TryGetSessionBehaviorOfType<DuosBehavior>(); }

TEST(RacePositions, FinishedRunnersKeepTheirPlaceAndTiesGoToTheHigherId) {
    TestRace race({.runners = 4});
    LineUp(race, {10, 30, 30, 20});
    // Runners 1 and 2 both stand at 30, and runner 2, with the higher id, gets the better place.
    EXPECT_THAT(Places(race), ElementsAre(4, 2, 1, 3));
    // Moves runner 0 alone, so that it finishes a frame before the others. Runner 3 then goes 49
    // units further in the next frame and still comes second.
    LineUp(race, {finish + 1});
    LineUp(race, {finish + 1, 30, 40, finish + 50});
    EXPECT_THAT(Places(race), ElementsAre(1, 4, 3, 2));
}

TEST(RaceFinish, TheLineItselfCounts) {
    TestRace race;
    race.StepTo(100);
    // One raw step, the smallest difference a Fixed can hold, short of the line.
    race.Place(0, {Units(finish) - Fixed::FromRaw(1), Units(5)});
    race.Step();
    EXPECT_FALSE(race.State().FinishedRace);
    race.Place(0, Units(finish, 5));
    race.Step();
    EXPECT_TRUE(race.State().FinishedRace);
    // That is -199: a finish this early is stored as a negative frame.
    EXPECT_EQ(race.State().FinishFrame, 101 - 300);
    EXPECT_TRUE(race.Session().GameOver());
}

TEST(RaceFinish, WhoHasLeftIsNotWaitedForAndCountsOnce) {
    TestRace race({.runners = 3});
    race.Session().SetDisconnected(race.Runner(0));
    race.Session().SetDisconnected(race.Runner(1));
    LineUp(race, {finish + 1, 10, 20});
    // Runner 0 has both left and finished. Counted twice, it would make three together with runner
    // 1, and the game would end while runner 2 still runs.
    EXPECT_FALSE(race.Session().GameOver()) << "one has left and finished in the same frame";
    LineUp(race, {finish + 1, 10, finish + 1});
    EXPECT_TRUE(race.Session().GameOver());
}

TEST(RaceFinish, AFinishThatIsComputedAgainCountsOnce) {
    TestRace race({.runners = 2, .map = FlatTrack(20)});
    // Behind the start, so that runner 1 doesn't finish as well.
    race.Place(1, Units(-20, 0.7));
    ASSERT_TRUE(race.StepUntil([&] { return race.State().FinishedRace; }));
    // Goes back over the frame of the finish and computes it anew. A second count would reach 2,
    // the number of runners, and end the game.
    race.Session().Rewind(5);
    race.Session().FastForward(5);
    EXPECT_EQ(race.Session().NumPlayersFinished, 1);
    EXPECT_FALSE(race.Session().GameOver());
}

TEST(RaceFinish, AClientWaitsForTheServerAndACustomGameFinishesNobody) {
    TestRace client({.isClient = true});
    LineUp(client, {finish + 1});
    EXPECT_TRUE(client.State().FinishedRace);
    // The client's own runner is marked as finished, but the end of the game isn't decided here.
    EXPECT_FALSE(client.Session().GameOver());

    TestRace custom({.mode = GameMode::CustomGame});
    LineUp(custom, {finish + 1});
    EXPECT_FALSE(custom.State().FinishedRace);
    EXPECT_THAT(Places(custom), ElementsAre(1));
}

TEST(Duos, TheSeedChoosesAmongStartsThatKeepTeamMatesApart) {
    std::set<std::vector<int>> starts;
    for (int seed = 0; seed < 40; ++seed) {
        QelmSession session({.randomSeed = seed * 7919, .gameMode = GameMode::TwoVsTwo}, ShippedRaceConfig());
        DuosBehavior& duos = *session.TryGetSessionBehaviorOfType<DuosBehavior>();
        const std::vector slots{duos.GetPlayerStartIndex(0), duos.GetPlayerStartIndex(1), duos.GetPlayerStartIndex(2),
                                duos.GetPlayerStartIndex(3)};
        EXPECT_THAT(slots, testing::UnorderedElementsAre(0, 1, 2, 3));
        // Runners 0 and 1 hold slots 0 and 2 or slots 1 and 3. As the four slots differ, the other
        // team gets the remaining pair, which is also 2 apart.
        EXPECT_EQ(std::abs(slots[0] - slots[1]), 2);
        starts.insert(slots);
    }
    // Two ways to give the slot pairs to the teams, times two orders within each team: 2 * 2 * 2 =
    // 8. The forty seeds have to reach all of them.
    EXPECT_EQ(starts.size(), 8u);
}

TEST(Duos, TheTeamWithTheLastRunnerLoses) {
    TestRace race({.runners = 4, .mode = GameMode::TwoVsTwo});
    LineUp(race, {finish + 9, 10, finish + 8, 30});
    // One of each team is in and one of each still runs, so the last place is open.
    EXPECT_EQ(Duos(race).GetWinningTeam(), nullptr);
    // Runners 1 and 3 cross in the same frame. Runner 1 is behind runner 3 and so last, which
    // makes the team of runner 2 the winner.
    LineUp(race, {finish + 9, finish + 1, finish + 8, finish + 2});
    EXPECT_EQ(Duos(race).GetWinningTeam(), race.Runner(2).Team);
}

TEST(Duos, TheOthersAreFinishedSomeTimeAfterTheWinners) {
    QelmConfig config = ShippedRaceConfig();
    config.RaceConfig.TwoVsTwoForceFinishDelay = 40;
    TestRace race({.runners = 4, .mode = GameMode::TwoVsTwo, .config = &config});
    race.SkipCountdown();
    LineUp(race, {finish + 1});
    // Keeps the finishes of the two winners apart, so that the test can tell from which of them
    // the 40 frames count: it is the second, runner 1.
    race.Step(10);
    LineUp(race, {finish + 9, finish + 1});
    ASSERT_TRUE(race.StepToEnd(100));
    EXPECT_EQ(race.State(2).FinishFrame, race.State(1).FinishFrame + 40);
    EXPECT_EQ(race.State(3).FinishFrame, race.State(1).FinishFrame + 40);
}

TEST(Duos, ATeamThatHasOnlyLeftDoesNotWin) {
    TestRace race({.runners = 4, .mode = GameMode::TwoVsTwo});
    race.StepTo(650);
    race.Session().SetDisconnected(race.Runner(0));
    race.Session().SetDisconnected(race.Runner(1));
    // Runner 2 finishes while its team mate is still at 10. The team that left gets no win, and
    // without a winner runner 3 isn't finished by force.
    LineUp(race, {100, 90, finish + 1, 10});
    race.Step(5);
    EXPECT_EQ(Duos(race).GetWinningTeam(), nullptr);
    EXPECT_FALSE(race.State(3).FinishedRace);
}

// The first flag is about the gap between the leader and the next rival, the second about the gap
// between the first two and the third. Gaps of 26 count and gaps of 24 don't. In the fourth case
// the first two are team mates, so the nearest rival is at 60, which is 40 behind the leader and
// 35 behind the pair.
TEST(LeadTrackers, CountTheFramesOfALongLead) {
    const struct {
        GameMode mode;
        std::array<double, 4> x;
        bool leaderIsFar, pairIsFar;
    } cases[] = {
        {GameMode::QuickPlay, {100, 74, 70, 60}, true, false},
        {GameMode::QuickPlay, {100, 76, 50, 40}, false, true},
        {GameMode::QuickPlay, {finish + 1, 100, 90, 10}, false, false},  // the lead of a finished runner is none
        {GameMode::TwoVsTwo, {100, 95, 60, 50}, true, true},             // a team mate is no rival
        {GameMode::TwoVsTwo, {100, 50, 95, 40}, false, false},           // rivals are no group
    };
    for (const auto& [mode, x, leaderIsFar, pairIsFar] : cases) {
        SCOPED_TRACE(testing::PrintToString(x));
        TestRace race({.runners = 4, .mode = mode});
        LineUp(race, {x[0], x[1], x[2], x[3]});
        race.Step(2);
        // One frame from LineUp and two from Step make three.
        EXPECT_EQ(race.Session().GetState(0).FirstPlaceFarFrames, leaderIsFar ? 3 : 0);
        EXPECT_EQ(race.Session().GetState(0).LeadingGroupFrames, pairIsFar ? 3 : 0);
        // With the field close together again both counters go back to zero instead of keeping
        // their value.
        LineUp(race, {13, 12, 11, 10});
        EXPECT_EQ(race.Session().GetState(0).FirstPlaceFarFrames + race.Session().GetState(0).LeadingGroupFrames, 0);
    }
}

TEST(Rescue, PutsARunnerDownAtTheLastBoxThatItHasClearlyPassed) {
    MapConfig map = FlatTrack();
    // Not sorted by X, and two boxes share X 50, of which the first listed is expected. A box
    // counts once the runner is more than 5 past it: at 55 the start is still used, at 56 the box
    // at 50.
    map.PowerupBoxes = {Units(100, 9), Units(50, 9), Units(50, 12)};
    const std::pair<double, Vector2D> cases[] = {{55, map.StartPosition},
                                                 {56, Units(50, 9)},
                                                 {104, Units(50, 9)},
                                                 {200, Units(100, 9)},
                                                 {finish + 1, map.FinishPosition}};
    for (const auto& [x, rescue] : cases) {
        TestRace race({.map = map});
        // Low enough for a rescue in the next frame, and falling, so that the zero velocity
        // afterwards means something.
        race.Place(0, Units(x, -20), Units(0, -5));
        race.Step();
        EXPECT_EQ(race.Position(), rescue) << x;
        EXPECT_EQ(race.Velocity(), Vector2D::Zero);
    }
}

TEST(Rescue, AFinishedRunnerMayFallFurther) {
    TestRace race({.runners = 2});
    LineUp(race, {finish + 1});
    race.Place(0, Units(finish + 1, -45));
    race.Step();
    // Still falling at -45, while a runner who hasn't finished is already brought back from -20.
    EXPECT_LT(race.Position().Y, Units(-44));
    EXPECT_TRUE(race.StepUntil([&] { return race.Position() == Units(finish, 0); }, 30));
    EXPECT_EQ(race.CheckRollbacks({.every = 1, .from = 1}).difference, "");
}

}  // namespace
}  // namespace Vantrell::Qelm
