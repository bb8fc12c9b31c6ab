/*
 * Joins a socket, an optional reliable layer and the queue of received messages. A datagram passes
 * from OnReceive through ReceivedDatagram into the layer, which calls back through the channel to
 * deliver, acknowledge or send; without a layer the bytes go straight on. Outgoing messages are
 * numbered and registered with the layer, then written by SendData. Update drives resending, the
 * step to Connected and the timeouts. It holds the lock of _sockets while the layer resends
 * through SendDatagram, which locks again, so one thread must be able to take that lock twice.
 */
#include "net/reliable/udp_client.h"

namespace Vantrell::Reliable {

using Socket::VantUdpConnectionState;

class UdpClient::UdpClientChannel : public IUdpChannel {
public:
    explicit UdpClientChannel(UdpClient& client) : _client(client) {}

    void SendData(ByteView datagram) override { _client.WriteForReliableLayer(datagram); }
    void ReceiveMessage(const IUdpMessage& message) override {
        _client.AddBytesSeparated(message.ToByteArray(), message.GetReceivedAt());
    }
    void GotAckedMessage(const IUdpMessage& message) override { _client.OnAcked(message); }
    void SendMessageAndAddToPendingQueue(UdpMessagePtr message) override {
        _client.SendMessageAndAddToPendingQueue(std::move(message));
    }

private:
    UdpClient& _client;
};

UdpClient::UdpClient(std::string address, int port, std::unique_ptr<ReliableUdpManager> reliabilityManager,
                     Core::Log::Logger& logger)
    : VantSocket(std::move(address), port, logger),
      _channel(std::make_unique<UdpClientChannel>(*this)),
      _reliableUdpManager(std::move(reliabilityManager)) {
    // The layer keeps a bare pointer to the channel, which is declared before it and so is
    // destroyed after it.
    if (_reliableUdpManager) _reliableUdpManager->Setup(*_channel);
}

void UdpClient::StartSocket() {
    _udpSocket = _sockets.ConnectUdp({_ipAddress, TargetPort}, std::bind_front(&UdpClient::OnReceive, this));
    // The socket has to be there first, since SendDatagram drops bytes while there is none.
    if (_reliableUdpManager) SendMessageAndAddToPendingQueue(_reliableUdpManager->ConstructSynMessage());
}

void UdpClient::OnReceive(std::error_code error, ByteView datagram, const Socket::Endpoint&) {
    _lastReceivedData = _lastReadActivity = Now();
    if (error) {
        _logger.Error("GameServer udp socket exception in Received:", std::system_error(error));
        Disconnect();
    } else if (datagram.empty()) {
        _logger.Error("NETWORK: GameServer udp socket - Received 0 bytes, connection closed?");
    } else {
        In.AddBytes(std::ssize(datagram));
        ReceivedDatagram(datagram, Current<Clock>().Steady());
    }
}

void UdpClient::ReceivedDatagram(ByteView bytes, TimeSpan receivedAt) {
    // Lost before it is acknowledged, so what matters will come again.
    if (IsQueueFull()) return;
    if (!_reliableUdpManager) return AddBytesSeparated(Bytes(bytes.begin(), bytes.end()), receivedAt);
    // An unreadable datagram costs a log entry, not the connection, as the exception doesn't reach
    // OnReceive.
    try {
        _reliableUdpManager->OnReceiveDatagram(bytes, receivedAt);
    } catch (const std::exception& exception) {
        _logger.Error(exception);
    }
}

void UdpClient::Update() {
    auto lock = _sockets.Lock();
    if (_state == VantUdpConnectionState::Idle || IsDisconnected()) return;
    if (_reliableUdpManager) _reliableUdpManager->ResendMessagesTimedOutInQueue();

    // Without a layer there is no handshake to wait for, so the first Update that gets this far
    // connects.
    if (!_twoWayConnection && (!_reliableUdpManager || _reliableUdpManager->HasTwoWayCommunication())) {
        _twoWayConnection = true;
        _state = VantUdpConnectionState::Connected;
        // Released first, so the callback doesn't run with this lock held. The flag is already
        // set, so later calls don't come here again.
        lock.unlock();
        if (_onConnect) _onConnect();
    } else if (_twoWayConnection ? Now() - _lastReadActivity >= ReadTimeout
                                 : Now() - _lastConnectActivity >= ConnectTimeout) {
        // Once connected, silence is measured from the last read activity, before that from
        // _lastConnectActivity. If the last read was at second 100, the first Update at 115 or
        // later ends the connection.
        OnTimeout();
        Disconnect();
    }
}

void UdpClient::ManuallyRefreshLastReadTimestampToNow() {
    const auto lock = _sockets.Lock();
    _lastReadActivity = Now();
}

bool UdpClient::MaySend(const IUdpMessage& message) {
    if (_state != VantUdpConnectionState::Connecting) return IsConnected();
    if (message.IsSynMessage() || message.IsSynAckMessage() || message.GetSequenceType() == UdpSequenceType::Ack) {
        return true;
    }
    _logger.Info("Not sending {0}, since we are connecting and it is not connection or ack message",
                 message.GetMessageDescription());
    return false;
}

void UdpClient::SendMessageAndAddToPendingQueue(UdpMessagePtr message) {
    const auto lock = _sockets.Lock();
    if (!message) return _logger.Error("Trying to set sequence nr on null message");
    // A refused message is dropped, not kept for later.
    if (!MaySend(*message)) return;

    if (_reliableUdpManager) {
        if (message->GetSequenceNumber() >= 1) {
            _logger.Error("Trying to set sequence nr on message that already has sequence number");
        } else if (const int64_t number = _reliableUdpManager->CreateMyNextSequenceNumber(message->GetSequenceType())) {
            // The pending copy and the bytes sent below are both encoded after this, so they carry
            // the number.
            message->SetSequenceNumber(number);
        }
        _reliableUdpManager->AddPendingMessageIfRequiresAck(message);
    }
    SendData(message->ToByteArray());
}

void UdpClient::SendDatagram(ByteView bytes) {
    const auto lock = _sockets.Lock();
    if (!_udpSocket) return;
    if (const std::error_code error = _udpSocket->Send(bytes)) return OnSendError(error);
    // Counted only once the socket has taken them without an error.
    Out.AddBytes(std::ssize(bytes));
}

// The layer is only closed, not dropped: the call may come from inside it.
void UdpClient::Disconnect() {
    const auto lock = _sockets.Lock();
    // The destructor calls this too, so it has to bear being called on a connection that has
    // already ended.
    if (IsDisconnected()) return;
    VantSocket::Disconnect();
    _udpSocket.reset();
    if (_reliableUdpManager) _reliableUdpManager->Close();
}

std::string UdpClient::ToString() const {
    const auto lock = _sockets.Lock();
    return Format("[{0}]", Socket::Endpoint{_ipAddress, TargetPort});
}

}  // namespace Vantrell::Reliable
