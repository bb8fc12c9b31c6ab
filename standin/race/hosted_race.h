// The race as its authority runs it, and all that the players hear about it. It knows players by their seat, the place
// in the match file, and nothing of how messages reach them. Frame 0 belongs to the moment in which it is made.
#pragma once

#include "foundation/time/clock.h"
#include "net/gameserver/messages.h"
#include "simulation/online/remote_player.h"
#include "simulation/session/qelm_session.h"
#include "standin/common/match_file.h"

namespace Vantrell::StandIn {

class HostedRace {
public:
    using Message = Qelm::Network::GameServerMessage;
    using Sender = std::function<void(size_t seat, Message message)>;

    struct Human {
        size_t Seat;
        Qelm::RemotePlayer Remote;
        int StatesSent = 0;
        int Uploads = 0;
        int UploadsDropped = 0;
        bool HasPlayerStats = false;
        bool HasTeamStats = false;
        std::vector<int> Hashes = {};  // of the runner at the start of each frame
    };

    // Bots take the seats of all who aren't present.
    HostedRace(const MatchFile& match, const Rewards& rewards, const Qelm::QelmConfig& config,
               const std::vector<bool>& isPresent, Qelm::RemotePlayer::Detail detail, Sender send);

    void SendLobbyAndStart(size_t seat);
    void ReceiveUpload(size_t seat, const Message& upload);
    void FinishPrematurely();
    void Leave(size_t seat);

    // Simulates the frames that are due.
    void Update();

    bool IsRacedByHuman(size_t seat) const;  // who hasn't left
    bool IsOver() const { return _session.GameOver(); }
    const std::vector<Human>& GetHumans() const { return _humans; }
    const Qelm::QelmSession& GetSession() const { return _session; }

private:
    static constexpr int FramesPerReport = 30;

    void Step();
    void SendState(Human& human);
    void SendVitals(Human& human);
    void SendStatsOnceKnown(Human& human);
    void SendResult();
    void SendToAll(const Message& message);

    const MatchFile& _match;
    const Rewards& _rewards;
    Sender _send;
    Qelm::QelmSession _session;
    Message _lobby;
    std::vector<Human> _humans;
    TimeSpan _startedAt;
};

}  // namespace Vantrell::StandIn
