// What entry point and party server send to a client that is signed in, from the bytes to what they do to the model.
#include <google/protobuf/text_format.h>

#include "fuzz/target.h"
#include "model/messages/request_maps.h"
#include "model/messages/sign_in.h"
#include "platform/frame/world.h"
#include "support/fake_servers.h"
#include "support/sample_login.h"
#include "support/small_economy.h"

namespace Vantrell::Fuzz {

namespace {

using namespace Game;

// No frame is run, so the screens that the messages ask for never open.
struct OnlineClient {
    SmallEconomy model;
    World world;
    FakeServers& servers = SignIn(ReadJson<AuthenticationResponse>(SampleLogin, "the sample"));
};

std::vector<Bytes> SampleNews() {
    std::vector<Bytes> samples;
    for (
        const std::string_view text : std::initializer_list<std::string_view>{
            SampleLogin,
            R"({"m": 111, "a": [{"i": "00000001", "e": 5, "a": ["ann", "", "2"]}, {"i": "2", "e": 4, "a": ["", "ann"]}]})",
            R"({"m": 107, "a": [{"id": "60000000", "pid": "ben", "m": "hi"}]})",
            R"({"m": 44, "f": [{"p": "ben", "s": 3}]})",
            R"({"m": 140, "p": "ben", "a": "there", "i": "p"})",
            R"({"m": 211, "offers": [{"_id": "o", "chargesLeft": 1, "product": {"Contents": {"3001": 1}}}]})",
            R"({"m": 217, "a": "d1", "b": {"101": 50, "104": 5, "1001": 1, "7101": 1, "35002": 1, "36001": 2}})",
            R"({"m": 227, "ResetTrophiesAnimals": {"1001": 30}, "DuosResetTeams": [{"newLegendaryMedals": 4}]})",
            R"({"m": 248, "a": 3, "b": 214})",
        }) {
        samples.push_back(BytesOf(text));
    }
    for (const RequestMapping::Row& row : RequestMaps::Normal.GetRows()) {
        samples.push_back(BytesOf(RequestMaps::Normal.Parse(Response::To(Request(row.Type)).Serialize()).Serialize()));
    }
    return samples;
}

void HearNews(ByteView input) { OnlineClient().servers.Say(TextOf(input)); }

std::vector<Bytes> SampleReplies() {
    std::vector<Bytes> samples;
    for (const std::string_view text : std::initializer_list<std::string_view>{
             R"({"m": 3, "p": "ann", "a": "token", "u": "Ann", "t": 4711})",
             R"({"m": 23, "a": false, "b": "Ben#4711", "c": "ben", "d": "token"})",
             R"({"m": 25, "r": 5})",
         }) {
        samples.push_back(BytesOf(text));
    }
    for (const RequestMapping::Row& row : RequestMaps::Secure.GetRows()) {
        const Request asked(row.Type);
        samples.push_back(BytesOf(RequestMaps::Secure.Parse(Response::To(asked).Serialize()).Serialize()));
    }
    return samples;
}

// What a device does that comes by an account, or by another one.
void HearReply(ByteView input) {
    struct Web : Http {
        void Send(HttpRequest, OnFinished onFinished, OnProgress) override { onFinished({{}, 200, Text}); }
        std::string Text;
    };
    const OnlineClient client;
    const auto web = std::make_shared<Web>();
    web->Text = TextOf(input);
    SocialServer::Instance().UseRoutes(std::make_shared<FakeServers>(), web);
    SocialServer::Instance().TargetPostAddress = "http://entry.test";
    for (const Request& request : {Request(RegisterRequest()), Request(CompleteLinkDeviceRequest())}) {
        SocialServer::Instance().PostSecureRequest(request);
    }
}

// Two pieces each, cut inside the first frame's length.
std::vector<Bytes> AsStream(const std::vector<std::string>& payloads) {
    Bytes stream, input;
    for (const std::string& payload : payloads) {
        Socket::Serialize::AddBytesToList(stream, Socket::Serialize::StringToByteArrayWithLengthPrepend(payload));
    }
    AddPiece(input, ByteView(stream).first(2));
    AddPiece(input, ByteView(stream).subspan(2));
    return {input};
}

std::vector<Bytes> SampleEntryPointStream() {
    return AsStream({R"({"m": 230, "sq": 2})", "", R"({"m": 32, "f": {"p": "rex"}})", R"({"m": 58})"});
}

void HearEntryPointStream(ByteView input) {
    OnlineClient client;
    for (const Bytes& piece : Pieces(input)) {
        if (client.servers.IsOpen(EntryPointPort)) client.servers.SendBytes(EntryPointPort, piece);
        SocialServer::Instance().Update();
    }
}

std::vector<Bytes> SamplePartyStream() {
    const std::string me = FakeServers::PlayerId;
    std::vector<std::string> payloads;
    for (const std::string& text : std::initializer_list<std::string>{
             R"(partyState {partyId: "p" gameMode: 2 players {playerId: "ben"} players {playerId: ")" + me + "\"}}",
             R"(playerJoinedMessage {state {playerId: "cy" username: "<b>Cy" animalState {id: 1001 outfit: 3001}}})",
             R"(setPlayerLobbyState {lobbyState {playerId: "cy" readyToPlay: true}})",
             R"(playerStateUpdate {playerId: "cy" playerState: CHATTING})",
             R"(chatMessage {playerId: "cy" messageText: "<i>hi"})",
             "mutedPlayerMessage {secondsLeft: 3}",
             "setGameMode {gameMode: CUSTOM}",
             "setPregameStateMessage {}",
             R"(type: START_MATCHMAKING startMatchmakingMessage {ticketId: "t"})",
             R"(playerLeftMessage {playerId: "ben"})",
             R"(playerLeftMessage {playerId: ")" + me + "\"}",
             "connectionRequest {errorCode: PARTY_FULL}",
         }) {
        PartyModule::Message message;
        if (!google::protobuf::TextFormat::ParseFromString(text, &message)) std::abort();
        payloads.push_back(message.SerializeAsString());
    }
    return AsStream(payloads);
}

void HearPartyStream(ByteView input) {
    OnlineClient client;
    PartyModule& party = PartyModule::Instance();
    for (const Bytes& piece : Pieces(input)) {
        party.JoinParty("there", "p");
        client.servers.SendBytes(PartyServerPort, piece);
        party.Update();
        party.TryStartGame();
    }
}

const bool news = Register("news", {SampleNews, HearNews, true});
const bool replies = Register("replies", {SampleReplies, HearReply, true});
const bool entryPointFrames = Register("entry_point_frames", {SampleEntryPointStream, HearEntryPointStream});
const bool partyFrames = Register("party_frames", {SamplePartyStream, HearPartyStream});

}  // namespace

}  // namespace Vantrell::Fuzz
