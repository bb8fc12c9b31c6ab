/*
 * Checks how a runner's inputs are queued by frame, kept in a history of 30 frames, and carried
 * from server to client. The first tests feed one race through AddInput and then advance it
 * without new inputs, so that gaps and silence show. The RunnerRecord fixture holds two races at
 * different frames, encodes the server's runner into a bit stream and decodes it on the client.
 * The client's guesses are then compared with what arrived, and the horizon tells up to which
 * frame the inputs are known without a gap.
 */
#include <gmock/gmock.h>

#include "courses.h"
#include "support/log_capture.h"

namespace Vantrell::Qelm {
namespace {

using NOX::NOXBitStream;
using testing::ElementsAre;
using testing::HasSubstr;

QelmInput AimingAt(int aim, int frame) { return {.Frame = static_cast<int16_t>(frame), .HasAim = true, .Aim = aim}; }

// Without the empty inputs that TestRace hands in.
void StepAlone(TestRace& race, int frames) {
    for (; frames > 0; --frames) race.Session().FixedUpdate();
}

TEST(InputQueue, EachFrameTakesItsFirstInputOrRepeatsTheLast) {
    LogCapture log;
    TestRace race({.localRunner = 0});
    PlayerEntity& runner = race.Runner();
    StepAlone(race, 10);
    const int missingBefore = runner.MissingInputs;
    // The late 9 is turned away, as the late 32766 is in a test below, while the late 8 enters
    // because of its true flag and leaves a log line. The five are thus 13, 10, 10, 11 and 8.
    for (const auto& [aim, frame] : {std::pair(4, 13), {1, 10}, {2, 10}, {3, 11}, {9, 9}}) {
        runner.AddInput(AimingAt(aim, frame), false, 10);
    }
    runner.AddInput(AimingAt(8, 8), true, 10);
    EXPECT_EQ(runner.GetQueuedInputsLeft(), 5);
    EXPECT_EQ(runner.GetInputInQueueWithFrame(10)->Aim, 2);
    EXPECT_EQ(runner.GetInputInQueueWithFrame(12), nullptr);
    EXPECT_EQ(runner.GetLastSubmittedInput().Frame, 13);

    StepAlone(race, 4);
    // Frame 10 uses aim 1, the first that came, although the lookup by frame gave 2. Frame 12 has
    // no input, so it repeats the 3 of frame 11 and counts as missing.
    for (const auto& [offset, aim] : {std::pair(3, 1), {2, 3}, {1, 3}, {0, 4}}) {
        EXPECT_EQ(runner.GetInput(offset)->Aim, aim);
    }
    EXPECT_EQ(runner.MissingInputs, missingBefore + 1);
    EXPECT_EQ(runner.GetQueuedInputsLeft(), 0);
    EXPECT_NE(runner.GetPrecedingInput(28), nullptr);
    // The input before offset 29 would be at offset 30, one past the 30 that are kept.
    EXPECT_EQ(runner.GetPrecedingInput(29), nullptr);
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("in queue, 8 vs current 10"), HasSubstr("30 vs 30")));
}

TEST(InputQueue, OnlyAnAuthorityLetsGoOfASilentPlayersButtons) {
    for (const bool isClient : {false, true}) {
        TestRace race({.isClient = isClient});
        race.Press(0, {.Jump = true});
        StepAlone(race, 29);
        EXPECT_TRUE(race.Runner().GetInput(0)->Jump);
        StepAlone(race, 1);
        // At the 30th repeated frame the authority drops the button, while a client goes on
        // guessing that it is held.
        EXPECT_EQ(race.Runner().GetInput(0)->Jump, isClient);
    }
}

TEST(InputQueue, FramesMayOutgrowSixteenBits) {
    TestRace race;
    PlayerEntity& runner = race.Runner();
    // AimingAt stores 16 bits, so 32768 becomes -32768. The lookup must still find it by its full
    // number. 32766 lies before the current 32767 and is refused, which leaves three.
    for (const int frame : {32769, 32766, 32768, 32767}) runner.AddInput(AimingAt(frame % 10, frame), false, 32767);
    EXPECT_EQ(runner.GetQueuedInputsLeft(), 3);
    for (const int frame : {32767, 32768, 32769}) EXPECT_EQ(runner.GetInputInQueueWithFrame(frame)->Aim, frame % 10);
}

// Notes the input that a runner shows before its own main pass, and in it.
class InputWatcher final : public RunnerBehavior {
public:
    using RunnerBehavior::RunnerBehavior;
    void PreFixedUpdate(int offset, bool, Fixed, const QelmConfig&) override { Note(offset); }
    void FixedUpdate(int offset, bool) override { Note(offset); }

    std::vector<int> Seen;

private:
    // The result is used without a null check, so offset must not exceed 28.
    void Note(int offset) { Seen.push_back(_player.GetPrecedingInput(offset)->Frame); }
};

TEST(InputHistory, LooksTheSameWhenFramesAreComputedAgain) {
    TestRace race;
    race.Step(40);
    auto& watcher = race.Runner().AddBehavior(std::make_unique<InputWatcher>(race.Runner(), race.Session()));
    race.Step(29);
    const std::vector<int> firstRun = std::exchange(watcher.Seen, {});
    // 29 is the deepest rewind whose first frame, at offset 28, still has a preceding input.
    race.Session().Rewind(29);
    race.Session().FastForward(29);
    EXPECT_EQ(watcher.Seen, firstRun);
    EXPECT_EQ(race.Runner().GetInput(0)->Frame, 68);
}

// A server and a client of one runner who is somebody else's.
class RunnerRecord : public testing::Test {
protected:
    RunnerRecord() {
        // The client is 8 frames ahead, so the server's present state belongs at the client's
        // offset 8.
        server.StepTo(302);
        StepAlone(client, 310);
    }

    NOXBitStream Write(bool withState) {
        NOXBitStream stream;
        server.Runner().SetEncodeParameters(withState);
        server.Runner().EncodeCurrentState(stream, server.Runner());
        return stream;
    }
    void Read(NOXBitStream& stream) {
        stream.SetBitIndex(client.Runner().GetHeaderSize());
        client.Runner().DecodeToState(stream, server.Frame(), client.Frame() - server.Frame(), sync);
    }
    void Send() {
        NOXBitStream stream = Write(false);
        const int written = stream.GetBitIndex();
        sync.Reset();
        Read(stream);
        // Decoding has to use up exactly the bits that were written, or whatever follows in a
        // stream would be read from the wrong place.
        EXPECT_EQ(stream.GetBitIndex(), written);
        client.Runner().CheckDecodedInput(sync);
    }

    TestRace server;
    TestRace client{{.isClient = true}};
    StateSyncResult sync;
};

TEST_F(RunnerRecord, CarriesFourPastInputsAndThoseThatWait) {
    // Frames 298 to 301 are the four past ones and 302 is the fifth input; 304 stays out because
    // 303 is missing.
    server.Runner().AddInput({.Frame = 302, .Jump = true}, false, 302);
    server.Runner().AddInput({.Frame = 304}, false, 302);  // behind a gap
    NOXBitStream stream = Write(false);
    const int end = stream.GetBitIndex();
    stream.SetBitIndex(server.Runner().GetHeaderSize());
    std::string bits;
    while (stream.GetBitIndex() < end) bits += stream.ReadBit() ? '1' : '0';
    // No snapshot, inputs, five of them; empty, three times the same, then the jump.
    EXPECT_EQ(bits, std::string("0") + "1" + "101" + "1" + "111" + "00100000");
}

TEST_F(RunnerRecord, MovesTheHorizonAndTellsFromWhereThePredictionWasWrong) {
    Send();
    EXPECT_EQ(client.Runner().GetInputHorizon(), 301);
    EXPECT_TRUE(sync.PlayersWithBrokenChain.empty());

    server.Step();
    // The server plays 302 empty and jumps in 303 and 304, so the client's guesses agree up to
    // 302.
    server.Press(0, {.Jump = true}, 2);
    Send();
    EXPECT_EQ(client.Runner().GetInputHorizon(), 304);
    EXPECT_EQ(sync.GetHighestFrameWithNoInputDifferences(), 302);
    EXPECT_EQ(sync.PlayersWithBrokenChain.size(), 1u);
    EXPECT_TRUE(client.Runner().HasInputDifferentFromServerInRingBuffer());
    StepAlone(client, 1);  // the frames since are guessed to be alike
    // The client is at 311 now, so these are frames 305, 309 and 310, all beyond the horizon.
    for (const int offset : {5, 1, 0}) {
        EXPECT_TRUE(client.Runner().GetInput(offset)->Jump && !client.Runner().GetInput(offset)->ServerConfirmed);
    }
}

TEST_F(RunnerRecord, ConfirmsInputsOfFramesThatTheClientHasYetToSimulate) {
    // Sends at 304, 306 and 308. Two new frames a record stay within the four past inputs, so no
    // gap opens.
    for (server.Step(2); server.Frame() < client.Frame(); server.Step(2)) Send();
    for (const int frame : {310, 311}) server.Runner().AddInput(AimingAt(frame - 300, frame), false, 310);
    Send();
    EXPECT_EQ(client.Runner().GetInputHorizon(), 311);
    EXPECT_TRUE(sync.PlayersWithBrokenChain.empty());
    StepAlone(client, 1);
    EXPECT_EQ(client.Runner().GetInput(0)->Aim, 10);
}

TEST_F(RunnerRecord, AGapHoldsTheHorizonUntilItIsOutOfReach) {
    server.Step(5);
    Send();
    // The record covers 303 to 306, so 300 to 302 remain unknown.
    EXPECT_EQ(client.Runner().GetInputHorizon(), 299);
    // At 330 the 30 kept frames still begin with 300, the first one missing. At 331 they begin
    // with 301, so the gap can no longer be filled.
    for (const auto& [frame, isBroken] : {std::pair(330, false), {331, true}}) {
        StepAlone(client, frame - client.Frame());
        client.Runner().CheckDecodedInput(sync);
        EXPECT_EQ(sync.PlayersWithBrokenChain.size(), size_t{isBroken});
    }
}

TEST_F(RunnerRecord, OneThatEndsTooEarlyChangesNothing) {
    server.State().ChargeState.Charge = 4711;
    server.Runner().AddInput(AimingAt(7, 302), false, 302);
    NOXBitStream whole = Write(true);
    std::vector<uint8_t> bytes = whole.ToByteArray();
    bytes.pop_back();  // of the last input
    NOXBitStream cut = NOXBitStream::FromByteArray(bytes);
    EXPECT_THROW(Read(cut), NOX::BitStreamError);
    // The stream breaks off in the inputs, behind a complete snapshot. Neither may reach the
    // client, so decoding must succeed as a whole before anything is stored.
    EXPECT_NE(client.Runner().GetPlayerState(8).ChargeState.Charge, 4711);
    EXPECT_FALSE(client.Runner().GetInput(8)->ServerConfirmed);

    Read(whole);
    EXPECT_EQ(client.Runner().GetPlayerState(8).FirstDifference(server.State()), "");
    EXPECT_TRUE(client.Runner().GetInput(8)->ServerConfirmed);
}

}  // namespace
}  // namespace Vantrell::Qelm
