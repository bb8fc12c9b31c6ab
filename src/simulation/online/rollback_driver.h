// Runs a client's session in an online race. The session is ahead of the server and guesses the others' inputs; when a
// state message shows that a guess was wrong, the driver rewinds and computes the frames again. It uploads the local
// inputs, compares hashes with the server's, and asks for a full state when nothing else helps.
// It takes bytes and times and gives bytes: it knows no socket, clock or screen. remote_player.h is the other end.
#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "foundation/event.h"
#include "simulation/online/race_pacing.h"
#include "simulation/online/remote_player.h"
#include "simulation/session/state_sync.h"

namespace Vantrell::Qelm {

struct ConfirmedStates;
struct QelmEvent;

class RollbackDriver {
public:
    static constexpr int MaxStateAge = 27;  // frames; older states are dropped
    static constexpr int RequiredFramesBetweenFullFrameRequests = 15;

    // What the driver asks of the program round it.
    class Client {
    public:
        // Before every simulated frame: hands what has arrived to the driver's Receive functions.
        virtual void ReceiveMessages() {}
        virtual QelmInput GatherInput(int frame) = 0;  // buttons and aim
        virtual bool IsConnected() const { return true; }
        virtual void SendUpload(std::span<const uint8_t> controlData, std::span<const uint8_t> confirmedStates) = 0;
        virtual void HandleEvents(std::span<const QelmEvent> /*events*/) {}  // they are flushed afterwards
        // Round the last frame that a displayed frame simulates.
        virtual void BeforeMainFrame() {}
        virtual void AfterMainFrame() {}
        virtual void LogBreadcrumb(std::string_view /*name*/) {}

    protected:
        ~Client() = default;
    };

    struct Metrics {
        int rollbacks = 0;
        int framesRolledBack = 0;
        int lastRollback = 0;  // frames
        int hardDesyncs = 0;   // corrections that the local player can see on the own runner
        int hashesCompared = 0;
        int hashMismatches = 0;
        int hashDiffsDetected = 0;  // requests for a full state because of a mismatch
        int resyncsRequested = 0;
        int resyncsReceived = 0;
        int unreadableStates = 0;
        int totalMissingInputs = 0;  // as the server reports them
        int receivedFrameCount = 0;
    };

    // The session has its runners, and its LocalPlayerId names one of them.
    RollbackDriver(QelmSession& session, Client& client, int maxSimulationFramesAhead);

    // The server's messages. They only queue or take notes, and may come at any time between frames.
    void ReceiveState(std::span<const uint8_t> stateData, std::span<const uint8_t> eventData = {});
    void ReceiveEvents(std::span<const uint8_t> eventData);
    void ReceiveVitals(const NetworkVitals& vitals);
    void ReceiveGameResult();

    // Once in a displayed frame: simulates the frames that are due.
    void RunFixedUpdate(const RaceTimes& times);

    // False from when the client knows its prediction to be beyond mending until full states have put it right.
    bool IsInStep() const { return !HasLostStep() && !_restsOnGuesses; }
    std::optional<int> GetLocalHash(int frame) const;  // of the local runner at the start of that frame
    const QelmInput* GetSubmittedLocalPlayerInput(int frame) const;
    int GetLastResyncFrame() const { return _lastResyncFrame; }
    int GetMaxServerFrameConsumed() const { return _maxServerFrameConsumed; }
    int GetMissingServerMessages() const;
    const Metrics& GetMetrics() const { return _metrics; }
    const RacePacing& GetPacing() const { return _pacing; }

private:
    struct ServerStateUpdate {
        int Frame;
        std::vector<uint8_t> Data;
    };
    // What is known about one frame of the race.
    struct FrameNotes {
        bool received = false;
        std::optional<int> localHash;
        int serverHash = 0;
        std::optional<QelmInput> submittedInput;
    };

    void SingleCoreUpdate(bool shiftClock, bool submitInput);
    void HandleEvents();

    void ApplyServerState();
    bool TryConsumeServerState(const ServerStateUpdate& update);
    bool ReadServerState(int frame, int offset);
    bool ReadResync(int frame, int offset);
    bool HasLostStep() const { return _detectedHashDifference || _lostMessage || _withheldRollback; }
    int CountFramesToRollBack();
    void RollBack(int frames);
    void CompareHashes();

    void SubmitInput();
    void Upload(int targetFrame);
    ConfirmedStates TakeConfirmedStates();
    bool ShouldRequestFullResync() const;

    QelmSession& _session;
    Client& _client;
    PlayerEntity& _localPlayer;
    RacePacing _pacing;
    RaceTimes _times;
    Metrics _metrics;
    Subscription _onFrameSimulated;

    std::vector<FrameNotes> _frames;
    std::vector<ServerStateUpdate> _jitterBuffer;  // by frame
    std::vector<int> _serverHashesToCompare;       // frames
    std::vector<int> _framesToConfirm;
    StateSyncResult _syncResult;
    NOXBitStream _stream;
    PlayerState _localPlayerState;  // before a rollback
    int _maxServerFrameReceived = -1;
    int _maxServerFrameConsumed = -1;

    bool _detectedHashDifference = false;
    bool _lostMessage = false;       // one couldn't be read to its end
    bool _withheldRollback = false;  // inputs were corrected, but their frames not computed again
    // A full state holds neither older inputs nor how its last frame left the colliders, which decide throws and slams
    // that are under way. A client that was out of step has to guess them, and a second full state corrects the result.
    bool _restsOnGuesses = false;
    bool _waitingForResync = false;
    int _lastRequestedResyncFrame = 0;
    int _lastResyncFrame = 0;
    bool _hasReceivedValidInput = false;
    bool _hasResult = false;
};

}  // namespace Vantrell::Qelm
