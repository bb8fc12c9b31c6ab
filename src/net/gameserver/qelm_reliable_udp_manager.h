// The reliable layer with the race server's messages. Client and server use the same.
#pragma once

#include "net/gameserver/messages.h"
#include "net/reliable/reliable_udp_manager.h"

namespace Vantrell::Qelm::Network {

// Fits one GameServerMessage, kept by value, to the interface that the generic reliable layer
// works with. Kind, number and place in the handshake are read from the message itself, so there
// is no second state to keep in step.
class QelmUdpMessage : public Reliable::IUdpMessage {
public:
    explicit QelmUdpMessage(GameServerMessage message) : _msg(std::move(message)) {}

    // Of what a QelmReliableUdpManager hands to its channel.
    static const GameServerMessage& Unwrap(const IUdpMessage& message) {
        // Throws std::bad_cast for another kind of IUdpMessage. The reference points into the
        // wrapper and must not be used after it is gone.
        return dynamic_cast<const QelmUdpMessage&>(message)._msg;
    }

    Reliable::UdpSequenceType GetSequenceType() const override { return Network::GetSequenceType(_msg.type()); }
    int64_t GetSequenceNumber() const override { return _msg.sequencenumber(); }
    // The layer counts in 64 bits and the cast keeps 32, so a number has to stay within
    // 2,147,483,647 to come back unchanged from GetSequenceNumber.
    void SetSequenceNumber(int64_t number) override { _msg.set_sequencenumber(static_cast<int32_t>(number)); }
    int64_t GetAckSequenceNumber() const override;

    bool IsSynMessage() const override { return _msg.type() == MessageType::P2P_CONNECT; }
    bool IsSynAckMessage() const override { return _msg.type() == MessageType::P2P_CONNECTED_TO_SERVER; }

    Reliable::Segment GetSegment() const override;
    Bytes ToSegmentDatagram(const Reliable::Segment& segment) const override;
    Bytes ToByteArray() const override { return ToBytes(_msg); }
    std::string GetMessageDescription() const override { return GetTypeName(_msg.type()); }

private:
    GameServerMessage _msg;
};

inline Reliable::UdpMessagePtr Wrap(GameServerMessage message) {
    return std::make_shared<QelmUdpMessage>(std::move(message));
}

class QelmReliableUdpManager : public Reliable::ReliableUdpManager {
public:
    using ReliableUdpManager::ReliableUdpManager;

    Reliable::UdpMessagePtr ConstructSynMessage() override;

private:
    // Private here, so outside callers reach it only through the base class. What it returns is
    // always a QelmUdpMessage, which is what Unwrap relies on.
    Reliable::UdpMessagePtr Deserialize(ByteView datagram) override { return Wrap(ParseMessage(datagram)); }
    Reliable::UdpMessagePtr ConstructAckMessage(int64_t sequenceNumber) override;
    Reliable::UdpMessagePtr ConstructSynAckMessage() override;
};

}  // namespace Vantrell::Qelm::Network
