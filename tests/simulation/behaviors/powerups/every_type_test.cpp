// Each of the seventy types is cast once, by the button, in a scene that suits it. The same scene without the cast
// tells what it was worth: the track that its owner gained and that the three rivals lost.
#include <gmock/gmock.h>

#include "simulation/behaviors/powerups/targeting.h"
#include "simulation/config/avatar_config.h"
#include "simulation/entities/powerup_catalogue.h"
#include "support/log_capture.h"
#include "support/powerup_ids.h"
#include "support/test_race.h"

namespace Vantrell::Qelm {

namespace {

// Distances are measured along the track from the owner's place, so a negative one puts a rival
// behind it. The hook runs one frame after the button is pressed and may step the race itself; an
// empty one is skipped.
struct Scene {
    std::array<double, 3> rivals;              // how far ahead of the owner they run
    std::function<void(TestRace&)> then = {};  // right after the cast
    bool aimsAhead = false;
};

void Storm(TestRace& race) { race.Spawn(1, LightningStorm, race.Position(1)); }

void Tell(TestRace& race, GameplayEvents event) {
    race.Do([=](QelmSession& session, int offset) { session.GetAllPlayers()[0]->NotifyGameplayEvent(event, offset); });
}

void KnockOut(TestRace& race) {
    race.Do([](QelmSession& session, int offset) { session.GetAllPlayers()[0]->Kill(offset, -1, 0, 15); });
}

void OpenBox(TestRace& race) {
    race.Do([](QelmSession& session, int offset) { session.GetAllPlayers()[0]->AddInventory(offset, 0, Sawblade); });
}

void JumpSoon(TestRace& race) {
    race.Step(11);
    race.Press(0, {.Jump = true});
}

// The trials keep references to these scenes, and some scenes copy the distances of an earlier
// one. Objects of one file are initialised from top to bottom, so this order has to stay.
const Scene ahead{{7, 14, 21}};
const Scene aimedAhead{ahead.rivals, {}, true};
const Scene whereAGrenadeLands{{11, 14, 21}};
const Scene behind{{-7, -14, -21}};
const Scene onTheHeels{{-4, -14, -21}};
const Scene close{{-2, 0.5, 2.5}};
const Scene farBehind{{-20, -23, -26}};
const Scene inAStorm{farBehind.rivals, Storm};
const Scene beforeATrap{farBehind.rivals,
                        [](TestRace& race) { race.Spawn(1, Beartrap, race.Position() + Units(16, 0)); }};
const Scene jumping{farBehind.rivals, JumpSoon};
// Lifts the owner by 5 and, as no velocity is handed on, takes its speed away; the next scene
// lifts it as far but lets it keep its speed.
const Scene fromAStandstill{farBehind.rivals, [](TestRace& race) { race.Place(0, race.Position() + Units(0, 5)); }};
const Scene fromAbove{{1, 2, 3}, [](TestRace& race) { race.Place(0, race.Position() + Units(0, 5), race.Velocity()); }};
const Scene knockedOut{farBehind.rivals, KnockOut};
const Scene knockedOutThenStorm{farBehind.rivals, [](TestRace& race) {
                                    KnockOut(race);
                                    race.Step(45);
                                    Storm(race);
                                }};
// The saw belongs to the owner and also flies in the run without the cast, so what it does by
// itself cancels out.
const Scene withAKill{ahead.rivals, [](TestRace& race) { race.Spawn(0, Sawblade, race.Position() + Units(1, 1)); }};
const Scene atABox{farBehind.rivals, OpenBox};
const Scene atABoxInAStorm{farBehind.rivals, [](TestRace& race) {
                               Storm(race);
                               race.Step(20);
                               OpenBox(race);
                           }};
const Scene onASpeedPad{farBehind.rivals, [](TestRace& race) { Tell(race, GameplayEvents::SpeedPad); }};

struct Trial {
    const Scene& scene;
    double leastWorth;  // in units of track; a knock-out takes about 20
    std::vector<int> types;
};

// The position of a row is the parameter of its test. A type may stand in one row only, since the
// check on this table also compares how often each occurs.
const Trial trials[] = {
    {ahead, 15, {7001, 7002, 7004, 7005, 7007, 7301, 7302, 7400, 7401, 7402, 7404}},
    {ahead, 12, {7008}},
    {ahead, 7, {7003, 7300, 7303, 7403}},
    {whereAGrenadeLands, 10, {7006}},
    {aimedAhead, 10, {7504}},
    {behind, 10, {7200, 7201, 7202}},
    {close, 15, {7095, 7097, 7099, 7299, 7495, 7497, 7498, 7499, 7501, 7604, 7605, 7798, 7799}},
    {close, 10, {7096, 7098, 7496, 7500, 7503, 7607, 7609, 7797}},
    {onTheHeels, 10, {7502}},
    {fromAbove, 2, {7608}},
    {inAStorm, 10, {7100, 7101, 7103, 7105, 7106, 7601}},
    {beforeATrap, 10, {7102, 7104}},
    {farBehind, 4, {7600, 7602, 7603, 7606, 7994}},
    {farBehind, 1, {7995}},
    {jumping, 2, {7997, 7998}},
    {fromAStandstill, 1, {7805, 7996}},
    {knockedOut, 2, {7802, 7803}},
    {knockedOutThenStorm, 10, {7801}},
    {withAKill, 2, {7804}},
    {atABox, 2, {7800}},
    {atABoxInAStorm, 10, {7806}},
    {onASpeedPad, 2, {7807}},
};

// The first map, which has no wall near its start. What lies beyond the runners' reach would only cost time.
MapConfig MeadowUpTo(double reach) {
    // Works on a copy, so the shipped map keeps its objects. A chunk is judged by its centre: with
    // a reach of 120, one from 110 to 140 has its centre at 125 and goes, although it begins
    // within reach.
    MapConfig map = ShippedRaceConfig().GetMap(1);
    std::erase_if(map.GameplayObjects, [&](const TerrainChunk& object) { return object.center.X > Units(reach); });
    std::erase_if(map.PowerupBoxes, [&](Vector2D box) { return box.X > Units(reach); });
    return map;
}

constexpr int rivalsAnimal = 1000, ownersAnimal = 1001;

// The two animals are alike, but for a passive that is on trial.
QelmConfig ConfigWithPassive(int type) {
    QelmConfig config = ShippedRaceConfig();
    // Both entries come from this one copy, so the rivals' has to be stored before the passive is
    // changed. For a type that is not a passive both keep StartShield, and the animals do not
    // differ.
    AvatarConfig animal = config.GetAvatar(rivalsAnimal);
    animal.ArsenalConfig.Passive = StartShield;
    config.SetAvatar(rivalsAnimal, animal);
    if (FindPowerupType(type)->IsPassive()) animal.ArsenalConfig.Passive = type;
    animal.id = ownersAnimal;
    config.SetAvatar(ownersAnimal, animal);
    return config;
}

// Plays the run with the cast as well as the one without, so that the two differ in the type
// alone. A passive is not handed out, since it already sits in the owner's animal; the button is
// pressed all the same, which keeps the input equal.
void Play(TestRace& race, const Scene& scene, int type) {
    race.SkipCountdown();
    const Vector2D place = Units(10, 0.7), topSpeed = Units(14, 0);
    race.Place(0, place, topSpeed);
    for (int rival = 1; rival <= 3; ++rival) race.Place(rival, place + Units(scene.rivals[rival - 1], 0), topSpeed);
    if (!FindPowerupType(type)->IsPassive()) race.Give(0, type);
    race.Press(0, {.Action = true, .HasAim = scene.aimsAhead});
    race.Step();
    if (scene.then) scene.then(race);
    // This is a frame number and not a count, so a hook that has used up 45 frames does not make
    // its run end later.
    race.StepTo(480);
}

// Where the owner is, less where the rivals are.
double OwnersStanding(TestRace& race) {
    // The value means little by itself; the difference between two runs is the worth. If the owner
    // ends 3 further on and one rival 7 further back, that is 3 + 7 = 10.
    return NOX::FixedMath::ToDouble(race.Position(0).X - race.Position(1).X - race.Position(2).X - race.Position(3).X);
}

class EveryPowerup : public testing::TestWithParam<int> {};

TEST_P(EveryPowerup, IsWorthCastingAndSurvivesRollbacks) {
    const auto& [scene, leastWorth, types] = trials[GetParam()];
    AnimalState owner;
    owner.id = ownersAnimal;
    const QelmConfig plainConfig = ConfigWithPassive(StartShield);
    // Made once for each row and compared with all of its types. The race gets the address of its
    // configuration, which is therefore a local declared before it.
    TestRace without({.runners = 4, .animals = {owner}, .map = MeadowUpTo(120), .config = &plainConfig});
    Play(without, scene, StartShield);
    for (const int type : types) {
        SCOPED_TRACE(FindPowerupType(type)->name);
        const LogCapture log;
        const QelmConfig config = ConfigWithPassive(type);
        TestRace race({.runners = 4, .animals = {owner}, .map = MeadowUpTo(120), .config = &config});
        Play(race, scene, type);
        EXPECT_GE(OwnersStanding(race) - OwnersStanding(without), leastWorth);
        EXPECT_EQ(race.CheckRollbacks({.every = 10, .from = 300}).difference, "");
        EXPECT_THAT(log.Lines(), testing::IsEmpty());
    }
}

INSTANTIATE_TEST_SUITE_P(InItsScene, EveryPowerup, testing::Range<int>(0, std::size(trials)));

TEST(PowerupTrials, LeaveOutNoTypeThatHasABehaviour) {
    std::vector<int> tried, all;
    for (const Trial& trial : trials) tried.insert(tried.end(), trial.types.begin(), trial.types.end());
    for (const CatalogueRow& row : PowerupTypes()) {
        if (row.type != StartShield) all.push_back(row.type);
    }
    // Compares how often each number occurs too, so a type that stands in two rows fails as surely
    // as one that stands in none.
    EXPECT_THAT(tried, testing::UnorderedElementsAreArray(all));
}

// Also what a powerup leaves behind, and one that catches up with whom the block has thrown ahead.
TEST(Shields, StopAWholeAttack) {
    const int attacks[] = {7001, 7002, 7004, 7005, 7007, 7008, 7301, 7400, 7401, 7402, 7404};
    for (const int shield : {7100, 7105, 7106}) {
        for (const int attack : attacks) {
            SCOPED_TRACE(Format("{0} against {1}", FindPowerupType(attack)->name, FindPowerupType(shield)->name));
            TestRace race({.runners = 2, .map = MeadowUpTo(120)});
            race.SkipCountdown();
            race.Place(0, Units(10, 0.7), Units(14, 0));
            race.Place(1, Units(17, 0.7), Units(14, 0));
            race.Give(0, attack);
            race.Press(0, {.Action = true});
            // The shield goes up after the press but before any step, so it is there in the frame
            // in which the attack starts.
            race.Spawn(1, shield, race.Position(1));
            EXPECT_TRUE(race.StepUntil([&] { return race.State(1).DefenseState.BlockFrame > 0; }, 100));
            // The first block shows only that the shield was hit; 60 more frames give later parts
            // of the same attack time to arrive.
            race.Step(60);
            EXPECT_EQ(race.State(1).LifeState.LifeEnd, 0) << "knocked out all the same";
        }
    }
}

TEST(BangBalloon, GivesOneBurstAtAnyTimeOfItsFlight) {
    for (const int flight : {20, 70}) {
        TestRace race({.map = MeadowUpTo(200)});
        race.SkipCountdown();
        race.Place(0, Units(10, 0.7), Units(14, 0));
        race.Spawn(0, BalloonBurst, race.Position());
        race.Step(flight);
        // Measures how much forward speed a jump adds within three frames. The first call has to
        // gain more than 3 and the second less, as the burst is spent by then.
        const auto jump = [&] {
            const Fixed before = race.Velocity().X;
            race.Press(0, {.Jump = true});
            race.Step(3);
            return race.Velocity().X - before;
        };
        EXPECT_GT(jump(), Units(3)) << flight;
        EXPECT_LT(jump(), Units(3)) << flight;
    }
}

TEST(Vanish, HidesFromAllThatChoosesItsTargetByItself) {
    for (const int seeker : {7300, 7301, 7302, 7303, 7400, 7401, 7402, 7403, 7404}) {
        TestRace race({.runners = 2, .map = MeadowUpTo(120)});
        race.SkipCountdown();
        race.Place(1, race.Position(0) + Units(7, 0));
        race.Spawn(1, 7601, race.Position(1));
        // The vanishing has to be in effect before the seeker looks. The rival 7 units ahead is
        // the only other runner, so an empty list shows that it was passed over.
        race.Step(2);
        const PowerupEntity& powerup = race.Spawn(0, seeker, race.Position(0));
        race.Step(10);
        EXPECT_THAT(TargetEntityBehavior::GetTargets(powerup, 0), testing::IsEmpty()) << seeker;
    }
}

TEST(EveryPowerupAtOnce, LeavesAShippedRaceOfBotsTheSameUnderRollbacks) {
    const LogCapture log;
    TestRace race({.runners = 0, .bots = 4, .map = MeadowUpTo(250)});
    race.SkipCountdown();
    int owner = 0;
    for (const CatalogueRow& row : PowerupTypes()) {
        if (row.IsPassive()) continue;
        race.Step(7);
        owner = (owner + 1) % 4;
        race.Spawn(owner, row.type, race.Position(owner) + Vector2D::Up);
    }
    race.Step(90);
    const RollbackReport report = race.CheckRollbacks({.every = 10, .from = 300});
    EXPECT_EQ(report.difference, "");
    // Guards against an empty success: without hits and undone powerups the rollbacks would have
    // had little to get wrong.
    EXPECT_GT(report.hits, 10);
    EXPECT_GT(report.powerupsUndone, 30);
    EXPECT_THAT(log.Lines(), testing::IsEmpty());
}

}  // namespace

}  // namespace Vantrell::Qelm
