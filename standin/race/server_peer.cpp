#include "standin/race/server_peer.h"

namespace Vantrell::StandIn {

using namespace Qelm::Network;

std::optional<GameServerMessage> ReadClientMessage(ByteView bytes) {
    GameServerMessage message;
    if (bytes.empty() || bytes.size() > ServerPeer::MaxMessageSize) return std::nullopt;
    if (!message.ParseFromArray(bytes.data(), static_cast<int>(bytes.size()))) return std::nullopt;
    if (message.segmentationid() != 0) return std::nullopt;
    if (message.type() == MessageType::ACK && !message.has_ackmessage()) return std::nullopt;
    return message;
}

UdpPeer::UdpPeer(Socket::Endpoint address, Writer writer, Receiver receiver)
    : ServerPeer(std::move(receiver)), _address(std::move(address)), _writer(std::move(writer)) {
    _layer.Setup(*this);
}

void UdpPeer::Receive(GameServerMessage message) { _layer.OnReceiveMessage(Wrap(std::move(message))); }

void UdpPeer::ReceiveMessage(const Reliable::IUdpMessage& message) {
    _receiver(*this, QelmUdpMessage::Unwrap(message));
}

TcpPeer::TcpPeer(std::unique_ptr<Socket::TcpStream> stream, Receiver receiver)
    : ServerPeer(std::move(receiver)), _stream(std::move(stream)) {
    _stream->StartReceiving(std::bind_front(&TcpPeer::OnReceive, this));
}

void TcpPeer::OnReceive(std::error_code error, ByteView bytes) try {
    if (error || bytes.empty()) return End();
    _frames.Add(bytes, [this](ByteView frame) {
        if (const auto message = ReadClientMessage(frame)) _receiver(*this, *message);
    });
} catch (const Socket::FramingError&) {
    End();
}

void TcpPeer::End() {
    _stream.reset();
    _receiver(*this, CreateMessage(MessageType::DISCONNECTED));
}

// A stream that fails here falls silent, and the server notices that in its own time.
void TcpPeer::Send(GameServerMessage message) {
    if (_stream && _stream->Send(Socket::WithVarintHeader(ToBytes(message)))) _stream.reset();
}

}  // namespace Vantrell::StandIn
