/*
 * Runs an EntryPointSocket against an in-memory listener and checks its framing, its
 * authentication gate, how it ends and how it reads addresses. The fixture connects and sends the
 * authentication packet, after which Say plays the server's side and Frames drains what the socket
 * has queued. Bytes from the client collect in heard. Nothing moves until the network is run, so
 * each exchange ends with RunFor.
 */
#include "net/entrypoint/entry_point_socket.h"

#include <gmock/gmock.h>
#include <thread>

#include "net/sockets/serialize.h"
#include "support/log_capture.h"
#include "support/memory_sockets.h"

namespace Vantrell::Game {

namespace {

using namespace std::string_literals;

class EntryPointLine : public testing::Test {
protected:
    EntryPointLine() {
        socket.Connect([this] { socket.SendAuthPacket("hello"); });
        network.RunFor({});
    }

    void Say(const std::string& bytes) {
        peer->Send(Socket::Serialize::StringToByteArray(bytes));
        network.RunFor({});
    }
    std::vector<std::string> Frames() {
        std::vector<std::string> frames;
        while (const auto frame = socket.RemoveNextMessageInQueue())
            frames.push_back(Socket::Serialize::ParseString(frame->Bytes));
        return frames;
    }

    // The order matters: the network needs the clock, and the listener has to exist before the
    // constructor body connects the socket.
    LogCapture log;
    TestClock clock;
    Socket::MemorySockets network{clock};
    std::string heard;
    std::unique_ptr<Socket::TcpStream> peer;
    std::unique_ptr<Socket::BoundSocket> listener =
        network.ListenTcp({network.Here, EntryPointPort}, [this](auto stream) {
            peer = std::move(stream);
            peer->StartReceiving(
                [this](std::error_code, Socket::ByteView bytes) { heard += Socket::Serialize::ParseString(bytes); });
        });
    ReconnectWait wait;
    EntryPointSocket socket{network.Here, EntryPointPort, wait};
};

TEST_F(EntryPointLine, CarriesOnlyTheAuthenticationUntilTheServerSpeaks) {
    // Sent before the server has said anything, so it is dropped and never appears in heard.
    socket.SendData("early");
    // Half a length prefix is enough to count as the server speaking. The next Say completes it to
    // 3, then brings an empty frame and the first of two bytes of another.
    Say("\0\0"s);
    socket.SendData("é");
    Say("\0\3abc\0\0\0\0\0\0\0\2x"s);
    // Lengths count bytes, not characters, so é takes 2.
    EXPECT_EQ(heard, "\0\0\0\5hello\0\0\0\2é"s);
    EXPECT_THAT(Frames(), testing::ElementsAre("abc", ""));
    Say("y");
    EXPECT_THAT(Frames(), testing::ElementsAre("xy"));
}

TEST_F(EntryPointLine, EndsAtAFrameThatIsTooLongAndKeepsThoseBeforeIt) {
    // After the one-byte frame comes the length 0x01000001, about 16.8 million, which ends the
    // connection. The frame already queued can still be read.
    Say("\0\0\0\1a\1\0\0\1"s);
    EXPECT_TRUE(socket.IsDisconnected());
    EXPECT_THAT(Frames(), testing::ElementsAre("a"));
}

TEST_F(EntryPointLine, LengthensTheWaitOnceHoweverManyEndIt) {
    {
        // The thread is joined at the closing brace, so both calls have finished before the wait
        // is looked at.
        const std::jthread other([this] { socket.Disconnect(); });
        socket.Disconnect();
    }
    EXPECT_TRUE(wait.HasPassed());

    EntryPointSocket next("nowhere", EntryPointPort, wait);
    next.Connect({});
    network.RunFor({});
    // This second end, a failed lookup, is what makes the wait run. The two racing calls before it
    // counted as one.
    EXPECT_TRUE(next.IsDisconnected());
    EXPECT_FALSE(wait.HasPassed());
    EXPECT_THAT(log.Lines(),
                testing::ElementsAre(testing::StartsWith("info NetworkSocial:NETWORK: DNS lookup failed:")));
}

TEST_F(EntryPointLine, AnAddressMayNameItsOwnPort) {
    // A port is split off only if it is usable. With port 0 or an IPv6 address the whole text
    // stays the host and the default port applies.
    const std::tuple<std::string, std::string, int> cases[] = {{"party.example:40123", "party.example", 40123},
                                                               {"party.example", "party.example", EntryPointPort},
                                                               {"party.example:0", "party.example:0", EntryPointPort},
                                                               {"::1", "::1", EntryPointPort}};
    for (const auto& [address, host, port] : cases) {
        const EntryPointSocket other(address, EntryPointPort, wait);
        EXPECT_EQ(std::tuple(other.TargetIpAddress, other.TargetPort), std::tuple(host, port));
    }
}

}  // namespace

}  // namespace Vantrell::Game
