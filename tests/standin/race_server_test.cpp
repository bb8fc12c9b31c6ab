#include <fstream>
#include <gmock/gmock.h>

#include "standin/local_race.h"
#include "standin/race/race_statistics.h"
#include "support/temporary_folder.h"

namespace Vantrell::StandIn {
namespace {

using namespace Qelm::Network;
using Status = RaceClient::Status;

RaceServer::Setup Match() { return ShippedMatch(ShortRaceConfig()); }

// Somebody who sends whatever it likes, and counts the answers.
struct Stranger {
    int Ask(LocalRace& race, ByteView datagram) {
        answers = 0;
        socket->SendTo(datagram, {race.Network.Here, GameServerUdpPort});
        race.RunFrame();
        return answers;
    }

    int answers = 0;
    std::unique_ptr<Socket::UdpSocket> socket = Current<Socket::Sockets>().BindUdp({}, [this](auto...) { ++answers; });
};

TEST(RaceServer, AnswersProbesAndHandshakesAndNothingElse) {
    LocalRace race(Match(), ShortRaceConfig());
    const Bytes syn = {0x08, 0x0D, 0x10, 0x01}, ping = {0x08, 0x09};
    const auto synWith = [&](auto change) {
        GameServerMessage message = ParseMessage(syn);
        change(message);
        return ToBytes(message);
    };
    const struct {
        Bytes datagram;
        int answers;
    } cases[] = {{{'I', '5'}, 1},
                 {Bytes(17, 'I'), 0},
                 {{}, 0},
                 {{0xFF}, 0},
                 {{0x08, 0x01, 0x10, 0x01}, 0},
                 {synWith([](auto& message) { message.set_sequencenumber(2); }), 0},
                 {synWith([](auto& message) { message.set_segmentationid(1); }), 0},
                 {synWith([](auto& message) { message.set_statedata(std::string(1400, 'x')); }), 0},
                 {syn, 1},
                 {{0x08, 0x0B}, 0},
                 {ping, 0}};
    std::list<Stranger> strangers(RaceServer::MaxPeers + 1);
    for (const auto& entry : cases)
        EXPECT_EQ(strangers.front().Ask(race, entry.datagram), entry.answers) << &entry - cases;

    for (Stranger& stranger : strangers) EXPECT_EQ(stranger.Ask(race, syn), &stranger != &strangers.back());
    for (int second = 0; second < 15; ++second) {
        for (Stranger& stranger : strangers) stranger.Ask(race, ping);
        race.RunFor(0.7);
    }
    EXPECT_EQ(strangers.back().Ask(race, syn), 1) << "who never says who he is loses his place";
}

TEST(RaceServer, AdmitsOnlyThePlayersOfItsMatch) {
    LocalRace race(Match(), ShortRaceConfig());
    race.Join("ann", "ann-token", "another match");
    race.Join("ann", "ben-token", "local");
    race.Join("ann", "ann-tokenann-token", "local");
    race.Join("ann", "", "local");
    race.Join("cleo", "", "local");
    race.Join("eve", "eve-token", "local");
    race.RunFor(10);
    for (const RaceClient& client : race.Clients) EXPECT_EQ(client.GetStatus(), Status::Failed);
    EXPECT_FALSE(race.Server.GetRace());
}

TEST(RaceServer, ASecondConnectionTakesOverAndABotStandsInForWhoIsLate) {
    LocalRace race(Match(), ShortRaceConfig());
    const RaceClient& first = race.Join("ann");
    race.RunFor(1);
    const RaceClient& second = race.Join("ann");
    race.RunFor(6.9);
    EXPECT_EQ(first.GetStatus(), Status::Failed);
    EXPECT_FALSE(second.GetSession());
    race.RunFor(0.4);
    ASSERT_TRUE(second.GetSession());
    EXPECT_TRUE(second.GetSession()->GetAllPlayers()[1]->IsBot);

    const RaceClient& late = race.Join("ben");
    race.RunFor(1);
    EXPECT_EQ(late.GetStatus(), Status::Failed);
}

TEST(RaceServer, TellsTheOthersOfWhoLeavesOrFallsSilent) {
    for (const bool saysGoodbye : {true, false}) {
        auto setup = ShippedMatch();
        LocalRace race(setup);
        const RaceClient& ann = race.Join("ann");
        race.Join("ben");
        race.RunFor(1);
        race.Network.LosesDatagrams = !saysGoodbye;
        race.Clients.pop_back();
        race.Network.LosesDatagrams = false;
        const Qelm::PlayerEntity& ben = *ann.GetSession()->GetAllPlayers()[1];
        race.RunFor(0.1);
        EXPECT_EQ(ben.IsDisconnected, saysGoodbye);
        if (!saysGoodbye) race.RunFor(15);
        EXPECT_TRUE(ben.IsDisconnected);

        race.Clients.clear();
        race.RunFor(0.1);
        EXPECT_TRUE(race.Server.IsDone());
    }
}

TEST(RaceServer, OnlyTestersEndARaceEarly) {
    for (const bool obeys : {false, true}) {
        auto setup = Match();
        setup.ObeysTesters = obeys;
        LocalRace race(setup, ShortRaceConfig());
        RaceClient& ann = race.Join("ann");
        race.Join("ben");
        race.RunFor(10.5);
        ann.GetModule().Send(CreateMessage(MessageType::PREMATURE_FINISH));
        race.RunFor(0.3);
        EXPECT_EQ(ann.GetStatus(), obeys ? Status::Finished : Status::Running);
    }
}

TEST(RaceServer, StatisticsNameTotalsOnlyWhereItKnowsWhatWasBefore) {
    auto setup = Match();
    MatchFile::Player player = setup.Match.Players[1];
    const auto stats = [&] { return CreatePlayerStats(player, 2, 1, setup.Rewards, ShortRaceConfig()); };
    EXPECT_EQ(stats().trophiesrewards(0).trophies(), setup.Rewards.Trophies[1]);
    EXPECT_EQ(stats().finishtimepercentiles_size(), 3);
    EXPECT_FALSE(stats().has_playerexperiencepatch() || stats().has_animalexperiencestate());

    player.Progress = {.Level = 1, .Experience = 10'000, .AnimalExperience = 5};
    EXPECT_GT(stats().playerlevelpatch().leveldiff(), 1);
    EXPECT_EQ(stats().animalexperiencestate().experienceproduct(), 5 + setup.Rewards.AnimalExperience[1]);
}

TEST(MatchFile, NamesWhatIsWrong) {
    const struct {
        std::string_view file, written, changed, problem;
    } cases[] = {{MatchFile::DefaultPath, R"("mapId": 1)", R"("mapId": 999)", "mapId: there is no such map"},
                 {MatchFile::DefaultPath, R"("mapId": 1)", R"("mapId": 101)", "mapId: its loop"},
                 {MatchFile::DefaultPath, R"("id": "ben")", R"("id": "ann")", "players[1]: needs an id of its own"},
                 {MatchFile::DefaultPath, R"("difficulty": 3)", R"("difficulty": 4)", "players[2]: a difficulty"},
                 {Rewards::DefaultPath, "[30,", "[-30,", "never takes anything away"},
                 {Rewards::DefaultPath, "000,", "000000,", "finishTimes.1: must ascend"}};
    const TemporaryFolder folder;
    const std::string path = folder.Path / "changed.json";
    for (const auto& entry : cases) {
        std::ifstream sound{std::string(entry.file)};
        std::string text(std::istreambuf_iterator<char>(sound), {});
        std::ofstream(path) << text.replace(text.find(entry.written), entry.written.size(), entry.changed);
        const auto load = [&] {
            if (entry.file == Rewards::DefaultPath) Rewards::Load(path, Qelm::GameMode::QuickPlay);
            MatchFile::Load(path, ShortRaceConfig());
        };
        EXPECT_THAT(load, testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(std::string(entry.problem))));
    }
}

}  // namespace
}  // namespace Vantrell::StandIn
