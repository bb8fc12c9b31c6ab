// A runner's inputs on their way from the queue through the history to its behaviours.

#include <algorithm>
#include <utility>

#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/entities/player_entity.h"
#include "simulation/session/qelm_session.h"
#include "simulation/session/replay.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;

namespace {

// Inputs carry 16 bits of their frame's number, and the tutorial may outlast those.
int FramesAhead(const QelmInput& input, int frame) { return static_cast<int16_t>(input.Frame - frame); }

// This binary search needs the queue sorted by frame. The distance is cut to 16 bits, so an input
// numbered -32768 counts as frame 32768: the difference of -65536 becomes 0.
auto FirstInputAfter(const std::vector<QelmInput>& queue, int frame) {
    return std::ranges::partition_point(queue, [&](const QelmInput& input) { return FramesAhead(input, frame) <= 0; });
}

}  // namespace

void PlayerEntity::AddInput(const QelmInput& input, bool rewind, int currentFrame) {
    if (FramesAhead(input, currentFrame) < 0 && !rewind) return;
    if (FramesAhead(input, _lastSubmittedInput.Frame) > 0) _lastSubmittedInput = input;
    // Goes behind inputs of the same frame, which keeps the order that the searches rely on. With
    // rewind set, this may be a frame that has already passed.
    _queuedInputs.insert(FirstInputAfter(_queuedInputs, input.Frame), input);
}

const QelmInput* PlayerEntity::GetInputInQueueWithFrame(int targetFrame) const {
    const auto after = FirstInputAfter(_queuedInputs, targetFrame);
    // The element before the result is the last input at or before the target, and it exists only
    // if the search moved past the beginning. The pointer holds until the queue next changes.
    return after != _queuedInputs.begin() && FramesAhead(after[-1], targetFrame) == 0 ? &after[-1] : nullptr;
}

QelmInput* PlayerEntity::GetInputInQueueWithFrame(int targetFrame) {
    return const_cast<QelmInput*>(std::as_const(*this).GetInputInQueueWithFrame(targetFrame));
}

// _lastInput carries over from frame to frame, so when the queue has nothing for this frame the
// runner goes on with the input of the frame before.
void PlayerEntity::UpdateLatestInput(int currentFrame) {
    _lastInput.Frame = static_cast<int16_t>(currentFrame);
    _lastInput.ServerConfirmed = false;
    _lastInput.ServerMatchesClient = true;
    if (!_queuedInputs.empty()) {
        TakeQueuedInput(currentFrame);
    } else {
        ++MissingInputs;
        // Only the server counts down. With MaxRepeatedInputs at 3, say, two frames with an empty
        // queue repeat the last input taken, and the third resets it.
        if (_session.IsServer() && --_framesUntilStandingStill == 0) {
            _framesUntilStandingStill = MaxRepeatedInputs;
            _lastInput.Reset(false);
        }
    }
    _inputRingBuffer.Pop();
    _inputRingBuffer.Put(_lastInput);
    // Tells InputAt that the history now holds an input for this frame.
    _newestInputFrame = currentFrame;
}

void PlayerEntity::TakeQueuedInput(int currentFrame) {
    // With frames 8, 10 and 11 queued at frame 10, due points at 10 and later at 11: 8 is too old,
    // 10 is used, and 11 stays for the next frame.
    const auto due = FirstInputAfter(_queuedInputs, currentFrame - 1);
    const auto later = FirstInputAfter(_queuedInputs, currentFrame);
    for (auto old = _queuedInputs.cbegin(); IsLocalPlayer && old != due; ++old) {
        Loggers::Game.Warn("Old inputs for player {0} in queue, {1} vs current {2}", GetId(), old->Frame, currentFrame);
    }
    if (due != later) {
        due->CopyTo(_lastInput, false);
        _framesUntilStandingStill = MaxRepeatedInputs;
    } else {
        ++MissingInputs;
    }
    // Erased last, since erasing invalidates both due and later.
    _queuedInputs.erase(_queuedInputs.cbegin(), later);
}

void PlayerEntity::HandleInput(int offset, bool inRewind) {
    // Must be set before InputAt is called, because it ends the hiding of the frame's own input.
    _handledInputFrame = _session.GetFrameCounter();
    const QelmInput& input = InputAt(offset);
    PlayerState& state = GetPlayerState(offset);
    if (InputIsHandled(state)) EachBehavior(&Behavior::HandlePlayerInput, state, input, offset, inRewind);
    _session.AI.HandlePlayerInput(*this, input, offset);
    if (_inputLog) _inputLog->AddInput(input, _handledInputFrame);
}

bool PlayerEntity::InputIsHandled(const PlayerState& state) const {
    // The comparison is strict: with 180 countdown frames, say, frame 180 is still ignored and 181
    // is the first to count. The AI and the input log get the input regardless.
    return !state.FinishedRace && !state.IsInputBlocked() && _session.GetFrameCounter() > _session.GetCountdownFrames();
}

// In a frame's first run the history turns in the runner's main pass. In a later run it has turned long ago, so until
// that pass the frame's own input is hidden.
const QelmInput& PlayerEntity::InputAt(int offset) const {
    const int frame = _session.GetFrameCounter();
    // In the first run of frame 50 the newest input is that of 49, and offset 0 reads it. If 50
    // runs again with its input already in the history, offset 0 would read that one, so the step
    // of one leads back to 49.
    const bool isHidden = frame <= _newestInputFrame && frame > _handledInputFrame;
    return _inputRingBuffer.PeekTail(isHidden ? offset + 1 : offset);
}

const QelmInput* PlayerEntity::GetInput(int offset) const {
    if (offset >= 0 && offset < RingBufferSize) return &InputAt(offset);
    Loggers::Engine.Error("Peeked to far back in time in the ringbuffer {0} vs {1}", offset, RingBufferSize);
    return nullptr;
}

const QelmInput* PlayerEntity::GetPrecedingInput(int offset) const { return GetInput(offset + 1); }

bool PlayerEntity::Pressed(bool QelmInput::*button, int offset) const {
    // A press is a change between two neighbouring frames, so the history must reach back to
    // offset + 1. Both reads go through InputAt and shift together when the frame's own input is
    // hidden.
    return InputAt(offset).*button && !(InputAt(offset + 1).*button);
}

bool PlayerEntity::Released(bool QelmInput::*button, int offset) const {
    return !(InputAt(offset).*button) && InputAt(offset + 1).*button;
}

const QelmInput* PlayerEntity::GetLastAimInput(int offset) const {
    const InventoryState& inventory = GetPlayerState(offset).InventoryState;
    const auto slot = static_cast<PowerupIndex>(inventory.PowerupCastIndex);
    const int id = slot == PowerupIndex::Special   ? GetSpecialId()
                   : slot == PowerupIndex::Ability ? GetAbilityId()
                                                   : inventory.PowerupID;
    const PowerupConfig* config = _session.GetConfig().TryGetPowerup(id);
    if (!config) return nullptr;
    // With a cast at frame 100 and a CastTime of 5 this is frame 94. Seen from frame 103 at offset
    // 0, that lies 9 frames back.
    const int lastFrameHeld = inventory.PowerupCastFrame - config->CastTime - 1;
    const int framesBack = offset + _session.GetFrameCounter() - lastFrameHeld;
    // Null if the frame lies ahead of the newest input or has already left the history.
    if (framesBack < 0 || framesBack >= _inputRingBuffer.GetCapacity()) return nullptr;
    return &_inputRingBuffer.PeekTail(framesBack);
}

}  // namespace Vantrell::Qelm
