/*
 * Runs the real sockets of the system over the loopback address: UDP, TCP, timers, and clients
 * that end while work is under way. The shared Sockets calls back from a network thread of its
 * own, so tests wait with Eventually, which looks at their variables under the lock. One test
 * makes a private SocketLoop instead and drives it from its own thread. Dropping a returned object
 * ends its callbacks, and several tests rely on that.
 */
#include <chrono>
#include <ctime>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <thread>

#include "foundation/time/clock.h"
#include "net/gameserver/vant_udp_client.h"
#include "net/sockets/sockets.h"
#include "support/log_capture.h"

namespace Vantrell::Socket {
namespace {

Sockets& sockets = Sockets::Default();
// Port 0 lets the system choose a free port; LocalPort then tells which.
Endpoint Here(int port = 0) { return {"127.0.0.1", port}; }

// The limit is only reached by a test that fails.
bool Eventually(auto condition) {
    for (int tries = 0; tries < 60'000; ++tries) {
        // The lock covers the condition and is released before the sleep, or the network thread
        // could never change what is waited for.
        if (const auto lock = sockets.Lock(); condition()) return true;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
}

TEST(SystemSockets, AConnectedUdpSocketHearsItsPeerAloneAndLearnsOfARefusal) {
    std::vector<Bytes> heard;
    std::error_code failure;
    auto peer = sockets.BindUdp(Here(), [](auto...) {});
    const auto stranger = sockets.BindUdp(Here(), [](auto...) {});
    const auto client = sockets.ConnectUdp(Here(peer->LocalPort()), [&](std::error_code error, ByteView bytes, auto) {
        if (error) failure = error;
        if (!error) heard.emplace_back(bytes.begin(), bytes.end());
    });
    // The stranger sends first, so if its datagram weren't filtered out, heard would be expected
    // to begin with it.
    stranger->SendTo(Bytes{1}, Here(client->LocalPort()));
    peer->SendTo(Bytes{2}, Here(client->LocalPort()));
    ASSERT_TRUE(Eventually([&] { return !heard.empty(); }));
    EXPECT_EQ(heard, std::vector<Bytes>{{2}});

    // With the peer closed, the datagram meets a port without a socket, and the system reports
    // this to a connected UDP socket as a refusal.
    peer.reset();
    client->Send(Bytes{3});
    EXPECT_TRUE(Eventually([&] { return failure == std::errc::connection_refused; }));
    // 70000 is above the highest port, 65535, and is rejected by the call itself, not through the
    // callback.
    EXPECT_THROW((void)sockets.ConnectUdp(Here(70000), {}), std::system_error);
}

TEST(SystemSockets, AListenerWithoutFileDescriptorsWaitsForThemAtRest) {
#ifdef __clang__
    GTEST_SKIP() << "The sanitizers of that build need file descriptors for themselves.";
#endif
    const auto loop = SocketLoop::Create();
    std::unique_ptr<TcpStream> server;
    const auto listener = loop->ListenTcp(Here(), [&](auto stream) { server = std::move(stream); });
    // The connection is begun while descriptors can still be had. The system may complete it
    // without the listener, but accepting it takes a new descriptor.
    const auto connecting = loop->ConnectTcp(Here(listener->LocalPort()), [](auto...) {});
    rlimit usual{};
    getrlimit(RLIMIT_NOFILE, &usual);
    // Lowers the soft limit alone; with the hard limit untouched, the process may raise it back
    // later.
    const rlimit none{0, usual.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    const std::clock_t start = std::clock();
    loop->RunFor(TimeSpan::FromMilliseconds(400));
    const std::clock_t worked = std::clock() - start;
    setrlimit(RLIMIT_NOFILE, &usual);
    EXPECT_FALSE(server);
    // std::clock measures processor time, not waiting. A listener that retried without pause would
    // use up most of the 0.4 s; 0.2 s is the limit.
    EXPECT_LT(worked, CLOCKS_PER_SEC / 5);
    // With descriptors available again, the listener has to accept the waiting connection without
    // being asked.
    loop->RunFor(TimeSpan::FromMilliseconds(400));
    EXPECT_TRUE(server);
}

TEST(SystemSockets, TcpKeepsTheOrderOfWhatHadToWaitAndGivesUpOnAPeerThatDoesNotRead) {
    Bytes sent, heard;
    bool ended = false;
    std::unique_ptr<TcpStream> server, client;
    const auto listener = sockets.ListenTcp(Here(), [&](auto stream) { server = std::move(stream); });
    const auto connecting =
        sockets.ConnectTcp(Here(listener->LocalPort()), [&](auto, auto stream) { client = std::move(stream); });
    ASSERT_TRUE(Eventually([&] { return server && client; }));

    // The server doesn't read yet, so the system's buffers fill up and then the client's own
    // queue, until Send refuses. Each block is filled with its round modulo 256, which makes a
    // swap or a gap visible.
    for (int round = 0;; ++round) {
        ASSERT_LT(round, 1000);
        const Bytes bytes(100'003, static_cast<uint8_t>(round));
        // A refused block is dropped whole, so it isn't added to sent.
        if (client->Send(bytes) == std::errc::no_buffer_space) break;
        sent.insert(sent.end(), bytes.begin(), bytes.end());
    }
    // The queue may go past its maximum by the last block that was accepted; the one after it is
    // refused.
    EXPECT_GT(client->CountUnsentBytes(), TcpStream::MaxUnsentBytes);
    server->StartReceiving([&](std::error_code, ByteView bytes) {
        heard.insert(heard.end(), bytes.begin(), bytes.end());
        // An empty read is the end of the stream.
        ended = bytes.empty();
    });
    ASSERT_TRUE(Eventually([&] { return heard.size() == sent.size(); }));
    EXPECT_TRUE(heard == sent);
    EXPECT_EQ(client->CountUnsentBytes(), 0u);

    client.reset();
    ASSERT_TRUE(Eventually([&] { return ended; }));
    // The first Send after the peer has gone may still succeed, so it is repeated until it returns
    // an error.
    EXPECT_TRUE(Eventually([&] { return server->Send(Bytes{1}); })) << "an error, and no signal";
    server.reset();
}

TEST(SystemSockets, WhatIsDroppedIsNotCalled) {
    bool dropped = false, kept = false;
    // Holding the lock keeps the network thread from calling anything before both results have
    // been dropped.
    auto lock = sockets.Lock();
    (void)sockets.After({}, [&] { dropped = true; });
    (void)sockets.Resolve("127.0.0.1", [&](auto...) { dropped = true; });
    // This timer is due after the two dropped operations, so once it has fired, they would have
    // had their chance.
    const auto timer = sockets.After(TimeSpan::FromMilliseconds(5), [&] { kept = true; });
    lock.unlock();
    EXPECT_TRUE(Eventually([&] { return kept; }));
    EXPECT_FALSE(dropped);
}

TEST(SystemSockets, AClientMayEndWhileTheNetworkThreadWorksForIt) {
    using namespace Qelm::Network;
    LogCapture log;
    std::unique_ptr<UdpSocket> server;
    server = sockets.BindUdp(Here(), [&](std::error_code, ByteView datagram, const Endpoint& from) {
        GameServerMessage answer = CreateMessage(MessageType::ACK);
        answer.mutable_ackmessage()->set_sequencenumberack(ParseMessage(datagram).sequencenumber());
        server->SendTo(ToBytes(answer), from);
    });
    for (int round = 0; round < 100; ++round) {
        const auto client = VantUdpClient::CreateReliableUdpClient(
            "127.0.0.1", server->LocalPort(), std::make_unique<QelmReliableUdpManager>(), Core::Log::Loggers::System);
        client->Connect({});
        // Even rounds destroy the client right after Connect, in the middle of the handshake; odd
        // ones do so with five heartbeats just sent, whose ACKs may be arriving.
        if (round % 2 == 0) continue;
        ASSERT_TRUE(Eventually([&] { return client->Update(), client->IsConnected(); }));
        for (int send = 0; send < 5; ++send) {
            client->SendMessageAndAddToPendingQueue(Wrap(CreateMessage(MessageType::HEARTBEAT)));
        }
    }
    // Under the lock no callback can be using server while it is reset.
    const auto lock = sockets.Lock();
    server.reset();
}

}  // namespace
}  // namespace Vantrell::Socket
