// What arrives at the sockets of a client and of the server.
#include <google/protobuf/text_format.h>

#include "fuzz/target.h"
#include "net/gameserver/scripted_server.h"
#include "net/gameserver/udp_probe.h"
#include "simulation/online/input_upload.h"
#include "standin/local_race.h"

namespace Vantrell::Fuzz {

namespace {

using namespace Qelm::Network;
using namespace StandIn;

// Built at the first call and then shared by the samples and the targets, so whoever needs changes
// has to copy it.
const SingleRace::Setup& Match() {
    static const SingleRace::Setup setup = ShippedMatch(ShortRaceConfig());
    return setup;
}

GameServerMessage Message(const std::string& text) {
    GameServerMessage message;
    // Stops at once on a sample that can't be parsed, instead of going on with an empty message.
    if (!google::protobuf::TextFormat::ParseFromString(text, &message)) std::abort();
    return message;
}

// The first moments of a race, and one message of each other kind that a client looks at.
std::vector<GameServerMessage> ServersMessages() {
    std::vector<GameServerMessage> messages;
    TestClock clock;
    MatchFileLedger ledger(Match().Match, Match().FinishTimes);
    // The race hands its outgoing messages to the lambda, which collects them in place of sending.
    HostedRace race(Match().Match, ledger, ShortRaceConfig(), {true, false, false, false},
                    Qelm::RemotePlayer::Detail::InputsAndSnapshots,
                    [&](size_t, GameServerMessage message) { messages.push_back(std::move(message)); });
    race.SendLobbyAndStart(0);
    // A frame's time has to pass before Update, so that the race has something to advance.
    clock.Advance(RaceClient::FrameTime);
    race.Update();
    // Format turns the doubled braces into single ones, which gives "ping {timestamp: ...}" for
    // the parser.
    const std::string pingAnswer = Format("type: PING_SERVER ping {{timestamp: {0}}}", GetTimestamp(clock.UtcNow()));
    const std::string vitals =
        "type: NETWORK_VITALS networkVitalsMessage {serverFrame: 30 rttPaddingMs: 20 missingInputs: 1 "
        "hasAvgInputFramesAhead: true avgInputFramesAhead: 2.5}";
    for (const auto& text : std::initializer_list<std::string>{
             pingAnswer, pingAnswer, pingAnswer, vitals, vitals, vitals, "type: PING_CLIENT ping {timestamp: 1}",
             R"(type: RELIABLE_SERVER_STATE eventData: "\001\006")",
             "type: DISCONNECTED disconnectedMessage {identity: 10}", "type: PREMATURE_FINISH",
             R"(type: GAME_RESULT gameResultMessage {playerResults {playerId: "ann"}})",
             R"(type: POST_GAME_PLAYER_STATS postGamePlayerStatsMessage {playerId: "ann"})"}) {
        messages.push_back(Message(text));
    }
    return messages;
}

// Takes the place of the socket below the reliable layer and keeps each datagram as a piece of one
// input, ready to be split again by Pieces.
struct Recorder : Reliable::IUdpChannel {
    void SendData(ByteView datagram) override { AddPiece(Input, datagram); }
    void ReceiveMessage(const Reliable::IUdpMessage&) override {}
    void SendMessageAndAddToPendingQueue(Reliable::UdpMessagePtr) override {}
    Bytes Input;
};

// In order, and with the first one last.
std::vector<Bytes> AsDatagrams(const std::vector<GameServerMessage>& messages) {
    Recorder recorder;
    QelmReliableUdpManager layer;
    layer.Setup(recorder);
    // Sending through the real layer gives the datagrams the form that a receiver expects, which
    // the bare messages lack.
    for (const GameServerMessage& message : messages) layer.SendMessage(Wrap(message));

    Bytes disordered;
    const std::vector<Bytes> datagrams = Pieces(recorder.Input);
    // Starts at the second and wraps round to the first: three datagrams go in the order 1, 2, 0.
    // With none the loop doesn't run, so there is no division by zero.
    for (size_t i = 1; i <= datagrams.size(); ++i) AddPiece(disordered, datagrams[i % datagrams.size()]);
    return {recorder.Input, disordered};
}

// Each piece is followed by a displayed frame.
void FeedAClient(const std::vector<Bytes>& pieces, void (ScriptedServer::*open)(), const Qelm::QelmConfig* config) {
    // Time and network exist only in memory, so the same input gives the same run without real
    // waiting.
    TestClock clock;
    Socket::MemorySockets network(clock);
    ScriptedServer server;
    (server.*open)();
    const Game::GameServer address{network.Here, GameServerUdpPort};
    RaceClient client({{address, "local"}, "ann", "token", config, Match().Match.ToMatch(), [](std::string_view) {}});
    // The client acts first, then a frame's time passes on the network, in which its messages and
    // the server's arrive.
    const auto runFrame = [&] {
        client.RunFrame();
        network.RunFor(RaceClient::FrameTime);
    };
    while (!client.GetModule().HasSocketConnection()) runFrame();
    for (const Bytes& piece : pieces) {
        // An empty datagram can arrive over UDP, but an empty write to a stream would carry
        // nothing.
        if (!piece.empty() || server.Udp) server.SendRaw(piece);
        runFrame();
    }
    runFrame();
}

std::vector<Bytes> DatagramSamples() {
    auto messages = ServersMessages();
    // These two kinds are added for datagrams only; the stream samples do without them.
    messages.push_back(Message("type: ACK ackMessage {sequenceNumberAck: 3}"));
    messages.push_back(Message("type: HEARTBEAT stateData: '" + std::string(500, 'x') + "'"));
    return AsDatagrams(messages);
}

// Without a config this client doesn't race, unlike the one of FeedAStream.
void FeedDatagrams(ByteView input) { FeedAClient(Pieces(input), &ScriptedServer::OpenUdp, nullptr); }

std::vector<Bytes> StreamSamples() {
    Bytes stream;
    for (const auto& message : ServersMessages()) AddPiece(stream, ToBytes(message));
    return {stream};
}

// This client also races.
void FeedAStream(ByteView input) {
    // Reads of 37 bytes take no notice of where messages end, so the client has to join the parts.
    // An input of 100 bytes arrives as 37, 37 and 26.
    constexpr size_t readSize = 37;
    std::vector<Bytes> reads;
    for (size_t at = 0; at < input.size(); at += readSize) {
        reads.emplace_back(input.begin() + at, input.begin() + std::min(at + readSize, input.size()));
    }
    FeedAClient(reads, &ScriptedServer::OpenTcp, &ShortRaceConfig());
}

std::vector<Bytes> ClientsSamples() {
    std::vector<GameServerMessage> messages = {
        Message("type: P2P_CONNECT"), Message("type: P2P_CONNECTED_TO_SERVER"),
        Message("type: CONNECT connectionRequest {playerId: 'ann' authToken: 'ann-token' matchId: 'local'}"),
        Message("type: PING_SERVER ping {timestamp: 1}"), Message("type: ACK ackMessage {sequenceNumberAck: 1}")};
    // Frames 4 to 9 upload one control each and confirm the state four frames earlier, so the
    // confirmed ones start at 0. Even and odd frames differ in the first flag.
    for (int frame = 4; frame < 10; ++frame) {
        NOX::NOXBitStream control, confirmed;
        Qelm::ControlData{frame, 2, {{{.Jump = true, .HasAim = true, .Aim = frame}}}}.Write(control);
        Qelm::ConfirmedStates{frame % 2 == 0, 1, {frame - 4}}.Write(confirmed);
        // These messages set no type, only the two fields with the packed bits.
        GameServerMessage& upload = messages.emplace_back();
        upload.set_controldata(TextOf(control.ToByteArray()));
        upload.set_confirmedstates(TextOf(confirmed.ToByteArray()));
    }
    messages.push_back(Message("type: PREMATURE_FINISH"));
    messages.push_back(Message("type: DISCONNECTED"));
    return AsDatagrams(messages);
}

// The same pieces go to one server as datagrams and to another as a stream.
void FeedAServer(ByteView input) {
    // A copy, since the changes below must not reach the setup that the other targets share.
    SingleRace::Setup setup = Match();
    setup.Match.Players[1].Token.clear();
    setup.Detail = Qelm::RemotePlayer::Detail::InputsAndSnapshots;
    setup.ObeysTesters = true;
    // Each way gets a race of its own, so what the datagrams did to the first server can't
    // influence the second.
    for (const bool overTcp : {false, true}) {
        LocalRace race(setup, ShortRaceConfig());
        const auto udp = race.Network.ConnectUdp({race.Network.Here, race.Server.UdpPort()}, [](auto...) {});
        std::unique_ptr<Socket::TcpStream> tcp;
        const auto connecting = race.Network.ConnectTcp({race.Network.Here, race.Server.TcpPort()},
                                                        [&](auto, auto stream) { tcp = std::move(stream); });
        // Lets the connection come about: tcp is null until the callback has filled it, and is
        // used below.
        race.RunFrame();
        for (const Bytes& piece : Pieces(input)) {
            // A datagram keeps its own bounds, while a stream needs a length before each piece to
            // tell where it ends.
            overTcp ? tcp->Send(Socket::WithVarintHeader(piece)) : udp->Send(piece);
            race.RunFrame();
        }
        // Up to 16 bytes from the end of the input go out without a length, so the server also has
        // to take arbitrary bytes as a header. The minimum keeps a shorter input within its
        // bounds.
        if (overTcp) tcp->Send(input.last(std::min<size_t>(input.size(), 16)));
        race.RunFrame();
    }
}

std::vector<Bytes> EchoSamples() {
    Bytes echoes;
    // The first echo comes again after another one, so the samples include a repeated answer.
    for (const std::string_view echo : {"I0", "I500", "I0"}) AddPiece(echoes, BytesOf(echo));
    return {echoes};
}

// All of them answer each datagram of a probe.
void EchoAProbe(ByteView input) {
    TestClock clock;
    Socket::MemorySockets network(clock);
    // The probe isn't handed a network, so it has to find this one in use.
    const Use<Socket::Sockets> use(network);
    const std::vector<Bytes> echoes = Pieces(input);
    std::unique_ptr<Socket::UdpSocket> server;
    // Declared beforehand because the lambda answers through server itself, which is filled by the
    // time a datagram arrives.
    server = network.BindUdp({"", GameServerUdpPort}, [&](auto, ByteView, const Socket::Endpoint& from) {
        for (const Bytes& echo : echoes) server->SendTo(echo, from);
    });
    const auto probe = UdpProbe::StartAsync(2000, 500, network.Here, GameServerUdpPort, 3);
    // The probe's datagrams and the answers move only while the network runs, so this has to come
    // before the result is read.
    network.RunFor(TimeSpan::FromSeconds(5));
    try {
        // A probe may fail with an exception on any odd echo; what counts is that it ends in an
        // orderly way.
        probe.Result();
    } catch (const std::exception&) {
        // It was no echo.
    }
}

// Each constant registers one target when it is initialised, pairing the maker of samples with the
// function that takes the input. The first two feed a client, echoes a probe, and uploads the
// server.
const bool datagrams = Register("datagrams", {DatagramSamples, FeedDatagrams});
const bool tcpFrames = Register("tcp_frames", {StreamSamples, FeedAStream});
const bool echoes = Register("echoes", {EchoSamples, EchoAProbe});
const bool uploads = Register("uploads", {ClientsSamples, FeedAServer});

}  // namespace

}  // namespace Vantrell::Fuzz
