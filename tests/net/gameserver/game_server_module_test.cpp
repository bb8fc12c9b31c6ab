/*
 * Drives a GameServerModule through whole connections over in-memory sockets, against a server
 * that each test scripts. It covers the UDP handshake, the fallback to TCP, timeouts, round-trip
 * measurement, message handling and simulated lag. Play moves time and is what makes anything
 * happen: the network runs first, then the module updates. Results are read from three places:
 * messages the server received, calls recorded by the host, and types raised through the module's
 * static event.
 */
#include "net/gameserver/game_server_module.h"

#include <gmock/gmock.h>
#include <google/protobuf/unknown_field_set.h>

#include "model/account/game_settings.h"
#include "model/account/network_status.h"
#include "model/account/player_account.h"
#include "model/config/network_config.h"
#include "model/match/game_session_data.h"
#include "net/gameserver/scripted_server.h"
#include "support/fresh_model.h"

namespace Vantrell::Qelm::Network {
namespace {

using Game::Storage;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using enum GameServer::MessageType;

Game::GameServerTarget MatchAt(const std::string& host) {
    const Game::GameServer address{host, GameServerUdpPort};
    return {address, "match"};
}

class RaceConnection : public testing::Test {
protected:
    // Set before any test connects, because the CONNECT message carries both.
    RaceConnection() {
        Storage::Account->SetPlayerId("ann");
        Storage::Account->SetAuthToken("secret");
    }

    void Connect() { module.Connect(MatchAt("127.0.0.1")); }
    void ConnectOverUdp() {
        server.OpenUdp();
        Connect();
        Play(20);
    }
    // Takes longer than the UDP variant since, unless TCP is forced, a refused UDP attempt comes
    // first.
    void ConnectOverTcp() {
        server.OpenTcp();
        Connect();
        Play(40);
    }

    // In frames of 10 ms.
    void Play(int milliseconds) {
        // The network runs before the update, so a message that arrives in a frame is handled in
        // that same frame. Play(0) runs no frame at all, which one test relies on.
        for (int played = 0; played < milliseconds; played += 10) {
            network.RunFor(TimeSpan::FromMilliseconds(10));
            module.Update(0.01f);
        }
    }

    void AnswerPing(int64_t age) {
        GameServerMessage answer = CreateMessage(PING_SERVER);
        // Backdating the timestamp by age makes the module measure a round trip of that many
        // milliseconds. A negative age puts it in the future.
        answer.mutable_ping()->set_timestamp(GetTimestamp(model.Clock.UtcNow()) - age);
        server.Send(answer);
        Play(20);
    }

    // Members are built in this order and destroyed in reverse. The network borrows the model's
    // clock, the module borrows the host, and raised must outlive the subscription that writes to
    // it.
    Game::FreshModel model;
    Socket::MemorySockets network{model.Clock};
    ScriptedServer server;
    RecordingHost host;
    GameServerModule module{host};
    std::vector<MessageType> raised;
    Subscription listening = GameServerModule::OnReceiveGameServerMessageEvent.Subscribe(
        [this](const GameServerMessage& message) { raised.push_back(message.type()); });
};

TEST_F(RaceConnection, ShakesHandsIntroducesThePlayerAndSaysGoodbye) {
    ConnectOverUdp();
    EXPECT_TRUE(module.HasSocketConnection());
    EXPECT_EQ(server.Datagrams[0], (Bytes{0x08, 0x0D, 0x10, 0x01, 0x72, 0x00}));
    // The log text leaves out the token that the message itself carries, as the next check shows.
    EXPECT_EQ(ToLogText(server.Received[2]),
              R"({"type":"CONNECT","sequenceNumber":3,"connectionRequest":{"playerId":"ann","matchId":"match"}})");
    EXPECT_EQ(server.Received[2].connectionrequest().authtoken(), "secret");
    EXPECT_THAT(server.TakeTypes(),
                ElementsAre(P2P_CONNECT, P2P_CONNECTED_TO_SERVER, CONNECT, PING_SERVER, PING_SERVER, PING_SERVER));
    EXPECT_THAT(host.Calls, ElementsAre("game_connect_udp"));

    // Pings are just over 2500 ms apart, so nothing is sent in this stretch and one ping follows
    // in the next frame.
    Play(2500);
    EXPECT_THAT(server.TakeTypes(), IsEmpty());
    Play(10);
    module.Disconnect();
    Play(5000);
    EXPECT_THAT(server.TakeTypes(), ElementsAre(PING_SERVER, DISCONNECTED));
    EXPECT_EQ(server.Datagrams.back(), (Bytes{0x08, 0x06}));
    // Six messages from connecting, one ping and the goodbye make 8. The five seconds after
    // Disconnect add none.
    EXPECT_EQ(module.UdpClient->Out.GetTotalMessagesThrough(), 8);
}

TEST_F(RaceConnection, FallsBackToTcpAtOnceWhenUdpIsRefused) {
    model.Log.Allow({"Connection refused"});
    ConnectOverTcp();
    EXPECT_THAT(host.Calls, ElementsAre("game_connect_udp", "fallback_tcp_disconnected_udp"));
    // Over TCP messages aren't numbered, and the two handshake messages are left out.
    EXPECT_EQ(server.Received[0].sequencenumber(), 0);
    EXPECT_THAT(server.TakeTypes(), ElementsAre(CONNECT, PING_SERVER, PING_SERVER, PING_SERVER));
}

TEST_F(RaceConnection, FallsBackAfterFourSilentSeconds) {
    server.Acknowledges = false;
    server.OpenTcp();
    ConnectOverUdp();
    module.UdpClient->SendMessageAndAddToPendingQueue(Wrap(CreateMessage(HEARTBEAT)));
    // With the 20 ms of connecting this makes 3990 ms, just short of four seconds. In that time
    // the first handshake message goes out 8 times, about every 500 ms. The heartbeat is held
    // back, as all datagrams are equal.
    Play(3970);
    EXPECT_EQ(server.Datagrams.size(), 8u);
    EXPECT_THAT(server.Datagrams, Each(server.Datagrams[0]));
    EXPECT_FALSE(module.TcpClient);
    Play(20);
    EXPECT_TRUE(module.UdpClient->IsDisconnected());
    EXPECT_TRUE(module.TcpClient->IsConnected());
    EXPECT_EQ(host.Calls.back(), "fallback_tcp_timeout_udp");
}

TEST_F(RaceConnection, AServerThatTalksWithoutShakingHandsGetsFifteenSeconds) {
    model.Log.Allow({"Connection refused"});
    server.Acknowledges = false;
    ConnectOverUdp();
    for (int second = 0; second < 14; ++second) {
        // A message every second keeps the four-second silence limit from striking, so only the
        // overall limit on the handshake is left to end the attempt.
        server.Send(CreateMessage(LOBBY_STATE));
        Play(1000);
    }
    EXPECT_FALSE(module.TcpClient);
    EXPECT_THAT(server.TakeTypes(), Contains(ACK));
    Play(1000);
    EXPECT_EQ(host.Calls.back(), "fallback_tcp_disconnected_udp");
}

TEST_F(RaceConnection, UdpThatWasOnceGoodEndsWithoutFallback) {
    ConnectOverUdp();
    Play(10'000);
    // Restarts the count of 15 silent seconds. Without it the connection would end during the next
    // stretch, as ten seconds have already passed.
    module.UdpClient->ManuallyRefreshLastReadTimestampToNow();
    Play(14'990);
    EXPECT_TRUE(module.HasSocketConnection());
    Play(100);
    // All four must be false: the connection is gone, yet no TCP attempt was made and the module
    // counts as neither destroyed nor closed.
    EXPECT_FALSE(module.HasSocketConnection() || module.TcpClient || module.IsDestroyed() || module.IsSocketClosed());
}

TEST_F(RaceConnection, AFailedProbeLeadsStraightToTcp) {
    Storage::GameSettings->SetForceTcpConnection(true);
    ConnectOverTcp();
    EXPECT_FALSE(module.UdpClient);
    EXPECT_THAT(host.Calls, ElementsAre("game_connect_tcp"));
    Play(15'000);
    EXPECT_TRUE(GameServerModule::IsClosedOrGone(&module));
}

TEST_F(RaceConnection, ATesterRacesOverTcpAtWill) {
    Game::NetworkConfig::Instance().ForceTcpFallback = true;
    ConnectOverTcp();
    // The configuration is a shared instance, so the flag is put back at once to keep it from
    // reaching other tests.
    Game::NetworkConfig::Instance().ForceTcpFallback = false;
    EXPECT_FALSE(module.UdpClient);
    EXPECT_TRUE(module.HasSocketConnection());
}

TEST_F(RaceConnection, GivesUpOnceWhenBothWaysAreClosed) {
    model.Log.Allow({"Connection refused", "No route to host", "unreachable"});
    // A name that resolves to an empty list of addresses, as opposed to one that doesn't resolve
    // at all.
    network.Names["empty.example"] = {};
    for (const char* name : {"127.0.0.1", "unknown.example", "empty.example"}) {
        GameServerModule attempt(host);
        attempt.Connect(MatchAt(name));
        int told = 0;
        // Subscribed only after Connect, so the end has to be reported from a later frame to be
        // counted. The remaining frames would reveal a second report.
        const auto subscription = GameServerModule::OnDisconnectedFromServer.Subscribe([&] { ++told; });
        for (int frame = 0; frame < 5; ++frame) {
            network.RunFor({});
            attempt.Update(0);
        }
        EXPECT_EQ(told, 1) << name;
        EXPECT_TRUE(attempt.IsSocketClosed() && attempt.IsDestroyed()) << name;
    }
    EXPECT_TRUE(GameServerModule::IsClosedOrGone(nullptr));
}

TEST_F(RaceConnection, NothingOpensAfterAnEndThatWasWanted) {
    server.Acknowledges = false;
    server.OpenUdp();
    server.OpenTcp();
    network.Delay = TimeSpan::FromMilliseconds(50);
    for (const int after : {0, 200}) {  // while the name is looked up, and during the handshake
        Connect();
        Play(after);
        module.Disconnect();
        // Long enough to pass the four-second limit, at which an attempt still alive would turn to
        // TCP.
        Play(6000);
        EXPECT_EQ(server.TakeTypes().size(), after == 0 ? 0u : 1u);
        EXPECT_FALSE(module.TcpClient);
    }
}

TEST_F(RaceConnection, ASecondConnectEndsTheFirst) {
    ConnectOverUdp();
    // Clears the messages of the first connection, so that the list below starts with its goodbye.
    server.TakeTypes();
    Connect();
    Play(10);
    EXPECT_THAT(server.TakeTypes(), ElementsAre(DISCONNECTED, P2P_CONNECT, P2P_CONNECTED_TO_SERVER));
}

TEST_F(RaceConnection, TakesTheMedianOfThreeRoundTripsAndNoneThatWasHeldUp) {
    model.Log.Allow({"In front of time"});
    ConnectOverUdp();
    server.TakeTypes();
    EXPECT_EQ(module.GetRtt(), 140);
    // The median is taken over the last three accepted values and halved, rounding down: -5 gives
    // -3, and 41 gives 20. With two values the larger counts. 2501 and the huge age are rejected,
    // so 2400 meets 41 and 50, whose median 50 gives 25. After 30 the three are 50, 2400 and 30,
    // again 50.
    const struct {
        int64_t age, halfRtt;
    } answers[] = {{-5, -3},    {41, 20}, {50, 20}, {2'501, 20}, {GetTimestamp(model.Clock.UtcNow()), 20},
                   {2'400, 25}, {30, 25}};
    for (const auto& [age, halfRtt] : answers) {
        AnswerPing(age);
        EXPECT_EQ(module.GetHalfRTT(), halfRtt) << age;
    }
    // An answer without a ping part is raised but leaves the measurement alone. The board shows
    // the latest value, 30, not the median.
    server.Send(CreateMessage(PING_SERVER));
    Play(10);
    EXPECT_EQ(module.GetHalfRTT(), 25);
    EXPECT_EQ(host.Board["RTT "], 30);
    EXPECT_THAT(server.TakeTypes(), ElementsAre(PING_SERVER, PING_SERVER));
    EXPECT_EQ(raised.size(), 8u);
}

TEST_F(RaceConnection, AnswersWhatConcernsItAndRaisesEverything) {
    ConnectOverUdp();
    GameServerMessage ping = CreateMessage(PING_CLIENT), start = CreateMessage(GAME_STATE_CHANGE);
    // A field the schema doesn't know must come back too, since the answer is compared byte for
    // byte.
    ping.GetReflection()->MutableUnknownFields(&ping)->AddVarint(17, 5);
    server.Send(ping);
    Play(20);
    EXPECT_EQ(server.Datagrams.back(), ToBytes(ping));

    server.Send(start);
    Play(10);
    // A state change without a state doesn't start the stopwatch.
    EXPECT_EQ(Storage::GameSessionData->GetStopWatchTime(), 0);
    start.mutable_gamestateupdate()->set_state(GameServer::GameStateUpdate::START);
    server.Send(start);
    server.Send(CreateMessage(SERVER_CLOSES_CONNECTION));
    Play(10);
    // No ping has been answered yet, so this is half of the initial round trip of 140 ms.
    EXPECT_EQ(Storage::GameSessionData->GetStartMessageOffsetMs(), 70);
    EXPECT_THAT(host.Calls,
                ElementsAre("game_connect_udp", "menu IN_GAME/DISCONNECTED_HEADER IN_GAME/DISCONNECTED_BODY"));
    EXPECT_THAT(raised, ElementsAre(PING_CLIENT, GAME_STATE_CHANGE, GAME_STATE_CHANGE, SERVER_CLOSES_CONNECTION));
    EXPECT_TRUE(module.HasSocketConnection());
}

TEST_F(RaceConnection, TheLeadGrowsDuringARaceAndHalvesForTheNext) {
    ConnectOverUdp();
    for (const int padding : {40, 30}) {
        GameServerMessage vitals = CreateMessage(NETWORK_VITALS);
        vitals.mutable_networkvitalsmessage()->set_rttpaddingms(padding);
        server.Send(vitals);
    }
    Play(10);
    // The lower value that came second doesn't reduce the padding. Connecting again halves it, 40
    // to 20.
    EXPECT_EQ(module.GetMsAheadPadding(), 40);
    Connect();
    EXPECT_EQ(module.GetMsAheadPadding(), 20);
    EXPECT_EQ(Storage::NetworkStatus->LastGameAddedRTT, 20);
}

TEST_F(RaceConnection, HandlersMayThrowAndMayEndTheModule) {
    model.Log.Allow({"too short"});
    ConnectOverUdp();
    const auto handler = GameServerModule::OnReceiveGameServerMessageEvent.Subscribe([&](const auto& message) {
        if (message.type() == SERVER_STATE) throw std::out_of_range("too short");
        if (message.type() == GAME_RESULT) module.Destroy();
    });
    // The exception must not stop the messages behind it. Destroying the module from inside a
    // handler must, so HEARTBEAT is never raised.
    for (const auto type : {SERVER_STATE, LOBBY_STATE, GAME_RESULT, HEARTBEAT}) server.Send(CreateMessage(type));
    Play(30);
    EXPECT_THAT(raised, ElementsAre(SERVER_STATE, LOBBY_STATE, GAME_RESULT));
    EXPECT_EQ(server.TakeTypes().back(), DISCONNECTED);
}

TEST_F(RaceConnection, TheTokenReachesNoLog) {
    GameServerMessage message = CreateMessage(CONNECT);
    message.mutable_connectionrequest()->set_authtoken("secret");
    // Sent without a connection, so the message ends up in the log, where the token must not
    // appear.
    module.Send(message);
    EXPECT_THAT(model.Log.Lines(), Contains(HasSubstr("Trying to send msg without udp connection")));
    EXPECT_THAT(model.Log.Lines(), Each(Not(HasSubstr("secret"))));
}

TEST_F(RaceConnection, ATcpStreamSurvivesABadFrameButNotAHugeOne) {
    model.Log.Allow({"Connection refused", "Failed to parse", "too long"});
    ConnectOverTcp();
    // Each frame starts with its length. The first is sound, the second can't be parsed and is
    // skipped, and the third arrives in three pieces and has to be put together.
    for (const Bytes& bytes : {Bytes{2, 0x08, 3, 2, 0xFF, 0xFF, 2}, Bytes{0x08}, Bytes{5}}) server.SendRaw(bytes);
    Play(10);
    EXPECT_THAT(raised, ElementsAre(LOBBY_STATE, GAME_RESULT));
    EXPECT_TRUE(module.HasSocketConnection());

    // A sound frame followed by a length beyond the limit. The first is still raised before the
    // stream is given up, since after such a length there is no telling where the next frame
    // begins.
    server.SendRaw(Bytes{2, 0x08, 7, 0x81, 0x80, 0x40});
    Play(10);
    EXPECT_EQ(raised.back(), SERVER_CLOSES_CONNECTION);
    EXPECT_TRUE(module.IsDestroyed());
}

TEST_F(RaceConnection, AClosedTcpStreamEndsWithTheNextPing) {
    model.Log.Allow({"Connection refused", "Broken pipe"});
    ConnectOverTcp();
    // The module notices the closed stream only when it writes, so it still reports a connection
    // until the next ping at about 2500 ms.
    server.Tcp.reset();
    Play(2000);
    EXPECT_TRUE(module.HasSocketConnection());
    Play(1000);
    EXPECT_TRUE(module.IsDestroyed());
}

TEST_F(RaceConnection, SimulatedLagDelaysAndBunchesAndLoses) {
    Game::LagAmount lag{.OneWayLatency = 100};
    host.Lag = &lag;
    ConnectOverUdp();
    // The handshake takes two round trips, four delays of 100 ms, so the connection stands at 400
    // ms: 20 + 370 + 10.
    Play(370);
    EXPECT_FALSE(module.HasSocketConnection());
    Play(10);
    EXPECT_TRUE(module.HasSocketConnection());
    for (int answer = 0; answer < 3; ++answer) AnswerPing(0);
    Play(300);
    EXPECT_EQ(module.GetRtt(), 100);

    server.TakeTypes();
    // The host holds a pointer to lag, so this changes the running connection. Fields not named
    // return to their defaults, which ends the latency.
    lag = {.BufferedMessages = true, .BufferedLikelihood = 1, .BufferedMinWait = 200, .BufferedMaxWait = 200};
    for (int send = 0; send < 3; ++send) {
        module.Send({});
        module.Send(CreateMessage(PLAYER_INPUT));
        // Three rounds of 60 ms make 180, less than the wait of 200. After 20 more all six
        // messages arrive together.
        Play(60);
    }
    EXPECT_THAT(server.Received, IsEmpty());
    Play(20);
    EXPECT_EQ(server.TakeTypes().size(), 6u);

    lag = {.PacketLossRate = 1};
    int dropped = 0;
    // The cast to a reference throws if the module isn't using the lagging client.
    dynamic_cast<LaggingUdpClient&>(*module.UdpClient).OnFakeDroppedPacketIn = [&](ByteView) { ++dropped; };
    module.Send(CreateMessage(PREMATURE_FINISH));
    // The first copy is dropped, and the resend after about 500 ms gets through despite a loss
    // rate of 1.
    Play(490);
    EXPECT_THAT(server.Received, IsEmpty());
    Play(20);
    EXPECT_THAT(server.TakeTypes(), ElementsAre(PREMATURE_FINISH)) << "resends aren't lagged";
    EXPECT_EQ(dropped, 1);
}

}  // namespace
}  // namespace Vantrell::Qelm::Network
