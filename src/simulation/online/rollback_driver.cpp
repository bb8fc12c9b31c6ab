/*
 * Keeps a client's predicted race in line with the server's. State messages wait in a buffer
 * sorted by frame until the local simulation has reached their frame; then they are read, and a
 * wrong prediction is rewound and simulated again. After that the step submits a new input,
 * simulates one frame and compares hashes that no longer rest on guesses. What prediction can't
 * repair is settled by asking for a full state in the next upload. _frames ties this together,
 * with one entry per frame for the input, both hashes and the arrival of the message.
 */
#include "simulation/online/rollback_driver.h"

#include <algorithm>
#include <array>
#include <utility>

#include "simulation/online/input_upload.h"
#include "simulation/session/full_state.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

using Core::Log::Loggers;
using ReadResult = QelmSession::ReadResult;

namespace {

constexpr float MsPerFrame = RacePacing::MsPerFrame;

// Whether the local player can see the difference.
bool IsStateChangeDesync(const PlayerState& before, const PlayerState& after) {
    // A jump or slam may be off by one frame without counting. Race positions are compared only
    // when the runner has finished both before and after.
    return std::abs(before.JumpState.JumpFrame - after.JumpState.JumpFrame) > 1 ||
           std::abs(before.SlamState.Frame - after.SlamState.Frame) > 1 ||
           before.InventoryState.PowerupID != after.InventoryState.PowerupID ||
           (before.FinishedRace && after.FinishedRace && before.RacePosition != after.RacePosition) ||
           (before.BodyState.Position - after.BodyState.Position).SqrMagnitude() >= NOX::FixedMath::One;
}

template <class Message>
std::span<const uint8_t> WriteInto(std::span<uint8_t> bytes, const Message& message, NOXBitStream& stream) {
    // One stream serves all messages, so its old content has to go first. The result is a view
    // into the caller's bytes and lives no longer than they do.
    stream.ResetWith({});
    message.Write(stream);
    return bytes.first(stream.CopyToByteArray(bytes));
}

}  // namespace

RollbackDriver::RollbackDriver(QelmSession& session, Client& client, int maxSimulationFramesAhead)
    : _session(session),
      _client(client),
      _localPlayer(*session.GetPlayer(session.LocalPlayerId)),
      _pacing(maxSimulationFramesAhead),
      _frames(QelmSession::MaxFrameCount + 1) {
    // The local player must already be in the session when the driver is built, since the
    // reference is taken once and kept.
    _serverHashesToCompare.reserve(128);
    // Simulating frame 99 produces the state of frame 100, so the hash is stored one entry further
    // on. Frames simulated again in a rollback overwrite the hash of the wrong guess. The handler
    // holds this driver's address, so the driver must not move while subscribed.
    _onFrameSimulated = session.OnFrameSimulatedEvent.Subscribe(
        [this](int frame, int offset, bool) { _frames[frame + 1].localHash = _localPlayer.GetHashCode(offset); });
}

void RollbackDriver::ReceiveState(std::span<const uint8_t> stateData, std::span<const uint8_t> eventData) {
    // Broken events are caught in there, so the state that came with them is still used.
    ReceiveEvents(eventData);
    // The low byte comes first: 44 and 1 make frame 300. The range check below protects every
    // later use of the frame as an index into _frames.
    const int frame = stateData.size() < 2 ? -1 : stateData[0] | stateData[1] << 8;
    if (frame < 0 || frame >= std::ssize(_frames)) {
        ++_metrics.unreadableStates;
        return Loggers::Game.Error("A state message of {0} bytes names no frame of the race", stateData.size());
    }
    // A second message of a frame is never used.
    if (std::exchange(_frames[frame].received, true)) return;
    ++_metrics.receivedFrameCount;
    // Messages may arrive out of order; inserting by frame lets ApplyServerState take them oldest
    // first.
    _jitterBuffer.insert(std::ranges::upper_bound(_jitterBuffer, frame, {}, &ServerStateUpdate::Frame),
                         {frame, {stateData.begin(), stateData.end()}});
}

// The only event is the race's end, which the client learns from its own rules and from the result.
void RollbackDriver::ReceiveEvents(std::span<const uint8_t> eventData) try {
    if (eventData.empty()) return;
    std::vector<QelmGameEvent> events;
    auto stream = NOXBitStream::FromByteArray(eventData);
    QelmGameEvent::DecodeAllEvents(stream, events);
} catch (const NOX::BitStreamError& error) {
    Loggers::Game.Error("The server's events break off: {0}", error.what());
}

void RollbackDriver::ReceiveVitals(const NetworkVitals& vitals) {
    if (vitals.avgInputFramesAhead) _pacing.ReceiveFramesAhead(*vitals.avgInputFramesAhead, vitals.serverFrame);
    // Inputs are missing until the first ones have got there; that doesn't count.
    if (vitals.missingInputs == 0) _hasReceivedValidInput = true;
    if (_hasReceivedValidInput) {
        // The clamp keeps a senseless report from lowering the total or blowing it up.
        _metrics.totalMissingInputs += std::clamp(vitals.missingInputs, 0, QelmSession::MaxFrameCount);
    }
}

void RollbackDriver::ReceiveGameResult() {
    _hasResult = true;
    _session.GotGameResultHardShutdown();
}

void RollbackDriver::RunFixedUpdate(const RaceTimes& times) {
    _times = times;
    _session.RemoveAllPastEvents(_session.GetLastConfirmedServerFrame() - 1);  // the last displayed frame showed them
    const int due = _pacing.CountFramesDue(times, _session.GetFrameCounter());
    // Without a due frame, messages aren't fetched or applied either; that happens inside a
    // simulated step.
    if (due == 0) return;

    // With 5 frames due, four catch up here and the last is the main frame below. Only the last
    // two of the four submit input, and only after the countdown.
    for (int behind = due - 1; behind >= 1 && _session.ShouldUpdateSession(); --behind) {
        SingleCoreUpdate(false, behind <= 2 && _session.GetFrameCounter() >= _session.GetCountdownFrames());
    }
    _client.BeforeMainFrame();
    // The clock is adjusted at most once per displayed frame, and not after one that took longer
    // than two frames, about 67 ms. The main frame is simulated even when the session shouldn't
    // update, but then without input.
    SingleCoreUpdate(times.displayedFrame <= 2 * MsPerFrame, _session.ShouldUpdateSession());
    _client.AfterMainFrame();
}

void RollbackDriver::SingleCoreUpdate(bool shiftClock, bool submitInput) {
    _client.ReceiveMessages();
    // Server states go in before the new frame is simulated, so that it builds on the corrected
    // past.
    ApplyServerState();
    if (shiftClock) _pacing.AdjustTimescaleIfNecessary(_times, _session.GetFrameCounter());
    if (submitInput) SubmitInput();
    _session.FixedUpdate();
    // The hashes come after the simulation, which has just stored the newest local one.
    CompareHashes();
    // Out of step, a runner may have crossed the line in a guess alone, and nothing takes a finish back.
    if (IsInStep()) _session.ClientCheckFinish();
    HandleEvents();
}

void RollbackDriver::HandleEvents() {
    // The client has to see the events before they are flushed.
    _client.HandleEvents(_session.GetEventsToFlush());
    _session.FlushAllEvents();
}

void RollbackDriver::ApplyServerState() {
    // At frame 100, with messages of 98, 100 and 103 waiting, the first two are read and 103
    // stays.
    const auto future =
        std::ranges::upper_bound(_jitterBuffer, _session.GetFrameCounter(), {}, &ServerStateUpdate::Frame);
    if (future == _jitterBuffer.begin()) return;
    // Kept from before the correction, so that RollBack can tell whether the local player jumped
    // visibly.
    _localPlayerState = _localPlayer.GetPlayerState(0);
    _syncResult.Reset();
    bool consumed = false;
    // The operator |= doesn't short-circuit, so every message is read even after one was consumed.
    for (auto update = _jitterBuffer.begin(); update != future; ++update) consumed |= TryConsumeServerState(*update);
    _jitterBuffer.erase(_jitterBuffer.begin(), future);
    if (!consumed) return;

    // All messages are in by now, so one rollback can cover the differences of all of them.
    for (PlayerEntity* player : _session.GetAllPlayers()) player->CheckDecodedInput(_syncResult);
    _session.UpdateLastServerFrame();
    if (const int frames = CountFramesToRollBack(); frames >= 1) RollBack(frames);
}

bool RollbackDriver::TryConsumeServerState(const ServerStateUpdate& update) {
    // Noted even for a message that is too old to use, because it counts towards the missing ones.
    // _maxServerFrameConsumed below leaves such a message out, since it measures the gap in the
    // inputs.
    _maxServerFrameReceived = std::max(_maxServerFrameReceived, update.Frame);
    const int offset = _session.GetFrameCounter() - update.Frame;
    if (offset > MaxStateAge) return false;
    _maxServerFrameConsumed = std::max(_maxServerFrameConsumed, update.Frame);

    _stream.ResetWith(update.Data);
    if (!ReadServerState(update.Frame, offset)) {
        ++_metrics.unreadableStates;
        // Stays set until a full state has been read completely.
        _lostMessage = true;
    }
    // True for an unreadable message too, so that whatever was read before the break is still
    // checked.
    return true;
}

bool RollbackDriver::ReadServerState(int frame, int offset) try {
    // ReceiveState has already taken the frame from the first two bytes; this only moves past
    // them. The order of the reads must match RemotePlayer::WriteStateMessage.
    _stream.ReadUInt16();
    if (_session.ReadStateData(_stream, offset, _syncResult) == ReadResult::Unreadable) return false;
    if (_stream.ReadBit() && !ReadResync(frame, offset)) return false;
    _stream.ReadBit();  // spare
    if (_stream.ReadBit()) {
        _frames[frame].serverHash = _stream.ReadInt32();
        // Only noted here: the inputs that lead to this frame may still be guesses.
        _serverHashesToCompare.push_back(frame);
    }
    return true;
} catch (const NOX::BitStreamError& error) {
    Loggers::Game.Error("The server's message of frame {0} breaks off: {1}", frame, error.what());
    return false;
}

bool RollbackDriver::ReadResync(int frame, int offset) {
    // Confirmed even if the full state is skipped below, so the server can use this frame as a
    // reference.
    _framesToConfirm.push_back(frame);
    _waitingForResync = false;
    ++_metrics.resyncsReceived;

    const int confirmedFrame = _session.GetInputHorizon() + 1;
    // The inputs alone tell a client who is home, except in a custom game, whose rules finish nobody.
    const bool isNews = _session.GetGameMode() == GameMode::CustomGame || !IsInStep();
    if (frame < confirmedFrame && !isNews) {
        Loggers::Game.Info("<color=cyan>Skipping resync, input horizon fixed itself: {0} < inputHorizon: {1}</color>",
                           frame, confirmedFrame);
        // A skipped full state must still be read through, because the spare bit and the hash
        // follow it in the stream.
        return FullState::Read(_stream).has_value();
    }
    Loggers::Game.Info("<color=cyan>Resync server frame {0} vs curr local {1}</color> confirmedFrame {2}", frame,
                       _session.GetFrameCounter(), confirmedFrame);
    _client.LogBreadcrumb("full_resync");
    HandleEvents();  // a full state discards those that still wait
    const ReadResult result = _session.ReadStateData_Resync(_stream, offset, frame, _syncResult);
    if (result == ReadResult::Complete) {
        _lastResyncFrame = frame;
        // The waiting hashes belong to a course that the full state has replaced. The hash in this
        // same message is added afterwards, and CompareHashes drops it because its frame isn't
        // beyond _lastResyncFrame.
        _serverHashesToCompare.clear();
        const int oldestInputInMessage = frame - 1 - PlayerEntity::ExtraPrependedInputs;
        // Worked out with the flags as they stood before the next line clears them. The second
        // half is true when inputs are missing between the confirmed ones and the oldest that this
        // message brings.
        _restsOnGuesses = HasLostStep() || confirmedFrame < oldestInputInMessage;
        _detectedHashDifference = _lostMessage = _withheldRollback = false;
    }
    // An incomplete full state still lets the rest of the message be read.
    return result != ReadResult::Unreadable;
}

int RollbackDriver::CountFramesToRollBack() {
    const int now = _session.GetFrameCounter();
    // A full state of frame 195 at frame 200 means simulating 5 frames again; one of the present
    // frame needs none.
    if (_syncResult.FullResyncFrame != 0) return now - _syncResult.FullResyncFrame;
    // No broken chain means that the guessed inputs held, and nothing has to be repeated.
    if (_syncResult.PlayersWithBrokenChain.empty()) return 0;

    const int lastGoodFrame = _syncResult.GetHighestFrameWithNoInputDifferences();
    // One that only checks the last full state shall find a good prediction, so rollbacks go on until it comes.
    const bool onlyFullStateHelps = _waitingForResync && (HasLostStep() || !_restsOnGuesses);
    if (onlyFullStateHelps || now - lastGoodFrame > QelmSession::RollbackWindow) {
        // Remembered until a full state has been read completely, because the wrong prediction
        // stays in place.
        _withheldRollback = true;
        return 0;
    }
    // At frame 200 with the last good frame 190, this is 10 frames. If a full state was taken at
    // 194, it is 6, since rewinding must not go behind that state.
    return now - std::max(lastGoodFrame, _session.GetLastResyncedFrame());
}

void RollbackDriver::RollBack(int frames) {
    _session.Rewind(frames);
    // The same number back and forth, so the frame counter ends where it was.
    _session.FastForward(frames);
    HandleEvents();
    ++_metrics.rollbacks;
    _metrics.framesRolledBack += frames;
    _metrics.lastRollback = frames;
    // Counted only if the server had a different input for the local runner and the result is
    // visible; a rollback caused by others isn't a hard desync.
    if (_localPlayer.HasInputDifferentFromServerInRingBuffer() &&
        IsStateChangeDesync(_localPlayerState, _localPlayer.GetPlayerState(0))) {
        ++_metrics.hardDesyncs;
    }
}

void RollbackDriver::CompareHashes() {
    if (_hasResult) return;  // it has ended the race here, perhaps before the server's last frames were simulated
    const int confirmedFrame = _session.GetInputHorizon() + 1;
    // An entry leaves the list when it is compared or lies at or before the last full state. It
    // waits while the frame has no local hash or rests on unconfirmed inputs: with the input
    // horizon at 99, frame 100 is the last that can be judged.
    std::erase_if(_serverHashesToCompare, [&](int frame) {
        if (frame <= _lastResyncFrame) return true;
        const FrameNotes& notes = _frames[frame];
        if (frame > confirmedFrame || !notes.localHash) return false;
        ++_metrics.hashesCompared;
        if (*notes.localHash == notes.serverHash) return true;
        ++_metrics.hashMismatches;
        _detectedHashDifference = true;
        _client.LogBreadcrumb("hash_diff_detected");
        Loggers::Game.Info("<color=red>Mismatching hash at frame {0}, local {1} vs server {2}</color>", frame,
                           *notes.localHash, notes.serverHash);
        return true;
    });
}

void RollbackDriver::SubmitInput() {
    const int now = _session.GetFrameCounter();
    const int targetFrame = now + _pacing.GetInputBufferFrames();
    // The target may already have an input when the buffer has shrunk: after 4 frames ahead at
    // frame 100, frame 102 with 2 ahead names 104 no more but may meet one queued before. The
    // first input stays.
    if (targetFrame >= std::ssize(_frames) || _localPlayer.GetInputInQueueWithFrame(targetFrame)) return;

    QelmInput input = _client.GatherInput(targetFrame);
    input.Frame = static_cast<int16_t>(targetFrame);
    input.ServerConfirmed = false;
    if (!input.HasAim) input.Aim = 0;  // it wouldn't travel, and every confirmation would seem to differ
    _localPlayer.AddInput(input, false, now);
    // Kept for the next uploads, which repeat it.
    _frames[targetFrame].submittedInput = input;

    // During the countdown, an input whose frame has passed on the clock stays local and isn't
    // sent.
    const bool isStale = now < _session.GetCountdownFrames() && _pacing.HasPassed(targetFrame, _times);
    if (_client.IsConnected() && !isStale) Upload(targetFrame);
}

void RollbackDriver::Upload(int targetFrame) {
    ControlData control;
    control.targetFrame = targetFrame;
    for (QelmInput& input : control.inputs) {
        // count is also the distance back: target 102 collects 102, 101, 100 and 99. The first
        // frame without a submitted input ends the chain, because the reader numbers the inputs
        // without gaps.
        const QelmInput* submitted = GetSubmittedLocalPlayerInput(targetFrame - control.count);
        if (!submitted) break;
        input = *submitted;
        ++control.count;
    }
    std::array<uint8_t, 16> controlBytes;
    // Two flags, 5 bits of count and 31 frames of 16 bits make 503 bits, which fit in these 63
    // bytes.
    std::array<uint8_t, 1 + 2 * ConfirmedStates::MaxFrames> confirmedBytes;
    _client.SendUpload(WriteInto(controlBytes, control, _stream),
                       WriteInto(confirmedBytes, TakeConfirmedStates(), _stream));
}

ConfirmedStates RollbackDriver::TakeConfirmedStates() {
    ConfirmedStates states;
    // Asking has effects: it starts the wait and the timer. So this runs only for an upload that
    // is about to be sent.
    states.requestsResync = ShouldRequestFullResync();
    if (states.requestsResync) {
        _waitingForResync = true;
        _lastRequestedResyncFrame = _session.GetFrameCounter();
        ++_metrics.resyncsRequested;
        if (_detectedHashDifference) ++_metrics.hashDiffsDetected;
        Loggers::Game.Info("<color=blue>requesting full resync frame {0}{1}</color>", _lastRequestedResyncFrame,
                           _detectedHashDifference ? " DETECTED HASH DIFF" : "");
    }
    states.count = std::min(static_cast<int>(_framesToConfirm.size()), ConfirmedStates::MaxFrames);
    std::copy_n(_framesToConfirm.begin(), states.count, states.frames.begin());
    // Frames beyond the 31 that fit stay for the next upload.
    _framesToConfirm.erase(_framesToConfirm.begin(), _framesToConfirm.begin() + states.count);
    return states;
}

bool RollbackDriver::ShouldRequestFullResync() const {
    if (_hasResult) return false;
    const auto rtt = static_cast<float>(_times.Rtt());
    const int framesSinceRequest = _session.GetFrameCounter() - _lastRequestedResyncFrame;
    // A request without an answer is repeated after a round trip and two frames, regardless of the
    // usual spacing below. With 140 ms that is more than 206.7 ms, so after 7 frames.
    if (_waitingForResync && static_cast<float>(framesSinceRequest) * MsPerFrame > rtt + 2 * MsPerFrame) return true;
    if (framesSinceRequest < RequiredFramesBetweenFullFrameRequests) return false;
    if (!IsInStep()) return true;

    // A gap in the inputs: the states have run ahead of the confirmed inputs for two round trips.
    const int gap = _maxServerFrameConsumed - _session.GetInputHorizon() - 1;
    // With a round trip of 140 ms the limit is 280 ms: a gap of 8 frames, 267 ms, is tolerated,
    // and 9 frames, 300 ms, are not.
    return _session.ShouldUpdateSession() && _session.GetFrameCounter() >= _session.GetCountdownFrames() && gap >= 1 &&
           static_cast<float>(gap) * MsPerFrame >= 2 * rtt;
}

std::optional<int> RollbackDriver::GetLocalHash(int frame) const {
    // Nothing for a frame outside the race or one not simulated yet.
    return frame >= 0 && frame < std::ssize(_frames) ? _frames[frame].localHash : std::nullopt;
}

const QelmInput* RollbackDriver::GetSubmittedLocalPlayerInput(int frame) const {
    if (frame < 0 || frame >= std::ssize(_frames) || !_frames[frame].submittedInput) return nullptr;
    // Points into _frames, so a later submission for the same frame would show through it.
    return &*_frames[frame].submittedInput;
}

int RollbackDriver::GetMissingServerMessages() const {
    int missing = 0;
    // The newest frame is left out since it has arrived. With a countdown of 90, a newest frame of
    // 95 and messages 90 and 92 before it, 91, 93 and 94 are missing, so this gives 3.
    for (int frame = _session.GetCountdownFrames(); frame < _maxServerFrameReceived; ++frame) {
        missing += !_frames[frame].received;
    }
    return missing;
}

}  // namespace Vantrell::Qelm
