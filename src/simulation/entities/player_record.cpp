// A runner's record in the server's messages, and what a client learns from it about the inputs that it predicted.
// After the entity's header: [1 bit] [snapshot] [1 bit] [3 bits: count] [inputs, each against the one before].

#include <algorithm>
#include <utility>

#include "simulation/entities/player_entity.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;

namespace {

// Three bits hold a count from 0 to 7, and ReadInputBlock asserts that MaxParsedInputs is that
// same 7. Changing either one changes the message format.
constexpr int InputCountBits = 3;

// The server's frame is its counter when it writes: one after the newest frame that it has simulated.
int FirstFrameOfInputs(int serverFrame) { return std::max(0, serverFrame - 1 - PlayerEntity::ExtraPrependedInputs); }

}  // namespace

int PlayerEntity::GetCurrentStateBitSize() const {
    return (_encodeState ? Entity::GetCurrentStateBitSize() : GetHeaderSize()) + 1 + GetInputBlockBitSize();
}

int PlayerEntity::GetDeltaCurrentStateBitSize(const EntityState& deltaState, int deltaFrames) const {
    const int withoutInputs =
        _encodeState ? Entity::GetDeltaCurrentStateBitSize(deltaState, deltaFrames) : GetDeltaHeaderSize(deltaFrames);
    return withoutInputs + 1 + GetInputBlockBitSize();
}

int PlayerEntity::GetInputBlockBitSize() const {
    const QelmInput* previous = &_inputRingBuffer.PeekTail(0);
    int bits = InputCountBits + previous->BitsRequired(nullptr);
    for (int ahead = 0; ahead < 2; ++ahead) {
        const QelmInput* queued = GetInputInQueueWithFrame(_session.GetFrameCounter() + ahead);
        if (!queued) break;
        // std::exchange hands over the old previous and moves previous on to queued in one step,
        // so each queued input is measured against its predecessor, as EncodeRecord writes it.
        bits += queued->BitsRequired(std::exchange(previous, queued));
    }
    return bits;
}

void PlayerEntity::EncodeCurrentState(NOXBitStream& stream, const PlayerEntity& /*sentTo*/) {
    WriteEntityHeader(stream);
    EncodeRecord(stream, nullptr);
}

void PlayerEntity::EncodeCurrentStateDelta(NOXBitStream& stream, const EntityState& deltaState, int frameDelta,
                                           const PlayerEntity& /*sentTo*/) {
    WriteEntityHeaderDelta(stream, frameDelta);
    EncodeRecord(stream, &deltaState);
}

// The full and the delta message share this body, and a null reference means a full state. The
// order of the writes is the order in which DecodeToState and DecodeToStateDelta read, so the two
// sides must change together.
void PlayerEntity::EncodeRecord(NOXBitStream& stream, const EntityState* reference) {
    stream.WriteBit(_encodeState);
    if (_encodeState) {
        const EntityState& state = GetCurrentState();
        reference ? state.EncodeDelta(stream, *reference) : state.Encode(stream);
        // Stored only when the state is sent, under the frame counter at the time of writing.
        StoreState(_session.GetFrameCounter(), state);
    }

    const InputBlock block = FindInputsToEncode();
    if (block.count == 0) {
        Loggers::Game.Info("No inputs found for frame {0}, last input frame: {1}", _session.GetFrameCounter() - 1,
                           _lastInput.Frame);
    }
    stream.WriteBit(true);
    stream.WriteIntFixedBits(block.count, InputCountBits, false);
    // The first input is written whole and the others as differences, so a block can be read
    // without any earlier message.
    for (int i = 0; i < block.count; ++i) block.inputs[i].EncodeInput(stream, i > 0 ? &block.inputs[i - 1] : nullptr);
}

PlayerEntity::InputBlock PlayerEntity::FindInputsToEncode() const {
    const int serverFrame = _session.GetFrameCounter();
    InputBlock block;
    // With ExtraPrependedInputs at 2, say, and the counter at 100, this starts at frame 97. Frames
    // 97 to 99 come from the history at offsets 2, 1 and 0, and those from 100 on come from the
    // queue.
    for (int frame = FirstFrameOfInputs(serverFrame); block.count < MaxParsedInputs; ++frame) {
        const QelmInput* input =
            frame < serverFrame ? &_inputRingBuffer.PeekTail(serverFrame - 1 - frame) : GetInputInQueueWithFrame(frame);
        // A gap has to end the block, because the reader numbers the inputs one after another from
        // the first frame.
        if (!input) break;
        block.inputs[block.count++] = *input;
    }
    return block;
}

void PlayerEntity::DecodeToState(NOXBitStream& stream, int currentFrame, int offset, StateSyncResult& syncResult) {
    const bool hasState = stream.ReadBit();
    if (hasState) GetScratchState().Decode(stream);
    // The record is read to its end before any of it is applied. If reading throws, only the
    // scratch state has been touched.
    const std::optional<InputBlock> block = ReadInputBlock(stream, currentFrame);

    if (hasState) AcceptServerState(GetScratchState(), currentFrame, offset, false, syncResult);
    _lastParsedInputCount = 0;
    if (block) ForceSetInput(*block, currentFrame, offset);
    syncResult.AddEntityUpdated(*this);
}

void PlayerEntity::DecodeToStateDelta(NOXBitStream& stream, int currentFrame, int offset, int referenceFrame,
                                      StateSyncResult& syncResult) {
    const bool hasState = stream.ReadBit();
    if (hasState) {
        const EntityState* reference = GetStoredState(referenceFrame);
        if (!reference) {
            // Without the reference the differences cannot be turned into a state, so the record
            // is given up before anything is applied.
            throw NOX::BitStreamError(Format(
                "Error: cannot find PlayerEntity stored state for frame {0}, entity id {1}", referenceFrame, GetId()));
        }
        GetScratchState().DecodeDelta(stream, *reference);
    }
    const std::optional<InputBlock> block = ReadInputBlock(stream, currentFrame);

    if (hasState) {
        // Asked before this record's inputs are set and _lastReceivedInputFrame moves on, so the
        // answer rests on what had arrived before this message.
        const bool compare = HasRecentUpdate(currentFrame, FramesOfRecentUpdate);
        AcceptServerState(GetScratchState(), currentFrame, offset, compare, syncResult);
    }
    if (!block) return;
    ForceSetInput(*block, currentFrame, offset);
    if (block->count > 0) _lastReceivedInputFrame = currentFrame + block->count - 1;
    syncResult.PlayerInputUpdated.push_back(this);
}

// Moves the stream past a record that has no runner to go to. The inputs are thrown away, so
// numbering them from server frame 0 does no harm.
void PlayerEntity::ReadDetachedRecord(NOXBitStream& stream, EntityState& state) {
    if (stream.ReadBit()) state.Decode(stream);
    ReadInputBlock(stream, 0);
}

bool PlayerEntity::HasRecentUpdate(int currentFrame, int frameThreshold) const {
    // With a threshold of 10 and inputs last received for frame 90, frame 100 is still recent,
    // while at 101 the entity's own rule decides.
    return IsLocalPlayer || currentFrame - _lastReceivedInputFrame <= frameThreshold ||
           Entity::HasRecentUpdate(currentFrame, frameThreshold);
}

// No value means that the record carried no block, while a block with a count of 0 was sent empty.
// Callers treat the two differently.
std::optional<PlayerEntity::InputBlock> PlayerEntity::ReadInputBlock(NOXBitStream& stream, int serverFrame) {
    if (!stream.ReadBit()) return std::nullopt;
    static_assert(MaxParsedInputs == (1 << InputCountBits) - 1);
    InputBlock block;
    block.count = stream.ReadIntFixedBits(InputCountBits, false);
    for (int i = 0; i < block.count; ++i) {
        block.inputs[i].DecodeInput(stream, i > 0 ? &block.inputs[i - 1] : nullptr);
        // Frame numbers are not taken from the message but counted up from the server's frame, so
        // this must start where FindInputsToEncode starts.
        block.inputs[i].Frame = static_cast<int16_t>(FirstFrameOfInputs(serverFrame) + i);
    }
    return block;
}

void PlayerEntity::ForceSetInput(const InputBlock& block, int serverFrame, int offset) {
    _lastParsedInputCount = block.count;
    if (block.count == 0) {
        Loggers::Engine.Error("Cannot set 0 inputs! for playerEntity {0}", *this);
        return;
    }
    // With server frame 100, a first input of frame 97 and an offset of 3, this is 5: the client's
    // newest frame is 102, and 97 lies 5 back. Each further input lies one less far back, and
    // below 0 it belongs to the queue.
    int inputOffset = offset + serverFrame - 1 - FirstFrameOfInputs(serverFrame);
    for (int i = 0; i < block.count; ++i) ConfirmInput(block.inputs[i], inputOffset--);

    // The best guess for what another player did since is that they went on as before.
    const QelmInput& newest = block.inputs[block.count - 1];
    // A message that brings nothing newer must not overwrite the guess made from a later one.
    if (IsLocalPlayer || newest.Frame <= _highestExtrapolatedFrame) return;
    _highestExtrapolatedFrame = newest.Frame;
    newest.CopyTo(_lastInput, false);
    // A guess must not count as confirmed, or ConfirmInput would skip the real input when it
    // arrives.
    _lastInput.ServerConfirmed = false;
    // The loop above has left the offset just after the newest input. Four inputs from offset 5
    // leave 1, so offsets 1 and 0 are filled with the guess.
    for (inputOffset = std::min(inputOffset, RingBufferSize - 1); inputOffset >= 0; --inputOffset) {
        _lastInput.CopyTo(_inputRingBuffer.PeekTail(inputOffset), false);
    }
}

// A negative offset is a frame that is yet to be simulated.
void PlayerEntity::ConfirmInput(const QelmInput& confirmed, int offset) {
    if (offset >= RingBufferSize) return;
    if (offset < 0 && !GetInputInQueueWithFrame(confirmed.Frame)) {
        // Makes sure that the queue has an entry to write to, as the lookup below is dereferenced
        // unchecked. Passing true for rewind keeps AddInput from dropping it as too old.
        AddInput(QelmInput::CreateEmptyInputWithFrame(confirmed.Frame), true, _session.GetFrameCounter());
    }
    QelmInput& own = offset < 0 ? *GetInputInQueueWithFrame(confirmed.Frame) : _inputRingBuffer.PeekTail(offset);
    if (own.ServerConfirmed) return;
    // Compared before the copy below overwrites the prediction. A queued input has not been
    // simulated yet, so it cannot have led the client astray.
    own.ServerMatchesClient = offset < 0 || own.IdenticalInput(confirmed);
    confirmed.CopyTo(own, false);
}

void PlayerEntity::CheckDecodedInput(StateSyncResult& syncResult) {
    const int newestFrame = _session.GetFrameCounter() - 1;
    if (newestFrame < 0) return;
    int& lastFrameAsPredicted = syncResult.HighestFrameWithNoInputDifferences[GetId()];
    if (ServerConfirmedDone) {
        // The whole chain up to the newest frame counts as predicted, and the horizon never moves
        // back here.
        lastFrameAsPredicted = _inputHorizon = std::max(_inputHorizon, newestFrame);
        return;
    }

    lastFrameAsPredicted = _inputHorizon;
    // With a ring of 64, say, a horizon of 36 and a newest frame of 100, the first frame to check
    // lies 63 back, which is the last slot. One frame more and the chain cannot be followed, so it
    // is reported as broken.
    const bool isOutOfReach = newestFrame - _inputHorizon > RingBufferSize;
    bool differs = false;
    for (int frame = _inputHorizon + 1; !isOutOfReach; ++frame) {
        const QelmInput* input =
            frame <= newestFrame ? &_inputRingBuffer.PeekTail(newestFrame - frame) : GetInputInQueueWithFrame(frame);
        if (!input || !input->ServerConfirmed) break;
        // The horizon moves on past a difference, but the reported frame stays before it. From
        // horizon 10, with 11 as predicted, 12 different and 13 as predicted, the horizon becomes
        // 13 and the report 11. The next call starts at 14, so it does not report the same
        // difference again.
        _inputHorizon = frame;
        differs = differs || !input->ServerMatchesClient;
        if (!differs) lastFrameAsPredicted = frame;
    }
    if (differs || isOutOfReach) syncResult.PlayersWithBrokenChain.insert(GetId());
}

void PlayerEntity::OnResync(int resyncFrame, StateSyncResult& syncResult) {
    // Sets the horizon just before the resync frame, so that the check starts again with that
    // frame itself.
    _inputHorizon = resyncFrame - 1;
    CheckDecodedInput(syncResult);
}

bool PlayerEntity::HasInputDifferentFromServerInRingBuffer() const {
    for (int offset = 0; offset < RingBufferSize; ++offset) {
        const QelmInput& input = _inputRingBuffer.PeekTail(offset);
        // Inputs without confirmation are passed over, since their match flag says nothing about
        // the server yet.
        if (input.ServerConfirmed && !input.ServerMatchesClient) return true;
    }
    return false;
}

}  // namespace Vantrell::Qelm
