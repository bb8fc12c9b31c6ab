/*
 * Carries messages over a channel that may lose, repeat or reorder datagrams. SendMessage numbers
 * and encodes a message, cuts it if it is large, and keeps a copy in _pendingAck when it has to be
 * acknowledged; until an acknowledgement flags that copy, ResendMessagesTimedOutInQueue writes it
 * again. Incoming datagrams go through OnReceiveDatagram to OnReceiveMessage, which joins segments
 * and then applies the rule of the message's kind. Sent and received numbers are counted apart,
 * both from 0. Setup has to come first, since sending and delivering go through _channel, which is
 * null until then.
 */
#include "net/reliable/reliable_udp_manager.h"

#include <array>

#include "foundation/time/clock.h"

namespace Vantrell::Reliable {

namespace {

bool MessageRequiresAck(const IUdpMessage& message) {
    return message.GetSequenceType() == UdpSequenceType::StrictlyOrderedSequenceNumber;
}

// Adding to _earlyBytes and taking from it both use this measure, or the total would drift. The
// flat part makes even empty messages count towards the limit.
size_t MemoryOf(const Bytes& early) {
    constexpr size_t bookkeeping = 100;
    return bookkeeping + early.size();
}

}  // namespace

ReliableUdpManager::ReliableUdpManager(size_t maxKeptBytes)
    : _maxEarlyBytes(maxKeptBytes), _segmentsReceived(maxKeptBytes) {}

// The arguments live in a temporary array, so an override of OnTrace must not keep the span after
// it returns.
void ReliableUdpManager::Trace(std::string_view format, const auto&... values) {
    OnTrace(format, std::array<FormatArgument, sizeof...(values)>{FormatArgument(values)...});
}

// Counting up before returning makes 1 the first number, which leaves 0 to mean none. The two
// numbered kinds count separately, so a gap in one can't hold up the other.
int64_t ReliableUdpManager::CreateMyNextSequenceNumber(UdpSequenceType sequenceType) {
    switch (sequenceType) {
        case UdpSequenceType::StrictlyOrderedSequenceNumber:
            return ++_localSequenceNumbers.LatestStrictlyOrderedSequenceNumberApplied;
        case UdpSequenceType::OnlyCareAboutLatest:
            return ++_localSequenceNumbers.LatestUpdateSequenceNumberApplied;
        default:
            return 0;
    }
}

void ReliableUdpManager::AddPendingMessageIfRequiresAck(UdpMessagePtr messageToBeAcked) {
    // The bytes are encoded here and repeated as they are, so the number has to be set before the
    // call. The entry is a single datagram, whatever its size.
    if (MessageRequiresAck(*messageToBeAcked)) AddPending(messageToBeAcked, {messageToBeAcked->ToByteArray()});
}

void ReliableUdpManager::AddPending(UdpMessagePtr message, std::vector<Bytes> datagrams) {
    _pendingAck.push_back({std::move(message), std::move(datagrams), Current<Clock>().Steady()});
}

void ReliableUdpManager::SendMessage(UdpMessagePtr message) {
    if (const int64_t number = CreateMyNextSequenceNumber(message->GetSequenceType())) {
        message->SetSequenceNumber(number);
    }

    std::vector<Bytes> datagrams;
    Bytes whole = message->ToByteArray();
    if (whole.size() <= MaxDatagramByteSize) {
        datagrams.push_back(std::move(whole));
    } else {
        // A whole multiple of the size ends in an empty segment.
        Segment segment{++_segmentIdGenerator, 0, static_cast<int>(whole.size() / MaxDatagramByteSize + 1), {}};
        Trace("We need to segment message {0} seqnr {1} segmentid {2} bytes {3}", message->GetMessageDescription(),
              message->GetSequenceNumber(), segment.Id, whole.size());
        // With 1000 bytes TotalCount is 1000 / 475 + 1 = 3, and the slices are 475, 475 and 50
        // bytes long.
        for (ByteView rest = whole; segment.Index < segment.TotalCount; ++segment.Index) {
            segment.Slice = rest.first(std::min(rest.size(), MaxDatagramByteSize));
            rest = rest.subspan(segment.Slice.size());
            datagrams.push_back(message->ToSegmentDatagram(segment));
        }
    }

    // Worked out before the move below, which leaves message null. The list gets its own copy of
    // the datagrams, as they are still to be written here.
    const bool isResent = MessageRequiresAck(*message);
    if (isResent) AddPending(std::move(message), datagrams);
    // One lost segment loses the whole message, and without an acknowledgement nobody would notice.
    constexpr int copiesOfSegments = 3;
    for (int copies = datagrams.size() > 1 && !isResent ? copiesOfSegments : 1; copies > 0; --copies) {
        for (const Bytes& datagram : datagrams) _channel->SendData(datagram);
    }
}

// Acknowledged entries go at the start of the chosen scan, before it iterates over the list. Until
// then they stay, and CountPendingMessages counts them.
void ReliableUdpManager::BeginScan(Scan scan) {
    if (scan != RemovesFlaggedIn()) return;
    std::erase_if(_pendingAck, [](const PendingMessage& entry) { return entry.FlagForRemoval; });
}

void ReliableUdpManager::ResendMessagesTimedOutInQueue() {
    BeginScan(Scan::Resend);
    const TimeSpan now = Current<Clock>().Steady();
    for (auto entry = _pendingAck.rbegin(); entry != _pendingAck.rend(); ++entry) {
        // With a ping of 50 an entry waits 4 * 50 = 200 ms after its last copy; without a ping it
        // waits 500 ms.
        if (entry->FlagForRemoval || now - entry->LastSent < TimeSpan::FromMilliseconds(GetResendTimeout())) continue;
        entry->LastSent = now;
        for (const Bytes& datagram : entry->Datagrams) _channel->SendData(datagram);
    }
}

void ReliableUdpManager::OnReceiveDatagram(ByteView datagram, TimeSpan receivedAt) {
    UdpMessagePtr message = Deserialize(datagram);
    message->SetReceivedAt(receivedAt);
    OnReceiveMessage(std::move(message));
}

void ReliableUdpManager::OnReceiveMessage(UdpMessagePtr message) {
    // The kind is the segment's, the number the whole message's.
    const UdpSequenceType kind = message->GetSequenceType();
    // Null while segments are outstanding. A late copy of a segment can yield the whole message
    // again, which for an ordered one means another acknowledgement, in case the first was lost.
    if (message->GetSegment().Id != 0) message = OnReceivedSegmentedMessage(*message);
    if (!message) return;

    switch (kind) {
        case UdpSequenceType::NoAck:
            return _channel->ReceiveMessage(*message);
        case UdpSequenceType::Ack:
            return RemovePendingAckMessages(message->GetAckSequenceNumber());
        case UdpSequenceType::OnlyCareAboutLatest:
            return CheckOnlyCareAboutLatestSequenceNumber(*message);
        case UdpSequenceType::StrictlyOrderedSequenceNumber:
            return CheckStrictlyOrderedSequenceNumber(*message);
    }
}

// The whole message, once this segment completes it.
UdpMessagePtr ReliableUdpManager::OnReceivedSegmentedMessage(const IUdpMessage& message) {
    const Segment segment = message.GetSegment();
    if (!_segmentsReceived.Add(segment)) Trace("Got duplicate udp segment index {0}", segment.Index);
    Trace("Received segmented message, type {0} seqNr {1} segId {2} segIndex {3}. Total rec {4}/{5}",
          message.GetMessageDescription(), message.GetSequenceNumber(), segment.Id, segment.Index,
          _segmentsReceived.SegmentsReceivedForId(segment.Id), _segmentsReceived.SegmentsRequiredForId(segment.Id));
    if (!_segmentsReceived.HasReceivedAllSegments(segment.Id)) {
        Trace("Cannot reconstruct segmented msg yet {0}", segment.Id);
        return nullptr;
    }
    Trace("Reconstruct segmented msg {0}", segment.Id);
    UdpMessagePtr whole = Deserialize(_segmentsReceived.Reconstruct(segment.Id));
    whole->SetReceivedAt(message.GetReceivedAt());
    return whole;
}

void ReliableUdpManager::RemovePendingAckMessages(int64_t sequenceNumberAcked) {
    BeginScan(Scan::Acknowledgement);

    // Those who hear of it may send or close, and so change the list.
    std::vector<UdpMessagePtr> acked;
    for (PendingMessage& entry : _pendingAck) {
        // A flagged entry was acknowledged before, so a repeated acknowledgement isn't reported
        // twice.
        if (entry.FlagForRemoval || entry.Message->GetSequenceNumber() != sequenceNumberAcked) continue;
        entry.FlagForRemoval = true;
        acked.push_back(entry.Message);
    }
    for (const UdpMessagePtr& message : acked) {
        // An acknowledged syn brings on the syn-ack, and only the acknowledgement of that one sets
        // the flag that HasTwoWayCommunication reports.
        if (message->IsSynMessage() && !_twoWayCommunication) {
            _channel->SendMessageAndAddToPendingQueue(ConstructSynAckMessage());
        }
        if (message->IsSynAckMessage()) _twoWayCommunication = true;
        _channel->GotAckedMessage(*message);
    }
}

void ReliableUdpManager::CheckOnlyCareAboutLatestSequenceNumber(const IUdpMessage& message) {
    int64_t& newest = _remoteSequenceNumbers.LatestUpdateSequenceNumberApplied;
    // Equal counts as old, which drops the message when extra copies of its segments complete it
    // again. After 5, a late 4 is dropped for good.
    if (message.GetSequenceNumber() <= newest) return;
    newest = message.GetSequenceNumber();
    _channel->ReceiveMessage(message);
}

void ReliableUdpManager::CheckStrictlyOrderedSequenceNumber(const IUdpMessage& message) {
    int64_t& last = _remoteSequenceNumbers.LatestStrictlyOrderedSequenceNumberApplied;
    const int64_t number = message.GetSequenceNumber();
    const bool alreadyReceived = number <= last || _strictlyOrderedMessageQueue.contains(number);
    // With last at 4, a 6 is early and is queued; 5 is then delivered and brings 6 after it;
    // another 5 is only acknowledged again. The next number in line is taken even when the queue
    // is full, since it lets the queue drain.
    const bool early = !alreadyReceived && number != last + 1;
    // Without an acknowledgement the peer will send it again, when there may be room.
    if (early && _earlyBytes > _maxEarlyBytes) return;

    _channel->SendData(ConstructAckMessage(number)->ToByteArray());
    if (alreadyReceived) {
        Trace(" I: \t{0}\t{1}\tAlready Acked\t{2}", number, last, message.GetMessageDescription());
    } else if (early) {
        Trace("The strict seq nr queue does not contain {0} adding to list", number);
        EarlyMessage& entry = _strictlyOrderedMessageQueue[number] = {message.ToByteArray(), message.GetReceivedAt()};
        _earlyBytes += MemoryOf(entry.Encoded);
        Trace(" I: \t{0}\t{1}\tQueued\t{2}", number, last, message.GetMessageDescription());
    } else {
        // Moved on before the delivery, so the number already counts as received while
        // ReceiveMessage runs.
        last = number;
        _channel->ReceiveMessage(message);
        Trace(" I: \t{0}\t{1}\tApplied\t{2}", number, last, message.GetMessageDescription());
        FastForwardStrictlyQueue();
    }
}

void ReliableUdpManager::FastForwardStrictlyQueue() {
    int64_t& last = _remoteSequenceNumbers.LatestStrictlyOrderedSequenceNumberApplied;
    // The handle is empty at the first gap, which ends the loop. Looking up afresh each time also
    // copes with a ReceiveMessage that leads to Close and so empties the queue.
    while (const auto next = _strictlyOrderedMessageQueue.extract(last + 1)) {
        last = next.key();
        _earlyBytes -= MemoryOf(next.mapped().Encoded);
        Trace("Found next message in queue, applying it! {0}", last);
        const UdpMessagePtr message = Deserialize(next.mapped().Encoded);
        message->SetReceivedAt(next.mapped().ReceivedAt);
        _channel->ReceiveMessage(*message);
    }
}

void ReliableUdpManager::Close() {
    Trace("Cleanup UDP reliable manager");
    _strictlyOrderedMessageQueue.clear();
    _earlyBytes = 0;
    _pendingAck.clear();
}

}  // namespace Vantrell::Reliable
