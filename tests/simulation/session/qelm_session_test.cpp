/*
 * Checks how a session numbers, updates, removes and rewinds its entities, and how it records and
 * hashes what happened. At the end come the confirmation and encoding of events, and the outline
 * of terrain. The tests change a race between two steps and then look at its lists, log lines or
 * past states. What is spawned or recorded between steps belongs to the current frame, and a
 * rewind to that frame takes it back. Two races or two runs are compared where rewinding must
 * leave no trace.
 */
#include "simulation/session/qelm_session.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "simulation/session/terrain.h"
#include "support/bit_text.h"
#include "support/log_capture.h"
#include "support/powerup_ids.h"
#include "support/test_race.h"

namespace Vantrell::Qelm {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Writes its passes into a diary, and does something in the first of them.
class Diarist : public EntityBehavior {
public:
    // The diary is held by reference, so behaviors of several entities write into one text that
    // shows their order.
    Diarist(Entity& entity, std::string name, std::string& diary)
        : EntityBehavior(entity, entity.GetSession()), _name(std::move(name)), _diary(diary) {}

    // The entity takes ownership of the behavior; the returned reference serves to set once
    // afterwards.
    static Diarist& Join(Entity& entity, std::string name, std::string& diary) {
        return entity.AddBehavior(std::make_unique<Diarist>(entity, std::move(name), diary));
    }

    void PreFixedUpdate(int, bool, Fixed, const QelmConfig&) override {
        _diary += " pre:" + _name;
        // The action is taken out before it is called, so it doesn't run again in later frames.
        if (once) std::exchange(once, nullptr)();
    }
    void FixedUpdate(int, bool) override { _diary += " main:" + _name; }
    void PostFixedUpdate(int, bool) override { _diary += " post:" + _name; }

    std::function<void()> once;

private:
    std::string _name;
    std::string& _diary;
};

}  // namespace

TEST(QelmSession, NumbersBoxesThenLevelObjectsThenRunners) {
    MapConfig map = FlatTrack();
    map.PowerupBoxes = {Units(50, 1), Units(60, 1)};
    TerrainChunk& object = map.GameplayObjects.emplace_back();
    object.points = {Units(70, 5), Units(72, 5), Units(71, 7)};
    object.center = Units(71, 6);
    TestRace race({.runners = 2, .map = map});

    std::vector<std::pair<int, int>> entities, announced;
    for (const Entity* entity : race.Session().GetAllEntities())
        entities.emplace_back(entity->GetEntityType(), entity->GetId());
    for (const QelmEvent& event : race.Session().GetEventsToFlush())
        announced.emplace_back(event.ObjectType, event.EntityId);
    // Pairs of type and id. The ids count up from 0 through the boxes, the level object and the
    // runners.
    EXPECT_EQ(entities, (decltype(entities){{4, 0}, {4, 1}, {3, 2}, {1, 3}, {1, 4}}));
    // The events for boxes and the object carry -1 instead of an id; those for runners carry the
    // real one.
    EXPECT_EQ(announced, (decltype(announced){{2, -1}, {4, -1}, {4, -1}, {3, -1}, {1, 3}, {1, 4}}));
    EXPECT_EQ(race.Session().PowerupBoxes.size(), 2u);
    EXPECT_EQ(race.Session().GameplayEntities.size(), 1u);
}

TEST(QelmSession, UsesUpAnIdForACreationThatItRefuses) {
    TestRace race;
    QelmSession& session = race.Session();
    const int next = session.GetState(0).EntityIdGenerator;
    LogCapture log;
    EXPECT_EQ(session.CreatePowerup(0, 8000, {}, race.Runner().GetId(), {}), nullptr);
    EXPECT_EQ(session.CreateGameplay(0, EntityType::Bot, {}, nullptr), nullptr);
    EXPECT_THAT(log.Lines(),
                ElementsAre(HasSubstr("Operation rejected. 8000  frame:0"), HasSubstr("unhandled CreateGameplay")));
    // The two refusals used up next and next + 1. Type 7050 is logged as unhandled too, yet it
    // gets its entity.
    EXPECT_EQ(session.CreatePowerup(0, 7050, {}, race.Runner().GetId(), {})->GetId(), next + 2);
    EXPECT_THAT(log.Lines(), testing::Contains("error Game:unhandled createpower 7050"));
}

TEST(QelmSession, WalksFromTheLastEntityToTheFirstAndLetsANewOneJoinTheNextPass) {
    TestRace race({.runners = 2});
    std::string diary;
    Diarist::Join(race.Runner(0), "a", diary);
    // The spawn happens in b's pre pass, which is already beyond the end of the list, so the new
    // entity misses that pass. The main pass starts at the end again and meets it first.
    Diarist::Join(race.Runner(1), "b", diary).once = [&] { Diarist::Join(race.Spawn(0, Shield, {}), "new", diary); };
    race.Step();
    EXPECT_EQ(diary, " pre:b pre:a main:new main:b main:a post:new post:b post:a");
}

TEST(QelmSession, CountsDownForHalfAsLongOnlyAsAnAuthorityOfItsOwn) {
    const int mapId = ShippedRaceConfig().Maps.front().mapId;
    QelmSession authority({.mapId = mapId, .isServer = true}, ShippedRaceConfig());
    EXPECT_EQ(authority.GetCountdownFrames(), 150);
    authority.SetIsReplay();
    // A replay keeps the full 300 frames even with isServer set, as a client does.
    EXPECT_EQ(authority.GetCountdownFrames(), 300);
    EXPECT_EQ(QelmSession({.mapId = mapId}, ShippedRaceConfig()).GetCountdownFrames(), 300);
}

TEST(QelmSession, EndsByForceAtTheLastFrameThatCanTravelUnlessItIsTheTutorial) {
    for (const bool isTutorial : {false, true}) {
        TestRace race;
        race.Session().Onboarding = isTutorial;
        race.Session().FinishLinePos.X = Units(5000);
        race.Runner().Behaviors.clear();  // it stands still, and its frames are quick
        race.Step(QelmSession::MaxFrameCount + 5);
        // The limit is 8191. The race ignores the five steps beyond it, while the tutorial takes
        // them and reaches 8196.
        EXPECT_EQ(race.Frame(), isTutorial ? 8196 : 8191);
        EXPECT_EQ(race.Session().GameOver(), !isTutorial);
        // The finish is counted from the end of the countdown at 300: 8191 - 300 = 7891.
        EXPECT_EQ(race.State().FinishFrame, isTutorial ? 0 : 8191 - 300);
    }
}

TEST(QelmSession, CarriesValuesOfOneFrameIntoTheNextInFirstAndLaterRuns) {
    TestRace race({.isClient = true});
    race.Step(40);
    // Written into frame 40 alone. The later frames must copy it on, both in their first run and
    // when 43 to 45 are computed again.
    race.State()._successfulClimbVaultFrame = 40;
    race.Step(5);
    race.Session().Rewind(3);
    race.Session().FastForward(3);
    for (int offset = 0; offset < 30; ++offset) {
        // At frame 45, offsets 0 to 5 are frames 45 to 40; older ones were computed before the
        // value was set.
        EXPECT_EQ(race.Runner().GetPlayerState(offset)._successfulClimbVaultFrame, offset <= 5 ? 40 : 0) << offset;
    }
}

TEST(QelmSession, RewindsToFrameZeroWithItsTrackAndRunners) {
    TestRace race({.runners = 2, .isClient = true}), straight({.runners = 2, .isClient = true});
    race.Step(10);
    straight.Step(10);
    // Zero, a negative depth and more than the ten frames played are ignored.
    for (const int impossible : {0, -1, 11}) race.Session().Rewind(impossible);
    EXPECT_EQ(race.Frame(), 10);

    race.Session().Rewind(10);
    EXPECT_EQ(race.Frame(), 0);
    race.Session().FastForward(10);
    EXPECT_EQ(FirstDifference(race.Session(), straight.Session()), "");
}

TEST(QelmSession, RewindsARunnersFrictionToThatOfTheFrameBefore) {
    TestRace race({.isClient = true});
    race.StepTo(50);
    race.State().ControlState.BrakeUntilFrame = {49_raw, 50_raw};
    race.State()._frictionMultiplier = Units(3);
    race.Step(5);
    race.Session().Rewind(5);
    // Read from the body and not from the state, so restoring the player states alone would not be
    // enough.
    EXPECT_EQ(race.Runner().GetBody()->GetStaticFriction(), Units(1.5));
}

TEST(QelmSession, TakesBackWhatTheRewoundFramesCreatedAndRecorded) {
    TestRace race({.runners = 2, .isClient = true});
    QelmSession& session = race.Session();
    race.StepTo(50);
    PowerupEntity& older = race.Spawn(0, Shield, {});
    // Recorded at frame 50, before the frame 52 that the rewind goes back to, so this one must
    // survive.
    session.AddFrameEvent_Hit(older, race.Runner(1), FrameEvent::ReactionFlags::Blocked);
    race.Runner(1).AddHit(0, older, race.Runner(1).GetId());
    race.Step(2);
    session.AddFrameEvent_Hit(older, race.Runner(1), FrameEvent::ReactionFlags::None);  // the same hit still
    race.Runner(1).AddHit(0, older, race.Runner(1).GetId());
    // Spawned at frame 52 itself, so the rewind to 52 removes it.
    PowerupEntity& newer = race.Spawn(1, Shield, {});
    race.Step();
    session.AddFrameEvent_Block(newer, older);
    race.Runner(0).AddHit(0, newer, race.Runner(0).GetId());
    race.Step();
    const Vector2D lastSeen = newer.GetPosition(0);
    // Empties the list, so what is found after the rewind comes from the rewind alone.
    session.FlushAllEvents();

    session.Rewind(2);
    EXPECT_FALSE(older.IsRemoved());
    EXPECT_EQ(session.GetRecentlyRemovedEntity(newer.GetId()), &newer);
    // Offset 17 lies before its creation, yet a removed entity answers with the place where it was
    // last seen.
    EXPECT_EQ(newer.GetPosition(17), lastSeen);
    EXPECT_THAT(session.GetEventsToFlush(), ElementsAre(testing::Field(&QelmEvent::Rewinded, true)));
    EXPECT_THAT(session.GetAllFrameEvents(), ElementsAre(testing::Field(&FrameEvent::Frame, 50)));
    EXPECT_THAT(race.Runner(0).HitData, IsEmpty());
    EXPECT_EQ(race.Runner(1).HitData.size(), 1u);

    // The limit is inclusive: 49 keeps the event of frame 50, and 50 removes it.
    session.RemoveAllPastEvents(49);
    EXPECT_EQ(session.GetFrameEventsForEntityType(Shield).size(), 1u);
    session.RemoveAllPastEvents(50);
    EXPECT_THAT(session.GetFrameEventsForEntity(older), IsEmpty());
}

TEST(QelmSession, RemovesAnEntityAtItsDestroyFrameOrAsSoonAsThatHasPassed) {
    TestRace race;
    race.StepTo(50);
    PowerupEntity &inTime = race.Spawn(0, Shield, {}), &late = race.Spawn(0, Shield, {});
    inTime.GetState(0).DestroyFrame = 52;
    // This frame has already passed, so the very next step removes the entity and logs it.
    late.GetState(0).DestroyFrame = 40;
    LogCapture log;
    race.Step(2);
    EXPECT_TRUE(late.IsRemoved());
    // The race stands at 52 but has not computed that frame yet; the entity goes in the step that
    // does.
    EXPECT_FALSE(inTime.IsRemoved());
    race.Step();
    EXPECT_EQ(race.Session().GetEntity(inTime.GetId()), nullptr);
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("updating a destroyed entity???? frame 50")));
}

TEST(QelmSession, HashesTheSeedAndWhatLivedBeforeTheFrame) {
    TestRace race({.seed = (int64_t{5} << 32) + 3});
    // The upper and lower 32 bits of the seed are folded into 5 ^ 3 = 6, and before the first step
    // nothing else is in the hash.
    EXPECT_EQ(race.Session().GetHashCode(), 5 ^ 3);
    race.Step();
    race.Spawn(0, Shield, {});
    const auto runner = static_cast<uint32_t>(race.Runner().GetHashCode(0));
    // 6 x 31 + 713 = 899, then 899 x 31 plus the runner's hash. The shield is left out because it
    // was made in the current frame. Unsigned arithmetic may wrap, where a signed overflow would
    // be undefined.
    EXPECT_EQ(race.Session().GetHashCode(), static_cast<int>(((5u ^ 3u) * 31 + 713) * 31 + runner));
}

TEST(FrameEvent, WaitsForTheServerUnlessItConcernsTheLocalRunner) {
    TestRace race({.runners = 2, .localRunner = 0});
    Entity *mine = &race.Spawn(0, Shield, {}), *theirs = &race.Spawn(1, Shield, {});
    using enum FrameEvent::Kind;
    // In these hits the second entity decides, and the local runner being struck needs no
    // confirmation. In the blocks it is the owner of the first entity; the runner itself in that
    // place does not count.
    EXPECT_FALSE((FrameEvent{Hit, theirs, &race.Runner(0)}.RequiresConfirmation()));
    EXPECT_TRUE((FrameEvent{Hit, mine, &race.Runner(1)}.RequiresConfirmation()));
    EXPECT_FALSE((FrameEvent{Block, mine, theirs}.RequiresConfirmation()));
    EXPECT_TRUE((FrameEvent{Block, &race.Runner(0), theirs}.RequiresConfirmation()));
}

TEST(QelmGameEvent, TravelsByItsReliability) {
    const QelmGameEvent events[] = {QelmGameEvent(5), QelmGameEvent(QelmGameEvent::GameOver)};
    NOXBitStream stream;
    // The flag selects events: GameOver goes into the payload with true, type 5 into the one with
    // false. The last three bits are the type, 110 for 6 and 101 for 5, and an empty payload ends
    // in a single 0.
    QelmGameEvent::EncodeAllEvents(stream, events, true);
    QelmGameEvent::EncodeAllEvents(stream, events, false);
    QelmGameEvent::EncodeAllEvents(stream, {}, false);
    EXPECT_EQ(BitsOf(stream), Bits("001 1 011 110  001 1 011 101  001 0"));

    LogCapture log;
    std::vector<QelmGameEvent> read;
    stream.Reset();
    // Type 5 can be written but not read. It is logged and left out, and decoding goes on with the
    // next payload.
    for (int payload = 0; payload < 3; ++payload) QelmGameEvent::DecodeAllEvents(stream, read);
    EXPECT_THAT(read, ElementsAre(testing::Field(&QelmGameEvent::Type, 6)));
    EXPECT_THAT(log.Lines(), ElementsAre("error Engine:Cannot decode event 5!"));
}

TEST(QelmTerrain, ClosesAnOutlineWithItsFirstPoint) {
    const Vector2D points[] = {Units(2, 0), Units(0, 0), Units(1, -2)};
    // The given order is kept, and the first point is added once more at the end.
    EXPECT_THAT(QelmTerrain({}, points, false, true).GetPoints(),
                ElementsAre(points[0], points[1], points[2], points[0]));
}

}  // namespace Vantrell::Qelm
