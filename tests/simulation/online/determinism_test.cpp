// The two things that every behaviour can break: that frames computed again come out the same, and that a client which
// hears of the others late ends up with the server's race.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "simulation/config/avatar_config.h"
#include "simulation/config/powerups/powerup_config.h"
#include "support/log_capture.h"
#include "support/online_race.h"

namespace Vantrell::Qelm {

namespace {

// Two restless players and two bots on a shipped map. The seed chooses the map, the animals and their loadouts.
TestRaceSetup LivelyRace(int seed, GameMode mode = GameMode::QuickPlay) {
    const QelmConfig& config = ShippedRaceConfig();
    TestRaceSetup setup{.runners = 2, .bots = 2, .mode = mode, .seed = seed};
    std::vector<MapHeader> maps = config.Maps;
    // Maps in pool 0 are left out before the seed chooses by remainder.
    std::erase_if(maps, [](const MapHeader& map) { return map.mapPool == 0; });
    setup.mapId = maps[seed % maps.size()].mapId;

    NOX::NOXRandom random(seed);
    // Each call advances the generator, so the order of the picks is part of what a seed means.
    // The map of choices is sorted by category, which keeps that order fixed.
    const auto pick = [&](const auto& list) { return list[random.NextInt(9973) % list.size()]; };
    std::map<PowerupCategory, std::vector<int>> choices;
    for (const auto& [id, powerup] : config.GetPowerups()) {
        // Powerups that belong to a parent are not offered, nor are ids from 7600 up.
        if (powerup->ParentEntityId < 1 && id < 7600) choices[powerup->Category].push_back(id);
    }
    // Four animals, for the two players and the two bots.
    for (int runner = 0; runner < 4; ++runner) {
        AnimalState& animal = setup.animals.emplace_back();
        animal.id = pick(config.Avatars)->id;
        for (const auto& [category, ids] : choices)
            animal.powerupLoadout.SetSelectedPowerupForCategory(category, pick(ids));
    }
    return setup;
}

// An idle race would pass anything.
void ExpectItWasLively(TestRace& race) {
    int hits = 0;
    for (const PlayerEntity* runner : race.Session().GetAllPlayers()) {
        EXPECT_GT(runner->GetPosition(0).X, Units(50)) << runner->ToString();
        hits += static_cast<int>(runner->HitData.size());
    }
    // The hits are summed over all runners, so one runner may have taken both.
    EXPECT_GE(hits, 2);
}

bool IsError(const std::string& line) { return !line.starts_with("info"); }

// Forgets to keep its count in the snapshot.
class Forgetful : public EntityBehavior {
public:
    explicit Forgetful(Entity& entity) : EntityBehavior(entity, entity.GetSession()) {}
    // The count is written to the state, but the next value comes from _frames, which a rewind
    // does not set back. Frames computed again therefore get higher numbers than the first time.
    void FixedUpdate(int offset, bool) override { _entity.AsPlayer()->GetPlayerState(offset).TargetFrame = ++_frames; }

private:
    int _frames = 0;
};

class Rollbacks : public testing::TestWithParam<int> {};
// The end of the range is excluded, so the seeds are 1, 2 and 3, and the last of them plays
// TwoVsTwo.
INSTANTIATE_TEST_SUITE_P(Seeds, Rollbacks, testing::Range(1, 4));

class OnlineClients : public testing::TestWithParam<RemotePlayer::Detail> {};
INSTANTIATE_TEST_SUITE_P(Details, OnlineClients,
                         testing::Values(RemotePlayer::Detail::Inputs, RemotePlayer::Detail::InputsAndSnapshots));

}  // namespace

TEST_P(Rollbacks, ChangeNothingInAWholeRace) {
    LogCapture log;
    const int seed = GetParam();
    TestRace race(LivelyRace(seed, seed % 3 == 0 ? GameMode::TwoVsTwo : GameMode::QuickPlay));
    RestlessHands hands[] = {RestlessHands(seed), RestlessHands(100 + seed)};
    while (!race.Session().GameOver() && race.Frame() < 2000) {
        // Inputs are set before the step that uses them. The hands are seeded too, so a failing
        // seed can be played again.
        for (int runner = 0; runner < 2; ++runner) race.Hold(runner, hands[runner].Next());
        race.Step();
    }
    ExpectItWasLively(race);

    const RollbackReport report = race.CheckRollbacks({.every = 12});
    EXPECT_EQ(report.difference, "");
    // Without these minimums the check could pass by rolling back too rarely, or never across a
    // powerup.
    EXPECT_GT(report.rollbacks, 80);
    EXPECT_GT(report.powerupsUndone, 20);
    EXPECT_THAT(log.Lines(), testing::IsEmpty());
}

TEST(RollbackCheck, NamesFrameEntityAndFieldOfForgottenState) {
    TestRace race;
    race.Do([](QelmSession& session, int) {
        PlayerEntity& runner = *session.GetAllPlayers()[0];
        runner.AddBehavior(std::make_unique<Forgetful>(runner));
    });
    race.Step(30);
    // The count equals the frame at first, so frame 9 holds 9. The check runs on to frame 20 and
    // goes back to 8, but the count stays at 20 and frame 9 now gets 21.
    EXPECT_EQ(race.CheckRollbacks({.every = 20, .from = 1}).difference,
              "frame 9, " + race.Runner().ToString() + ": TargetFrame: 9 / 21 (computed again, from frame 8)");
}

TEST_P(OnlineClients, AgreeWithTheServerInEveryConfirmedFrame) {
    LogCapture log;
    // The seed depends on the level of detail, so the two variants play different races.
    OnlineRace race(LivelyRace(1 + static_cast<int>(GetParam())), {.delay = 120, .jitter = 50, .lossPercent = 3},
                    GetParam());
    EXPECT_EQ(race.RunTo(1100), "");
    ExpectItWasLively(race.server);
    for (const OnlineRace::Peer& peer : race.peers) {
        const RollbackDriver::Metrics& metrics = peer.driver.GetMetrics();
        EXPECT_GT(peer.framesCompared, 1080);
        EXPECT_GT(metrics.hashesCompared, 1000);
        EXPECT_GT(metrics.rollbacks, 100);
        // One sum covers three counters, and it is zero only if none of them has moved.
        EXPECT_EQ(metrics.hashMismatches + metrics.resyncsRequested + metrics.unreadableStates, 0);
    }
    EXPECT_THAT(log.Lines(), testing::IsEmpty());
}

TEST(OnlineRace, AClientComesBackFromEveryBlackout) {
    LogCapture log;
    OnlineRace race(LivelyRace(3), {.delay = 50, .jitter = 20, .lossPercent = 10});
    OnlineRace::Peer& unlucky = race.peers[0];
    unlucky.tamper = [](int frame, OnlineRace::Bytes& state) {
        // Empties the states of the first 9 frames in every hundred, and of 40 frames from 600 on.
        // The last gap ends at 1008, which leaves time to recover before 1090.
        if (frame % 100 < (frame / 100 == 6 ? 40 : 9)) state.clear();
    };
    EXPECT_EQ(race.RunTo(1090), "");
    ExpectItWasLively(race.server);
    EXPECT_GE(unlucky.driver.GetMetrics().resyncsReceived, 7);
    // Fewer frames than in an undisturbed run can be compared, but the comparison must have
    // reached the end again.
    EXPECT_GT(unlucky.framesCompared, 800);
    EXPECT_GT(unlucky.comparedUpTo, 1080);
    // Lines that begin with info are accepted here, unlike in the other online test, where the log
    // has to stay empty.
    EXPECT_THAT(log.Lines(), testing::Not(testing::Contains(testing::Truly(IsError))));
}

}  // namespace Vantrell::Qelm
