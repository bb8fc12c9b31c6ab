/*
 * Fits the race server's protobuf envelope to the reliable UDP layer. It reads the acknowledged
 * number and the segment fields from a message, packs single segments into datagrams, and builds
 * the handshake and acknowledgement messages, which go through Wrap.
 */
#include "net/gameserver/qelm_reliable_udp_manager.h"

#include <stdexcept>

namespace Vantrell::Qelm::Network {

int64_t QelmUdpMessage::GetAckSequenceNumber() const {
    // Protobuf would answer for a missing submessage with default values, which would pass for a
    // real number.
    if (!_msg.has_ackmessage()) throw std::invalid_argument("An acknowledgement names no message");
    return _msg.ackmessage().sequencenumberack();
}

Reliable::Segment QelmUdpMessage::GetSegment() const {
    // ViewOf points into the bytes of _msg without copying them, so _msg must outlive their use.
    return {_msg.segmentationid(), _msg.segmentationindex(), _msg.segmentationtotalcount(),
            ViewOf(_msg.segmentationbytes())};
}

Bytes QelmUdpMessage::ToSegmentDatagram(const Reliable::Segment& segment) const {
    GameServerMessage message = CreateMessage(_msg.type());
    // Each segment repeats the type and sequence number of the whole message; only the
    // segmentation fields differ.
    message.set_sequencenumber(_msg.sequencenumber());
    message.set_segmentationid(segment.Id);
    message.set_segmentationindex(segment.Index);
    message.set_segmentationtotalcount(segment.TotalCount);
    message.set_segmentationbytes(segment.Slice.data(), segment.Slice.size());
    return ToBytes(message);
}

Reliable::UdpMessagePtr QelmReliableUdpManager::ConstructSynMessage() {
    GameServerMessage message = CreateMessage(MessageType::P2P_CONNECT);
    message.mutable_p2pconnectmessage();  // empty, but there
    return Wrap(std::move(message));
}

Reliable::UdpMessagePtr QelmReliableUdpManager::ConstructAckMessage(int64_t sequenceNumber) {
    GameServerMessage message = CreateMessage(MessageType::ACK);
    message.mutable_ackmessage()->set_sequencenumberack(static_cast<int32_t>(sequenceNumber));
    return Wrap(std::move(message));
}

Reliable::UdpMessagePtr QelmReliableUdpManager::ConstructSynAckMessage() {
    return Wrap(CreateMessage(MessageType::P2P_CONNECTED_TO_SERVER));
}

}  // namespace Vantrell::Qelm::Network
