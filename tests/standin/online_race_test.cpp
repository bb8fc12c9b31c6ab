// Whole races between server and clients, in memory: the same in every run.
#include <gmock/gmock.h>

#include "model/config/shipped_configuration.h"
#include "standin/local_race.h"

namespace Vantrell::StandIn {
namespace {

using Qelm::RemotePlayer;
using testing::Each;
using testing::Not;
using testing::StartsWith;

// Holds the client's outcome against the server's own session, which is the authority here. It can
// run only after the race, when the client has its result and statistics.
void ExpectSameRace(const HostedRace& race, const HostedRace::Human& human, const RaceClient& client) {
    ASSERT_EQ(client.GetStatus(), RaceClient::Status::Finished);
    ASSERT_EQ(client.Result->playerresults_size(), 4);
    for (const auto& result : client.Result->playerresults()) {
        // Results are matched by entity id, so the order in which the message lists them does not
        // matter.
        const Qelm::PlayerEntity& runner = *race.GetSession().GetPlayer(result.entityid());
        EXPECT_EQ(result.playerid(), runner.PlayerId);
        EXPECT_EQ(result.placement(), runner.GetRacePosition(0));
        EXPECT_EQ(result.finishframe(), runner.GetPlayerState(0).FinishFrame);
    }
    EXPECT_EQ(client.PlayerStats->podiumposition(), human.Remote.GetRunner().GetRacePosition(0));

    // Hashes are compared frame by frame. A frame that the server has no hash for makes at()
    // throw, which fails the test as well.
    for (const auto& [frame, hash] : client.ConfirmedHashes) ASSERT_EQ(hash, human.Hashes.at(frame)) << frame;
    // Equal hashes prove little if there are few of them: with 1000 on the server, the client must
    // have confirmed more than 800.
    EXPECT_GT(client.ConfirmedHashes.size(), human.Hashes.size() * 8 / 10);
    EXPECT_EQ(client.GetDriver()->GetMetrics().hashMismatches, 0);
    EXPECT_EQ(client.GetDriver()->GetMetrics().unreadableStates, 0);
}

// Pairs humans and clients by position. The clients must therefore have joined in the order of
// their seats, with one client for each human; a second connection of the same player would shift
// the pairs.
void RaceToTheEnd(LocalRace& race) {
    ASSERT_TRUE(race.RunUntilAllHaveLeft());
    auto client = race.Clients.begin();
    for (const auto& human : race.Server.GetRace()->GetHumans())
        ExpectSameRace(*race.Server.GetRace(), human, *client++);
}

// The configuration is a member so that it is there before a test's body starts and stays until
// the body has ended.
class OnlineRace : public testing::Test {
    const Game::ShippedConfiguration _shipped;
};

TEST_F(OnlineRace, WithoutLossNoDifferenceIsEverDetected) {
    auto setup = ShippedMatch();
    setup.Shape = {.Duplicates = 0.05, .Delay = 60, .Jitter = 40};
    LocalRace race(setup);
    race.Join("ann");
    race.Join("ben");
    RaceToTheEnd(race);
    for (const RaceClient& client : race.Clients) {
        const auto& metrics = client.GetDriver()->GetMetrics();
        // Lower bounds, so that the zeros checked here mean something: the clients did guess wrong
        // and correct themselves, and they did compare many hashes.
        EXPECT_GT(metrics.rollbacks, 50);
        EXPECT_GT(metrics.hashesCompared, 1000);
        EXPECT_EQ(metrics.resyncsRequested, 0);
    }
    EXPECT_THAT(race.Log.Lines(), Each(Not(StartsWith("error"))));
    const int seconds = race.Server.GetRace()->GetSession().GetFrameCounter() / 30;
    // Bytes per second for each of the two players. 700,000 bytes in 100 s would be 3500 each and
    // pass.
    EXPECT_LT(race.Server.GetBytesSent() / seconds / 2, 4000);
}

TEST_F(OnlineRace, HeavyLossIsMendedWithFullStates) {
    for (const auto detail : {RemotePlayer::Detail::Inputs, RemotePlayer::Detail::InputsAndSnapshots}) {
        auto setup = ShippedMatch(ShortRaceConfig());
        setup.Shape = {.Loss = 0.1, .Duplicates = 0.05, .Delay = 60, .Jitter = 40};
        setup.Detail = detail;
        LocalRace race(setup, ShortRaceConfig());
        race.Join("ann");
        race.Join("ben");
        // The race must exist before the 12 seconds are counted, so that the outage falls into the
        // running and not into the wait for players.
        ASSERT_TRUE(race.RunUntil([&] { return race.Server.GetRace(); }));
        race.RunFor(12);
        // For 12 frames nothing arrives at all, on top of the steady loss of a tenth. That is
        // meant to be more than repeated inputs can cover, so each client has to receive a full
        // state.
        race.Network.LosesDatagrams = true;
        race.RunFor(0.4);
        race.Network.LosesDatagrams = false;
        RaceToTheEnd(race);
        for (const RaceClient& client : race.Clients) EXPECT_GT(client.GetDriver()->GetMetrics().resyncsReceived, 0);
    }
}

// Radio holds everything for some seconds and then delivers it at once; a server that stood still does the same.
TEST_F(OnlineRace, AGapInTheLinkAndAPauseOfTheServerCostNoInputsAfterwards) {
    for (const bool isPause : {false, true}) {
        auto setup = ShippedMatch();
        setup.Shape = {.Delay = 40, .Jitter = 20};
        LocalRace race(setup);
        const RaceClient& ann = race.Join("ann");
        race.Join("ben");
        race.RunFor(16);
        // The pause leaves out Server.Update for 330 frames while network and clients go on, so
        // their datagrams pile up. In the other case everybody runs, but what is sent arrives only
        // once the 5 seconds are over.
        if (isPause) {
            for (int frame = 0; frame < 11 * 30; ++frame) {
                race.Network.RunFor(RaceClient::FrameTime);
                for (RaceClient& client : race.Clients) client.RunFrame();
            }
        } else {
            race.Network.HoldsDatagramsUntil = race.Clock.Steady() + TimeSpan::FromSeconds(5);
            race.RunFor(5);
        }
        race.RunFor(1.5);
        EXPECT_TRUE(ann.GetDriver()->IsInStep());
        const Qelm::PlayerEntity& runner = race.Server.GetRace()->GetHumans().at(0).Remote.GetRunner();
        // Counted only after 1.5 s of recovery: inputs lost through the gap itself are accepted,
        // and just what goes missing in the 10 s afterwards is held to three.
        const int missingBefore = runner.MissingInputs;
        race.RunFor(10);
        EXPECT_LE(runner.MissingInputs, missingBefore + 3) << isPause;
    }
}

TEST_F(OnlineRace, WhoHearsTheStartLateCatchesUpDuringTheCountdown) {
    LocalRace race(ShippedMatch(ShortRaceConfig()), ShortRaceConfig());
    race.Join("ann");
    // With ben absent the race does not begin at once, but about 8 s after ann has joined. The
    // loss from 7.9 s to 8.9 s covers that moment, so she misses the first news of the start.
    race.RunFor(7.9);
    race.Network.LosesDatagrams = true;
    race.RunFor(1);
    race.Network.LosesDatagrams = false;
    race.RunFor(9);
    const Qelm::PlayerEntity& runner = race.Server.GetRace()->GetHumans().at(0).Remote.GetRunner();
    const int missingAtTheStart = runner.MissingInputs;
    RaceToTheEnd(race);
    // Some of her uploads must have been dropped, or the test has not met the case it is about.
    // From the start of the running onwards not a single input may be missing.
    EXPECT_GT(race.Server.GetRace()->GetHumans()[0].UploadsDropped, 0);
    EXPECT_EQ(runner.MissingInputs, missingAtTheStart);
}

TEST_F(OnlineRace, ATeamRacesOverUdpAndTcp) {
    auto setup = ShippedMatch(ShortRaceConfig());
    // The mode has to be set before the race is built, since LocalRace copies the match and gives
    // that copy to each client that joins.
    setup.Match.Mode = Qelm::GameMode::TwoVsTwo;
    LocalRace race(setup, ShortRaceConfig());
    race.Log.Allow({"Connection refused"});
    race.Network.Delay = TimeSpan::FromMilliseconds(30);
    RaceClient& ann = race.Join("ann");
    // Nobody listens on UDP port 1, so ben is refused there and has to come in over TCP. The log
    // is told to expect that refusal.
    RaceClient& ben = race.Join("ben", "ben-token", "local", 1);
    RaceToTheEnd(race);
    EXPECT_TRUE(ben.GetModule().TcpClient && !ann.GetModule().TcpClient);
    ASSERT_TRUE(ann.TeamStats && ben.TeamStats);
    EXPECT_EQ(ann.TeamStats->podiumposition(), ben.TeamStats->podiumposition());
}

TEST_F(OnlineRace, ACustomGameTellsOfEachFinishAndEndsWithItsLastRunner) {
    auto setup = ShippedMatch(ShortRaceConfig());
    setup.Match.Mode = Qelm::GameMode::CustomGame;
    setup.Shape = {.Delay = 40, .Jitter = 20};
    LocalRace race(setup, ShortRaceConfig());
    const RaceClient& ann = race.Join("ann");
    race.Join("ben");
    // Stops at three, because the fourth finish ends the race. A null race means that it has not
    // begun yet.
    for (int home = 1; home < 4; ++home) {
        const HostedRace* hosted = nullptr;
        const auto isHome = [&] {
            hosted = race.Server.GetRace();
            return hosted && hosted->GetSession().NumPlayersFinished >= home;
        };
        ASSERT_TRUE(race.RunUntil(isHome));
        // Six frames, enough for the news of the finish to cross a link with 40 ms of delay and
        // some jitter.
        race.RunFor(0.2);
        EXPECT_GE(ann.GetSession()->NumPlayersFinished, home);
    }
    ASSERT_TRUE(race.RunUntilAllHaveLeft());
    ASSERT_EQ(ann.GetStatus(), RaceClient::Status::Finished);
    // Shows that the last runner ended the race and not the limit on frames.
    EXPECT_LT(race.Server.GetRace()->GetSession().GetFrameCounter(), Qelm::QelmSession::MaxFrameCount);
}

}  // namespace
}  // namespace Vantrell::StandIn
