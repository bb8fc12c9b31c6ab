// The way to a race server for networks that let no UDP through: the same messages, each behind its length, without
// numbers. The network thread cuts the stream; the main thread calls Update once a frame and takes the messages.
#pragma once

#include "net/gameserver/messages.h"
#include "net/sockets/frame_cutter.h"
#include "net/sockets/vant_socket.h"

namespace Vantrell::Qelm::Network {

class VantTcpClient : public Socket::VantSocket {
public:
    static constexpr TimeSpan ReadTimeout = TimeSpan::FromSeconds(15);
    static constexpr size_t MaxMessageSize = 1 << 20;

    using VantSocket::VantSocket;
    ~VantTcpClient() override { VantTcpClient::Disconnect(); }

    // The client becomes connected here, so nothing can be sent before what the action of Connect sends.
    void Update();
    void CheckTimeOut();

    void SendData(const GameServerMessage& message) { SendData(Socket::WithVarintHeader(ToBytes(message))); }
    void SendData(ByteView bytes) override;

    // Nothing for an empty queue, and for a frame that holds no message.
    std::optional<GameServerMessage> GetMessageInQueue();

    void Disconnect() override;

private:
    void StartSocket() override;
    void OnConnected(std::error_code error, std::unique_ptr<Socket::TcpStream> stream);
    void OnReceive(std::error_code error, ByteView bytes);
    void Fail(std::string_view format, std::error_code error);

    std::unique_ptr<Socket::Operation> _connecting;
    std::unique_ptr<Socket::TcpStream> _socket;
    Socket::FrameCutter _frames{Socket::ReadVarintHeader, MaxMessageSize};
};

}  // namespace Vantrell::Qelm::Network
