/*
 * Runs a client's race and a server's race side by side and hands their messages over as bytes, so
 * that each test decides what arrives, when and in which order. State messages go from the
 * server's RemotePlayer into the driver; uploads come out of the driver through SendUpload and
 * reach the RemotePlayer unless uploadsArrive is off. A received state shows its effect when the
 * client runs on, so tests call ClientTo before they read the metrics. Difference then tells
 * whether both races agree on the server's present frame.
 */
#include "simulation/online/rollback_driver.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "simulation/online/input_upload.h"
#include "support/log_capture.h"
#include "support/powerup_ids.h"
#include "support/test_race.h"

namespace Vantrell::Qelm {

using testing::ElementsAre;
using Bytes = std::vector<uint8_t>;

namespace {

Bytes BytesOf(const auto& message) {
    NOXBitStream stream;
    message.Write(stream);
    return stream.ToByteArray();
}

// A client and its server, each stepped by hand. Runner 0 is the client's; the test presses for runner 1 on the server.
class Driver : public testing::Test, RollbackDriver::Client {
protected:
    static constexpr int Start = 320;

    // Each pass lets the client simulate a frame before the server does, so its upload is there in
    // time. At the end both stand at Start, and the driver has been handed the state of every
    // frame up to it.
    Driver() {
        while (server.Frame() < Start) {
            ClientTo(server.Frame() + 1);
            driver.ReceiveState(ServerStep());
        }
    }

    Bytes ServerStep() {
        server.Step();
        return remote.WriteStateMessage();
    }
    // For frame 320 the stopwatch plus halfRtt is 10666 + 10 = 10676 ms, 9 ms past the time of
    // that frame, so one frame is due. Taking halfRtt off here cancels what the driver adds, which
    // lets a test change the delay without moving the clock.
    void ClientTo(int frame) {
        while (client.Frame() < frame) {
            // The clock stands a little after the frame that is due, so each call simulates exactly that one.
            driver.RunFixedUpdate({.stopwatch = client.Frame() * 100 / 3 + 10 - halfRtt, .halfRtt = halfRtt});
        }
    }
    // Every message arrives, and the client stays three frames ahead.
    void Exchange(int frames) {
        for (; frames > 0; --frames) {
            driver.ReceiveState(ServerStep());
            ClientTo(server.Frame() + 3);
        }
    }
    const RollbackDriver::Metrics& Metrics() { return driver.GetMetrics(); }
    // The client is usually ahead, so its session is looked at as many frames back as it leads.
    // With the client at 330 and the server at 323 that is 7 frames. An empty text means that no
    // difference was found.
    std::string Difference() {
        return FirstDifference(server.Session(), 0, client.Session(), client.Frame() - server.Frame(), server.Frame());
    }

    QelmInput GatherInput(int) override { return buttons; }
    // Takes its notes before it decides on delivery, so tests also see what the client asked for
    // in uploads that get lost. A request is noted with the client's frame at the time of sending.
    void SendUpload(std::span<const uint8_t> control, std::span<const uint8_t> confirmed) override {
        lastControl = *ControlData::Read(control);
        const ConfirmedStates states = *ConfirmedStates::Read(confirmed);
        if (states.requestsResync) requests.push_back(client.Frame());
        confirmations.insert(confirmations.end(), states.frames.begin(), states.frames.begin() + states.count);
        if (uploadsArrive) remote.ReceiveUpload(control, confirmed);
    }

    LogCapture log;
    int halfRtt = 50;
    QelmInput buttons;
    bool uploadsArrive = true;
    ControlData lastControl;
    std::vector<int> requests, confirmations;

    // Members are built in the order of their declaration: the remote player needs the server's
    // race, and the driver needs the client's. The notes and buttons above exist before the driver
    // first calls back in the constructor.
    TestRace server{{.runners = 2}};
    TestRace client{{.runners = 2, .localRunner = 0, .isClient = true}};
    RemotePlayer remote{server.Session(), server.Runner(0)};
    RollbackDriver driver{client.Session(), *this, 6};
};

}  // namespace

TEST(InputUpload, HasTheBitsThatTheServerKnows) {
    EXPECT_EQ(BytesOf(ControlData{300, 1, {}}), (Bytes{0x64, 0x1a, 0x38}));
    EXPECT_EQ(BytesOf(ConfirmedStates{true, 1, {512}}), (Bytes{0x43, 0x00, 0x01}));

    // These are the bytes of the control message above. Read as confirmed states they still give a
    // result, with no request and no frames, so bits left over at the end don't make a message
    // unreadable.
    const auto withLeftovers = ConfirmedStates::Read(Bytes{0x64, 0x1a, 0x38});
    EXPECT_FALSE(withLeftovers->requestsResync);
    EXPECT_EQ(withLeftovers->count, 0);
}

TEST_F(Driver, HasItsUploadsRefusedWhenTheyAreUnreadableOrFarFromThePresent) {
    const Bytes nothing = BytesOf(ConfirmedStates());
    // The server stands at 320. A single input is still taken for 317 but not for 316, and four
    // inputs are taken up to 380 but not for 381. An upload without inputs, an aim of 73 and bytes
    // that end early are refused too.
    const std::pair<Bytes, bool> cases[] = {
        {BytesOf(ControlData{Start - 3, 1, {}}), true},
        {BytesOf(ControlData{Start - 4, 1, {}}), false},
        {BytesOf(ControlData{Start + 60, 4, {}}), true},
        {BytesOf(ControlData{Start + 61, 4, {}}), false},
        {BytesOf(ControlData{Start, 0, {}}), false},
        {BytesOf(ControlData{Start, 1, {QelmInput{.HasAim = true, .Aim = 73}}}), false},
        {{0x64}, false},
        {Bytes(20, 0xff), false},
    };
    for (const auto& [control, isTaken] : cases) EXPECT_EQ(remote.ReceiveUpload(control, nothing), isTaken);
    // The control part is the one that was taken in the first case, so the refusal comes from the
    // confirmed states, which end after one byte.
    EXPECT_FALSE(remote.ReceiveUpload(cases[0].first, Bytes{0x43}));
}

TEST_F(Driver, GetsTheFullStateThatItAsksForHoweverLateItsInputsAre) {
    // The inputs are 200 frames late and refused, hence the false. The request in the second part
    // counts all the same, and the next message that the server writes is a full state.
    EXPECT_FALSE(remote.ReceiveUpload(BytesOf(ControlData{Start - 200, 1, {}}), BytesOf(ConfirmedStates{true})));
    ServerStep();
    EXPECT_EQ(remote.GetFullStatesSent(), 1);
}

TEST_F(Driver, UploadsEachInputTwoFramesAheadWithTheThreeBeforeIt) {
    buttons = {.Jump = true, .Aim = 9};
    ClientTo(Start + 2);
    EXPECT_EQ(lastControl.targetFrame, Start + 3);
    EXPECT_EQ(lastControl.count, 4);
    // The inputs are stored with the newest first: index 0 is for Start + 3, index 1 for Start +
    // 2. Index 2 is for Start + 1, which was asked for before the buttons were set.
    EXPECT_TRUE(lastControl.inputs[1].Jump);
    EXPECT_FALSE(lastControl.inputs[2].Jump);
    EXPECT_EQ(driver.GetSubmittedLocalPlayerInput(Start + 3)->Aim, 0);  // an aim without its flag doesn't travel

    // Of the frames that it catches up on, only the last two ask for input.
    driver.RunFixedUpdate({.stopwatch = (Start + 12) * 100 / 3 + 10 - halfRtt, .halfRtt = halfRtt});
    // The clock stood just after the time of Start + 12, so eleven frames were due in one call,
    // from Start + 2 to Start + 13.
    EXPECT_EQ(client.Frame(), Start + 13);
    EXPECT_EQ(lastControl.count, 3);
}

TEST_F(Driver, RollsBackOnlyWhenAGuessWasWrong) {
    ClientTo(Start + 8);
    driver.ReceiveState(ServerStep());
    ClientTo(Start + 9);
    EXPECT_EQ(Metrics().rollbacks, 0);

    server.Hold(1, {.Jump = true});
    const Bytes first = ServerStep(), second = ServerStep();
    // The newer state comes first, then the older one, then the newer one again. All three wait
    // for the next run of the client, which corrects its guess in a single rollback.
    for (const Bytes& state : {second, first, second}) driver.ReceiveState(state);
    ClientTo(Start + 10);
    EXPECT_EQ(Metrics().rollbacks, 1);
    EXPECT_EQ(Metrics().framesRolledBack, 9);  // from the last frame that was right
    EXPECT_EQ(Difference(), "");
    // One comparison for each server frame from 1 to 323: the state that came twice is not counted
    // twice.
    EXPECT_EQ(Metrics().hashesCompared, Start + 3);
    EXPECT_EQ(Metrics().hashMismatches + Metrics().hardDesyncs + Metrics().resyncsRequested, 0);
}

TEST_F(Driver, KeepsAStateOfTheFutureAndDropsOneOlderThan27Frames) {
    uploadsArrive = false;
    // A state brings the inputs up to the frame before its own. The first, of Start + 1, therefore
    // moves the horizon to Start, but only once the client has got past that frame itself.
    const Bytes first = ServerStep(), second = ServerStep();
    driver.ReceiveState(first);
    ClientTo(Start + 1);
    EXPECT_EQ(client.Runner(1).GetInputHorizon(), Start - 1);
    ClientTo(Start + 30);
    EXPECT_EQ(client.Runner(1).GetInputHorizon(), Start);

    // The client is at Start + 30 and this state is of Start + 2, so it is 28 frames old and
    // dropped.
    driver.ReceiveState(second);
    ClientTo(Start + 31);
    EXPECT_EQ(client.Runner(1).GetInputHorizon(), Start);
    // The comma throws away the state of Start + 3, which becomes the missing message. The one of
    // Start + 4 is 27 frames old and just young enough. It also brings the earlier inputs that
    // were lost, so the horizon reaches Start + 3 without a gap.
    driver.ReceiveState((ServerStep(), ServerStep()));
    ClientTo(Start + 32);
    EXPECT_EQ(client.Runner(1).GetInputHorizon(), Start + 3);
    EXPECT_EQ(driver.GetMissingServerMessages(), 1);
}

TEST_F(Driver, CountsAVisibleCorrectionOfTheOwnRunner) {
    // The server never hears of the jump, so its states contradict what the client has shown of
    // its own runner.
    uploadsArrive = false;
    buttons = {.Jump = true};
    ClientTo(Start + 10);
    for (int frame = 0; frame < 4; ++frame) driver.ReceiveState(ServerStep());
    ClientTo(Start + 11);
    EXPECT_EQ(Metrics().hardDesyncs, 1);
    EXPECT_EQ(Difference(), "");
}

TEST_F(Driver, AsksForAFullStateAfterAWrongHashAndForAnotherToCheckIt) {
    // The runner is moved on the server alone. No input explains that, so simulating again from
    // the right inputs can't repair it and the client needs a full state.
    server.Place(0, Units(40, 5));
    Exchange(10);
    EXPECT_THAT(requests, ElementsAre(Start + 2));
    EXPECT_FALSE(driver.IsInStep());
    Exchange(10);
    // The first full state repairs the race, but the driver counts itself in step only after a
    // second one has borne that out. Both are confirmed to the server.
    EXPECT_THAT(requests, ElementsAre(Start + 2, Start + 17));
    EXPECT_EQ(confirmations.size(), 2u);
    EXPECT_EQ(Metrics().hashDiffsDetected, 1);
    EXPECT_TRUE(driver.IsInStep());
    EXPECT_EQ(Difference(), "");
}

// The aim of a throw is older than the inputs that come with a full state.
TEST_F(Driver, CorrectsWhatItGuessedForAFullState) {
    log.Allow({"breaks off"});
    Bytes broken = ServerStep();
    broken.resize(2);
    driver.ReceiveState(broken);
    uploadsArrive = false;
    server.Give(1, Sawblade);
    server.Press(1, {.Action = true, .HasAim = true, .Aim = 9}, 3);
    Bytes state;
    while (server.Powerups(Sawblade).empty()) {
        ClientTo(server.Frame() + 3);
        // Asks in the client's place, whose own uploads are held up, so that each of these states
        // is a full one. The client hears only the last, from the frame in which the sawblade
        // appears.
        remote.ReceiveUpload(BytesOf(ControlData{server.Frame(), 1, {}}), BytesOf(ConfirmedStates{true}));
        state = ServerStep();
    }
    driver.ReceiveState(state);
    uploadsArrive = true;
    Exchange(3);
    EXPECT_EQ(Metrics().resyncsReceived, 1);
    // The full state alone leaves the client with a sawblade that differs from the server's, as
    // its aim had to be guessed. The second full state sets it right.
    EXPECT_THAT(Difference(), testing::HasSubstr("Sawblade"));
    Exchange(17);
    EXPECT_EQ(Metrics().resyncsReceived, 2);
    EXPECT_EQ(Difference(), "");
}

TEST_F(Driver, DropsTheRestOfAnUnreadableMessageAndAsksUntilAFullStateComes) {
    log.Allow({"names no frame", "breaks off"});
    uploadsArrive = false;
    Bytes broken = ServerStep();
    broken.resize(5);
    for (const Bytes& state : {broken, Bytes{1}, Bytes{0xff, 0xff, 0}}) driver.ReceiveState(state);
    ClientTo(Start + 13);
    EXPECT_EQ(Metrics().unreadableStates, 3);
    EXPECT_EQ(Metrics().resyncsReceived, 0);
    EXPECT_THAT(requests, ElementsAre(Start + 1, Start + 7));  // again after a round trip and two frames

    // The result ends the asking: the request is still unanswered, but it isn't repeated in the
    // next 27 frames.
    driver.ReceiveGameResult();
    ClientTo(Start + 40);
    EXPECT_EQ(requests.size(), 2u);
    EXPECT_TRUE(client.Session().GameOver());
}

TEST_F(Driver, ClosesAGapInTheInputsWithAFullState) {
    server.Hold(1, {.Jump = true});
    for (int frame = 0; frame < 20; ++frame) {
        const Bytes state = ServerStep();
        // Loses the states of Start + 1 to Start + 4. The inputs that come with the next one don't
        // reach back over the whole gap, so only a full state can close it.
        if (frame >= 4) driver.ReceiveState(state);
        ClientTo(server.Frame() + 3);
    }
    EXPECT_EQ(Metrics().resyncsReceived, 1);
    EXPECT_EQ(client.Session().GetInputHorizon(), server.Frame() - 1);
    EXPECT_EQ(Difference(), "");
}

TEST_F(Driver, AsksForNothingOnALinkWithoutDelay) {
    halfRtt = 0;
    for (int frame = 0; frame < 40; ++frame) {
        driver.ReceiveState(ServerStep());
        ClientTo(server.Frame() + 1);
    }
    EXPECT_THAT(requests, testing::IsEmpty());
}

TEST_F(Driver, CountsARunnerAsFinishedOnceTheServerHasConfirmedThatFrame) {
    // Both races end in the same way, so the client's guess is right. It still has to wait for the
    // server's states before its race is over.
    server.Session().FinishPrematurely();
    client.Session().FinishPrematurely();
    ClientTo(Start + 5);
    EXPECT_TRUE(client.State().FinishedRace);
    EXPECT_FALSE(client.Session().GameOver());

    for (int frame = 0; frame < 2; ++frame) driver.ReceiveState(ServerStep());
    ClientTo(Start + 6);
    EXPECT_TRUE(client.Runner().ServerConfirmedDone);
    EXPECT_TRUE(client.Session().GameOver());
}

TEST_F(Driver, CountsNobodyAsFinishedByAGuess) {
    client.Place(0, Units(40, 5));
    // Beyond the finish line on the client only. The server's runner doesn't finish, so the states
    // must take the finish back without its ever having been confirmed.
    client.Place(1, client.Session().FinishLinePos + Units(1, 0));
    ClientTo(Start + 4);
    ASSERT_TRUE(client.State(1).FinishedRace);
    for (int frame = 0; frame < 10; ++frame) {
        driver.ReceiveState(ServerStep());
        ClientTo(server.Frame() + 4);
        EXPECT_FALSE(client.Runner(1).ServerConfirmedDone) << client.Frame();
    }
    EXPECT_EQ(Metrics().resyncsReceived, 1);
    EXPECT_EQ(Difference(), "");
}

TEST_F(Driver, ComparesNothingAfterTheResult) {
    for (int frame = 0; frame < 5; ++frame) driver.ReceiveState(ServerStep());
    driver.ReceiveGameResult();  // which a client that runs late hears before it has simulated the last frames
    ClientTo(Start + 10);
    EXPECT_EQ(Metrics().hashMismatches, 0);
}

TEST_F(Driver, SurvivesMessagesWithWrongBits) {
    log.Allow({""});  // whatever the bits come to mean
    NOX::NOXRandom random(3);
    RemotePlayer verbose(server.Session(), server.Runner(0), RemotePlayer::Detail::InputsAndSnapshots);
    server.Spawn(1, 7001, Units(10, 2));
    server.Spawn(0, 7100, {});
    for (int frame = 0; frame < 120; ++frame) {
        server.Step();
        verbose.ReceiveUpload(BytesOf(ControlData{server.Frame(), 1, {}}), BytesOf(ConfirmedStates{frame % 3 == 0}));
        Bytes state = verbose.WriteStateMessage();
        // Flips up to three bits from the third byte on; the first two bytes stay as they are. The
        // generator has a fixed seed, so each run damages the same bits.
        for (int i = 0; i < 3; ++i)
            state[2 + random.NextInt(static_cast<int>(state.size()) - 2)] ^= 1 << random.NextInt(8);
        driver.ReceiveState(state);
        ClientTo(server.Frame() + 3);
    }
    // Some messages have to be noticed as unreadable and some full states have to get through, or
    // the loop would have tested only one of the two paths.
    EXPECT_GT(Metrics().unreadableStates, 0);
    EXPECT_GT(Metrics().resyncsReceived, 0);
}

}  // namespace Vantrell::Qelm
