// A race server for any number of matches: it lets in who has the right token, starts a race when all its players are
// there or have had their time, and answers probes. It belongs to one thread, on which the current sockets must call
// their handlers as well. Nothing is kept of who only greets, and nobody gets more than a share of a turn.
#pragma once

#include <deque>
#include <map>

#include "standin/race/hosted_race.h"
#include "standin/race/network_shaper.h"
#include "standin/race/server_peer.h"

namespace Vantrell::StandIn {

// A match from its opening until the server forgets it.
struct OpenMatch {
    // Everybody has left the race and hears no more of it, or has had long enough to hear its result, or nobody came.
    bool IsDone() const;
    bool IsDeserted() const;

    MatchFile Match;
    std::unique_ptr<RaceLedger> Ledger;
    TimeSpan GiveUpAt;  // all times on the steady clock
    std::optional<TimeSpan> StartAt, CloseAt;
    std::vector<ServerPeer*> Peers;  // by seat; null for who isn't there
    std::unique_ptr<HostedRace> Race;
};

class RaceServer {
public:
    static constexpr int MaxStrangers = 32;                                   // who were refused and wait to hear it
    static constexpr int DatagramsOfAPeer = 128, DatagramsOfStrangers = 512;  // in a turn; more are lost
    static constexpr TimeSpan LobbyTime = TimeSpan::FromSeconds(8);           // from the first player on
    static constexpr TimeSpan SilenceLimit = TimeSpan::FromSeconds(15);       // also for saying who one is
    static constexpr TimeSpan ClosingTime = TimeSpan::FromSeconds(2);         // for resending the last word
    static constexpr TimeSpan AbandonedAfter = TimeSpan::FromSeconds(1.5);    // of silence, for who signs in anew
    static constexpr size_t MaxFarewells = 256;

    struct Setup {
        std::string Address = "127.0.0.1";
        int UdpPort = Qelm::Network::GameServerUdpPort;
        int TcpPort = Qelm::Network::GameServerTcpPort;
        NetworkShape Shape = {};  // of UDP, in each direction
        Qelm::RemotePlayer::Detail Detail = Qelm::RemotePlayer::Detail::Inputs;
        bool ObeysTesters = false;  // any player may end the race at once
    };

    // Throws std::system_error when a port is taken.
    RaceServer(Setup setup, const Qelm::QelmConfig& config);

    // Its tokens are hashed (secrets.h). It is dropped when nobody has come within the patience.
    std::shared_ptr<const OpenMatch> Open(MatchFile match, std::unique_ptr<RaceLedger> ledger, TimeSpan patience);
    void Update();
    // Nobody races twice at a time: who is in another match leaves it, and won't be let in any more.
    void Withdraw(const std::string& playerId);
    // Whether that player is connected to that match; and that one who isn't won't come to it, so nobody waits.
    bool HasCome(const std::string& matchId, const std::string& playerId) const;
    void CallOff(const std::string& matchId, const std::string& playerId);
    void GiveUpOneWithoutPlayers();  // that has waited for them longest, if there is any
    // When a player signs in anew: who hasn't been heard of in a running race for a moment has left it with the last
    // game. One that lives answers at least once a second, even while it loads the track.
    void GiveUpAbandonedSeats(const std::string& playerId);
    // Tells those who are still racing, and books what others have earned, if it can be saved now.
    void Close();

    size_t CountMatches() const { return _matches.size(); }
    int UdpPort() const { return _udp->LocalPort(); }
    int TcpPort() const { return _listener.Port(); }
    int64_t GetBytesSent() const { return _bytesSent; }  // over UDP, without its headers

private:
    bool IsWithinItsShare(const Socket::Endpoint& from);
    void OnDatagram(Socket::ByteView datagram, const Socket::Endpoint& from);
    void Echo(Socket::ByteView probe, const Socket::Endpoint& to);
    void OnGreeting(GameServerMessage message, const Socket::Endpoint& from);
    void OnFrame(Connection& from, Socket::ByteView frame);
    void OnClosed(Connection& line);
    void AddPeer(std::unique_ptr<ServerPeer> peer);
    void OnMessage(ServerPeer& peer, const GameServerMessage& message);
    void Admit(ServerPeer& peer, const Qelm::Network::GameServer::ConnectionRequest& request);
    void Close(ServerPeer& peer);
    void Unseat(ServerPeer& peer);
    void ForgetSilentPeers();
    void StartWhenReady(OpenMatch& open);
    bool TryDrop(OpenMatch& open);

    const Setup _setup;
    const Qelm::QelmConfig& _config;
    NetworkShaper _incoming, _outgoing;
    Listener _listener;  // outlives the peers, who close their lines
    std::vector<std::unique_ptr<ServerPeer>> _peers;
    std::map<Socket::Endpoint, UdpPeer*> _udpPeers;
    std::map<const Connection*, TcpPeer*> _tcpPeers;
    int _datagramsOfStrangers = 0;                                   // in this turn
    std::deque<std::pair<Socket::Endpoint, Socket::Bytes>> _echoes;  // the last few
    // What those hear who speak again after their seat was given up, as a game does whose machine has slept.
    std::map<Socket::Endpoint, Socket::Bytes> _farewells;
    std::map<std::string, std::shared_ptr<OpenMatch>> _matches;  // by id
    int64_t _bytesSent = 0;
    std::unique_ptr<Socket::UdpSocket> _udp;
};

}  // namespace Vantrell::StandIn
