// A connection over UDP: a socket and its reliable layer. The network thread receives, acknowledges and fills the
// queue; the main thread calls Update once a frame, which resends, notices the end of the handshake and gives up on a
// silent server. A client without a layer passes datagrams on as they are.
#pragma once

#include "net/reliable/reliable_udp_manager.h"
#include "net/sockets/vant_socket.h"

namespace Vantrell::Reliable {

class UdpClient : public Socket::VantSocket {
public:
    static constexpr TimeSpan ConnectTimeout = TimeSpan::FromSeconds(15);
    static constexpr TimeSpan ReadTimeout = TimeSpan::FromSeconds(15);

    UdpClient(std::string address, int port, std::unique_ptr<ReliableUdpManager> reliabilityManager,
              Core::Log::Logger& logger);
    ~UdpClient() override { UdpClient::Disconnect(); }

    void Update();
    bool HasTwoWayCommunication() const { return _twoWayConnection; }  // stays so after the end
    // After a long load, during which nobody could expect anything.
    void ManuallyRefreshLastReadTimestampToNow();

    // Until the handshake is over, only its own messages go out.
    void SendMessageAndAddToPendingQueue(UdpMessagePtr message);
    // One datagram. A client that simulates lag delays this one, but not those of SendDatagram.
    void SendData(ByteView bytes) override { SendDatagram(bytes); }
    void SendDatagram(ByteView bytes);

    void Disconnect() override;

    std::string ToString() const;

protected:
    virtual void ReceivedDatagram(ByteView bytes, TimeSpan receivedAt);

    // Where kinds of clients differ.
    virtual void WriteForReliableLayer(ByteView bytes) { SendDatagram(bytes); }
    virtual void OnAcked(const IUdpMessage&) {}
    virtual void OnSendError(std::error_code error) { _logger.Error(std::system_error(error)); }
    virtual void OnTimeout() {}

private:
    class UdpClientChannel;

    void StartSocket() override;
    void OnReceive(std::error_code error, ByteView datagram, const Socket::Endpoint& from);
    bool MaySend(const IUdpMessage& message);

    std::unique_ptr<IUdpChannel> _channel;
    std::unique_ptr<ReliableUdpManager> _reliableUdpManager;
    std::unique_ptr<Socket::UdpSocket> _udpSocket;
    TimeSpan _lastReadActivity = Now();
    std::atomic<bool> _twoWayConnection = false;
};

}  // namespace Vantrell::Reliable
