// A race server for one match: it lets in who has the right token, starts when all are there or have had their time,
// and answers probes. It belongs to one thread, on which the current sockets must call their handlers as well.
#pragma once

#include "standin/race/hosted_race.h"
#include "standin/race/network_shaper.h"
#include "standin/race/server_peer.h"

namespace Vantrell::StandIn {

class RaceServer {
public:
    static constexpr size_t MaxPeers = 8;
    static constexpr TimeSpan LobbyTime = TimeSpan::FromSeconds(8);      // from the first player on
    static constexpr TimeSpan SilenceLimit = TimeSpan::FromSeconds(15);  // also for saying who one is
    static constexpr TimeSpan ClosingTime = TimeSpan::FromSeconds(2);    // for resending the last word

    struct Setup {
        MatchFile Match;
        StandIn::Rewards Rewards;
        int TcpPort = Qelm::Network::GameServerTcpPort;
        NetworkShape Shape = {};  // of UDP, in each direction
        Qelm::RemotePlayer::Detail Detail = Qelm::RemotePlayer::Detail::Inputs;
        bool ObeysTesters = false;  // any player may end the race at once
    };

    // Throws std::system_error when a port is taken.
    RaceServer(Setup setup, const Qelm::QelmConfig& config);

    void Update();
    // Everybody has left the race, or has had long enough to hear its result.
    bool IsDone() const;
    // Tells those who are still there.
    void Close();

    int UdpPort() const { return _udp->LocalPort(); }
    int TcpPort() const { return _listener->LocalPort(); }
    const HostedRace* GetRace() const { return _race.get(); }  // null before the start
    int64_t GetBytesSent() const { return _bytesSent; }        // over UDP, without its headers

private:
    void OnDatagram(Socket::ByteView datagram, const Socket::Endpoint& from);
    ServerPeer& AddPeer(std::unique_ptr<ServerPeer> peer);
    void OnMessage(ServerPeer& peer, const GameServerMessage& message);
    void Admit(ServerPeer& peer, const Qelm::Network::GameServer::ConnectionRequest& request);
    void Close(ServerPeer& peer);
    void Unseat(ServerPeer& peer);
    void StartWhenReady();
    ServerPeer* PeerAt(size_t seat) const;

    const Setup _setup;
    const Qelm::QelmConfig& _config;
    NetworkShaper _incoming, _outgoing;
    std::vector<std::unique_ptr<ServerPeer>> _peers;
    std::unique_ptr<HostedRace> _race;
    std::optional<TimeSpan> _startAt, _closeAt;
    int64_t _bytesSent = 0;
    std::unique_ptr<Socket::UdpSocket> _udp;
    std::unique_ptr<Socket::BoundSocket> _listener;
};

}  // namespace Vantrell::StandIn
