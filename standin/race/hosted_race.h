// The race as its authority runs it, and all that the players hear about it. It knows players by their seat, the place
// in the match file, and nothing of how messages reach them. Frame 0 belongs to the moment in which it is made.
#pragma once

#include "foundation/time/clock.h"
#include "net/gameserver/messages.h"
#include "simulation/config/qelm_config.h"
#include "simulation/online/remote_player.h"
#include "simulation/session/qelm_session.h"
#include "standin/common/match_file.h"
#include "standin/race/race_ledger.h"

namespace Vantrell::StandIn {

class HostedRace {
public:
    using Message = Qelm::Network::GameServerMessage;
    using Sender = std::function<void(size_t seat, Message message)>;

    // Who neither gets further nor jumps for so long is dropped, so that nobody has to wait for the race's time limit.
    static constexpr int StandingStillFrames = 20 * Qelm::QelmConfig::FramesPerSecond;

    struct Human {
        size_t Seat;
        Qelm::RemotePlayer Remote;
        int StatesSent = 0;
        int Uploads = 0;
        int UploadsDropped = 0;
        Qelm::Fixed FurthestX = {};
        int FramesStoodStill = 0;
        std::vector<int> Hashes = {};  // of the runner at the start of each frame
    };

    // Bots take the seats of all who aren't present.
    HostedRace(const MatchFile& match, RaceLedger& ledger, const Qelm::QelmConfig& config,
               const std::vector<bool>& isPresent, Qelm::RemotePlayer::Detail detail, Sender send);

    void SendLobbyAndStart(size_t seat);
    void ReceiveUpload(size_t seat, const Message& upload);
    void FinishPrematurely();
    void Leave(size_t seat);
    Message NewsOfLeaving(size_t seat) const;  // to its own player: that the race goes on alone

    // Simulates the frames that are due. Where nobody looks on any more, it hurries.
    void Update();
    // Books each seat whose outcome is known. One that can't be saved is kept, and tried again with a later update.
    void SettleKnownSeats();
    // Bots that still run are paid for the places that they hold. True once every seat is settled.
    bool TryGiveUp();

    bool IsRacedByHuman(size_t seat) const;  // who hasn't left
    bool OwesResults() const;                // to who came home, and left before the mate did
    bool IsOver() const { return _session.GameOver(); }
    const std::vector<Human>& GetHumans() const { return _humans; }
    const Qelm::QelmSession& GetSession() const { return _session; }

private:
    static constexpr int FramesPerReport = 30, FramesInAHurry = 30;  // the latter in one turn
    static constexpr int FramesToWaitForMate = 5 * Qelm::QelmConfig::FramesPerSecond;
    static constexpr TimeSpan UntilNextTry = TimeSpan::FromSeconds(5);  // to save what couldn't be saved

    enum class Due { Result, Forfeit, Nothing };  // that is still to be booked

    void Step();
    void SendState(Human& human);
    void SendVitals(Human& human);
    void DropIfStandingStill(Human& human);
    bool IsOutcomeKnown(size_t seat) const;
    int FinishFrameOf(const Qelm::PlayerEntity& runner) const;  // 0 for who was only taken to have finished
    int FinishFrameThatCounts(const Qelm::PlayerEntity& runner) const;
    bool TrySettle(size_t seat);
    bool TryPay(size_t seat);
    void SendResult();
    void SendToAll(const Message& message);

    const MatchFile& _match;
    RaceLedger& _ledger;
    Sender _send;
    Qelm::QelmSession _session;
    Message _lobby;
    std::vector<Human> _humans;
    std::vector<Due> _due;              // by seat
    std::vector<bool> _hasCrossedLine;  // likewise
    bool _isGivenUp = false;
    TimeSpan _startedAt, _nextTryAt;
};

}  // namespace Vantrell::StandIn
