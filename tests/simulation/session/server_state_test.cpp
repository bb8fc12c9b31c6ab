/*
 * Runs a server race and a client race with a common past and feeds the server's state to the
 * client, which is usually some frames ahead. State travels either as a block of chosen entities,
 * each in full or as a delta against a state the client has confirmed, or as a full state that
 * resynchronises everything. A delta works only if the server stored the reference when it wrote a
 * block and the client stored it when it read one. The tests therefore write and read blocks in a
 * fixed order, then compare histories at the server's frame.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "simulation/entities/entity_header.h"
#include "simulation/session/full_state.h"
#include "support/bit_text.h"
#include "support/log_capture.h"
#include "support/powerup_ids.h"
#include "support/test_race.h"

namespace Vantrell::Qelm {

using testing::Contains;
using testing::HasSubstr;
using enum QelmSession::ReadResult;

namespace {

constexpr int Sentinel = 0x5ca1ab1e;

// A server at frame 50, and a client with the same past that is five frames ahead of it.
class ServerState : public testing::Test {
protected:
    // Both stop at frame 49, so that a test can still spawn entities or alter one side before
    // Advance opens the gap between them.
    ServerState() {
        server.StepTo(49);
        client.StepTo(49);
    }

    void Advance() {
        server.StepTo(50);
        client.StepTo(55);
    }

    // The map goes from an entity's id to the frame that the client has confirmed for it. An
    // entity that is not in the map is written in full. Writing also stores the entity's state for
    // the server's current frame, which is why some tests call this and drop the result.
    NOXBitStream Block(std::vector<Entity*> entities, const std::unordered_map<int, int>& confirmed = {}) {
        NOXBitStream stream;
        server.Session().WriteStateDataForPlayer(server.Runner(), stream, confirmed, entities);
        return stream;
    }
    NOXBitStream FullState() {
        NOXBitStream stream;
        server.Session().WriteFullState(stream);
        return stream;
    }

    // Also sees to it that a readable block is read to exactly its end.
    QelmSession::ReadResult Read(NOXBitStream stream, std::optional<int> resyncFrame = {}) {
        // The stream is a by-value parameter, so the sentinel is not added to the caller's own
        // block, which can still be measured or read again.
        stream.WriteInt32(Sentinel);
        stream.Reset();
        // The offset says how far back in the client's history the block belongs: with the client
        // at 55 and the server at 50 it is 5. A full state may be older than the server's present
        // frame, so its frame is passed in.
        const int offset = client.Frame() - resyncFrame.value_or(server.Frame());
        const auto result = resyncFrame ? client.Session().ReadStateData_Resync(stream, offset, *resyncFrame, sync)
                                        : client.Session().ReadStateData(stream, offset, sync);
        // An unreadable block may stop anywhere, so the position of the sentinel says nothing
        // then.
        EXPECT_TRUE(result == Unreadable || stream.ReadInt32() == Sentinel);
        return result;
    }

    std::string Difference() {
        return FirstDifference(server.Session(), 0, client.Session(), client.Frame() - server.Frame(), server.Frame());
    }

    TestRace server{{.runners = 2}};
    TestRace client{{.runners = 2, .isClient = true}};
    StateSyncResult sync;
    LogCapture log;
};

}  // namespace

TEST(EntityHeader, HasTheBitsThatTheServerKnows) {
    const EntityHeader full{5, 7001, 300};
    // A 0 marks a full header. The id 5 is written as its width, 3, in four bits and then as 101;
    // the type and the last number take 13 bits each, which gives 1 + 4 + 3 + 13 + 13 = 34.
    EXPECT_EQ(BitsWrittenBy([&](auto& stream) { full.Write(stream); }), Bits("0 0011 101 1101101011001 0000100101100"));
    EXPECT_EQ(full.Bits(), 34);
    // After the leading 1 and the id 0, a flag chooses the form of the number. Up to 127 it is a
    // three-bit width and the value, here 7 and seven ones. From 128 on it is 16 plain bits with
    // the lowest first, since a three-bit width can't exceed 7.
    const std::pair<int, std::string> deltas[] = {{127, "1 0001 0 1 111 1111111"},
                                                  {128, "1 0001 0 0 00000001 00000000"}};
    for (const auto& delta : deltas) {
        const std::string bits = BitsWrittenBy([&](auto& stream) { EntityHeader::WriteDelta(stream, 0, delta.first); });
        EXPECT_EQ(bits, Bits(delta.second));
        EXPECT_EQ(EntityHeader::DeltaBits(0, delta.first), std::ssize(bits));
    }
}

// The count of entities is written as a three-bit width and then the value. Both 0 and 1 have
// width 1, so a block of one entity also spends 4 bits on it, which is the 4 added to the sizes
// expected further down.
TEST_F(ServerState, OfNoEntitiesIsFourBits) {
    EXPECT_EQ(BitsOf(Block({})), "0010");
    EXPECT_EQ(Read(Block({})), Complete);
}

TEST_F(ServerState, CreatesAPowerupThatTheClientDidNotPredictWithAWholeHistory) {
    PowerupEntity& original = server.Spawn(1, ImpactGrenade, Units(30, 40));
    Advance();
    const int nextId = client.Session().GetState(0).EntityIdGenerator;
    ASSERT_EQ(Read(Block({&original})), Complete);

    const PowerupEntity* copy = client.Session().GetPowerup(original.GetId());
    ASSERT_NE(copy, nullptr);
    EXPECT_EQ(copy->GetFrameCreated(), 49);
    // The copy has no past of its own on the client, so the received state has to fill the earlier
    // frames too. Otherwise a look back to a frame before its arrival would find something else.
    for (int offset = 0; offset < 30; ++offset)
        EXPECT_EQ(copy->GetState(offset).FirstDifference(original.GetState(0)), "");
    EXPECT_EQ(copy->GetBody()->GetVelocity(), original.GetBody()->GetVelocity());
    // The state is filed under the server's frame 50, not the client's 55, because a later delta
    // will name frame 50 as its reference.
    EXPECT_TRUE(copy->HasStoredState(50));
    EXPECT_THAT(client.State(1).ActivePowerups, testing::IsEmpty());

    // The client's counter knows nothing of it, yet no id is given twice.
    EXPECT_EQ(client.Session().GetState(0).EntityIdGenerator, nextId);
    EXPECT_NE(client.Session().CreatePowerup(0, Shield, {}, client.Runner().GetId(), {})->GetId(), copy->GetId());
    EXPECT_TRUE(client.StepUntil([&] { return copy->IsRemoved(); }, 300));
}

TEST_F(ServerState, ComesAsADeltaAgainstAConfirmedStateAndShowsAWrongPrediction) {
    PowerupEntity &original = server.Spawn(0, Beartrap, Units(30, 5)), &copy = client.Spawn(0, Beartrap, Units(30, 5));
    Advance();
    // This full record gives both sides a stored state for frame 50. Without it the client could
    // not decode the deltas that follow.
    ASSERT_EQ(Read(Block({&original})), Complete);
    server.Step(2);
    ASSERT_EQ(Read(Block({&original}, {{original.GetId(), 50}})), Complete);
    EXPECT_THAT(sync.GetEntitiesOutOfSync(), testing::IsEmpty());

    server.Step();
    // Only the server's counter is changed, so the client's prediction for frame 53 is now wrong
    // and the entity must be reported.
    original.GetPowerupState(0).Counter = 9;
    const NOXBitStream delta = Block({&original}, {{original.GetId(), 50}});
    // The 3 is the distance from the confirmed frame 50 to the server's frame 53.
    EXPECT_EQ(delta.GetBitIndex(), 4 + original.GetDeltaCurrentStateBitSize(*original.GetStoredState(50), 3));
    ASSERT_EQ(Read(delta), Complete);
    EXPECT_THAT(sync.GetEntitiesOutOfSync(), testing::ElementsAre(&copy));
    EXPECT_EQ(Difference(), "");
}

TEST_F(ServerState, ComesInFullWhenADeltaCouldNotTellIt) {
    log.Allow({"Cannot find stored state"});
    PowerupEntity& original = server.Spawn(0, Shield, Units(-2000, 0));
    // Written only for its side effect of storing the state at frame 49. The first case below then
    // has a reference that exists but is 4000 units away, and the second has none.
    Block({&original});
    original.GetPowerupState(0).BodyState.Position.X = Units(2000);
    for (const int confirmed : {49, 7}) {  // too far away; never stored
        EXPECT_EQ(Block({&original}, {{original.GetId(), confirmed}}).GetBitIndex(),
                  4 + original.GetCurrentStateBitSize());
    }
}

TEST_F(ServerState, OfARemovedEntityIsOnlyStored) {
    PowerupEntity& original = server.Spawn(0, Beartrap, Units(30, 5));
    Advance();
    ASSERT_EQ(Read(Block({&original})), Complete);
    Entity& copy = *client.Session().GetEntity(original.GetId());
    const Vector2D lastSeen = copy.GetPosition(0);
    // The entity leaves the session, but the object remains and can still take in stored states,
    // so later deltas have something to build on. The block must neither bring it back nor move
    // its history.
    client.Session().RemoveEntity(copy, 0, false);

    for (const int confirmed : {50, -1, 52}) {  // a delta, a full record, a delta against that
        server.Step();
        ASSERT_EQ(Read(Block({&original}, {{original.GetId(), confirmed}})), Complete);
        EXPECT_EQ(copy.GetStoredState(server.Frame())->FirstDifference(original.GetState(0)), "");
    }
    EXPECT_EQ(client.Session().GetEntity(original.GetId()), nullptr);
    EXPECT_EQ(copy.GetPosition(3), lastSeen);
    EXPECT_THAT(log.Lines(),
                Contains(HasSubstr("we have removed it too soon clientside? curr frame 52, create frame 50")));
}

TEST_F(ServerState, ReplacesAPowerupOfAnotherTypeThatHasTheSameId) {
    // Both races have handed out the same ids so far, so these two powerups of different types
    // share one.
    PowerupEntity &original = server.Spawn(1, ImpactGrenade, Units(30, 40)), &guess = client.Spawn(0, Shield, {});
    Advance();
    ASSERT_EQ(Read(Block({&original})), Complete);
    EXPECT_TRUE(guess.IsRemoved());
    EXPECT_EQ(client.Session().GetEntity(original.GetId())->GetEntityType(), ImpactGrenade);
}

TEST_F(ServerState, ReadsPastARunnerThatTheClientLacks) {
    Advance();
    PlayerEntity& stranger = server.Session().CreatePlayer({}, {}, false);
    stranger.AddInput({.Frame = 50, .Jump = true, .HasAim = true, .Aim = 9}, false, 50);
    // The record has one form with a snapshot and one without. The client must get past either to
    // the exact end, or whatever follows in the block would be misread.
    for (const bool withSnapshot : {true, false}) {
        stranger.SetEncodeParameters(withSnapshot);
        EXPECT_EQ(Read(Block({&stranger})), Complete);
    }
    EXPECT_EQ(client.Session().GetEntity(stranger.GetId()), nullptr);
    EXPECT_THAT(log.Lines(), Contains(HasSubstr("we should not be creating players at this time?")));
}

TEST_F(ServerState, MayNameAnOwnerWhoIsNoRunner) {
    log.Allow({"who is no runner"});
    PowerupEntity& original = server.Spawn(0, ImpactGrenade, Units(0, 1));
    Advance();
    original.GetPowerupState(0).OwnerState.OwnerEntityId = 4000;
    ASSERT_EQ(Read(Block({&original})), Complete);
    client.Step(30);
    EXPECT_FALSE(client.Session().GetPowerup(original.GetId())->GetInput().HasInput());
}

TEST_F(ServerState, IsUnreadableFromARecordThatTheClientCannotFollow) {
    PowerupEntity& original = server.Spawn(0, Shield, {});
    // These two writes store frame 49 on the server, so that it can send deltas against it. The
    // client never reads them: it lacks the powerup altogether, and it knows the runner but has no
    // decoded state of it for frame 49.
    Block({&original});
    server.Runner().SetEncodeParameters(true);
    Block({&server.Runner()});
    Advance();

    EXPECT_EQ(Read(Block({&original}, {{original.GetId(), 49}})), Unreadable);
    EXPECT_THAT(log.Lines().back(), HasSubstr("Got delta encoded object we don't know about"));
    EXPECT_EQ(Read(Block({&server.Runner()}, {{server.Runner().GetId(), 49}})), Unreadable);
    EXPECT_THAT(
        log.Lines().back(),
        HasSubstr(
            "stored_state_frame 49, small encoding? True last decoded -1 locally stored states: [0] at frame 55"));

    NOXBitStream unknownType;
    // A block built by hand: a count of one, then a header with a type that has no state here. The
    // 2 in the message is the number of that type, not the id, which is 77.
    unknownType.WriteInt(1, 3, false);
    EntityHeader{77, EntityType::Terrain, 0}.Write(unknownType);
    EXPECT_EQ(Read(unknownType), Unreadable);
    EXPECT_THAT(log.Lines().back(), HasSubstr("Could not create empty state for entity 2"));
}

TEST_F(ServerState, InFullTakesBackWhichInputsWereConfirmedAndThatIsNoError) {
    Advance();
    client.Session().UpdateLastServerFrame();
    ASSERT_EQ(Read(FullState(), 50), Complete);
    client.Session().UpdateLastServerFrame();
    EXPECT_EQ(client.Session().GetServerConfirmedFrameOffset(), 55 - 49);
}

TEST_F(ServerState, ChangesNothingWhenItBreaksOff) {
    log.Allow({"breaks off"});
    server.Spawn(0, Shield, {});
    server.Place(1, Units(90, 9));
    Advance();
    // Shares the client's past but receives nothing, and so shows what the client should look like
    // after each failed read.
    TestRace untouched({.runners = 2, .isClient = true});
    untouched.StepTo(55);
    // With the snapshot included, the runner's new position is in the record, so a read that
    // applied part of it before failing would show as a difference.
    server.Runner(1).SetEncodeParameters(true);

    for (const bool isFullState : {false, true}) {
        const std::vector<uint8_t> bytes = (isFullState ? FullState() : Block({&server.Runner(1)})).ToByteArray();
        // Each size is smaller than the whole, so the stream is cut short every time. The client
        // must not apply what it has read until the end is reached.
        for (size_t size = 0; size < bytes.size(); size += 7) {
            auto stream = NOXBitStream::FromByteArray(std::span(bytes).first(size));
            ASSERT_EQ(isFullState ? client.Session().ReadStateData_Resync(stream, 5, 50, sync)
                                  : client.Session().ReadStateData(stream, 5, sync),
                      Unreadable);
            ASSERT_EQ(FirstDifference(client.Session(), 5, untouched.Session(), 5, 50), "");
        }
    }
    EXPECT_EQ(client.Session().GetLastResyncedFrame(), -1);
}

TEST_F(ServerState, InFullPutsAClientRightAtAnyDistance) {
    server.Spawn(0, Beartrap, Units(30, 5));
    server.Spawn(1, Shield, {});
    const PowerupEntity* predicted[] = {&client.Spawn(0, Beartrap, Units(31, 5)),
                                        &client.Spawn(0, ImpactGrenade, Units(9, 50)),
                                        &client.Spawn(0, ImpactGrenade, Units(9, 60))};
    for (const int ahead : {0, 1, 27}) {
        server.Place(1, Units(90 + ahead, 30));
        // Makes the gap exactly as wide as asked. In the second round the client stands at 53, the
        // server goes to 54 and the client to 55.
        server.StepTo(client.Frame() + 1);
        client.StepTo(server.Frame() + ahead);
        NOXBitStream before = FullState();
        before.Reset();
        EXPECT_FALSE(client.Session().ReadStateData_Compare(before, ahead));

        ASSERT_EQ(Read(FullState(), server.Frame()), Complete);
        EXPECT_EQ(sync.FullResyncFrame, server.Frame());
        // Comparing consumes the stream, so it is rewound for the second comparison. The same
        // state has to be refused before the resync and accepted after it.
        before.Reset();
        EXPECT_TRUE(client.Session().ReadStateData_Compare(before, ahead));
        EXPECT_TRUE(client.Runner(1).HasStoredState(server.Frame()));
        // The correction lies in the past by that many frames, so the client goes back to it and
        // simulates its predicted frames again from there.
        client.Session().Rewind(ahead);
        client.Session().FastForward(ahead);
        client.Step(3);
        server.StepTo(client.Frame());
        EXPECT_EQ(Difference(), "") << ahead;
    }
    for (const PowerupEntity* powerup : predicted) EXPECT_TRUE(powerup->IsRemoved());
}

TEST_F(ServerState, InFullAlsoPutsTheCollidersOfASlideOrSlamRight) {
    const auto colliders = [](TestRace& race) {
        const NOX::NOXBody& body = *race.Runner(1).GetBody();
        return std::tuple(body.GetCollider(0).GetLayer(), body.GetCollider(0).GetLayerMask(),
                          body.GetCollider(1).Enabled);
    };
    // Carries the client's state from the first pass of the inner loop to the second, where it
    // plays the wrong prediction against a server whose runner is upright again.
    PlayerState mistaken;  // still in the slide or slam
    server.StepTo(320);
    const auto upright = colliders(server);
    // From the ground the button starts a slide, from height 30 a slam.
    for (const int height : {0, 30}) {
        if (height > 0) server.Place(1, Units(50, height));
        server.Step(3);
        server.Press(1, {.SlamButton = true}, 3);
        for (const bool hasEnded : {false, true}) {
            ASSERT_EQ(colliders(server) == upright, hasEnded);
            client.StepTo(server.Frame());
            if (hasEnded) client.Runner(1).GetPlayerState(0) = mistaken;
            ASSERT_EQ(Read(FullState(), server.Frame()), Complete);
            EXPECT_EQ(colliders(client), colliders(server)) << height;
            mistaken = client.State(1);
            // Long enough for the slide or slam to end, which the assertion at the top of the next
            // pass confirms.
            server.Step(60);
        }
    }
}

TEST_F(ServerState, InFullTellsASecondSlamFromAFirst) {
    for (TestRace* race : {&server, &client}) {
        race->StepTo(320);
        race->Place(1, Units(50, 30));
        race->Step(3);
        race->Press(1, {.SlamButton = true}, 3);
        race->Step();
    }
    // Only the server presses again. Both runners have slammed already, so the client can see the
    // new slam only by its starting frame, which is checked before the read.
    server.Press(1, {.SlamButton = true});
    client.Step();
    ASSERT_EQ(server.State(1).SlamState.Frame, client.Frame() - 1);
    ASSERT_EQ(Read(FullState(), server.Frame()), Complete);
    EXPECT_EQ(client.Runner(1).MainCollider->GetLayerMask(), NOX::NOXLayer::HitTerrain);
}

TEST_F(ServerState, InFullIsReadPastWhenANewerOneCameFirst) {
    const NOXBitStream older = FullState();
    Advance();
    // The second read of the same frame must also be complete: only a state older than the last
    // one taken is ignored.
    for (int time = 0; time < 2; ++time) EXPECT_EQ(Read(FullState(), 50), Complete);
    // Cleared so that the 0 expected below proves that the ignored state left no mark.
    sync.Reset();
    EXPECT_EQ(Read(older, 49), Ignored);
    EXPECT_EQ(sync.FullResyncFrame, 0);
    EXPECT_EQ(client.Session().GetLastResyncedFrame(), 50);
}

TEST_F(ServerState, InFullNeverTakesAwayRunnersOrTheTrack) {
    server.Session().RemoveEntity(*server.Session().PowerupBoxes[0], 0, false);
    server.Session().CreatePlayer({}, {}, false);
    // The client now has a box under the id that the server gave to a runner, and still has the
    // box that the server removed. It keeps its four entities and logs both conflicts; the 1 in
    // the second message is the type number of a player.
    client.Session().CreateGameplay(0, EntityType::PowerupBox, Units(80, 1), nullptr);  // with that runner's id
    Advance();
    ASSERT_EQ(Read(FullState(), 50), Complete);
    EXPECT_EQ(client.Session().GetAllEntities().size(), 4u);
    EXPECT_THAT(log.Lines(), testing::ElementsAre(HasSubstr("lacks Entity[0]"), HasSubstr("should not happen? 1")));
}

TEST_F(ServerState, InFullLeavesOutWhatOnlyGuidesBots) {
    TerrainChunk hint{.points = {Units(0, 0), Units(1, 0), Units(1, 1)}, .AI = true};
    for (TestRace* race : {&server, &client}) race->Session().CreateGameplay(0, EntityType::Gameplay, {}, &hint);
    Advance();
    NOXBitStream full = FullState();
    full.Reset();
    // The qualified name is needed because the fixture has a method called FullState, which would
    // hide the class here.
    EXPECT_EQ(Qelm::FullState::Read(full)->records.size(), server.Session().GetAllEntities().size() - 1);
    ASSERT_EQ(Read(FullState(), 50), Complete);
    // The client keeps its own hint although the full state does not mention it.
    EXPECT_EQ(client.Session().GetAllEntities().size(), server.Session().GetAllEntities().size());
}

}  // namespace Vantrell::Qelm
