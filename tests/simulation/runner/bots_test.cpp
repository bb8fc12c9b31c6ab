/*
 * Puts bots into small staged situations and checks what they do there: climbing, avoiding a trap,
 * aiming, copying a person's jumps and adapting their speed. Runners are numbered with the persons
 * first, so in a race with two persons the bot is number 2. Tests place the runners, step until
 * something happens or a limit of frames is reached, and read the outcome from state and
 * statistics. Several repeat a scene for different difficulties, as the behaviour depends on them.
 */
#include <gtest/gtest.h>

#include "courses.h"
#include "simulation/input/aim.h"
#include "support/powerup_ids.h"

namespace Vantrell::Qelm {
namespace {

using enum BotDifficultySetting;

int JumpsOf(TestRace& race, int runner) { return race.Session().GameStats.GetPlayerStats(runner).Jumps; }

TEST(Bots, RunStraightOnLevelGroundAndClimbWhatStandsInTheirWay) {
    for (const BotDifficultySetting difficulty : {Easy, Medium, Hard, Expert}) {
        TestRace race({.runners = 0, .bots = 1, .difficulty = difficulty, .map = TrackWith({{0, 12}})});
        // Up to three units before the step there is nothing to climb, so a single jump is one too
        // many. After that the bot has 150 frames to get over it.
        race.StepUntil([&] { return race.Position().X > Units(StepAt - 3); });
        EXPECT_EQ(JumpsOf(race, 0), 0);
        EXPECT_TRUE(race.StepUntil([&] { return race.Position().X > Units(StepAt + 2); }, 150));
    }
}

TEST(Bots, DoNotStayAtTheFootOfAWall) {
    TestRace race({.runners = 0, .bots = 1, .difficulty = Easy, .map = TrackWith({{0, 10}})});
    // One unit before the wall the bot has no run-up, so it has to find another way to get over
    // than in the test above.
    race.Place(0, Units(StepAt - 1, 0.7));
    EXPECT_TRUE(race.StepUntil([&] { return race.Position().X > Units(StepAt + 2); }, 600));
}

TEST(Bots, AllButTheEasyOnesJumpOverATrap) {
    for (const BotDifficultySetting difficulty : {Easy, Medium}) {
        TestRace race({.bots = 1, .difficulty = difficulty});
        // The person who owns the trap is put far beyond it, so the bot is the one that meets it.
        race.Place(0, Units(100, 0.7));
        race.SkipCountdown();
        race.Spawn(0, Beartrap, Units(40, 1));
        race.StepUntil([&] { return race.Position(1).X > Units(45); });
        EXPECT_EQ(race.Session().GameStats.GetPlayerStats(1).Deaths, difficulty == Easy ? 1 : 0);
    }
}

TEST(Bots, TheBetterOnesAimAtTheNearestRival) {
    for (const BotDifficultySetting difficulty : {Medium, Hard}) {
        TestRace race({.runners = 2, .bots = 1, .difficulty = difficulty});
        race.Place(0, Units(60, 0.7));
        race.Place(2, Units(20, 0.7));
        race.SkipCountdown();
        race.Give(2, Sawblade);
        ASSERT_TRUE(race.StepUntil([&] { return !race.Powerups(Sawblade).empty(); }));
        const QelmInput& aim = race.Powerups(Sawblade)[0]->GetInput();
        EXPECT_EQ(aim.HasAim, difficulty == Hard);
        // The other person was left at the start and is nearer than the one at 60, so the aim
        // points backwards and a little up. A bot of medium strength throws without an aim.
        EXPECT_EQ(aim.Aim, difficulty == Hard ? SimulationExtensions::ToAimDirection(Units(-1, 0.25)) : 0);
    }
}

TEST(Bots, SometimesJumpWhereAPersonHeldTheButton) {
    TestRace race({.bots = 3, .difficulty = Easy});
    race.Place(0, Units(40, 0.7));
    race.Hold(0, {.Jump = true});  // from before the start, so it never leaves the ground
    race.SkipCountdown();
    race.Step(300);
    // The track gives these bots no other cue here: they jump where the button was held, although
    // the person stayed on the ground.
    EXPECT_GT(JumpsOf(race, 1), 0);

    const Fixed last = race.Session().GetPlayerByRacePosition(4, 0)->GetPosition(0).X;
    ASSERT_FALSE(race.Session().AI.Breadcrumbs.empty());
    // The oldest crumb lies less than 20 units behind the last of the four runners, so those that
    // nobody will reach any more are cleared away.
    EXPECT_GT(race.Session().AI.Breadcrumbs.front().pos.X, last - Units(20));
}

TEST(Bots, DoWhatTheTrackHintsTwoFramesLater) {
    TestRace race({.runners = 0, .bots = 1});
    RunUpToSpeed(race);
    // With a value of one the jump is certain and doesn't depend on the random numbers.
    race.Runner().BotState.JumpPerc = Units(1);
    const int hintFrame = race.Frame();
    race.Step(40);
    EXPECT_EQ(race.State().JumpState.JumpFrame, hintFrame + 2);
}

TEST(Bots, InTheTutorialAreIdleFoxesThatStayWhereTheyArePut) {
    QelmSession session({.mapId = 1, .isServer = true}, ShippedRaceConfig());
    // Set before the bot is created, since they override what is asked for: the setup names a
    // rabbit, and a fox without passive powerups comes.
    session.Onboarding = session.LocalGameOffline = true;
    AnimalState rabbit;
    rabbit.id = 1001;
    const BotSetup setup{.Difficulty = Expert};
    PlayerEntity& bot = session.CreatePlayer(session.GetPlayerSpawnPos(0), rabbit, false, &setup);
    bot.OnboardingForceStop = true;
    while (session.GetFrameCounter() < 300) session.FixedUpdate();
    EXPECT_EQ(bot.ToString(), Format("Player[{0}](Fox)", bot.GetId()));
    EXPECT_TRUE(bot.PassivePowerups(0).empty());
    EXPECT_EQ(bot.GetPlayerState(0).JumpState.JumpFrame, 0);
    EXPECT_EQ(bot.GetVelocity(0).X, Fixed(0));

    // The bot must neither run on from the new place nor return to the old one.
    bot.ForceSetPosition(0, Units(20, 0.7));
    for (int frame = 0; frame < 5; ++frame) session.FixedUpdate();
    EXPECT_EQ(bot.GetPosition(0).X, Units(20));
}

TEST(Bots, AreHeldBackOrHelpedByTheirDistanceToAPerson) {
    const struct {
        BotDifficultySetting difficulty;
        double lead;
        double topSpeed;
    } cases[] = {{Easy, 1, 0.85},     {Easy, -12, 1},   {Easy, -14, 1.01}, {Medium, 12, 1},  {Medium, 14, 0.95},
                 {Medium, -14, 1.05}, {Hard, 27, 0.99}, {Hard, -14, 1.15}, {Expert, 100, 1}, {Expert, -14, 1.2}};
    // A positive lead means that the bot is ahead. At 12 units a bot of medium strength still runs
    // at full speed and at 14 it drops to 0.95. An expert is not slowed down even 100 units ahead,
    // but it gets 1.2 when it is 14 behind.
    for (const auto& [difficulty, lead, topSpeed] : cases) {
        // On a client too, where the bot only gets its inputs.
        TestRace race({.bots = 1, .difficulty = difficulty, .isClient = true});
        race.StepTo(449);
        // The bot also takes over the person's speed, so the distance hardly changes before it is
        // measured.
        race.Place(1, race.Position(0) + Units(lead, 0), race.Velocity(0));
        race.Step();
        const SpeedMod& mod = race.Runner(1).GetMod<SpeedMod>();
        // The new distance has no effect yet in the first frame. The reference stays valid over
        // the next step and then shows the changed value.
        EXPECT_EQ(mod.TopSpeedMultiplier, Units(1));
        race.Step();
        EXPECT_NEAR(Real(mod.TopSpeedMultiplier), topSpeed, 0.001) << static_cast<int>(difficulty) << " at " << lead;
        EXPECT_EQ(race.Runner(1).CreateInfo().BotDifficultySetting, difficulty);
    }
}

}  // namespace
}  // namespace Vantrell::Qelm
