// Reliability on top of datagrams: numbers, acknowledgements, resends, delivery in order, segments, and a handshake in
// two steps that proves both directions. A derived class says what its messages look like.
// It has no socket, thread or lock; its owner calls it from one thread at a time.
#pragma once

#include <map>
#include <optional>

#include "foundation/format.h"
#include "net/reliable/segment_store.h"
#include "net/reliable/udp_message.h"

namespace Vantrell::Reliable {

struct SequenceNumbers {
    int64_t LatestUpdateSequenceNumberApplied = 0;
    int64_t LatestStrictlyOrderedSequenceNumberApplied = 0;
};

struct PendingMessage {
    UdpMessagePtr Message;
    std::vector<Bytes> Datagrams;  // as they were first sent
    TimeSpan LastSent;             // on the steady clock
    bool FlagForRemoval = false;
};

class ReliableUdpManager {
public:
    static constexpr int DefaultResendTimeout = 500;  // ms
    static constexpr size_t MaxDatagramByteSize = 475;

    // What a peer can make the layer keep in early messages, and again in segments.
    static constexpr size_t DefaultMaxKeptBytes = 8 << 20;

    explicit ReliableUdpManager(size_t maxKeptBytes = DefaultMaxKeptBytes);
    virtual ~ReliableUdpManager() = default;

    void Setup(IUdpChannel& channel) { _channel = &channel; }
    virtual UdpMessagePtr ConstructSynMessage() = 0;
    bool HasTwoWayCommunication() const { return _twoWayCommunication; }

    // For an owner that writes the first copy itself. Kinds without numbers get 0.
    int64_t CreateMyNextSequenceNumber(UdpSequenceType sequenceType);
    void AddPendingMessageIfRequiresAck(UdpMessagePtr messageToBeAcked);
    // Numbers and writes a message, in segments if it is large.
    void SendMessage(UdpMessagePtr message);

    // Throws for a datagram that can't be read, which then has had no effect.
    void OnReceiveDatagram(ByteView datagram, TimeSpan receivedAt);
    void OnReceiveMessage(UdpMessagePtr message);

    // Without a limit: it is the owner who gives up on a peer.
    void ResendMessagesTimedOutInQueue();
    void SetPing(int ping) { _ping = ping; }
    int GetResendTimeout() const { return _ping ? 4 * *_ping : DefaultResendTimeout; }
    size_t CountPendingMessages() const { return _pendingAck.size(); }

    void Close();

protected:
    virtual UdpMessagePtr Deserialize(ByteView datagram) = 0;  // throws
    virtual UdpMessagePtr ConstructAckMessage(int64_t sequenceNumber) = 0;
    virtual UdpMessagePtr ConstructSynAckMessage() = 0;

    // An acknowledged entry is only flagged; a derived class says before which scan it goes.
    enum class Scan { Acknowledgement, Resend };
    virtual Scan RemovesFlaggedIn() const { return Scan::Acknowledgement; }

    // Every step of receiving, for a derived class that follows them. Until then no text is built.
    virtual void OnTrace(std::string_view /*format*/, std::span<const FormatArgument> /*arguments*/) {}

private:
    struct EarlyMessage {
        Bytes Encoded;  // far smaller than the object
        TimeSpan ReceivedAt;
    };

    void AddPending(UdpMessagePtr message, std::vector<Bytes> datagrams);
    void BeginScan(Scan scan);
    void RemovePendingAckMessages(int64_t sequenceNumberAcked);
    UdpMessagePtr OnReceivedSegmentedMessage(const IUdpMessage& message);
    void CheckOnlyCareAboutLatestSequenceNumber(const IUdpMessage& message);
    void CheckStrictlyOrderedSequenceNumber(const IUdpMessage& message);
    void FastForwardStrictlyQueue();
    void Trace(std::string_view format, const auto&... values);

    IUdpChannel* _channel = nullptr;
    SequenceNumbers _localSequenceNumbers;   // last handed out
    SequenceNumbers _remoteSequenceNumbers;  // last delivered
    std::vector<PendingMessage> _pendingAck;
    std::map<int64_t, EarlyMessage> _strictlyOrderedMessageQueue;
    size_t _earlyBytes = 0;
    size_t _maxEarlyBytes;
    SegmentStore _segmentsReceived;
    int _segmentIdGenerator = 0;
    std::optional<int> _ping;
    bool _twoWayCommunication = false;
};

}  // namespace Vantrell::Reliable
