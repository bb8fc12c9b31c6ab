/*
 * Takes in one client's uploads and writes the messages that go back to it. An upload does three
 * things: it feeds the arrival statistics, names the snapshots that the client holds, and queues
 * inputs for the runner. The snapshots it names become the references for later entity blocks, and
 * a request for a full state stays noted until the next state message carries it.
 */
#include "simulation/online/remote_player.h"

#include <utility>

#include "simulation/online/input_upload.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

RemotePlayer::RemotePlayer(QelmSession& session, PlayerEntity& runner, Detail detail)
    : _session(session), _runner(runner), _detail(detail) {
    TakeAsReference(0);  // both sides store the first snapshot of a runner
}

bool RemotePlayer::ReceiveUpload(std::span<const uint8_t> controlData, std::span<const uint8_t> confirmedStates) {
    const int now = _session.GetFrameCounter();
    const auto control = ControlData::Read(controlData);
    const auto confirmed = ConfirmedStates::Read(confirmedStates);
    // Both parts must be readable before either has an effect.
    if (!control || !confirmed) return false;
    if (control->targetFrame > QelmSession::MaxFrameCount) return false;
    // Also of those whose inputs are refused: a client whose start message came late learns of it in no other way.
    _framesAheadSum += control->targetFrame - (now - 1);
    ++_uploadsSinceReport;

    for (int i = 0; i < confirmed->count; ++i) TakeAsReference(confirmed->frames[i]);
    if (confirmed->requestsResync) {
        // This comes after the references were taken, so those named in the same upload are
        // dropped as well.
        _wantsFullState = true;
        // The client may lack a reference, and would never get past the first delta to the full state behind it.
        _confirmedStates.clear();
    }

    // At frame 100, target frames 97 to 160 pass.
    if (control->targetFrame < now - MaxFramesLate || control->targetFrame > now + MaxFramesEarly) return false;
    for (int i = 0; i < control->count; ++i) {
        const int frame = control->targetFrame - i;
        // Uploads overlap, so most frames come more than once; the first input queued for a frame
        // stays. Frames before now are skipped, even in an upload that counts as accepted.
        if (frame >= now && !_runner.GetInputInQueueWithFrame(frame)) _runner.AddInput(control->inputs[i], false, now);
    }
    return true;
}

void RemotePlayer::TakeAsReference(int frame) {
    for (const Entity* entity : _session.GetAllEntities()) {
        // Later calls overwrite earlier ones, so with frames listed oldest first the newest stored
        // one wins. An entity without a state for the frame keeps its old reference.
        if (entity->HasStoredState(frame)) _confirmedStates[entity->GetId()] = frame;
    }
}

std::vector<uint8_t> RemotePlayer::WriteStateMessage() {
    NOXBitStream stream;
    stream.WriteUInt16(static_cast<uint16_t>(_session.GetFrameCounter()));
    if (_detail == Detail::Inputs) {
        _session.WriteInputsForAllPlayers(_runner, stream);
    } else {
        WriteSnapshots(stream);
    }

    stream.WriteBit(_wantsFullState);
    // Taking the flag back here makes several requests between two messages cost one full state.
    if (std::exchange(_wantsFullState, false)) {
        _session.WriteFullState(stream);
        ++_fullStatesSent;
    }
    stream.WriteBit(false);
    stream.WriteBit(true);
    stream.WriteInt32(_runner.GetHashCode(0));
    return stream.ToByteArray();
}

// Runners and living powerups; the track follows from them.
void RemotePlayer::WriteSnapshots(NOXBitStream& stream) {
    std::vector<Entity*> entities;
    for (Entity* entity : _session.GetAllEntities()) {
        if (PlayerEntity* player = entity->AsPlayer()) player->SetEncodeParameters(true);
        // A powerup about to be deleted is left out, but a runner is always written.
        if (entity->AsPlayer() || (entity->AsPowerup() && !entity->ScheduledForDeletion(0))) entities.push_back(entity);
    }
    _session.WriteStateDataForPlayer(_runner, stream, _confirmedStates, entities);
}

NetworkVitals RemotePlayer::TakeVitals() {
    NetworkVitals vitals;
    vitals.serverFrame = _session.GetFrameCounter();
    // MissingInputs is a running total: if 5 were reported and it now stands at 8, this gives 3.
    vitals.missingInputs = _runner.MissingInputs - std::exchange(_missingInputsReported, _runner.MissingInputs);
    if (_uploadsSinceReport > 0) {
        vitals.avgInputFramesAhead = static_cast<float>(_framesAheadSum) / static_cast<float>(_uploadsSinceReport);
    }
    _framesAheadSum = _uploadsSinceReport = 0;
    return vitals;
}

}  // namespace Vantrell::Qelm
