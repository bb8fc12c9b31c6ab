// The authority's side of one client: it queues the client's uploads as its runner's inputs, and writes the state
// message that the client gets after every frame. rollback_driver.h is the other end.
//   state message: frame (16 bits), entity block, 1 bit and a full state when asked for, a spare bit, 1 bit and the
//   hash of the client's runner (32 bits)
#pragma once

#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "simulation/entities/player_entity.h"

namespace Vantrell::Qelm {

// How the client's inputs have been arriving, as the server reports it now and then.
struct NetworkVitals {
    int serverFrame = 0;
    std::optional<float> avgInputFramesAhead;  // none without an upload since the last report
    int missingInputs = 0;
};

class RemotePlayer {
public:
    // Inputs alone keep a client in step. With snapshots it also learns where its prediction differs.
    enum class Detail { Inputs, InputsAndSnapshots };

    static constexpr int MaxFramesLate = 3;
    static constexpr int MaxFramesEarly = 60;

    // Before the first frame.
    RemotePlayer(QelmSession& session, PlayerEntity& runner, Detail detail = Detail::Inputs);

    // False for an upload that is unreadable or whose inputs are too far from the present. Those are lost, but what it
    // says about full states counts: who has fallen behind needs one most.
    bool ReceiveUpload(std::span<const uint8_t> controlData, std::span<const uint8_t> confirmedStates);
    void AddFullState() { _wantsFullState = true; }  // to the next state message, asked for or not
    std::vector<uint8_t> WriteStateMessage();
    NetworkVitals TakeVitals();  // since the last call

    PlayerEntity& GetRunner() const { return _runner; }
    int GetFullStatesSent() const { return _fullStatesSent; }

private:
    void WriteSnapshots(NOXBitStream& stream);
    void TakeAsReference(int frame);

    QelmSession& _session;
    PlayerEntity& _runner;
    const Detail _detail;
    bool _wantsFullState = false;
    int _fullStatesSent = 0;
    std::unordered_map<int, int> _confirmedStates;  // entity id to a frame whose snapshot the client holds

    int64_t _framesAheadSum = 0;
    int _uploadsSinceReport = 0;
    int _missingInputsReported = 0;
};

}  // namespace Vantrell::Qelm
