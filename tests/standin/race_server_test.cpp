/*
 * Tests the race server from the handshake to the payout, along with the files it reads. Most
 * tests build a LocalRace, let players join, move time on and then look at client status or the
 * hosted race; some speak to the server through bare sockets to send what a client would not. Two
 * drive a HostedRace directly, with their own clock and no network, so that they can move runners
 * by hand. Time advances only when a test says so, which is why the waits are exact and their
 * order matters.
 */
#include <fstream>
#include <gmock/gmock.h>

#include "model/config/shipped_configuration.h"
#include "standin/local_race.h"
#include "support/temporary_folder.h"
#include "support/test_race.h"

namespace Vantrell::StandIn {
namespace {

using namespace Qelm::Network;
using Status = RaceClient::Status;

SingleRace::Setup Match() { return ShippedMatch(ShortRaceConfig()); }

// Somebody who sends whatever it likes, and counts the answers.
struct Stranger {
    // Sends one datagram and counts what comes back within a single frame. The count starts anew
    // with each question, so a later answer would be credited to the next one.
    int Ask(LocalRace& race, ByteView datagram) {
        answers = 0;
        socket->SendTo(datagram, {race.Network.Here, GameServerUdpPort});
        race.RunFrame();
        return answers;
    }

    int answers = 0;
    // The callback holds this, so a Stranger must stay where it was built; the tests keep them in
    // lists for that reason. The socket is bound on the current network, and each test creates its
    // LocalRace before its strangers.
    std::unique_ptr<Socket::UdpSocket> socket = Current<Socket::Sockets>().BindUdp({}, [this](auto...) { ++answers; });
};

TEST(RaceServer, AnswersProbesAndHandshakesAndNothingElse) {
    LocalRace race(Match(), ShortRaceConfig());
    const Bytes syn = {0x08, 0x0D, 0x10, 0x01}, ping = {0x08, 0x09};
    // Changes one field of a greeting that is otherwise answered, so a refusal can only come from
    // that field.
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
    std::list<Stranger> strangers(3);
    // The same stranger sends all cases in turn, so a refused datagram must not spoil the good
    // greeting that follows it. The case's index is printed on failure.
    for (const auto& entry : cases)
        EXPECT_EQ(strangers.front().Ask(race, entry.datagram), entry.answers) << &entry - cases;

    // The first stranger has been greeted before and is answered again, since a greeting may be
    // repeated when its answer was lost. The other two are new.
    for (Stranger& stranger : strangers) EXPECT_EQ(stranger.Ask(race, syn), 1);
}

TEST(RaceServer, IsNeverFullOfPeersWhoDoNotSayWhoTheyAre) {
    LocalRace race(Match(), ShortRaceConfig());
    std::list<std::unique_ptr<Socket::TcpStream>> silent;
    std::list<std::unique_ptr<Socket::Operation>> connecting;
    // Opens twice as many connections as the server keeps for strangers. The streams stay in the
    // list, because dropping them would close them and relieve the server of the very load that is
    // tested.
    for (int i = 0; i < 2 * RaceServer::MaxStrangers; ++i) {
        connecting.push_back(race.Network.ConnectTcp({race.Network.Here, race.Server.TcpPort()},
                                                     [&](auto, auto stream) { silent.push_back(std::move(stream)); }));
        race.RunFrame();
    }
    race.Join("ann");
    race.Join("ben");
    race.RunFor(1);
    ASSERT_TRUE(race.Server.GetRace());
    EXPECT_THAT(race.Server.GetRace()->GetHumans(), testing::SizeIs(2));
}

TEST(RaceServer, LetsAPlayerInWhileThousandsGreet) {
    LocalRace race(Match(), ShortRaceConfig());
    const Bytes syn = {0x08, 0x0D, 0x10, 0x01};
    std::list<Stranger> crowd(400);
    race.Join("ann");
    race.Join("ben");
    for (int frame = 0; frame < 30; ++frame) {
        // 400 senders over 30 frames make 12,000 greetings within one second, while the two real
        // players must still get through their handshake and into a race.
        for (Stranger& stranger : crowd) stranger.socket->SendTo(syn, {race.Network.Here, GameServerUdpPort});
        race.RunFrame();
    }
    ASSERT_TRUE(race.Server.GetRace());
    EXPECT_THAT(race.Server.GetRace()->GetHumans(), testing::SizeIs(2));
}

TEST(RaceServer, EchoesNoProbeThatComesFromAServer) {
    LocalRace race(Match(), ShortRaceConfig());
    // Whoever sends back all that it hears, as another server does.
    int heard = 0;
    std::unique_ptr<Socket::UdpSocket> other;
    const Socket::Endpoint server{race.Network.Here, GameServerUdpPort};
    // The socket is declared before it is bound, because its own callback sends through it.
    other = race.Network.BindUdp({}, [&](std::error_code, ByteView datagram, auto) {
        ++heard;
        other->SendTo(datagram, server);
    });
    other->SendTo(Bytes{'I', '5'}, server);
    race.RunFor(1);
    // The one answer to the first probe. It is sent back and must meet silence; if the server
    // answered again, the two would keep each other busy and the count would go on rising.
    EXPECT_EQ(heard, 1);
}

// Somebody who sits in a race and sends pings without pause.
TEST(RaceServer, AnswersOnePlayersFloodBesideTheRace) {
    constexpr int pings = 200'000;
    LocalRace race(Match(), ShortRaceConfig());
    std::unique_ptr<Socket::TcpStream> stream;
    const auto connecting = race.Network.ConnectTcp({race.Network.Here, race.Server.TcpPort()},
                                                    [&](auto, auto opened) { stream = std::move(opened); });
    race.RunFrame();
    GameServerMessage request = CreateMessage(MessageType::CONNECT);
    request.mutable_connectionrequest()->set_playerid("ann");
    request.mutable_connectionrequest()->set_authtoken("ann-token");
    request.mutable_connectionrequest()->set_matchid("local");
    stream->Send(Socket::WithVarintHeader(ToBytes(request)));
    size_t answered = 0;
    // Counts only deliveries of exactly three bytes, the size of one ping with its length in
    // front, so that other messages of different size are left out.
    stream->StartReceiving([&](auto, ByteView bytes) { answered += bytes.size() == 3; });
    race.RunFrame();

    Bytes flood;
    for (int i = 0; i < pings; ++i) flood.insert(flood.end(), {0x02, 0x08, 0x09});
    // The clock runs by itself only around this one Update, so the server can notice that time
    // passes while it works through the flood. Back at 0, it moves only when the network is told
    // to run.
    race.Clock.RunAt(1);
    stream->Send(flood);
    race.Network.RunFor({});
    race.Server.Update();
    race.Clock.RunAt(0);
    race.Network.RunFor(TimeSpan::FromSeconds(1));
    EXPECT_GT(answered, 0u);
    // Some pings must be answered, but fewer than 100,000 of the 200,000: the server has to break
    // off rather than work through them all while a race waits.
    EXPECT_LT(answered, pings / 2);
}

TEST(RaceServer, AdmitsOnlyThePlayersOfItsMatch) {
    LocalRace race(Match(), ShortRaceConfig());
    // Each of these has one thing wrong: the match, a token that belongs to another player, the
    // right token written twice, no token, or a name that may not join. The doubled token shows
    // that a matching beginning is not enough.
    race.Join("ann", "ann-token", "another match");
    race.Join("ann", "ben-token", "local");
    race.Join("ann", "ann-tokenann-token", "local");
    race.Join("ann", "", "local");
    race.Join("cleo", "", "local");
    race.Join("eve", "eve-token", "local");
    // Ten seconds are longer than the server waits for latecomers, so a race would have begun if
    // anybody had been let in.
    race.RunFor(10);
    for (const RaceClient& client : race.Clients) EXPECT_EQ(client.GetStatus(), Status::Failed);
    EXPECT_FALSE(race.Server.GetRace());
}

TEST(RaceServer, ASecondConnectionTakesOverAndABotStandsInForWhoIsLate) {
    LocalRace race(Match(), ShortRaceConfig());
    const RaceClient& first = race.Join("ann");
    race.RunFor(1);
    const RaceClient& second = race.Join("ann");
    // 7.9 s after the first join there is no race yet, and 0.4 s later there is: the wait ends at
    // about 8 s and is not begun again by the second connection. Ben's place is then taken by a
    // bot, and his own arrival is refused.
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

TEST(RaceServer, WaitsForNobodyWhoRacesElsewhere) {
    LocalRace race(Match(), ShortRaceConfig());
    // With ben withdrawn there is nobody left to wait for, so the race is there after half a
    // second instead of about eight. Withdrawing ann later also works on a race in progress: her
    // client fails and the server is done.
    race.Server.Withdraw("ben");
    race.Join("ann");
    race.RunFor(0.5);
    EXPECT_TRUE(race.Server.GetRace()) << "there is no other to come";
    race.Server.Withdraw("ann");
    race.RunFor(0.5);
    EXPECT_EQ(race.Clients.front().GetStatus(), Status::Failed);
    EXPECT_TRUE(race.Server.IsDone());
}

TEST(RaceServer, GivesUpARaceToWhichNobodyIsToComeAnyMore) {
    LocalRace race(Match(), ShortRaceConfig());
    for (const char* player : {"ann", "ben"}) race.Server.Withdraw(player);
    // Done at once, without a single Update, since no race has begun and no player is left to
    // come.
    EXPECT_TRUE(race.Server.IsDone());
}

TEST(RaceServer, TellsTheOthersOfWhoLeavesOrFallsSilent) {
    for (const bool saysGoodbye : {true, false}) {
        auto setup = ShippedMatch();
        LocalRace race(setup);
        const RaceClient& ann = race.Join("ann");
        race.Join("ben");
        race.RunFor(1);
        // Destroying the client sends its goodbye. Losing datagrams for just that moment turns the
        // same departure into a silence, without disturbing ann's connection.
        race.Network.LosesDatagrams = !saysGoodbye;
        race.Clients.pop_back();
        race.Network.LosesDatagrams = false;
        const Qelm::PlayerEntity& ben = *ann.GetSession()->GetAllPlayers()[1];
        race.RunFor(0.1);
        // A goodbye is known after three frames. A silence is not, and needs up to 15 s more
        // before the server gives ben up and tells ann.
        EXPECT_EQ(ben.IsDisconnected, saysGoodbye);
        if (!saysGoodbye) race.RunFor(15);
        EXPECT_TRUE(ben.IsDisconnected);

        // The reference to ben points into ann's session and must not be used from here on. Her
        // client says goodbye as it goes, so the server is done soon after.
        race.Clients.clear();
        race.RunFor(0.1);
        EXPECT_TRUE(race.Server.IsDone());
    }
}

TEST(RaceServer, SaysGoodbyeToAGameThatHasSleptThroughItsRace) {
    LocalRace race(ShippedMatch());
    RaceClient& ann = race.Join("ann");
    race.RunFor(20);
    constexpr auto asleep = TimeSpan::FromSeconds(60);
    race.Network.HoldsDatagramsUntil = race.Clock.Steady() + asleep;
    // Only the network and the server go on for the 60 s; ann's client is not run, as if its
    // device slept. What was sent meanwhile arrives together when she wakes, and she must then
    // learn that she is out instead of racing on alone.
    for (TimeSpan slept; slept < asleep; slept = slept + RaceClient::FrameTime) {
        race.Network.RunFor(RaceClient::FrameTime);
        race.Server.Update();
    }
    race.RunFor(0.2);
    EXPECT_EQ(ann.GetStatus(), Status::Failed);
}

TEST(RaceServer, OnlyTestersEndARaceEarly) {
    const Game::ShippedConfiguration shipped;
    for (const bool obeys : {false, true}) {
        auto setup = Match();
        setup.ObeysTesters = obeys;
        LocalRace race(setup, ShortRaceConfig());
        RaceClient& ann = race.Join("ann");
        race.Join("ben");
        race.RunFor(10.5);
        // Sent in both rounds with the same race and timing, so that the setting alone decides
        // whether she has finished or is still running.
        ann.GetModule().Send(CreateMessage(MessageType::PREMATURE_FINISH));
        race.RunFor(0.3);
        EXPECT_EQ(ann.GetStatus(), obeys ? Status::Finished : Status::Running);
    }
}

TEST(RaceServer, DropsWhoStandsStill) {
    const Game::ShippedConfiguration shipped;
    Qelm::QelmConfig config = Qelm::ShippedRaceConfig();
    // A track long enough that nobody's finish ends the race during the 72 s this test takes.
    config.SetMap(1, Qelm::FlatTrack(2000));
    auto setup = ShippedMatch(config);
    setup.Match.Players[1].Token.clear();
    TestClock clock;
    MatchFileLedger ledger(setup.Match, {});
    std::vector<int> toldOf;
    HostedRace race(setup.Match, ledger, config, {true, false, false, false}, {}, [&](size_t, auto message) {
        if (message.type() == MessageType::DISCONNECTED) toldOf.push_back(message.disconnectedmessage().identity());
    });
    Qelm::PlayerEntity& ann = race.GetHumans()[0].Remote.GetRunner();
    const auto runFor = [&](int seconds, bool isHeldBack) {
        const auto place = ann.GetPlayerState(0).BodyState.Position;
        for (int frame = 0; frame < seconds * 30; ++frame) {
            clock.Advance(RaceClient::FrameTime);
            race.Update();
            if (!isHeldBack) continue;
            // Put back after each update, so to the race she stands still whatever her runner did
            // in that frame. ApplyStates has to follow, to carry the changed state over to the
            // runner.
            ann.GetPlayerState(0).BodyState.Position = place;
            ann.ApplyStates(0);
        }
    };
    runFor(32, false);
    runFor(18, true);
    // The input carries the current frame, so that it counts as given now.
    Qelm::QelmInput jump = Qelm::QelmInput::CreateEmptyInputWithFrame(race.GetSession().GetFrameCounter());
    jump.Jump = true;
    ann.AddInput(jump, false, jump.Frame);
    // By now she has been held for 36 s, but only 18 s have passed since the jump, so she stays.
    // Four more make 22 s, and she is dropped: the limit lies between the two, and an input starts
    // it anew even if she gets nowhere.
    runFor(18, true);
    EXPECT_TRUE(race.IsRacedByHuman(0)) << "she tries";
    runFor(4, true);
    EXPECT_FALSE(race.IsRacedByHuman(0));
    EXPECT_THAT(toldOf, testing::Contains(ann.GetId())) << "she hears it herself";
}

TEST(RaceServer, PaysWhoCameHomeFirstByHowTheirTeamFaresAlsoWhenTheyHaveLeft) {
    struct Ledger : RaceLedger {
        std::optional<Statistics> Settle(size_t seat, Game::Economy::RaceOutcome outcome) override {
            HaveWon[seat] = outcome.HasWon;
            Times[seat] = outcome.Milliseconds;
            return Statistics();
        }
        // The comma reports the failure first and then returns true. Any forfeit fails the test,
        // since leaving after one's own finish must not cost the reward.
        bool Forfeit(size_t seat) override { return ADD_FAILURE() << seat, true; }
        std::map<size_t, bool> HaveWon;
        std::map<size_t, int> Times;
    };
    const Game::ShippedConfiguration shipped;
    Qelm::QelmConfig config = Qelm::ShippedRaceConfig();
    config.SetMap(1, Qelm::FlatTrack(2000));
    MatchFile match = ShippedMatch(config).Match;
    match.Mode = Qelm::GameMode::TwoVsTwo;
    TestClock clock;
    Ledger ledger;
    HostedRace race(match, ledger, config, {true, true, false, false}, {}, [](size_t, auto) {});
    // Counts in frames, not in seconds as the test before does.
    const auto runFor = [&](int frames) {
        for (; frames > 0; --frames) {
            clock.Advance(RaceClient::FrameTime);
            race.Update();
        }
    };
    const auto bringHome = [&](int human) {
        Qelm::PlayerEntity& runner = race.GetHumans()[human].Remote.GetRunner();
        // Places the runner just past the finish line, then gives the race three frames to notice
        // it.
        runner.GetPlayerState(0).BodyState.Position.X = race.GetSession().FinishLinePos.X + NOX::FixedMath::One;
        runner.ApplyStates(0);
        runFor(3);
    };
    runFor(300);
    bringHome(0);
    // The first of the pair is home and leaves, but how the team fares is still open. So nothing
    // is settled yet and the race still owes results.
    race.Leave(0);
    EXPECT_TRUE(race.OwesResults());
    EXPECT_THAT(ledger.HaveWon, testing::IsEmpty());
    bringHome(1);
    EXPECT_FALSE(race.OwesResults());
    // Only the second finish settles the pair, the one who has left included. Both get the same
    // time, that of the one who came home later.
    EXPECT_THAT(ledger.HaveWon, testing::Contains(std::pair(size_t{0}, true)));
    EXPECT_EQ(ledger.Times.at(0), ledger.Times.at(1)) << "a pair is as fast as its second";
}

TEST(RaceServer, StatisticsNameTotalsOnlyWhereItKnowsWhatWasBefore) {
    const Game::ShippedConfiguration shipped;
    auto setup = Match();
    const auto stats = [&] {
        // A new ledger for each call, so that changes to the match made in between are seen. The
        // result is returned as a copy and outlives that ledger.
        return MatchFileLedger(setup.Match, setup.FinishTimes).Settle(1, {.AnimalId = 1001, .Place = 2})->Player;
    };
    EXPECT_EQ(stats().trophiesrewards(0).trophies(), 8);
    EXPECT_EQ(stats().finishtimepercentiles_size(), 3);
    // Without known progress the new totals cannot be worked out, so those fields must be left out
    // rather than filled with a guess.
    EXPECT_FALSE(stats().has_playerexperiencepatch() || stats().has_animalexperiencestate());

    setup.Match.Players[1].Progress = {.Level = 1, .Experience = 10'000, .AnimalExperience = 5};
    EXPECT_GT(stats().playerlevelpatch().leveldiff(), 1);
    // 5 from before and 13 for this race make 18.
    EXPECT_EQ(stats().animalexperiencestate().experienceproduct(), 5 + 13);
}

TEST(MatchFile, NamesWhatIsWrong) {
    const struct {
        std::string_view file, written, changed, problem;
    } cases[] = {{MatchFile::DefaultPath, R"("mapId": 1)", R"("mapId": 999)", "mapId: there is no such map"},
                 {MatchFile::DefaultPath, R"("mapId": 1)", R"("mapId": 101)", "mapId: its loop"},
                 {MatchFile::DefaultPath, R"("id": "ben")", R"("id": "ann")", "players[1]: needs an id of its own"},
                 {MatchFile::DefaultPath, R"("difficulty": 3)", R"("difficulty": 4)", "players[2]: a difficulty"},
                 {FinishTimes::DefaultPath, "00,", "00000,", "1: must ascend"}};
    const TemporaryFolder folder;
    const std::string path = folder.Path / "changed.json";
    for (const auto& entry : cases) {
        std::ifstream sound{std::string(entry.file)};
        std::string text(std::istreambuf_iterator<char>(sound), {});
        // Changes the first place where the text occurs. Should the shipped file no longer contain
        // it, replace throws here and the test fails, so a new layout of that file needs new
        // entries above. The stream is a temporary and has written and closed the file before it
        // is loaded.
        std::ofstream(path) << text.replace(text.find(entry.written), entry.written.size(), entry.changed);
        const auto load = [&] {
            // For the finish times this call already throws, so the match is not loaded. In that
            // case three more zeros turn 61200 into 61200000, and the next time is no longer
            // greater.
            if (entry.file == FinishTimes::DefaultPath) FinishTimes::Load(path);
            MatchFile::Load(path, ShortRaceConfig());
        };
        EXPECT_THAT(load, testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(std::string(entry.problem))));
    }
}

TEST(FinishTimes, AreKnownOfEachTrackThatPlayersMeet) {
    const FinishTimes times = FinishTimes::Load();
    for (const Qelm::MapHeader& map : Qelm::ShippedRaceConfig().Maps) {
        // Maps of pool 0 need no times. For others the message names the command that makes them.
        EXPECT_TRUE(map.mapPool == 0 || times.contains(map.mapId))
            << "author times --map " << map.mapId << " is missing";
    }
}

}  // namespace
}  // namespace Vantrell::StandIn
