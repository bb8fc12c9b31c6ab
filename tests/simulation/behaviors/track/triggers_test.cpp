/*
 * Checks which touches set off a trigger, how the signal travels along the links between objects,
 * and what volumes do to bots. Links are indices into the list of objects given to the race, so
 * the order of that list matters. Most tests read the outcome from ActivateFrame, where 0 stands
 * for an object that was not set off.
 */
#include "objects.h"

namespace Vantrell::Qelm {
namespace {

using enum ETriggerType;

constexpr double inside = 50;
constexpr double outside = 20;

// Each frame of a script says who is inside: runner a, runner b, both (2) or nobody. The answer has an x for each frame
// in which the trigger fired.
std::string Play(ObjectRace& race, std::string_view script) {
    std::string fired;
    // Frame 0 is used up first, since an activation in it could not be told from none.
    race.Step();
    for (const char who : script) {
        // Object 1 is the trigger's target. Clearing it before each frame makes the mark below
        // speak for that frame alone.
        race.Do([](QelmSession& session, int offset) { session.GameplayEntities[1]->Reset(offset); });
        race.Place(0, Units(who == 'a' || who == '2' ? inside : outside, 0.7));
        race.Visit(who == 'b' || who == '2' ? inside : outside, 1);
        fired += race.ObjectState(1).ActivateFrame > 0 ? 'x' : '.';
    }
    return fired;
}

TEST(Triggers, EachKindCountsItsOwnTouches) {
    const struct {
        ETriggerType type;
        int duration;
        std::string_view script, fired;
    } cases[] = {
        {SINGLE_TOUCH, 0, "aa.a2b.b", "x...x..."},
        {SINGLE_USE, 0, ".2a.b", ".x..."},
        {ALWAYS, 0, "aa.b", "xx.x"},
        {ETriggerType{9}, 0, "aa", "xx"},
        {REUSE_AFTER_DURATION, 3, "aaab....b", "x..x....x"},
        {REUSE_AFTER_DURATION, 0, "a.a.b", "x...."},
        {TOGGLE, 0, "aa.a.a2.b", "x....x..x"},
        {ON_START, 0, ".a.a", "x..."},
    };
    for (const auto& [type, duration, script, fired] : cases) {
        TerrainChunk trigger = Trigger(inside, type, {1});
        trigger.duration = duration;
        ObjectRace race({trigger, Block(200)}, {.runners = 2});
        EXPECT_EQ(Play(race, script), fired) << "kind " << static_cast<int>(type);
    }
}

TEST(Triggers, AnActiveObjectKeepsItsFramesButPassesTheSignalOn) {
    TerrainChunk delayed = Block(200);
    delayed.delay = 10;
    delayed.toTigger = {2};
    ObjectRace race({Trigger(inside, ALWAYS, {1}), delayed, Block(300)});
    race.StepTo(5);
    race.Visit(inside);
    // Both objects were set off in frame 5. With object 2 cleared, its 6 can only come from a
    // signal that object 1 passed on in the next frame, while object 1 itself keeps 5 and 5 + 10 =
    // 15.
    race.Do([](QelmSession& session, int offset) { session.GameplayEntities[2]->Reset(offset); });
    race.Step();
    EXPECT_EQ(race.ObjectState(1).ActivateFrame, 15);
    EXPECT_EQ(race.ObjectState(1).TriggerFrame, 5);
    EXPECT_EQ(race.ObjectState(1).TriggeredBy, race.Runner().GetId());
    EXPECT_EQ(race.ObjectState(2).ActivateFrame, 6);
}

TEST(Triggers, LinksInACircleEndAndTwoPathsBothArrive) {
    struct Counter : EntityBehavior {
        using EntityBehavior::EntityBehavior;
        void OnTrigger(int, std::span<const int>) override { ++calls; }
        int calls = 0;
    };
    // The starter names itself as well as 1 and 2, and both of those lead to 3, which leads back
    // to 0. Two calls mean that each path arrived and that neither circle began a second round.
    ObjectRace race(
        {Starter({0, 1, 2}), Trigger(100, ALWAYS, {3}), Trigger(150, ALWAYS, {3}), Trigger(200, ALWAYS, {0})});
    const Counter& counter = race.Object(3).AddBehavior(std::make_unique<Counter>(race.Object(3), race.Session()));
    race.Step(3);
    EXPECT_EQ(counter.calls, 2);
}

TEST(Triggers, PowerupsSetNothingOff) {
    ObjectRace race({Trigger(inside, ALWAYS)});
    race.Step();
    race.Spawn(0, 7200, Units(inside, 1));
    race.Step(5);
    EXPECT_EQ(race.ObjectState().ActivateFrame, 0);
}

TEST(SlamSwitch, AnswersASlamButNoStep) {
    TerrainChunk plate = Block(inside, 0, 10, 0.5);
    plate.slam = true;
    plate.toTigger = {1};
    ObjectRace race({plate, Block(200)});
    race.Step();
    race.Visit(inside);
    race.SlamOnto(inside);
    // Standing on the plate has done nothing so far, and the slam has yet to land.
    EXPECT_EQ(race.ObjectState(1).ActivateFrame, 0);
    race.Step(20);
    EXPECT_GT(race.ObjectState(1).ActivateFrame, 0);
    EXPECT_EQ(race.Object().GetAnimation()->SlamTrigger.Value, 1);
}

TEST(BotVolume, ItsChancesAreForTheBotsDifficultyAndComeOnce) {
    for (const auto difficulty : {BotDifficultySetting::Easy, BotDifficultySetting::Hard}) {
        // The volume reaches from x 40 to 80, so the run is over once the bot has passed its right
        // edge.
        TerrainChunk volume = Passable(Block(60, 0, 40, 10));
        volume.JumpPercentages = {{BotDifficultySetting::Hard, Units(1)}};
        ObjectRace race({volume}, {.runners = 0, .bots = 1, .difficulty = difficulty});
        int jumps = 0;
        race.StepUntil([&] {
            // JumpFrame equals the frame just computed only when a jump began in it. Without the
            // first condition, a JumpFrame that is still 0 would count as a jump in frame 0.
            jumps += race.Frame() > 1 && race.State().JumpState.JumpFrame == race.Frame() - 1;
            return race.Position().X > Units(80);
        });
        EXPECT_EQ(jumps, difficulty == BotDifficultySetting::Hard ? 1 : 0);
    }
}

TEST(BotVolume, ItsBanHoldsWhileTheBotIsInsideAndARollbackDoesNotRenewIt) {
    TerrainChunk volume = Block(inside);
    // AI alone bans both jumping and powerups; AllowPowerup lifts the second ban.
    volume.AI = volume.AllowPowerup = true;
    ObjectRace race({volume}, {.runners = 0, .bots = 1});
    ASSERT_TRUE(race.StepUntil([&] { return race.Runner().BotState.NoJump; }));
    EXPECT_FALSE(race.Runner().BotState.NoPowerup);
    ASSERT_TRUE(race.StepUntil([&] { return !race.Runner().BotState.NoJump; }));
    EXPECT_GT(race.Position().X, Units(inside + 2));
    // Ten frames back the bot was still under the ban, so the replay passes the exit once more and
    // must end without it.
    race.Session().Rewind(10);
    race.Session().FastForward(10);
    EXPECT_FALSE(race.Runner().BotState.NoJump);
}

}  // namespace
}  // namespace Vantrell::Qelm
