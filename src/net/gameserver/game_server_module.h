// The connection to one race server for one match. It chooses between UDP and TCP, says who the player is, measures
// the round trip, and raises every message that arrives. All of it belongs to the main thread.
// Its owner keeps it across scenes, calls Update once a displayed frame, and drops it at the end of a frame in which it
// IsDestroyed; nobody else deletes it, so handlers may end it while it is calling them.
#pragma once

#include <deque>

#include "foundation/event.h"
#include "model/match/match.h"
#include "net/gameserver/game_server_host.h"
#include "net/gameserver/vant_tcp_client.h"
#include "net/gameserver/vant_udp_client.h"

namespace Vantrell::Qelm::Network {

class GameServerModule {
public:
    static constexpr size_t RequiredRttSamples = 3;
    static constexpr TimeSpan PingInterval = TimeSpan::FromMilliseconds(2500);
    static constexpr TimeSpan FallbackTcpTime = TimeSpan::FromSeconds(4);
    static constexpr int64_t DefaultOneWayDelay = 70;  // ms

    // Every message, also those that the module answers itself. A handler that throws loses that one message.
    static inline Event<const GameServerMessage&> OnReceiveGameServerMessageEvent;
    // Both transports are gone. Connect drops the handlers of earlier matches.
    static inline Event<> OnDisconnectedFromServer;

    explicit GameServerModule(GameServerHost& host) : _host(host) {}
    ~GameServerModule() { Disconnect(); }

    void Connect(Game::GameServerTarget target);
    void Update(float deltaTime);

    void Send(const GameServerMessage& message);
    // They hand out what is there when they begin; the race calls them before each step, too.
    void FlushIncomingUdpMessageQueue();
    void FlushIncomingTcpMessageQueue();

    // In milliseconds.
    int64_t GetHalfRTT() const;
    int64_t GetRtt() const { return 2 * GetHalfRTT(); }
    int64_t GetMsAheadPadding() const;  // the further lead that the server asks for

    bool HasSocketConnection() const;
    bool IsSocketClosed() const;  // UDP has failed, and TCP after it
    // For who waits for a race: a module that has given up is soon no longer there.
    static bool IsClosedOrGone(const GameServerModule* module);

    // Says goodbye to the server. Also for when the application quits.
    void Disconnect();
    void Destroy();
    bool IsDestroyed() const { return _destroyed; }

    std::unique_ptr<VantUdpClient> UdpClient;
    std::unique_ptr<VantTcpClient> TcpClient;  // only once the fallback has begun

private:
    void UpdateUdp(float deltaTime);
    void UpdateTcp(float deltaTime);
    void StartFallbackTcp(std::string_view reason);
    void Report(std::string_view event);
    void SendConnectionMessage();
    void SendPing();
    void PingIfDue(const Socket::VantSocket& client);
    void CallNetworkCallbacks(TimeSpan receivedAt, const GameServerMessage& message);
    void React(TimeSpan receivedAt, const GameServerMessage& message);
    void AddRttSample(TimeSpan receivedAt, const GameServer::Ping& ping);

    GameServerHost& _host;
    Game::GameServerTarget _target;
    GameServer::ConnectionRequest _connectionRequest;
    std::deque<int64_t> _rttSamples;
    std::optional<int64_t> _halfRTT;
    std::optional<int64_t> _lastReceivedRTT;  // may be negative
    TimeSpan _lastPingSent;                   // on the steady clock
    // Pings carry the date, but a round trip must not grow or shrink because somebody sets the clock.
    const DateTime _steadyBegan = Current<Clock>().UtcNow() - Current<Clock>().Steady();
    int _serverRttPaddingMs = 0;
    bool _endWasWanted = false;
    bool _destroyed = false;
};

}  // namespace Vantrell::Qelm::Network
