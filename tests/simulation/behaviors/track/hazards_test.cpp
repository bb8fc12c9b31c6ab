/*
 * Checks the volumes that kill runners: those with a time window and those that need a crusher.
 * Each test builds a few track objects, whose ids are their positions in the list, and starts some
 * of them with a Starter in frame 1. Runners are then put inside at chosen frames. When an
 * ObjectRace ends, it also checks that rollbacks change nothing.
 */
#include "objects.h"
#include "support/powerup_ids.h"

namespace Vantrell::Qelm {
namespace {

constexpr Vector2D respawn = Units(80, 0.7);

TerrainChunk Deadly(TerrainChunk chunk) {
    chunk.kill = true;
    chunk.respawn = respawn;
    return chunk;
}

TEST(KillVolume, KillsOnlyWithinItsWindow) {
    TerrainChunk spikes = Deadly(Block(50));
    spikes.delay = 9;
    spikes.duration = 20;
    // Started in frame 1 with a delay of 9, the volume is open from frame 10 on for 20 frames, so
    // 29 is the last that kills. Each frame gets a new race.
    for (const auto& [frame, kills] : {std::pair{9, false}, {10, true}, {29, true}, {30, false}}) {
        ObjectRace race({spikes, Starter({0})});
        race.StepTo(frame);
        race.Visit(50);
        EXPECT_EQ(race.State().LifeState.Died, kills) << frame;
        EXPECT_EQ(race.Position() == respawn, kills);
    }
    // Without a Starter the window doesn't open, even at frame 15, which lies inside it above.
    ObjectRace neverSetOff({spikes});
    neverSetOff.StepTo(15);
    neverSetOff.Visit(50);
    EXPECT_FALSE(neverSetOff.State().LifeState.Died);
}

TEST(KillVolume, ItsVictimRunsOnFromItsRespawnPointAndPowerupsEndInIt) {
    TerrainChunk spikes = Deadly(Block(20));
    // Long enough to stay deadly for the rest of the race, also for the trap that is put in later.
    spikes.duration = QelmSession::MaxFrameCount;
    ObjectRace race({spikes, Starter({0})});
    ASSERT_TRUE(race.StepUntil([&] { return race.State().LifeState.Died; }));
    EXPECT_EQ(race.State().LifeState.KilledBy, race.Object().GetId());
    const PowerupEntity& powerup = race.Spawn(0, Beartrap, Units(20, 1));
    race.Step(3);
    EXPECT_FALSE(powerup.IsAlive(0));
    race.Step(60);
    EXPECT_GT(race.Position().X, respawn.X + Units(5));
}

// The block is down in the volume from about frame 10 to 40, and again 50 frames later.
std::vector<TerrainChunk> Press(int crusherId = 1) {
    TerrainChunk volume = Deadly(Block(50, 0, 4, 6));
    volume.Crush = true;
    // Has to be the block's index in the list returned below, where it is 1. With an id that no
    // object has, the volume is harmless.
    volume.CrusherGameplayObjectId = crusherId;
    volume.TimeToRespawn = 12;
    TerrainChunk block = Block(50, 10);
    block.MovementPoints = {{block.center, 10, 10, false}, {block.center - Units(0, 5), 20, 10, false}};
    block.MovementLoopHandling = MovementLoop::Loop;
    return {volume, block, Starter({1})};
}

TEST(CrushVolume, CrushesEachTimeThatItsCrusherArrives) {
    ObjectRace race(Press(), {.runners = 2});
    race.Visit(50);
    ASSERT_TRUE(race.StepUntil([&] { return race.State().LifeState.Died; }, 15));
    EXPECT_TRUE(race.State().LifeState.Splat);
    EXPECT_EQ(race.Position(), respawn);
    const auto& catchUp = race.Config().CatchUpConfig.GetActiveThreshold(race.Runner(), race.Session(), 0);
    // Frame() is already one past the frame of the death. The 12 frames until the respawn are
    // scaled by the runner's catch-up factor and rounded to a whole number.
    EXPECT_EQ(race.State().LifeState.LifeBegin, race.Frame() - 1 + NOX::FixedMath::ToInt(catchUp.EffectTimer * 12));

    // The block is still down, but the blow is over. The runner dies when the block comes down
    // again, 50 frames after the first time.
    race.Visit(50, 1);
    race.StepTo(55);
    EXPECT_FALSE(race.State(1).LifeState.Died) << "it came after the blow";
    race.StepTo(65);
    EXPECT_TRUE(race.State(1).LifeState.Died);
}

TEST(CrushVolume, IsHarmlessWithoutACrusher) {
    ObjectRace race(Press(99));
    race.Visit(50);
    race.StepTo(20);
    EXPECT_FALSE(race.State().LifeState.Died);
}

}  // namespace
}  // namespace Vantrell::Qelm
