/*
 * Drives runners over small tracks and compares running, jumping, climbing, slamming and sliding
 * with expected numbers. The tests press or hold buttons for some frames and read position,
 * velocity and state in between. A frame moves a runner by 0.03 of its velocity, so the top speed
 * of 14 gives 0.42 units a frame, and several expected lengths follow from that. Fly and RunToWall
 * bring a race into situations that more than one test needs. The last test rewinds after each
 * frame to see that colliders follow the state.
 */
#include <gtest/gtest.h>

#include "courses.h"
#include "simulation/config/avatar_config.h"

namespace Vantrell::Qelm {
namespace {

constexpr QelmInput Jump{.Jump = true};
constexpr QelmInput Slam{.SlamButton = true};

// Height is the greatest rise above the start, length the way along X, and frames the number of
// steps from the first press to the landing.
struct Flight {
    double height = 0;
    double length = 0;
    int frames = 0;
};

// Jumps, presses again in the given frames of the flight, and lands.
Flight Fly(TestRace& race, std::initializer_list<int> pressesAgain = {}) {
    const Vector2D start = race.Position();
    Flight flight;
    // At least three frames pass, since the ground may still be reported right after the jump, and
    // 200 ends a flight that doesn't land. Frames count from 0, so a press in frame 14 is the
    // fifteenth step.
    do {
        const bool presses = flight.frames == 0 || std::ranges::count(pressesAgain, flight.frames) > 0;
        race.Press(0, {.Jump = presses});
        flight.height = std::max(flight.height, Real(race.Position().Y - start.Y));
    } while (++flight.frames < 3 || (!race.State().GroundUnder && flight.frames < 200));
    flight.length = Real(race.Position().X - start.X);
    return flight;
}

void RunToWall(TestRace& race) {
    race.SkipCountdown();
    // ASSERT_TRUE returns from the function it stands in, so this one has to return void, and
    // without a wall the last two steps are skipped.
    ASSERT_TRUE(race.StepUntil([&] { return race.State().WallInFront; }));
    race.Step(2);
}

TEST(Running, StartsAtHalfSpeedAndHasItsTopSpeedASecondLater) {
    TestRace race;
    race.Hold(0, Jump);  // it doesn't count yet
    race.StepTo(300);
    EXPECT_EQ(race.Velocity().X, Fixed(0));
    EXPECT_TRUE(race.State().GroundUnder);
    race.Step();
    EXPECT_EQ(race.Velocity().X, Units(7));
    race.Step(20);
    EXPECT_LT(race.Velocity().X, Units(14));
    race.Step(10);
    EXPECT_EQ(race.Velocity().X, Units(14));

    const Fixed before = race.Position().X;
    race.Step(30);
    // 30 frames x 14 x 0.03 = 12.6.
    EXPECT_NEAR(Real(race.Position().X - before), 12.6, 0.05);
    // The button has been down since before the start, so there was no fresh press and hence no
    // jump.
    EXPECT_EQ(race.State().JumpState.JumpFrame, 0);
}

TEST(Running, SpeedAboveTheTopWearsOffButLessSoDownhill) {
    TestRace race({.map = TrackWith({{150, -50}})});
    RunUpToSpeed(race);
    race.Place(0, race.Position(), Units(30, 0));
    race.Step();
    // The frame gives 0.15 and takes two percent: 30.15 x 0.98 = 29.547.
    EXPECT_NEAR(Real(race.Velocity().X), 30.15 * 0.98, 0.01);

    race.StepUntil([&] { return race.Position().X > Units(StepAt + 140); });
    EXPECT_NEAR(Real(race.Velocity().X), 20, 1);  // the slope outweighs the braking that begins at 18
    // The slope ends 150 behind StepAt, and 50 units of level ground bring the speed back to
    // exactly 14.
    race.StepUntil([&] { return race.Position().X > Units(StepAt + 200); });
    EXPECT_EQ(race.Velocity().X, Units(14));
}

TEST(Running, SurvivesAnyFallAndCoastsToAStopBehindTheFinish) {
    TestRace race({.map = TrackWith({{0, -80}})});
    race.SkipCountdown();
    Fixed fastestFall;
    ASSERT_TRUE(race.StepUntil([&] {
        fastestFall = std::min(fastestFall, race.Velocity().Y);
        return race.State().FinishedRace;
    }));
    // Falling speed stops growing at 28. TrackWith puts the teleport line at -200, far below this
    // ground at -80, so the runner really lands.
    EXPECT_EQ(fastestFall, Units(-28));
    EXPECT_EQ(race.State().LifeState.LifeEnd, 0);

    race.Step(200);
    EXPECT_EQ(race.Velocity().X, Fixed(0));
    EXPECT_LT(race.Position().X, race.Session().FinishLinePos.X + Units(10));
}

TEST(Animals, EachHasItsOwnTricksAndManagesASlopeOf25DegreesAndAWall) {
    std::set<std::pair<int, int>> tricks;
    for (const AvatarConfig* animal : ShippedRaceConfig().Avatars) {
        SCOPED_TRACE(animal->name);
        // emplace reports false for a pair that the set already holds, so two animals with the
        // same ability and passive fail here.
        EXPECT_TRUE(tricks.emplace(animal->ArsenalConfig.Ability, animal->ArsenalConfig.Passive).second);
        AnimalState state;
        state.id = animal->id;
        // A rise of 14 over 30 units is a slope of 25 degrees, and from 14 to 24 stands a wall of
        // ten.
        TestRace race({.animals = {state}, .map = TrackWith({{30, 14}, {40, 14}, {40, 24}})});
        RunUpToSpeed(race);
        // A passive may change the top speed, so its factor is read from the race and not taken to
        // be 1.
        const Fixed fromPassive = race.Runner().GetMod<SpeedMod>().TopSpeedMultiplier;
        EXPECT_EQ(race.Velocity().X, animal->RunBehavior.MaxSpeed * fromPassive);
        EXPECT_EQ(race.State().PassivePowerups.size(), 1u);

        EXPECT_TRUE(race.StepUntil([&] { return race.Position().X > Units(StepAt + 39); }, 400));
        // One unit is left to the wall, so the button goes down at its foot and not on the
        // plateau.
        race.Step(5);
        race.Hold(0, Jump);
        EXPECT_TRUE(race.StepUntil([&] { return race.Position().X > Units(StepAt + 42); }, 90));
        EXPECT_EQ(race.State().LifeState.LifeEnd, 0);
    }
}

TEST(Jumping, ReachesItsHeightOnceFromTheGroundAndOnceInTheAir) {
    TestRace race;
    RunUpToSpeed(race);
    const Flight single = Fly(race);
    EXPECT_NEAR(single.height, 3.8, 0.15);
    // 28 frames x 0.42 = 11.8 units, so length and frames agree.
    EXPECT_NEAR(single.length, 12, 0.5);
    EXPECT_NEAR(single.frames, 28, 1);

    race.Step(30);
    // Frame 14 is about the middle of the 28, near the top of the arc.
    const Flight twice = Fly(race, {14});
    EXPECT_NEAR(twice.height, 6.6, 0.3);
    EXPECT_NEAR(twice.length, 19.5, 1.5);

    race.Step(30);
    // By frame 28 both jumps are used up, so the third press doesn't lengthen the flight.
    EXPECT_NEAR(Fly(race, {14, 28}).frames, twice.frames, 1);
    race.Press(0, Jump, 90);  // holding jumps once
    // Three flights and the long press make 4 jumps from the ground; the two flights with a press
    // in frame 14 make 2 double jumps.
    EXPECT_EQ(race.Session().GameStats.GetPlayerStats(0).Jumps, 4);
    EXPECT_EQ(race.Session().GameStats.GetPlayerStats(0).DoubleJumps, 2);
}

TEST(Jumping, CountsAsFromTheGroundForFourFramesBeyondAnEdge) {
    for (const int framesInAir : {4, 5}) {
        TestRace race({.map = TrackWith({{0, -30}})});
        race.SkipCountdown();
        // In its fourth frame in the air the runner still jumps as if from the ground; in the
        // fifth the same press uses the jump in the air.
        race.StepUntil([&] { return race.State().FramesInAir(race.Frame()) == framesInAir; });
        race.Press(0, Jump);
        EXPECT_EQ(race.State().JumpState.HasJumped, framesInAir == 4);
        EXPECT_EQ(race.State().JumpState.HasDoubleJumped, framesInAir == 5);
    }
}

TEST(Jumping, ACeilingEndsTheLightnessOfTheArc) {
    MapConfig map = FlatTrack();
    map.Terrains.emplace_back().points = {Units(-30, 4), Units(200, 4)};
    TestRace race({.map = map});
    RunUpToSpeed(race);
    race.Press(0, Jump);
    EXPECT_EQ(race.State().BodyState.GetGravityMultiplier(), Units(0.9));
    ASSERT_TRUE(race.StepUntil([&] { return race.State().CeilingAbove; }, 8));
    // Without the ceiling the multiplier would still be 0.9 here; the bump has to reset it at
    // once.
    EXPECT_EQ(race.State().BodyState.GetGravityMultiplier(), Units(1));
}

TEST(Climbing, AWallOfTenTakesUnderTwoSecondsAndEndsInAVaultWithAPush) {
    TestRace race({.map = TrackWith({{0, 10}})});
    RunToWall(race);
    const int start = race.Frame();
    race.Hold(0, Jump);
    race.Step();
    EXPECT_EQ(race.Velocity().Y, Units(14));  // the press leaps
    race.Step(10);
    EXPECT_TRUE(race.State().ClimbState.Climbing);
    // The leap of 14 has given way to a steady 8, or 0.24 a frame, at which ten units take about
    // 42 frames. The way over the edge fits into the rest of the 55.
    EXPECT_EQ(race.Velocity().Y, Units(8));

    ASSERT_TRUE(race.StepUntil([&] { return race.State().ClimbState.Vaulting; }, 60));
    EXPECT_NEAR(Real(race.Velocity().Y), 9, 0.01);
    ASSERT_TRUE(race.StepUntil([&] { return !race.Powerups(7995).empty(); }, 20));
    ASSERT_TRUE(race.StepUntil([&] { return race.State().GroundUnder && race.Position().X > Units(StepAt); }, 30));
    EXPECT_NEAR(race.Frame() - start, 55, 10);
    // Still one, so neither the vault's later frames nor the landing spawned another.
    EXPECT_EQ(race.Powerups(7995).size(), 1u);
    EXPECT_EQ(race.CheckRollbacks({.from = 440}).difference, "");
}

TEST(Climbing, WithoutTheButtonARunnerHangsOnAndThenSlidesDown) {
    TestRace race({.map = TrackWith({{0, 30}})});
    RunToWall(race);
    race.Press(0, Jump, 40);
    ASSERT_TRUE(race.StepUntil([&] { return race.State().ClimbState.IsLatched; }, 10));
    const Fixed height = race.Position().Y;
    // Once latched, it keeps its height for 41 frames before it begins to slide.
    race.Step(41);
    EXPECT_EQ(race.Position().Y, height);
    race.Step(10);
    EXPECT_TRUE(race.State().ClimbState.Sliding);
    // One frame of full gravity, 1.47, and eight at 15 percent give -3.234. Another such frame
    // would add 0.22, more than the tolerance.
    EXPECT_NEAR(Real(race.Velocity().Y), -1.47 - 8 * 1.47 * 0.15, 0.1);

    race.Press(0, Jump);
    EXPECT_EQ(race.Velocity().Y, Units(14));
}

TEST(Slamming, InTheAirItBringsTheRunnerDownAndShakesTheCamera) {
    TestRace race({.localRunner = 0});
    RunUpToSpeed(race);
    race.Press(0, {.Jump = true, .SlamButton = true});  // on the ground, so this slides
    EXPECT_FALSE(race.State().InSlam());
    // The press also made the runner jump, so ten frames later it is in the air and the same
    // button slams.
    race.Step(10);
    race.Press(0, Slam, 2);
    EXPECT_EQ(race.Powerups(7996).size(), 1u);
    // The mask holds nothing but terrain until the slam is over; further down it must be the
    // normal one again.
    EXPECT_EQ(race.Runner().MainCollider->GetLayerMask(), NOX::NOXLayer::HitTerrain);

    ASSERT_TRUE(race.StepUntil([&] { return !race.State().InSlam(); }, 9));
    EXPECT_TRUE(race.State().GroundUnder);
    race.Step(10);  // the delay
    EXPECT_NEAR(Real(race.State().CameraTrauma.Trauma), 0.4, 0.001);
    race.Step(14);
    EXPECT_EQ(race.State().CameraTrauma.Trauma, Fixed(0));
    EXPECT_EQ(race.Runner().MainCollider->GetLayerMask(), PlayerEntity::LayerMask);
    // The press on the ground is not counted as a slam.
    EXPECT_EQ(race.Session().GameStats.GetPlayerStats(0).Slams, 1);
}

TEST(Sliding, LowersTheRunnerAndLetsItJumpHigherTowardTheEnd) {
    TestRace race;
    RunUpToSpeed(race);
    // Held by reference, so Enabled shows the present state each time it is read below.
    const NOX::NOXCollider& low = race.Runner().GetBody()->GetCollider(1);
    EXPECT_EQ(dynamic_cast<const NOX::NOXPolygonCollider&>(low).Polygon.VertexCount, 8);
    race.Press(0, Slam, 3);
    EXPECT_FALSE(race.State().InSlam());
    EXPECT_TRUE(low.Enabled);
    EXPECT_EQ(race.Runner().MainCollider->GetLayer(), NOX::NOXLayer::PlayerSlideLayer);
    race.Step(25);
    EXPECT_FALSE(low.Enabled);
    EXPECT_EQ(race.Runner().MainCollider->GetLayer(), PlayerEntity::Layer);

    race.Press(0, Slam, 12);
    // A normal jump rises 3.8; one that starts twelve frames into a slide must pass 4.8.
    EXPECT_GT(Fly(race).height, 4.8);  // the push that comes with it must not end the jump
}

TEST(Sliding, ARewindOfAnyDepthFindsTheCollidersAsThePhysicsDidThen) {
    TestRace race;
    RunUpToSpeed(race);
    const auto colliders = [&] {
        const NOX::NOXCollider& main = *race.Runner().MainCollider;
        return std::tuple(main.GetLayer(), main.GetLayerMask(), race.Runner().GetBody()->GetCollider(1).Enabled);
    };
    std::map<int, decltype(colliders())> beforeFrame;
    for (int i = 0; i < 90; ++i) {
        beforeFrame[race.Frame()] = colliders();
        // The press at 30 slides on the ground, and the one at 65 comes five frames into a jump
        // and slams, so the colliders change in both ways.
        race.Press(0, {.Jump = i == 60, .SlamButton = i == 30 || i == 65});
        for (const int depth : {1, 29}) {
            // A rewind to before the first noted frame would have nothing to be compared with.
            if (depth > i) continue;
            race.Session().Rewind(depth);
            EXPECT_EQ(colliders(), beforeFrame[race.Frame()]) << i << " back by " << depth;
            // Back to the newest frame, so that the next depth and the next press start from
            // there.
            race.Session().FastForward(depth);
        }
    }
}

}  // namespace
}  // namespace Vantrell::Qelm
