/*
 * Loads the whole configuration through its factory, first as shipped and then with single files
 * altered, and checks both the values and the messages of failures. ShippedFiles stands between
 * the loader and the files, so it has to be changed before Load and stay alive until Load returns.
 * The later tests look at what copies of a configuration and sessions share, and at how sessions
 * number their entities.
 */
#include "simulation/config/qelm_config.h"

#include <gmock/gmock.h>

#include "foundation/json/read_json.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/progression/battle_pass_config.h"
#include "simulation/config/progression/progression_tables.h"
#include "support/log_capture.h"
#include "support/shipped_files.h"
#include "support/test_race.h"

namespace Vantrell::Qelm {
namespace {

using namespace testing;

const std::string folder = "Config/Static/";

// Takes no arguments, so that ThrowsMessage can call it by itself.
QelmConfig Load() { return QelmConfig::QelmConfigFactory::CreateConfig(); }

// Fixed numbers have 16 fractional bits and are cut, not rounded, at 30 frames a second: 1000 / 30
// gives 2184533, 30 / 1000 gives 1966 and 1 / 30 gives 2184. Simulation results depend on these
// exact values.
static_assert(QelmConfig::FrameLengthInMilliseconds.raw == 2184533);
static_assert(QelmConfig::OneOverFrameLengthInMilliseconds.raw == 1966);
static_assert(QelmConfig::DeltaTime.raw == 2184);

TEST(QelmConfig, LoadsTheGamesFilesWithoutAWord) {
    const LogCapture log;
    const QelmConfig config = Load();
    EXPECT_THAT(log.Lines(), IsEmpty());
    EXPECT_EQ(config.GetMapHeader(2)->displayName, "Deep Woods");
    EXPECT_THAT(config.GetMapsForGroup(1), testing::Contains(testing::Field(&MapHeader::mapId, 2)));
    EXPECT_EQ(config.GameConfig->MaxAnimalLevel, 10);
    EXPECT_EQ(config.StoreConfig->animals.at("1000").title, "Fox");
    EXPECT_GT(config.StoreConfig->GetExperienceNeededToLevelToNextLevel(1), 0);
    EXPECT_FALSE(config.AwardConfig->runnersRoad.HasUnlockedRunnerPassProgression({}));
    EXPECT_FALSE(config.BattlePassConfig->BattlePasses.empty());
    EXPECT_EQ(config.RaceConfig.GetData(RaceConfig::EZoomState::COUNTDOWN)->EasingFunction, 1);
}

TEST(QelmConfig, KeepsMapsInTheOrderOfTheirFileAndSortsAnimals) {
    ShippedFiles files;
    // The key decides the id, so the 5 inside the entry is ignored. Neither numbers nor text are
    // sorted, which is why 100 comes before 2.
    files.Files[folder + "maps.json"] = R"({"100": {"mapId": 5}, "2": {}})";
    files.Files[folder + "avatars.json"] = R"({"1001": {"id": 1001}, "1000": {"id": 1000}})";
    const QelmConfig config = Load();
    EXPECT_THAT(config.Maps, ElementsAre(testing::Field(&MapHeader::mapId, 100), testing::Field(&MapHeader::mapId, 2)));
    // The list holds pointers to the very objects that GetAvatar returns, in ascending order of
    // id.
    EXPECT_THAT(config.Avatars, ElementsAre(&config.GetAvatar(1000), &config.GetAvatar(1001)));
    // Map 1 still has its own file, but without an entry in maps.json it does not exist.
    EXPECT_FALSE(config.MapExists(1));
}

TEST(QelmConfig, AMissingFileFailsTheLoad) {
    for (const std::string name : {"maps.json", "Maps/3.json", "powerups.json", "powerupDropTables.json"}) {
        ShippedFiles files;
        files.Files.erase(folder + name);
        EXPECT_THAT(Load, ThrowsMessage<JsonError>(folder + name + ": the file is missing"));
    }
}

TEST(QelmConfig, ABrokenFileFailsTheLoadAndIsNamed) {
    std::string fifteenPoints;
    // Together with the points that the map already has, these fifteen go beyond the limit of 16.
    for (int i = 0; i < 15; ++i) fifteenPoints += "{},";
    const struct {
        // In the given file, the text in written is replaced by changed. Where changed ends in
        // digits, as for FinishPosition and FrameWait, these run together with the number that
        // follows and make it huge. An empty element is put in front of the others, so its error
        // carries index 0.
        std::string file, written, changed, problem;
    } cases[] = {
        {"race.json", "100,", "100", "parse error at line 4"},
        {"race.json", "100", "\"far\"", "RaceStartSeparation: "},
        {"Maps/2.json", "\"MovementPoints\": [", "\"MovementPoints\": [" + fifteenPoints,
         "a path has at most 16 points"},
        {"Maps/1.json", "\"Terrains\": [", "\"Terrains\": [{},", "Terrains.0.points: ground needs two points"},
        {"Maps/1.json", "\"points\": [", "\"points\": [{\"X\": 99999999999999},", "far outside the world"},
        {"Maps/1.json", "\"FinishPosition\": {\"X\": ", "\"FinishPosition\": {\"X\": 9999999",
         "FinishPosition: it lies"},
        {"Maps/101.json", "\"FrameWait\": ", "\"FrameWait\": 20000000", "far beyond any race"},
        {"Maps/1.json", "\"GameplayObjects\": [", "\"GameplayObjects\": [{},", "an outline needs three points"},
        {"gameConfig.json", "\"quickplay\"", "\"slowplay\"", "Trophies.quickplay: is missing"},
        {"gameConfig.json", "\"300\"", "\"50\"", "Trophies.quickplay.50: the brackets must ascend"},
        {"gameConfig.json", "[12, 9, 5, 6, 2, 0]", "[12, 9, 5, 6]", "Trophies.2v2.100: 6 amounts were expected"},
    };
    for (const auto& [file, written, changed, problem] : cases) {
        ShippedFiles files;
        files.Change(folder + file, written, changed);
        // The message has to begin with the path, since the problem alone would not tell which of
        // many files to mend.
        EXPECT_THAT(Load, ThrowsMessage<JsonError>(AllOf(StartsWith(folder + file), HasSubstr(problem))));
    }
}

TEST(QelmConfig, TwoSeasonPassesCannotShareAnId) {
    ShippedFiles files;
    // The copy differs from the first season pass only in its file name, so the ids must collide.
    files.Files[folder + "BattlePass/twin.json"] = *files.Read(files.List(folder + "BattlePass").front());
    EXPECT_THAT(Load, ThrowsMessage<JsonError>(HasSubstr("twin.json: id: another season pass")));
}

TEST(QelmConfig, AbsentCatchUpThresholdsAreEmptyAndLoggedOnce) {
    ShippedFiles files;
    files.Files[folder + "catchUpConfig.json"] = "{}";
    const LogCapture log;
    const QelmConfig config = Load();
    // The race keeps a pointer to this configuration, which therefore has to outlive it.
    TestRace race({.runners = 2, .config = &config});
    race.SkipCountdown();
    // Thirty frames with two runners give the catch-up code many chances to complain again, yet
    // one line is all the log may hold.
    race.Step(30);
    EXPECT_GT(race.Position().X, Units(5));
    EXPECT_THAT(log.Lines(), ElementsAre(HasSubstr("catchUpConfig.json")));
}

TEST(QelmConfig, OnlyAnUnknownPowerupIsTolerated) {
    const QelmConfig& config = ShippedRaceConfig();
    const LogCapture log;
    // Id 0 stands for no powerup and is answered silently, whereas 7090 leaves a line in the log.
    // Maps, avatars and status effects have no such tolerance and throw.
    EXPECT_EQ(config.GetPowerup(0), nullptr);
    EXPECT_EQ(config.GetPowerup(7090), nullptr);
    EXPECT_THAT(log.Lines(),
                ElementsAre(EndsWith("GetPowerup config failed as the config asset is probably missing 7090")));
    EXPECT_THROW(config.GetMap(99), std::out_of_range);
    EXPECT_THROW(config.GetAvatar(99), std::out_of_range);
    EXPECT_THROW(config.GetStatusEffect(999), std::out_of_range);
}

TEST(QelmConfig, ChangingACopyLeavesTheOriginalAlone) {
    QelmConfig copy = ShippedRaceConfig();
    PowerupConfig changed = *copy.GetPowerup(7001);
    changed.CastTime = 99;
    // This replaces the entry in the copy alone. Maps are not duplicated: both configurations hand
    // out the same object.
    copy.SetPowerup(7001, changed);
    EXPECT_EQ(copy.GetPowerup(7001)->CastTime, 99);
    EXPECT_NE(ShippedRaceConfig().GetPowerup(7001)->CastTime, 99);
    EXPECT_EQ(&copy.GetMap(1), &ShippedRaceConfig().GetMap(1));
}

TEST(MapConfig, RacesShareTheGroundAndNumberBoxesBeforeObjects) {
    const MapConfig& map = ShippedRaceConfig().GetMap(1);
    QelmSession first({.mapId = 1}, ShippedRaceConfig());
    QelmSession second({.mapId = 1}, ShippedRaceConfig());
    // A new session announces each piece of ground, each box and each object with one event, the
    // ground first.
    ASSERT_EQ(first.GetEventsToFlush().size(),
              map.Terrains.size() + map.PowerupBoxes.size() + map.GameplayObjects.size());
    EXPECT_NE(first.GetEventsToFlush().front().Terrain, nullptr);
    // Equal pointers show that the ground is built once and not again for each session.
    EXPECT_EQ(first.GetEventsToFlush().front().Terrain, second.GetEventsToFlush().front().Terrain);

    const int boxes = static_cast<int>(map.PowerupBoxes.size());
    EXPECT_EQ(PowerupBoxEntity::FindAtPos(first, map.PowerupBoxes[1], Units(0.001))->GetId(), 1);
    // Ids start with the boxes at 0, so object 1 of the map has the id boxes + 1. A box added to a
    // map shifts the ids of all its objects.
    EXPECT_EQ(GameplayEntity::FindAtPos(first, map.GameplayObjects[1].center, Units(0.001)),
              GameplayEntity::GetGameplay(first, boxes + 1));
    EXPECT_TRUE(PowerupBoxEntity::IsPowerupBox(first, boxes - 1));
    EXPECT_FALSE(PowerupBoxEntity::IsPowerupBox(first, boxes));
}

}  // namespace
}  // namespace Vantrell::Qelm
