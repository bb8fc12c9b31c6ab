/*
 * Runs the link to one race server, driven by Update. Connect resets the state and opens UDP or
 * TCP; when UDP doesn't get through, TCP takes over, and when that ends too, the module destroys
 * itself and raises OnDisconnectedFromServer. Incoming messages go from a socket's queue through
 * CallNetworkCallbacks to React and then to the shared event. Handlers may connect anew or destroy
 * the module in the middle of a flush, so the loops look at the client and _destroyed again before
 * each message. Ping answers feed the half round trip with which the race's clock starts.
 */
#include "net/gameserver/game_server_module.h"

#include <algorithm>

namespace Vantrell::Qelm::Network {

namespace {

Core::Log::Logger& logger = Core::Log::Loggers::NetworkUdp;

// A client that doesn't exist is neither connected nor disconnected.
bool IsConnected(const auto& client) { return client && client->IsConnected(); }
bool IsDisconnected(const auto& client) { return client && client->IsDisconnected(); }

void AdvanceMeters(Socket::VantSocket& client, float deltaTime) {
    client.In.Update(deltaTime);
    client.Out.Update(deltaTime);
}

}  // namespace

void GameServerModule::Connect(Game::GameServerTarget target) {
    if (_destroyed) return;
    Disconnect();
    UdpClient.reset();
    TcpClient.reset();
    _rttSamples.clear();
    _halfRTT = _lastReceivedRTT = std::nullopt;
    // Must come after Disconnect, which has just set it. Left true, it would keep UpdateUdp from
    // falling back to TCP and UpdateTcp from handing out messages.
    _endWasWanted = false;

    // What one race has needed fades by half with each new one.
    _serverRttPaddingMs = _host.LastGameAddedRTT() / 2;
    // A padding of 40 ms from the last race becomes 20 here and 10 at the next Connect, unless the
    // server asks for more in between.
    _host.SetLastGameAddedRTT(_serverRttPaddingMs);

    // Whoever wants to hear of this match's end must therefore subscribe after Connect.
    OnDisconnectedFromServer.Clear();
    _target = std::move(target);
    _connectionRequest.set_playerid(_host.PlayerId());
    _connectionRequest.set_authtoken(_host.AuthToken());
    _connectionRequest.set_matchid(_target.MatchId);

    if (_host.TesterForcesTcp() || (_host.ForceTcpConnection() && !_host.LastUdpProbeSuccessful()))
        return StartFallbackTcp("game_connect_tcp");

    Report("game_connect_udp");
    const auto& [address, port] = _target.GameServer;
    auto layer = std::make_unique<QelmReliableUdpManager>();
    if (const Game::LagAmount* lag = _host.SimulatedLag()) {
        UdpClient = LaggingUdpClient::CreateReliableUdpClient(address, port, std::move(layer), logger, *lag);
    } else {
        UdpClient = VantUdpClient::CreateReliableUdpClient(address, port, std::move(layer), logger);
    }
    UdpClient->Connect([this] { SendConnectionMessage(); });
}

void GameServerModule::StartFallbackTcp(std::string_view reason) {
    Report(reason);
    // The match names the port for UDP alone.
    TcpClient =
        std::make_unique<VantTcpClient>(_target.GameServer.Address, _host.Ports().Tcp, Core::Log::Loggers::NetworkGame);
    TcpClient->Connect([this] { SendConnectionMessage(); });
}

void GameServerModule::Report(std::string_view event) {
    _host.LogEvent(event, {});
    _host.LogBreadcrumb(event);
}

void GameServerModule::SendConnectionMessage() {
    GameServerMessage message = CreateMessage(MessageType::CONNECT);
    *message.mutable_connectionrequest() = _connectionRequest;
    Send(message);
    // Sent together, the pings can fill the sample list in about one round trip instead of waiting
    // for PingInterval between them.
    for (size_t i = 0; i < RequiredRttSamples; ++i) SendPing();
}

void GameServerModule::SendPing() {
    GameServerMessage message = CreateMessage(MessageType::PING_SERVER);
    // AddRttSample adds the same _steadyBegan to the time of arrival, so the offset cancels out in
    // the difference.
    message.mutable_ping()->set_timestamp(GetTimestamp(_steadyBegan + Current<Clock>().Steady()));
    _lastPingSent = Current<Clock>().Steady();
    Send(message);
}

void GameServerModule::PingIfDue(const Socket::VantSocket& client) {
    if (client.IsConnected() && Current<Clock>().Steady() - _lastPingSent > PingInterval) SendPing();
}

void GameServerModule::Update(float deltaTime) {
    if (UdpClient && !_destroyed) UpdateUdp(deltaTime);
    // _destroyed is asked again, since a handler called from UpdateUdp may have ended the module.
    if (TcpClient && !_destroyed) UpdateTcp(deltaTime);
}

void GameServerModule::UpdateUdp(float deltaTime) {
    if (UdpClient->IsDisconnected()) {
        // Once the server has answered, the way was open: then it is the race that notices the loss.
        if (TcpClient || _endWasWanted || UdpClient->HasTwoWayCommunication()) return;
        return StartFallbackTcp("fallback_tcp_disconnected_udp");
    }

    FlushIncomingUdpMessageQueue();
    if (!UdpClient) return;  // a handler has connected anew
    UdpClient->Update();
    PingIfDue(*UdpClient);
    // Four seconds without progress while still connecting start TCP. TcpClient is then set, which
    // keeps the branch above from starting a second fallback when the next Update finds UDP
    // disconnected.
    if (UdpClient->GetConnectionState() == Socket::VantUdpConnectionState::Connecting && !TcpClient &&
        UdpClient->TimeWithoutProgress() >= FallbackTcpTime) {
        StartFallbackTcp("fallback_tcp_timeout_udp");
        UdpClient->Disconnect();
    }
    AdvanceMeters(*UdpClient, deltaTime);
}

void GameServerModule::UpdateTcp(float deltaTime) {
    // The server's last words may lie in the queue of a stream that has ended since.
    TcpClient->Update();
    if (!_endWasWanted) FlushIncomingTcpMessageQueue();
    // A handler may have called Connect, which can leave only a UDP client, or Destroy.
    if (!TcpClient || _destroyed) return;
    if (TcpClient->IsDisconnected()) {
        // Destroy comes before the event, so handlers already find IsDestroyed true.
        Destroy();
        return OnDisconnectedFromServer.Raise();
    }
    TcpClient->CheckTimeOut();
    PingIfDue(*TcpClient);
    AdvanceMeters(*TcpClient, deltaTime);
}

// TCP has precedence when both are connected. Without any connection the message is logged and
// dropped, not kept for later.
void GameServerModule::Send(const GameServerMessage& message) {
    if (IsConnected(TcpClient)) {
        TcpClient->SendData(message);
    } else if (IsConnected(UdpClient)) {
        UdpClient->SendMessageAndAddToPendingQueue(Wrap(message));
    } else {
        logger.Error("Trying to send msg without udp connection: {0}", ToLogText(message));
    }
}

void GameServerModule::FlushIncomingUdpMessageQueue() {
    for (size_t left = UdpClient ? UdpClient->CountMessagesInQueue() : 0; left > 0 && UdpClient && !_destroyed;
         --left) {
        const auto received = UdpClient->RemoveNextMessageInQueue();
        if (received) CallNetworkCallbacks(received->ReceivedAt, ParseMessage(received->Bytes));
    }
}

void GameServerModule::FlushIncomingTcpMessageQueue() {
    for (size_t left = TcpClient ? TcpClient->CountMessagesInQueue() : 0; left > 0 && TcpClient && !_destroyed;
         --left) {
        const auto message = TcpClient->GetMessageInQueue();
        // The time is taken when the message leaves the queue, so for TCP any wait there counts
        // into the measured round trip.
        if (message) CallNetworkCallbacks(Current<Clock>().Steady(), *message);
    }
}

void GameServerModule::CallNetworkCallbacks(TimeSpan receivedAt, const GameServerMessage& message) {
    try {
        // React goes first, so handlers already see the new round trip and padding. If it throws,
        // they don't get the message at all.
        React(receivedAt, message);
        OnReceiveGameServerMessageEvent.Raise(message);
    } catch (const std::exception& exception) {
        logger.Error(Format("Dropped a message of type {0}:", GetTypeName(message.type())), exception);
    }
}

void GameServerModule::React(TimeSpan receivedAt, const GameServerMessage& message) {
    switch (message.type()) {
        case MessageType::GAME_STATE_CHANGE:
            if (message.gamestateupdate().state() == GameServer::GameStateUpdate::START) {
                // The message left the server about half a round trip before it arrived, so that
                // delay goes along with the time of arrival.
                _host.StartGameWatch(receivedAt, GetHalfRTT());
            }
            break;
        case MessageType::SERVER_CLOSES_CONNECTION:
            _host.GotoMainMenu("IN_GAME/DISCONNECTED_HEADER", "IN_GAME/DISCONNECTED_BODY");
            break;
        case MessageType::PING_SERVER:
            if (message.has_ping()) AddRttSample(receivedAt, message.ping());
            break;
        case MessageType::PING_CLIENT:
            Send(message);
            break;
        case MessageType::NETWORK_VITALS:
            // The padding only rises within a race: with 20 in store, a demand for 35 is kept and
            // saved, and a later one for 10 changes nothing.
            if (const int padding = message.networkvitalsmessage().rttpaddingms(); padding > _serverRttPaddingMs) {
                _serverRttPaddingMs = padding;
                _host.SetLastGameAddedRTT(padding);
            }
            _host.DisplayData("RTT/2 Padding:", GetMsAheadPadding());
            break;
        default:
            break;
    }
}

void GameServerModule::AddRttSample(TimeSpan receivedAt, const GameServer::Ping& ping) {
    // An answer to an older ping than the last one was held up on its way, which says nothing of how long that is.
    if (ping.timestamp() < GetTimestamp(_steadyBegan + receivedAt - PingInterval)) return;

    const int64_t raw = GetTimestamp(_steadyBegan + receivedAt) - ping.timestamp();
    _lastReceivedRTT = raw;
    if (raw < 0) logger.Error("In front of time for server? {0}", raw);
    // A negative value counts as 0 among the samples, while _lastReceivedRTT keeps it as it came.
    _rttSamples.push_back(std::max<int64_t>(raw, 0));
    // Until three samples are there, each accepted answer prompts another ping and _halfRTT stays
    // empty.
    if (_rttSamples.size() < RequiredRttSamples) return SendPing();

    if (_rttSamples.size() > RequiredRttSamples) _rttSamples.pop_front();
    // The median, so that no single answer makes the race's clock leap.
    auto sorted = _rttSamples;
    std::ranges::sort(sorted);
    // Samples of 80, 200 and 90 ms sort to a middle of 90, so the half is 45 and the outlier has
    // no effect.
    _halfRTT = sorted[sorted.size() / 2] / 2;
    _host.DisplayData("RTT ", _rttSamples.back());
}

// Prefers the median, then half of the last single answer, then 70 ms when nothing has been
// answered yet.
int64_t GameServerModule::GetHalfRTT() const {
    if (_halfRTT) return *_halfRTT;
    return _lastReceivedRTT ? *_lastReceivedRTT >> 1 : DefaultOneWayDelay;
}

int64_t GameServerModule::GetMsAheadPadding() const { return _host.AllowRTTPadding() ? _serverRttPaddingMs : 0; }

bool GameServerModule::HasSocketConnection() const { return IsConnected(UdpClient) || IsConnected(TcpClient); }

// A race that went straight to TCP has no UDP client and so never counts as closed here; its end
// shows in IsDestroyed.
bool GameServerModule::IsSocketClosed() const { return IsDisconnected(UdpClient) && IsDisconnected(TcpClient); }

bool GameServerModule::IsClosedOrGone(const GameServerModule* module) {
    return !module || module->IsDestroyed() || module->IsSocketClosed();
}

void GameServerModule::Disconnect() {
    _endWasWanted = true;
    const GameServerMessage goodbye = CreateMessage(MessageType::DISCONNECTED);
    // The goodbye bypasses the pending queue, as the client is disconnected right after it and
    // DISCONNECTED is a type without acknowledgement.
    if (IsConnected(UdpClient)) UdpClient->SendDatagram(ToBytes(goodbye));
    if (IsConnected(TcpClient)) TcpClient->SendData(goodbye);
    if (UdpClient) UdpClient->Disconnect();
    if (TcpClient) TcpClient->Disconnect();
}

// The clients are not deleted here. From now on Connect and Update do nothing.
void GameServerModule::Destroy() {
    Disconnect();
    _destroyed = true;
}

}  // namespace Vantrell::Qelm::Network
