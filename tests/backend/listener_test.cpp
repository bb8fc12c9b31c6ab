/*
 * Checks how a Listener shares its time among connections, how much unread input it keeps and whom
 * it closes. The fixture runs on a network in memory and a test clock that the request handler
 * itself moves, so a limit on time becomes an exact number of requests. A turn first delivers what
 * was sent and then updates the listener. The last test uses real sockets of the machine instead,
 * with a client that doesn't read at first.
 */
#include "standin/common/listener.h"

#include <gmock/gmock.h>

#include "backend/wire_player.h"
#include "support/log_capture.h"
#include "support/memory_sockets.h"

namespace Vantrell::Game::Backend {

namespace {

using StandIn::Connection;
using StandIn::Listener;
using testing::ElementsAre;

// Each request takes a millisecond.
class APort : public testing::Test {
protected:
    WireLine& Connect() { return lines.emplace_back(listener.Port(), turn); }
    void Greet(WireLine& line) {
        line.SendFrame("who");
        turn();
    }
    int ServedOf(const std::string& content) { return served[content]; }

    TestClock clock;
    LogCapture log;
    Socket::MemorySockets network{clock};
    std::map<std::string, int> served;
    Listener listener{{network.Here, 0},
                      Listener::Frames(Socket::ReadBigEndianHeader, 1000, [this](Connection& from, auto frame) {
                          const std::string content = Socket::Serialize::ParseString(frame);
                          // Gives the connection a player, which is what later tells it from a
                          // silent one when room is needed.
                          if (content == "who") from.PlayerId = "somebody";
                          ++served[content];
                          clock.Advance(TimeSpan::FromMilliseconds(1));
                      })};
    const Pump turn = [this] {
        network.RunFor({});
        listener.Update();
    };
    // A list, because Connect hands out references that must stay valid while more lines are
    // added.
    std::list<WireLine> lines;
};

TEST_F(APort, GivesEachConnectionItsShareAndAllTogetherNoMoreThanThePorts) {
    WireLine& other = Connect();
    for (int i = 0; i < 30; ++i) Connect();
    for (WireLine& flood : lines) {
        for (int i = 0; i < 100 && &flood != &other; ++i) flood.SendFrame("flood");
    }
    other.SendFrame("other");
    // Delivers without an Update: the listener already serves frames as they arrive, until the
    // turn's six milliseconds are used up.
    network.RunFor({});
    EXPECT_EQ(ServedOf("flood"), 6) << "four of the first and two of the second";
    EXPECT_TRUE(listener.HasWaitingRequests());
    listener.Update();
    EXPECT_EQ(ServedOf("other"), 1) << "who has asked for nothing else comes first";
    // Five more updates after the one above. With six requests in each of these six and the six
    // served on arrival, that makes 42. The remaining 2959 need 494 turns, so the 500 below are
    // enough.
    for (int turns = 1; turns < 6; ++turns) listener.Update();
    EXPECT_EQ(ServedOf("flood") + ServedOf("other"), 6 + 6 * 6);
    for (int turns = 0; turns < 500; ++turns) turn();
    EXPECT_EQ(ServedOf("flood"), 3000);
    EXPECT_FALSE(listener.HasWaitingRequests());
}

TEST_F(APort, KeepsNoMoreThanWasSentAndClosesWhoSendsTooMuch) {
    WireLine &flood = Connect(), &other = Connect();
    // Zero bytes read as headers of empty frames, four bytes each: first a thousand small
    // requests, then two mebibytes at once.
    for (const std::string& frames : {std::string(4 * 1000, '\0'), std::string(2 << 20, '\0')}) {
        flood.Send(frames);
        turn();
    }
    turn();
    EXPECT_TRUE(flood.IsClosed && !other.IsClosed);

    // Each sends less than what closed flood, so here it is the sum over the connections that
    // costs some of them their place. The count below includes flood.
    for (int i = 0; i < 80; ++i) Connect().Send(std::string(1'000'000, '\0'));
    turn();
    turn();
    const auto closed = std::ranges::count(lines, true, &WireLine::IsClosed);
    EXPECT_TRUE(closed > 10 && closed < 20) << closed;
    EXPECT_FALSE(other.IsClosed);
}

TEST_F(APort, IsNeverFullOfSilentOnes) {
    WireLine& player = Connect();
    Greet(player);
    const WireLine& silent = Connect();
    // Starts at 2 for player and silent, so the port is exactly full before the newcomer. The
    // oldest connection has greeted and stays; the oldest silent one has to go.
    for (size_t i = 2; i < Listener::MaxConnections; ++i) Connect();
    WireLine& newcomer = Connect();
    Greet(newcomer);
    EXPECT_EQ(ServedOf("who"), 2);
    EXPECT_TRUE(silent.IsClosed);
    EXPECT_EQ(std::ranges::count(lines, true, &WireLine::IsClosed), 1);
}

TEST(APortOfTheMachine, GivesNoFurtherAnswersToWhoReadsNone) {
    constexpr size_t requests = 300, answerSize = 100'000;
    const auto sockets = Socket::SocketLoop::Create();
    const Use<Socket::Sockets> use(*sockets);
    size_t served = 0, heard = 0;
    Listener listener({"127.0.0.1", 0},
                      Listener::Frames(Socket::ReadBigEndianHeader, 1000, [&](Connection& from, auto) {
                          ++served;
                          from.Send(Socket::Bytes(answerSize));
                      }));
    std::unique_ptr<Socket::TcpStream> client;
    const auto connecting =
        sockets->ConnectTcp({"127.0.0.1", listener.Port()}, [&](auto, auto stream) { client = std::move(stream); });
    // Gives up after 5000 turns, so that a failure ends in an expectation instead of hanging.
    const auto runUntil = [&](auto isDone) {
        for (int turns = 0; turns < 5000 && !isDone(); ++turns) {
            sockets->RunFor(TimeSpan::FromMilliseconds(1));
            listener.Update();
        }
    };
    runUntil([&] { return client != nullptr; });
    client->Send(Socket::Bytes(4 * requests));  // empty frames
    // Simply lets 200 turns pass. The answers come to 30 million bytes, more than the connection
    // takes while the client reads nothing, so serving has to stop on the way.
    runUntil([turns = 0]() mutable { return ++turns > 200; });
    EXPECT_LT(served, requests);
    EXPECT_FALSE(listener.HasWaitingRequests()) << "or the server would never rest";
    client->StartReceiving([&](auto, Socket::ByteView bytes) { heard += bytes.size(); });
    runUntil([&] { return heard == requests * answerSize; });
    EXPECT_EQ(heard, requests * answerSize);
}

}  // namespace

}  // namespace Vantrell::Game::Backend
