/*
 * Turns bytes into checked messages and carries them between a client's connection and the
 * receiver. Over UDP both directions pass through the reliable layer, which hands back what is due
 * through ReceiveMessage; over TCP a message goes straight to the line.
 */
#include "standin/race/server_peer.h"

namespace Vantrell::StandIn {

using namespace Qelm::Network;

std::optional<GameServerMessage> ReadClientMessage(ByteView bytes) {
    GameServerMessage message;
    // Checked before parsing, which also keeps the cast to int in range.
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

void TcpPeer::Send(GameServerMessage message) {
    if (_line) _line->Send(Socket::WithVarintHeader(ToBytes(message)));
}

void TcpPeer::OnClosed() {
    // Cleared before the receiver runs, so a reply to DISCONNECTED goes nowhere and the destructor
    // doesn't close the line again.
    _line = nullptr;
    _receiver(*this, CreateMessage(MessageType::DISCONNECTED));
}

}  // namespace Vantrell::StandIn
