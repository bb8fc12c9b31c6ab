/*
 * Checks speed pads and teleporters, for runners and for powerups. Most tests put one object
 * around X 50, place a runner in it and look at the frame and the vector of the last boost or at
 * the new position. Frame numbers matter: Visit itself takes one frame, so consecutive visits are
 * a frame apart. The last test runs a whole race of bots on a track.
 */
#include "objects.h"
#include "support/powerup_ids.h"

namespace Vantrell::Qelm {
namespace {

// Reaches from X 45 to 55. Absolute forces replace the velocity in both directions instead of
// adding to it.
TerrainChunk Pad(Vector2D boost) {
    TerrainChunk pad = Passable(Block(50, 0, 10));
    pad.speedBoost = boost;
    pad.SpeedPadForceTypeHorizontal = pad.SpeedPadForceTypeVertical = PadForce::Absolute;
    return pad;
}

// Zero until the first boost, which is what some tests wait on.
int LastBoost(ObjectRace& race) { return race.State().GameplaySpeedBoostFrame; }

// With limits 8 and 20: 18 + 5 is cut to 20, but a runner already at 21 keeps its speed. 12 - 5 is
// raised to 8, and one at 4, below the lower limit, keeps its 4.
TEST(SpeedPad, AddsUpToItsLimitAndNeverSlowsDown) {
    const struct {
        double added, before, after;
    } cases[] = {{5, 12, 17}, {5, 18, 20}, {5, 21, 21}, {-5, 12, 8}, {-5, 4, 4}};
    for (const auto& [added, before, after] : cases) {
        TerrainChunk pad = Passable(Block(50, 10, 10));
        pad.speedPadBoostAdded = Units(added, 0);
        pad.speedPadBoostMin = Units(8, 0);
        pad.speedPadBoostMax = Units(20, 0);
        ObjectRace race({pad});
        race.SkipCountdown();
        race.Place(0, Units(50, 11), Units(before, 0));
        race.Step();
        EXPECT_EQ(race.State().GameplaySpeedBoostVector.X, Units(after)) << added << " to " << before;
    }
}

TEST(SpeedPad, HoldsItsVelocityForAWhileAndGivesTheDoubleJumpBack) {
    TerrainChunk jelly = Pad(Units(18, 10));
    jelly.VelocityTakeOverDuration = 6;
    ObjectRace race({jelly});
    race.SkipCountdown();
    // The second press uses up the double jump. The check below makes sure of it, or getting it
    // back would prove nothing.
    for (int jump = 0; jump < 2; ++jump) {
        race.Press(0, {.Jump = true});
        race.Step(5);
    }
    ASSERT_TRUE(race.State().JumpState.HasDoubleJumped);
    race.Place(0, Units(50, 2));
    race.Step(5);
    // The pad holds the velocity for 6 frames, so after 5 it is still exactly that of the pad.
    // After 10 gravity has pulled the upward part below 10.
    EXPECT_EQ(race.Velocity(), Units(18, 10));
    EXPECT_FALSE(race.State().JumpState.HasDoubleJumped);
    race.Step(5);
    EXPECT_LT(race.Velocity().Y, Units(10));
}

TEST(SpeedPad, BoostsOnceForEachContactOrRespawn) {
    ObjectRace race({Pad(Units(1, 0))});
    race.StepTo(5);
    race.Visit(50);
    race.Step(5);
    // Five more frames inside the pad bring no new boost.
    EXPECT_EQ(LastBoost(race), 5);
    race.Visit(20);
    race.Visit(50);
    // Leaving in frame 11 and returning in frame 12 makes a new contact.
    EXPECT_EQ(LastBoost(race), 12);
    race.Do([](QelmSession& session, int offset) { session.GetAllPlayers()[0]->Kill(offset, 0, 0, 10); });
    race.Step(15);
    // A respawn counts like a new contact, so the boost comes in the very frame in which the new
    // life begins.
    EXPECT_EQ(LastBoost(race), race.State().LifeState.LifeBegin);
}

TEST(SpeedPad, OneWithADurationWaitsForItsSignal) {
    TerrainChunk pad = Pad(Units(1, 0));
    pad.duration = 10;
    pad.delay = 4;
    ObjectRace race({pad, Starter({0})});
    // Waits inside the pad from the first frame on. The pad opens in frame 1 + 4 = 5 and boosts
    // the runner then, without a new contact.
    race.Visit(50);
    race.StepTo(14);
    race.Visit(20);
    // This is frame 15, and the window of 10 frames ended with frame 14.
    race.Visit(50);
    EXPECT_EQ(LastBoost(race), 5);
}

TEST(SpeedPad, AMushroomKeepsTheForwardSpeedUnlessItIsSlammed) {
    struct Listener : EntityBehavior {
        using EntityBehavior::EntityBehavior;
        void OnGameplayEvent(GameplayEvents events, int, const EventParameter&) override { heard = heard | events; }
        GameplayEvents heard = GameplayEvents::None;
    };
    TerrainChunk mushroom = Pad(Units(0, 24));
    mushroom.Type = ChunkType::Mushroom;
    mushroom.SpeedPadForceTypeHorizontal = PadForce::Additive;
    // Far above the running speed, so that the limit doesn't cut it.
    mushroom.speedPadBoostMax = Units(100, 0);
    mushroom.speedBoostSlam = Units(3, 28);

    ObjectRace running({mushroom});
    // The runner owns the listener, so the reference is good as long as the runner keeps it.
    const Listener& listener =
        running.Runner().AddBehavior(std::make_unique<Listener>(running.Runner(), running.Session()));
    ASSERT_TRUE(running.StepUntil([&] { return LastBoost(running) != 0; }));
    // The horizontal boost is zero and additive, so the speed from running remains, while the
    // vertical 24 is absolute.
    EXPECT_GT(running.State().GameplaySpeedBoostVector.X, Units(13));
    EXPECT_EQ(running.State().GameplaySpeedBoostVector.Y, Units(24));
    EXPECT_TRUE(HasAny(listener.heard, GameplayEvents::Mushroom));

    ObjectRace slamming({mushroom});
    slamming.SlamOnto(50);
    ASSERT_TRUE(slamming.StepUntil([&] { return LastBoost(slamming) != 0; }, 30));
    // The slam boost is taken as it is and replaces the forward speed too.
    EXPECT_EQ(slamming.State().GameplaySpeedBoostVector, Units(3, 28));
    EXPECT_EQ(slamming.Object().GetAnimation()->SpeedPadSlammed.Value, 1);
}

TEST(SpeedPad, ThrowsPowerupsToo) {
    ObjectRace race({Pad(Units(0, 25))});
    race.Step();
    const PowerupEntity& blade = race.Spawn(0, Sawblade, Units(40, 1));
    EXPECT_TRUE(race.StepUntil([&] { return blade.GetPosition(0).Y > Units(4); }, 30));
}

TerrainChunk Teleporter(Vector2D exit) {
    TerrainChunk teleporter = Passable(Block(50));
    teleporter.teleport = exit;
    return teleporter;
}

TEST(Teleporter, MovesOneRunnerAFrameWhoArrivesAtRest) {
    ObjectRace race({Teleporter(Units(200, 9))}, {.runners = 2});
    // Counts arrivals, so the test doesn't depend on which of the two goes first.
    const auto arrived = [&] { return (race.Position(0).X == Units(200)) + (race.Position(1).X == Units(200)); };
    // The upward speed makes sure that the zero velocity on arrival comes from the teleporter.
    race.Place(0, Units(50, 0.7), Units(0, 3));
    race.Place(1, Units(50, 0.7), Units(0, 3));
    race.Step();
    EXPECT_EQ(arrived(), 1);
    EXPECT_EQ(race.Velocity(race.Position(0).X == Units(200) ? 0 : 1), Vector2D::Zero);
    race.Step();
    EXPECT_EQ(arrived(), 2);
}

TEST(Teleporter, MovesPowerupsAndIsClosedOutsideItsWindow) {
    TerrainChunk timed = Teleporter(Units(200, 9));
    timed.duration = 20;
    ObjectRace race({timed, Starter({0})});
    race.Step(2);
    // Thrown while the window is open, in frames 1 to 20. The visit below comes in frame 21, when
    // it is closed.
    const PowerupEntity& blade = race.Spawn(0, Sawblade, Units(49, 1));
    race.StepTo(21);
    EXPECT_GT(blade.GetPosition(0).X, Units(190));
    race.Visit(50);
    EXPECT_LT(race.Position().X, Units(51));
}

TEST(LoopTeleporter, TakesTheWholeRaceBackWithTheLocalRunner) {
    TerrainChunk loop = Teleporter(Units(10, 5));
    loop.looping = true;
    ObjectRace race({loop}, {.runners = 2, .localRunner = 0});
    race.IsRepeatable = false;
    race.Visit(50, 1);
    EXPECT_EQ(race.Position(1).X, Units(50)) << "it isn't for the others";

    race.Visit(70, 1);
    const PowerupEntity& trap = race.Spawn(0, Beartrap, Units(150, 1));
    // Holds the loop back for 60 frames: the runner stays at 50 and the trap has time to come to
    // rest before its position is noted.
    race.Object().OnboardingForceStop = true;
    race.Visit(50);
    race.Step(60);
    EXPECT_EQ(race.Position().X, Units(50));

    const Fixed trapX = trap.GetPosition(0).X;
    race.Object().OnboardingForceStop = false;
    race.Step();
    EXPECT_EQ(race.Position(0).X, Units(10));
    EXPECT_LT(race.Position(0).Y, Units(1));
    // Everything moves by the same 40 units by which the local runner goes from 50 to 10: runner 1
    // from 70 to 30, and the trap as well. The height of the exit isn't used, as the runner stays
    // on the ground.
    EXPECT_EQ(race.Position(1).X, Units(30));
    EXPECT_LT(NOX::FixedMath::Abs(trap.GetPosition(0).X - (trapX - Units(40))), Units(0.5));
}

TEST(TestTrack, BotsMeetEveryKindOfObjectAndRollbacksChangeNothing) {
    TestRace race({.runners = 0, .bots = 4, .mapId = 101});
    ASSERT_TRUE(race.StepToEnd());
    for (const GameplayEntity* object : race.Session().GameplayEntities) {
        const TerrainChunk& data = object->GetData();
        // Objects without a path, and those whose movement doesn't stop at its end, have no finish
        // that could be checked.
        if (!data.MovementPoints || data.MovementLoopHandling != MovementLoop::Stop) continue;
        EXPECT_TRUE(object->GetGameplayState(0).FinishedNonLoopingPath) << "a bot has slammed on the switch";
    }
    EXPECT_EQ(race.CheckRollbacks({.every = 11}).difference, "");
}

}  // namespace
}  // namespace Vantrell::Qelm
