// What arrives at the local server. One world lasts through all inputs, so that they meet what others have left.
#include "backend/wire_player.h"
#include "foundation/log.h"
#include "fuzz/target.h"
#include "model/config/shipped_configuration.h"
#include "model/messages/account.h"
#include "model/messages/clans.h"
#include "model/messages/friends.h"
#include "model/messages/leaderboards.h"
#include "model/messages/profiles.h"
#include "model/messages/purchases.h"
#include "model/messages/rewards.h"
#include "standin/backend/social/clan_life.h"
#include "support/temporary_folder.h"
#include "support/test_server.h"

namespace Vantrell::Fuzz {

namespace {

using namespace Game;

struct ServedWorld {
    // Inputs write these for what differs from run to run.
    std::string WithIds(std::string text) const {
        const std::pair<std::string_view, std::string> ids[] = {
            {"$me", Ann.PlayerId}, {"$token", Ann.AuthToken}, {"$other", Ben.PlayerId}};
        for (const auto& [name, id] : ids) {
            for (size_t at; (at = text.find(name)) != text.npos;) text.replace(at, name.size(), id);
        }
        return text;
    }

    TestClock Clock{DateTime(2026, 3, 4, 12)};
    ShippedConfiguration Shipped;
    TestServer Server{Clock};
    Backend::Pump Turn = [this] { Server.Update(); };
    Backend::WirePlayer Ann{Server.Server.GetPorts(), Turn, "Ann"}, Ben{Server.Server.GetPorts(), Turn, "Ben"};
};

ServedWorld& TheWorld() {
    static ServedWorld world;
    return world;
}

std::vector<Bytes> RequestSamples() {
    const CheatingRequest tester{"$me", "$token"};
    const Credentials own{"$me", "$token"};
    const MatchmakingDeveloperOptions options{{}, true, Qelm::AnimalState(), 1, true, true};
    const Request requests[] = {AddItemsRequest{tester, {{101, 9000}, {102, 900}, {104, 900}, {8000, 900}, {1001, -1}}},
                                SetTrophiesRequest{tester, {{1000, 700}}},
                                SetAnimalLevelRequest{tester, {{1000, 3}}},
                                SetAccountLevelRequest{tester, 20},
                                SetAccountExperienceRequest{tester, 20},
                                SetGemBankRequest{tester, 3},
                                SetPowerupLoadout{tester, {7001, 0}, 1000},
                                RegisterRequest{"Cleo", "device"},
                                RegisterGameServiceRequest{own, {}, "service"},
                                CompleteLinkDeviceRequest{own, {}, "CODE"},
                                AuthenticationRequest{"$me", "$token"},
                                PurchaseItemRequest{13001, 2},
                                PurchaseStoreOfferRequest{"20516-free-1"},
                                ApplyProductRequest{13001},
                                GetLootChestLikelihoodsRequest{13001},
                                LevelUpAnimalRequest{1000, 2, 101},
                                SetOutfitRequest{{0, 3001}, 1000, 7001, 0},
                                SetAnimalPowerupsRequest{1000, {7001, 0}},
                                ChangePlayerIconRequest{10001},
                                ChangeUsernameRequest{"Anna"},
                                UpdateSettingsRequest{SettingsType::Account, 2},
                                ClaimBattlePassRewardRequest{1, 2, false, 101},
                                ClaimAllBattlePassRewardsRequest{1},
                                GetBattlePassQuestsRequest{1},
                                ClaimRunnersRoadRewardRequest{"rabbit"},
                                ClaimNewMapsRequest{Qelm::GameMode::Elites, 1},
                                CreateMatchTicketRequest{{{"$me"}, Qelm::GameMode::Elites, 1, true, {}, options}},
                                FriendRequest{"$other"},
                                AddReferralFriendRequest{"$other"},
                                PlayerSearchRequest{"B", 1},
                                SetPlayerStateRequest{PlayerOnlineState::Shop},
                                GetPlayerProfileRequest{"$other"},
                                ReportRequest::CreatePlayerReport("$other", {ReportReasons::Scamming}),
                                CreateClanRequest{"Owls", {}, true, 1, {ClanTags::DUOS}, {"Any"}},
                                InviteToClanRequest{"$other"},
                                ChangeClanRankRequest{"$other", ClanRank::Officer},
                                SendClanChatRequest{"Hello"},
                                GetGlobalDuosLeaderboard()};
    std::vector<Bytes> samples;
    for (const Request& request : requests) samples.push_back(BytesOf(request.Serialize()));
    return samples;
}

// On both channels. The server may refuse anything, but must fail at nothing.
void MakeARequest(ByteView input) {
    ServedWorld& world = TheWorld();
    Core::Log::Loggers::System.level = Core::Log::LogLevel::Error;
    const auto failures = Core::Log::Logger::OnException.Subscribe([](const std::exception&) { std::abort(); });
    const std::string json = world.WithIds(TextOf(input));
    // What is no request at all only ends a connection, and a new login takes long.
    if (world.Server.Server.Post(json).starts_with(R"({"m":0,)")) return;
    world.Ann.Line->SendFrame(json);
    world.Server.RunFor(0.1);
    world.Ann.Line->Unread.clear();
    world.Ben.Line->Unread.clear();
    if (world.Ann.Line->IsClosed) world.Ann.LogIn();
}

std::vector<Bytes> PortSamples() {
    const auto framed = [](std::string_view content) {
        return TextOf(Socket::Serialize::StringToByteArrayWithLengthPrepend(content));
    };
    std::vector<Backend::PartyMessage> messages(7);
    messages[0].mutable_setplayerlobbystate()->mutable_lobbystate()->mutable_animalstate()->set_id(1000);
    messages[1].mutable_chatmessage()->set_messagetext("Hello");
    messages[2].mutable_playerstateupdate()->set_playerstate(Backend::PartyWire::CHATTING);
    messages[3].mutable_setgamemode()->set_gamemode(Backend::PartyWire::TWO_VERSUS_TWO);
    messages[4].mutable_startmatchmakingmessage()->set_ticketid("ticket");
    messages[5].mutable_reportedplayermessage()->set_targetplayer("ben");
    messages[6].mutable_playerleftmessage()->set_playerid("ben");
    std::vector<Bytes> samples{BytesOf("POST / HTTP/1.1\r\nContent-Length: 8\r\n\r\n{\"m\":37}"),
                               BytesOf(framed(R"({"m":1,"p":"ann"})") + framed(R"({"m":37})"))};
    for (const auto& message : messages) samples.push_back(BytesOf(framed(message.SerializeAsString())));
    return samples;
}

// The same bytes go to each port in two reads; to the party's also from a leader.
void FeedThePorts(ByteView input) {
    ServedWorld& world = TheWorld();
    const Backend::Ports ports = world.Ann.Ports;
    Backend::WireLine lines[] = {
        {ports.Entry, world.Turn}, {ports.Http, world.Turn}, {ports.Party, world.Turn}, {ports.Party, world.Turn}};
    Backend::PartyMessage create;
    create.mutable_connectionrequest()->set_playerid(world.Ann.PlayerId);
    lines[3].SendFrame(create.SerializeAsString());
    for (const ByteView half : {input.first(input.size() / 2), input.subspan(input.size() / 2)}) {
        for (Backend::WireLine& line : lines) {
            if (!half.empty()) line.Send(TextOf(half));
        }
        world.Turn();
    }
}

// A world with two friends in a clan, as it lies on the disk.
struct SavedWorld {
    SavedWorld() {
        Settings.DataFolder = Folder.Path;
        TestServer server(Clock, Settings);
        const Backend::Pump turn = [&] { server.Update(); };
        Backend::WirePlayer ann{server.Server.GetPorts(), turn, "Ann"}, ben{server.Server.GetPorts(), turn, "Ben"};
        ann.Code(FriendRequest{ben.PlayerId});
        ben.Code(FriendRequest{ann.PlayerId});
        Ann = ann;
        Ben = ben;
        for (const auto& [id, clan] : server.World().Clans.All()) Clan = id;
        server.World().Transact([&] {
            for (const Credentials& player : {Ann, Ben}) {
                Backend::JoinClan(server.World(), server.World().Clans.Edit(Clan),
                                  server.World().Players.Edit(player.PlayerId));
            }
        });
    }

    // By the letter with which an input begins.
    std::map<char, std::pair<std::string_view, std::string>> Rows() const {
        return {{'a', {"accounts", Ann.PlayerId}}, {'c', {"clans", Clan}}, {'w', {"world", Backend::Chronicle::Id}}};
    }

    const DateTime Saved{2026, 3, 4, 12};
    TestClock Clock{Saved};
    ShippedConfiguration Shipped;
    TemporaryFolder Folder;
    Backend::Settings Settings = TestServer::ForTesters();
    Credentials Ann, Ben;
    std::string Clan;
};

SavedWorld& TheSavedWorld() {
    static SavedWorld world;
    return world;
}

std::vector<Bytes> RowSamples() {
    const SavedWorld& world = TheSavedWorld();
    std::vector<Bytes> samples;
    for (const auto& [letter, row] : world.Rows()) {
        samples.push_back(BytesOf(letter + *Backend::Database(world.Folder.Path).Load(row.first).at(row.second)));
    }
    return samples;
}

// Whatever one row has become, the server starts, and everybody else can play.
void OpenAWorld(ByteView input) {
    SavedWorld& world = TheSavedWorld();
    const auto known = world.Rows();
    const auto row = known.find(input.empty() ? ' ' : static_cast<char>(input[0]));
    if (row == known.end()) return;
    const TemporaryFolder copy;
    std::filesystem::copy(world.Folder.Path, copy.Path,
                          std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
    std::filesystem::remove(copy.Path / "world.sqlite.copy");  // which would mend it
    const auto& [table, id] = row->second;
    Backend::Database(copy.Path).Write(std::vector<Backend::Database::Change>{{table, id, TextOf(input.subspan(1))}});

    world.Clock.Set(world.Saved);
    Backend::Settings settings = world.Settings;
    settings.DataFolder = copy.Path;
    TestServer server(world.Clock, settings);
    const Backend::Pump turn = [&] { server.Update(); };
    world.Clock.Set(world.Saved + TimeSpan::FromDays(28));
    const Backend::WirePlayer ann(server.Server.GetPorts(), turn, world.Ann);
    Backend::WirePlayer ben(server.Server.GetPorts(), turn, world.Ben);
    if (ben.Login.Username != "Ben" || ben.Code(GetGlobalDuosLeaderboard()) != 0) std::abort();
}

const bool rows = Register("rows", {RowSamples, OpenAWorld, true});
const bool requests = Register("requests", {RequestSamples, MakeARequest, true});
const bool serverPorts = Register("server_ports", {PortSamples, FeedThePorts});

}  // namespace

}  // namespace Vantrell::Fuzz
