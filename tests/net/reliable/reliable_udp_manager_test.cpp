/*
 * Exercises the layer that makes UDP reliable: acknowledging, ordering, resending, segmenting and
 * its limits on memory. Most tests wire the layer to an End, which stands in for the socket:
 * datagrams written by the layer pile up in written, and a test passes them, or ones it built
 * itself, to Receive. Time moves only through a TestClock, and resending happens when a test asks
 * for it. The last tests use the general base layer in place of the Qelm one, and then a whole
 * client against a ScriptedServer.
 */
#include <gmock/gmock.h>
#include <random>

#include "net/gameserver/qelm_reliable_udp_manager.h"
#include "net/gameserver/scripted_server.h"
#include "net/reliable/general_udp_client.h"
#include "support/log_capture.h"

namespace Vantrell::Qelm::Network {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using enum GameServer::MessageType;

GameServerMessage Numbered(int number, MessageType type = LOBBY_STATE, size_t padding = 0) {
    GameServerMessage message = CreateMessage(type);
    message.set_sequencenumber(number);
    // Padding makes a message as large as a test needs; the encoded message is a few bytes longer.
    message.set_statedata(std::string(padding, 'x'));
    return message;
}

GameServerMessage SegmentOf(int id, int index, int count, size_t size = 0) {
    GameServerMessage message = CreateMessage(SERVER_STATE);
    message.set_segmentationid(id);
    message.set_segmentationindex(index);
    message.set_segmentationtotalcount(count);
    // The bytes of one segment hold a complete encoded message, so this segment can be completed
    // by others that are empty. Size 0 leaves the field unset, for tests that look at the header
    // alone.
    if (size > 0) message.set_segmentationbytes(Numbered(0, SERVER_STATE, size).SerializeAsString());
    return message;
}

GameServerMessage AckOf(int number) {
    GameServerMessage message = CreateMessage(ACK);
    message.mutable_ackmessage()->set_sequencenumberack(number);
    return message;
}

// One end of a connection, with all that its layer has written and delivered.
template <class Layer = QelmReliableUdpManager>
struct End : Reliable::IUdpChannel {
    // Hands itself to the layer as its channel, so an End must not be copied or moved afterwards.
    explicit End(auto... limit) : layer(limit...) { layer.Setup(*this); }

    void SendData(ByteView datagram) override { written.emplace_back(datagram.begin(), datagram.end()); }
    void ReceiveMessage(const Reliable::IUdpMessage& message) override {
        delivered.push_back(message.GetSequenceNumber());
        receivedAt.push_back(message.GetReceivedAt().Ticks());
        last = QelmUdpMessage::Unwrap(message);
    }
    void SendMessageAndAddToPendingQueue(Reliable::UdpMessagePtr message) override { layer.SendMessage(message); }

    // The arrival time is the count of datagrams so far, which lets receivedAt tell which datagram
    // brought a message.
    void Receive(ByteView datagram) { layer.OnReceiveDatagram(datagram, TimeSpan::FromTicks(++arrivals)); }
    void Receive(const GameServerMessage& message) { Receive(ToBytes(message)); }

    Layer layer;
    std::vector<Bytes> written;
    std::vector<int64_t> delivered, receivedAt;
    GameServerMessage last;
    int arrivals = 0;
};

TEST(ReliableUdp, AcknowledgesEveryCopyAndDeliversEachOnceInOrder) {
    End end;
    // 3 comes as the third datagram but has to wait for 2, which comes sixth; hence the order 1,
    // 2, 3 with the arrivals 2, 6, 3. A held message keeps the time of its own arrival. Copies, 0
    // and -4 are acknowledged too, though they deliver nothing.
    for (const int number : {0, 1, 3, 3, 1, 2, -4}) {
        end.Receive(Numbered(number));
        EXPECT_EQ(end.written.back(), ToBytes(AckOf(number)));
    }
    EXPECT_EQ(end.written[0], (Bytes{0x08, 0x0B, 0x62, 0x00}));
    EXPECT_THAT(end.delivered, ElementsAre(1, 2, 3));
    EXPECT_THAT(end.receivedAt, ElementsAre(2, 6, 3));

    // Pings carry no number, so both copies are delivered and neither is acknowledged. An ACK for
    // a number that isn't pending does nothing.
    for (const auto& message : {Numbered(0, PING_CLIENT), Numbered(0, PING_CLIENT), AckOf(9)}) end.Receive(message);
    EXPECT_THAT(end.delivered, ElementsAre(1, 2, 3, 0, 0));
    EXPECT_EQ(end.written.size(), 7u);
}

TEST(ReliableUdp, ResendsTheNewestFirstWhateverItsSize) {
    TestClock clock;
    End end;
    for (const auto& message : {Numbered(1), Numbered(2), Numbered(3, HEARTBEAT, 9000), Numbered(0, PING_SERVER)}) {
        end.layer.AddPendingMessageIfRequiresAck(Wrap(message));
    }
    end.Receive(AckOf(2));
    // At 499 ms nothing is due, at 500 ms messages 3 and 1 go out again, and at 999 ms their new
    // wait isn't over. Message 2 is acknowledged and stays silent, and the ping was never pending.
    // The 9000 bytes go out as one datagram, for resending doesn't segment.
    for (const int step : {499, 1, 499}) {
        clock.Advance(TimeSpan::FromMilliseconds(step));
        end.layer.ResendMessagesTimedOutInQueue();
    }
    EXPECT_THAT(end.written, ElementsAre(ToBytes(Numbered(3, HEARTBEAT, 9000)), ToBytes(Numbered(1))));
    // An acknowledged message isn't resent but still counts as pending; the next ACK clears it
    // away, so 3 becomes 2.
    EXPECT_EQ(end.layer.CountPendingMessages(), 3u);
    end.Receive(AckOf(2));
    EXPECT_EQ(end.layer.CountPendingMessages(), 2u);
}

TEST(ReliableUdp, TheHandshakeTakesTwoAcknowledgements) {
    End end;
    end.layer.SendMessage(end.layer.ConstructSynMessage());
    // The first ACK marks the SYN as acknowledged and the second copy makes the layer act on it.
    // Even so the P2P_CONNECTED_TO_SERVER goes out once, with the next number, 2, and must be
    // acknowledged itself before communication counts as two-way.
    for (int copy = 0; copy < 2; ++copy) end.Receive(AckOf(1));
    EXPECT_THAT(end.written, ElementsAre(testing::_, ToBytes(Numbered(2, P2P_CONNECTED_TO_SERVER))));
    EXPECT_FALSE(end.layer.HasTwoWayCommunication());
    end.Receive(AckOf(2));
    EXPECT_TRUE(end.layer.HasTwoWayCommunication());
}

TEST(ReliableUdp, LargeMessagesTravelInSegments) {
    End sender, receiver;
    sender.layer.SendMessage(Wrap(Numbered(0, SERVER_STATE, 469)));
    // A padding of 469 gives a datagram of 475 bytes, the largest that still travels whole. One
    // byte more makes two segments, and as this type is unnumbered and can't be resent on request,
    // three copies of both are written at once.
    EXPECT_EQ(std::exchange(sender.written, {}).at(0).size(), 475u);
    sender.layer.SendMessage(Wrap(Numbered(0, SERVER_STATE, 470)));
    EXPECT_EQ(std::exchange(sender.written, {}).size(), 3 * 2u) << "nobody would notice that one is lost";

    // This type gets number 1, which adds two bytes: 942 + 6 + 2 = 950, exactly two times 475, so
    // the third segment is empty. It still has to arrive before the message is complete.
    sender.layer.SendMessage(Wrap(Numbered(0, LOBBY_STATE, 942)));
    ASSERT_EQ(sender.written.size(), 3u);
    EXPECT_THAT(ParseMessage(sender.written[2]).segmentationbytes(), IsEmpty());
    // Segment 1 comes fourth and completes the message, so its arrival time is 4. Repeated
    // segments before that are ignored; the one after it brings a second acknowledgement and no
    // second delivery.
    for (const int index : {2, 0, 0, 1, 0}) receiver.Receive(sender.written[index]);
    EXPECT_THAT(receiver.receivedAt, ElementsAre(4));
    EXPECT_EQ(ToBytes(receiver.last), ToBytes(Numbered(1, LOBBY_STATE, 942)));
    EXPECT_EQ(receiver.written.size(), 2u) << "the whole is acknowledged, and again for the late copy";
}

TEST(ReliableUdp, UnreadableDatagramsHaveNoEffect) {
    End end;
    // Opens group 2 with a count of 2, so that the last datagram below contradicts it with a count
    // of 3.
    end.Receive(SegmentOf(2, 0, 2));
    // Besides unreadable bytes and an ACK without its content, these are counts that are too high
    // or zero and indices outside of 0 to count - 1. The throw must come before anything is
    // stored: group 1 is still usable afterwards.
    for (const Bytes& datagram :
         {Bytes{0xFF}, ToBytes(CreateMessage(ACK)), ToBytes(SegmentOf(1, 0, INT32_MAX)), ToBytes(SegmentOf(1, 0, 4097)),
          ToBytes(SegmentOf(1, 0, 0)), ToBytes(SegmentOf(1, -1, 2)), ToBytes(SegmentOf(1, 2, 2)),
          ToBytes(SegmentOf(2, 2, 3))}) {
        EXPECT_THROW(end.Receive(datagram), std::logic_error);
    }
    end.Receive(SegmentOf(1, 0, 1, 10));
    EXPECT_EQ(end.delivered.size(), 1u);
}

TEST(ReliableUdp, APeerCannotMakeItKeepMoreThanItsLimit) {
    End end(size_t{10'000});
    // Number 1 is missing, so what arrives has to be held. Ten messages of some 900 bytes fit into
    // 10,000; the others are dropped without an ACK, and a real peer would send them again.
    for (int number = 2; number < 100; ++number) end.Receive(Numbered(number, LOBBY_STATE, 900));
    EXPECT_EQ(end.written.size(), 10u) << "what isn't kept isn't acknowledged";
    // Number 1 releases the ten that were held, 2 to 11; from 12 on each message comes in turn and
    // needs no storage.
    for (int number = 1; number < 100; ++number) end.Receive(Numbered(number));
    EXPECT_EQ(end.delivered.size(), 99u);

    // Unfinished groups are under the limit as well, and the oldest make room for the newest:
    // group 1 is gone when its second half comes, while group 100 can still be completed.
    for (int id = 1; id <= 100; ++id) end.Receive(SegmentOf(id, 0, 2, 900));
    end.Receive(SegmentOf(1, 1, 2));
    EXPECT_EQ(end.delivered.size(), 99u);
    end.Receive(SegmentOf(100, 1, 2));
    EXPECT_EQ(end.delivered.size(), 100u);
}

TEST(ReliableUdp, EverythingArrivesInOrderThroughLossAndDisorder) {
    TestClock clock;
    // A fixed seed gives the same losses in each run.
    std::mt19937 random(1);
    End sender, receiver;
    const auto carry = [&](End<>& from, End<>& to) {
        auto datagrams = std::exchange(from.written, {});
        std::shuffle(datagrams.begin(), datagrams.end(), random);
        for (const Bytes& datagram : datagrams) {
            // A datagram arrives zero, one or two times, so about a third are lost, ACKs included.
            for (int copies = random() % 3; copies > 0; --copies) to.Receive(datagram);
        }
    };
    // The paddings run from 7 to 1400 bytes, so whole and segmented messages are mixed.
    for (int number = 1; number <= 200; ++number) sender.layer.SendMessage(Wrap(Numbered(0, HEARTBEAT, number * 7)));
    for (int round = 0; round < 30; ++round) {
        carry(sender, receiver);
        carry(receiver, sender);
        // 500 ms is the wait before a resend, so whatever is unacknowledged goes out again in each
        // round.
        clock.Advance(TimeSpan::FromMilliseconds(500));
        sender.layer.ResendMessagesTimedOutInQueue();
    }
    ASSERT_EQ(receiver.delivered.size(), 200u);
    EXPECT_TRUE(std::is_sorted(receiver.delivered.begin(), receiver.delivered.end()));
    EXPECT_THAT(sender.written, IsEmpty());
}

// The general manager with the least that it needs to build and read messages; it keeps the lines
// that it is told to print.
struct TellingLayer : vrudp::ReliableUdpManager {
    Reliable::UdpMessagePtr ConstructSynMessage() override { return Wrap(CreateMessage(P2P_CONNECT)); }
    Reliable::UdpMessagePtr ConstructSynAckMessage() override { return Wrap(CreateMessage(P2P_CONNECTED_TO_SERVER)); }
    Reliable::UdpMessagePtr ConstructAckMessage(int64_t number) override { return Wrap(AckOf(number)); }
    Reliable::UdpMessagePtr Deserialize(ByteView datagram) override { return Wrap(ParseMessage(datagram)); }
    void PrintMessage(const std::string& line, vrudp::LogLevel) override { lines.push_back(line); }
    std::vector<std::string> lines;
};

TEST(GeneralUdp, TheLayerTellsItsStepsAndCleansUpWhenItResends) {
    End<TellingLayer> end;
    end.layer.SendMessage(Wrap(Numbered(0)));
    // 2 comes before 1 and is queued, 1 is applied and pulls 2 out of the queue, and the last 1 is
    // a copy. The second number of a line is the last one applied: 0, 1, then 2.
    for (const auto& message : {AckOf(1), AckOf(1), Numbered(2), Numbered(1), Numbered(1)}) end.Receive(message);
    EXPECT_THAT(end.layer.lines,
                ElementsAre("The strict seq nr queue does not contain 2 adding to list",
                            " I: \t2\t0\tQueued\tLOBBY_STATE", " I: \t1\t1\tApplied\tLOBBY_STATE",
                            "Found next message in queue, applying it! 2", " I: \t1\t2\tAlready Acked\tLOBBY_STATE"));
    // Unlike in the Qelm layer, a second ACK doesn't clear the message away here; the next resend
    // does.
    EXPECT_EQ(end.layer.CountPendingMessages(), 1u);
    end.layer.ResendMessagesTimedOutInQueue();
    EXPECT_EQ(end.layer.CountPendingMessages(), 0u);
}

TEST(GeneralUdp, TheClientLagsAndSaysWhyItGivesUp) {
    TestClock clock;
    LogCapture log;
    Socket::MemorySockets network(clock);
    ScriptedServer server;
    server.OpenUdp();
    const auto client = UDP::LaggingUdpClient::CreateReliableUdpClient(network.Here, GameServerUdpPort,
                                                                       std::make_unique<TellingLayer>(),
                                                                       Core::Log::Loggers::System, {0.1f, 0.02f, 0});
    client->Connect({});
    const struct {
        int milliseconds;
        bool connected;
    } steps[] = {{399, false}, {26, true}, {15'500, false}};
    // The looks come at 399, 425 and 15,925 ms. Lag delays the handshake beyond the first, and by
    // the third the server, which merely acknowledges, has been silent long enough for the read
    // timeout.
    for (const auto& [milliseconds, connected] : steps) {
        network.RunFor(TimeSpan::FromMilliseconds(milliseconds));
        client->Update();
        EXPECT_EQ(client->IsConnected(), connected) << milliseconds;
    }
    EXPECT_THAT(log.Lines(), ElementsAre(testing::HasSubstr("UDP Disconnected, Read timeout")));
}

}  // namespace
}  // namespace Vantrell::Qelm::Network
