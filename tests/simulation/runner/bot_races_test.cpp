// Four bots race on every map that ships with the game, with all animals and powerups in turn.

#include <gmock/gmock.h>

#include "courses.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/powerups/powerup_config.h"
#include "support/log_capture.h"

namespace Vantrell::Qelm {
namespace {

using enum BotDifficultySetting;

constexpr int FramesPerSecond = QelmConfig::FramesPerSecond;
constexpr BotDifficultySetting difficulties[] = {Easy, Medium, Hard, Expert};

// Another animal with another choice of powerups for each number.
AnimalState Entrant(int number) {
    // The same number gives the same animal and the same choice each time, so a failure can be
    // repeated. Numbers beyond the end of a list start again at its beginning.
    const QelmConfig& config = ShippedRaceConfig();
    AnimalState animal;
    animal.id = config.Avatars[number % config.Avatars.size()]->id;
    for (int index = 0; index <= static_cast<int>(PowerupCategory::Special); ++index) {
        const auto category = static_cast<PowerupCategory>(index);
        std::vector<int> choice;
        for (const auto& [id, powerup] : config.GetPowerups()) {
            // A powerup with a parent is brought forth by another one, so it is no choice for a
            // loadout.
            if (powerup->Category == category && powerup->ParentEntityId == 0) choice.push_back(id);
        }
        animal.powerupLoadout.SetSelectedPowerupForCategory(category, choice.at(number % choice.size()));
    }
    return animal;
}

TestRaceSetup FourBots(int mapId, BotDifficultySetting difficulty) {
    // Gives each pair of map and difficulty a number of its own, which is also the seed. Map 3
    // with difficulty 2 has 3 * 4 + 2 = 14, and its bots are the entrants 70 to 73.
    const int race = mapId * std::ssize(difficulties) + static_cast<int>(difficulty);
    TestRaceSetup setup{.runners = 0, .bots = 4, .difficulty = difficulty, .mapId = mapId, .seed = race};
    for (int bot = 0; bot < setup.bots; ++bot) setup.animals.push_back(Entrant(5 * race + bot));
    return setup;
}

// Whoever falls off the track is put down at a box or at the start.
bool WasJustRescued(const QelmSession& session, const PlayerEntity* runner) {
    // The positions must match exactly. A runner who is merely passing by hardly ever hits such a
    // point, but one who was put down there does, and only until it moves on. So this has to be
    // asked after every frame.
    const Vector2D position = runner->GetPosition(0);
    const auto isHere = [&](const PowerupBoxEntity* box) { return box->GetPosition(0) == position; };
    return position == session.PlayerSpawnPos || std::ranges::any_of(session.PowerupBoxes, isHere);
}

class BotRaces : public testing::TestWithParam<int> {
protected:
    // Any line in the log fails the test, even if the race itself went well.
    void TearDown() override { EXPECT_THAT(log.Lines(), testing::IsEmpty()); }

    LogCapture log;
};

TEST_P(BotRaces, AllFinishInTimeWithoutARescue) {
    for (const BotDifficultySetting difficulty : difficulties) {
        SCOPED_TRACE(Format("difficulty {0}", difficulty));
        TestRace race(FourBots(GetParam(), difficulty));
        race.SkipCountdown();
        // Gives the race 90 seconds after the countdown, so bots that are stuck end the loop and
        // fail the checks below.
        for (int frame = 0; frame < 90 * FramesPerSecond && !race.Session().GameOver(); ++frame) {
            race.Step();
            for (const PlayerEntity* runner : race.Session().GetAllPlayers()) {
                // An ASSERT leaves the whole test, so the remaining difficulties are not run after
                // a rescue. The checks after the race use EXPECT and report on all four bots.
                ASSERT_FALSE(WasJustRescued(race.Session(), runner)) << runner->ToString() << " in " << race.Frame();
            }
        }
        for (int bot = 0; bot < 4; ++bot) {
            SCOPED_TRACE(Format("{0} at X = {1:F1}", race.Runner(bot), Real(race.Position(bot).X)));
            EXPECT_TRUE(race.State(bot).FinishedRace);
            EXPECT_GE(race.State(bot).FinishFrame, 35 * FramesPerSecond);
            EXPECT_GT(race.Session().GameStats.GetPlayerStats(bot).ActionsUsed, 0);
        }
    }
}

TEST_P(BotRaces, ASeedGivesTheSameRaceWithRollbacksAndAsAStoredReplay) {
    // Each map is raced at one difficulty only, chosen by its number: map 6 takes index 6 % 4 = 2,
    // which is Hard.
    const TestRaceSetup setup = FourBots(GetParam(), difficulties[GetParam() % std::size(difficulties)]);
    TestRace straight(setup);
    TestRace rewinding(setup);
    std::vector<int> hashes;
    while (!straight.Session().GameOver()) {
        // From time to time, by every depth in turn.
        if (const int frame = rewinding.Frame(); frame > 230 && frame % 10 == 0) {
            // The remainder is below RollbackWindow, so the depth runs from 1 to the whole window
            // and is never 0.
            const int depth = 1 + frame % QelmSession::RollbackWindow;
            rewinding.Session().Rewind(depth);
            // Going forward by the same depth brings the session back to its frame, so both races
            // take the next step from the same point.
            rewinding.Session().FastForward(depth);
        }
        straight.Step();
        rewinding.Step();
        hashes.push_back(straight.Session().GetHashCode());
        // Comes before the comparison of hashes because it says what differs, where a hash would
        // only tell that something does.
        ASSERT_EQ(FirstDifference(straight.Session(), rewinding.Session()), "");
        ASSERT_EQ(rewinding.Session().GetHashCode(), hashes.back()) << "frame " << straight.Frame();
    }

    // The replay goes through its JSON text, so the new session knows only what is written there.
    const QelmReplay replay = QelmReplay::Deserialize(straight.Session().CreateReplay().ToJson());
    const auto replayed = QelmSession::CreateSessionFromReplay(replay, straight.Config(), true, false, true);
    // The first hash was taken after the first step of the straight race, countdown included. The
    // replay therefore has to start from the very beginning and gets one update for each hash.
    for (const int hash : hashes) {
        replayed->FixedUpdate();
        ASSERT_EQ(replayed->GetHashCode(), hash) << "frame " << replayed->GetFrameCounter();
    }
    EXPECT_TRUE(replayed->GameOver());
    EXPECT_EQ(FirstDifference(straight.Session(), *replayed), "");
}

// The tutorial and the test track belong to no pool.
std::vector<int> RaceMapIds() try {
    std::vector<int> ids;
    for (const MapHeader& map : ShippedRaceConfig().Maps) {
        if (map.mapPool != 0) ids.push_back(map.mapId);
    }
    return ids;
} catch (const std::exception&) {
    return {1};  // a broken file should fail tests, not their listing
}

// The ids are asked for when the tests are registered, before any of them runs. An exception that
// got out of RaceMapIds would end the program there, without the result of a single test.
INSTANTIATE_TEST_SUITE_P(Map, BotRaces, testing::ValuesIn(RaceMapIds()), testing::PrintToStringParamName());

}  // namespace
}  // namespace Vantrell::Qelm
