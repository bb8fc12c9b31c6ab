// What the reliable layer needs to know of a message. The layer adds no header of its own: numbers, acknowledgements
// and segments are fields of the messages that it carries.
#pragma once

#include "net/sockets/sockets.h"

namespace Vantrell::Reliable {

using Socket::Bytes;
using Socket::ByteView;

enum class UdpSequenceType {
    NoAck,                          // sent once, every copy delivered
    Ack,                            // the layer's own, never delivered
    OnlyCareAboutLatest,            // numbered, sent once, delivered if it is the newest
    StrictlyOrderedSequenceNumber,  // numbered, sent until acknowledged, delivered once and in order
};

struct Segment {
    int Id = 0;  // of the whole message; 0: this is no segment
    int Index = 0;
    int TotalCount = 0;
    ByteView Slice;
};

class IUdpMessage {
public:
    virtual ~IUdpMessage() = default;

    virtual UdpSequenceType GetSequenceType() const = 0;
    virtual int64_t GetSequenceNumber() const = 0;
    virtual void SetSequenceNumber(int64_t sequenceNumber) = 0;
    virtual int64_t GetAckSequenceNumber() const = 0;  // throws when an acknowledgement names no number

    // The two steps of the handshake.
    virtual bool IsSynMessage() const = 0;
    virtual bool IsSynAckMessage() const = 0;

    virtual Segment GetSegment() const = 0;
    // The datagram that carries a segment of this message, with its type and number.
    virtual Bytes ToSegmentDatagram(const Segment& segment) const = 0;
    virtual Bytes ToByteArray() const = 0;
    virtual std::string GetMessageDescription() const = 0;

    TimeSpan GetReceivedAt() const { return _receivedAt; }
    void SetReceivedAt(TimeSpan receivedAt) { _receivedAt = receivedAt; }

private:
    TimeSpan _receivedAt;
};

using UdpMessagePtr = std::shared_ptr<IUdpMessage>;

// How the layer reaches the wire and the application.
class IUdpChannel {
public:
    virtual ~IUdpChannel() = default;

    virtual void SendData(ByteView datagram) = 0;
    virtual void ReceiveMessage(const IUdpMessage& message) = 0;
    virtual void GotAckedMessage(const IUdpMessage&) {}
    virtual void SendMessageAndAddToPendingQueue(UdpMessagePtr message) = 0;
};

}  // namespace Vantrell::Reliable
