/*
 * Checks how a runner dies, waits and returns, and then some rules around it: timed windows, the
 * fallback for an unknown animal, hashes, sorting and speed modifiers. The tests typically bring a
 * race to top speed, call Kill or write into the runner's state, and look at the frames just
 * before and just after the expected change. Altered configs are copies of the shipped one. A race
 * gets a pointer to its config, so the config is declared first and outlives it.
 */
#include "simulation/behaviors/player/life.h"

#include <gmock/gmock.h>

#include "courses.h"
#include "simulation/config/effects/status_effect_config.h"
#include "support/log_capture.h"

namespace Vantrell::Qelm {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Leader and BehindLeader get the same single entry, so the factor doesn't depend on which of them
// applies.
QelmConfig WithEffectTimer(double factor) {
    QelmConfig config = ShippedRaceConfig();
    config.CatchUpConfig.Leader = config.CatchUpConfig.BehindLeader = {{.Distance = 0, .EffectTimer = Units(factor)}};
    return config;
}

void Kill(TestRace& race, int respawnTime = 0) { race.Runner().Kill(0, 0, EntityType::Unknown, respawnTime); }

TEST(RunnerLife, ADeadRunnerWaitsWhereItDiedForAsLongAsKillerAndCatchUpSay) {
    const struct {
        double effectTimer;
        int respawnTime;
        // The wait is the killer's time, or 30 if that is 0, times the factor: 30 x 0.5 = 15 and
        // 45 x 1 = 45. In the last case 1 x 0.75 still makes a whole frame.
        int frames;
    } cases[] = {{1, 0, 30}, {0.5, 0, 15}, {1, 45, 45}, {0.75, 1, 1}};
    for (const auto& [effectTimer, respawnTime, frames] : cases) {
        const QelmConfig config = WithEffectTimer(effectTimer);
        TestRace race({.config = &config});
        RunUpToSpeed(race);
        // Eight frames of jumping leave the runner in the air, so an unchanged place also shows
        // that the dead don't fall.
        race.Press(0, {.Jump = true}, 8);
        Kill(race, respawnTime);
        race.Step();
        const Vector2D place = race.Position();
        race.Step(frames - 1);
        EXPECT_TRUE(race.Runner().IsDead(0)) << frames;
        race.Step();
        EXPECT_TRUE(race.Runner().IsAlive(0)) << frames;
        EXPECT_EQ(race.Position(), place);
    }
}

TEST(RunnerLife, NothingKillsItForAWhileAfterItsReturn) {
    for (const auto& [configured, frames] : {std::pair(60, 60), std::pair(0, 90)}) {
        LogCapture log;
        QelmConfig config = ShippedRaceConfig();
        AvatarConfig fox = config.GetAvatar(1000);
        fox.InvulnerabilityTime = configured;
        config.SetAvatar(1000, fox);
        TestRace race({.config = &config});
        // A configured 0 is replaced by 90 frames, and that is logged.
        EXPECT_EQ(log.Lines().size(), configured == 0 ? 1u : 0u);

        RunUpToSpeed(race);
        Kill(race);
        // LifeBegin already names the frame of the coming return. With 60 frames, a kill at
        // LifeBegin + 59 has no effect and one at LifeBegin + 60 works.
        race.StepTo(race.State().LifeState.LifeBegin + frames - 1);
        Kill(race);
        EXPECT_TRUE(race.Runner().IsAlive(0));
        race.Step();
        Kill(race);
        EXPECT_TRUE(race.Runner().IsDead(0));
    }
}

TEST(RunnerLife, SplatsWhenAnAxisLosesTooMuchSpeed) {
    const struct {
        Vector2D before, after;
        bool splats;
    } cases[] = {{{23, 0}, {0, 0}, true},   {{22, 0}, {0, 0}, false},   {{0, -31}, {0, 0}, true},
                 {{0, 0}, {40, 40}, false}, {{30, 0}, {-30, 0}, false}, {{-30, 0}, {5, 0}, true}};
    for (const auto& [before, after, splats] : cases) {
        // The speed after the impact comes first. The loss is taken between absolute values on
        // each axis and must exceed the limit: 23 to 0 loses more than 22, exactly 22 passes, 30
        // to -30 loses nothing, and -30 to 5 loses 25.
        EXPECT_EQ(PlayerSplatEntityBehavior::ShouldSplat(after, before, {22, 30}), splats) << before.ToString();
    }
}

TEST(RunnerLife, ComesBackFromASplatEvenWhenCatchUpLeavesNoDelay) {
    const QelmConfig config = WithEffectTimer(0);
    TestRace race({.map = TrackWith({{0, 10}}), .config = &config});
    RunUpToSpeed(race);
    // The runner starts two units before the step and below its top, so it runs into the wall.
    race.Place(0, Units(StepAt - 2, 3), Units(50, 0));
    ASSERT_TRUE(race.StepUntil([&] { return race.Runner().IsDead(0); }, 5));
    EXPECT_TRUE(race.State().LifeState.Splat);
    // Even with a factor of 0 the death lasts until the next step, which has to clear Splat too.
    race.Step();
    EXPECT_TRUE(race.Runner().IsAlive(0));
    EXPECT_FALSE(race.State().LifeState.Splat);
}

TEST(RunnerLife, ImmortalityEndsWithItsEffect) {
    TestRace race;
    RunUpToSpeed(race);
    const auto& effects = race.Config().GetStatusEffects();
    // The effect is looked up by type, so the test doesn't depend on its id.
    const auto immortality =
        std::ranges::find_if(effects, [](const auto& entry) { return entry.second->Type == Effect::Immortality; });
    ASSERT_NE(immortality, effects.end());
    race.State().StatusEffectState.Add(immortality->first, race.Frame(), 0, 5);
    race.Step(3);
    EXPECT_TRUE(PlayerEntity::IsImmortal(race.State()));
    race.Step(5);
    EXPECT_FALSE(PlayerEntity::IsImmortal(race.State()));
}

TEST(Runner, ObeysTheWindowsThatAServerOpens) {
    const struct {
        void (*open)(PlayerState& state, int until);
        double speed;  // after a frame at top speed
    } cases[] = {{[](PlayerState& state, int until) { state.StunState.StunUntilFrame = until; }, 1},
                 {[](PlayerState& state, int until) { state.ControlState.DashUntilFrame = until; }, 7}};
    for (const auto& [open, speed] : cases) {
        TestRace race;
        RunUpToSpeed(race);
        open(race.State(), race.Frame() + 1);
        race.Step();
        // A stun leaves 1, and a dash gives 7, half the top speed. Once the window has closed, 50
        // frames are enough to be back at 14.
        EXPECT_EQ(race.Velocity().X, Units(speed));
        race.Step(50);
        EXPECT_EQ(race.Velocity().X, Units(14));
    }
}

TEST(Runner, AnUnknownAnimalWithAShortLoadoutRunsAsTheFox) {
    LogCapture log;
    AnimalState stranger;
    stranger.id = 4711;
    stranger.outfit.clear();
    stranger.powerupLoadout = {7001};
    TestRace race({.animals = {stranger}});
    RunUpToSpeed(race);
    // The loadout has a single entry, and the special button must cope with that without a log
    // line; the one expected below is about the animal.
    race.Press(0, {.SpecialButton = true});
    race.Step();
    EXPECT_EQ(race.Velocity().X, Units(14));
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("Unknown animal 4711")));
}

TEST(Runner, ARewindToTheFirstFrameChangesNothing) {
    TestRace race;
    race.Step(5);
    const int hash = race.Runner().GetHashCode(0);
    // At frame 5, offset 4 is frame 1, the first that is computed again after the rewind to 0.
    const int hashOfFirstFrame = race.Runner().GetHashCode(4);
    race.Session().Rewind(5);
    race.Session().FastForward(5);
    EXPECT_EQ(race.Runner().GetHashCode(4), hashOfFirstFrame);
    EXPECT_EQ(race.Runner().GetHashCode(0), hash);
}

TEST(Runner, HashAndOrderAreThoseOfTheServer) {
    TestRace race({.runners = 2});
    for (const int runner : {0, 1}) race.State(runner).BodyState.Position = {-1_raw, 0_raw};
    race.State().RacePosition = 1;
    // A fixed number, because both sides have to agree on it. Hashing other fields, or the same in
    // another order, would change it.
    EXPECT_EQ(race.Runner().GetHashCode(0), 658470474);
    EXPECT_GT(PlayerEntity::CompareTo(0, race.Runner(0), race.Runner(1)), 0);
    race.State().BodyState.Position.X = 2_raw;
    // X goes from raw -1 to raw 2, yet its share grows by 2 and not 3, so -1 counts as 0 in the
    // hash.
    EXPECT_EQ(race.Runner().GetHashCode(0), 658470474 + 2 * 31 * 31 * 31 * 31);
    // On the same spot the runner with RacePosition 1 sorted behind. Being farther along now puts
    // it in front, although RacePosition is unchanged.
    EXPECT_LT(PlayerEntity::CompareTo(0, race.Runner(0), race.Runner(1)), 0);
}

TEST(Mods, PowerupsOfOneTypeChangeTheTopSpeedOnceAFrame) {
    TestRace race;
    race.SkipCountdown();
    SpeedMod& mod = race.Runner().GetMod<SpeedMod>();
    EXPECT_FALSE(mod.WasActive(race.Frame(), 1000));
    const PowerupEntity& trap = race.Spawn(0, 7200, Units(-20, 1));
    const PowerupEntity& sameType = race.Spawn(0, 7200, Units(-20, 1));
    for (int frame = 0; frame < 2; ++frame) {
        mod.MultiplyTopSpeed(&trap, Units(-0.5));
        // This source shares its type with the first, so it changes nothing in this frame: 1 x 0.5
        // stays 0.5. The null source below isn't held back by that rule and halves again, to 0.25.
        mod.MultiplyTopSpeed(&sameType, Units(-0.5));
        EXPECT_EQ(mod.TopSpeedMultiplier, Units(0.5));
        EXPECT_EQ(mod.TopSpeedDownhillMultiplier, Units(0.375));
        mod.MultiplyTopSpeed(nullptr, Units(-0.5));
        EXPECT_EQ(mod.TopSpeedMultiplier, Units(0.25));
        // The step sets the multipliers back; otherwise the second round would start from 0.25.
        race.Step();
    }
    EXPECT_TRUE(mod.IsActive(race.Frame()));
}

}  // namespace
}  // namespace Vantrell::Qelm
