/*
 * Tests the checks of the race configuration, which CheckRaceData runs on files below
 * Config/Static, collecting the problems in an AuthoredData. One test puts in the mistakes of a
 * whole table and looks for the message of each row in the one list that results; the other
 * removes a file and expects a single reason. As the mistakes share one load, a row must leave the
 * files loadable and must not undo or mask another.
 */
#include <gmock/gmock.h>

#include "authoring/checks/data_check.h"
#include "support/shipped_files.h"

namespace Vantrell::Authoring {
namespace {

using namespace testing;

// The mistakes are made all at once, so that the files are loaded only once.
TEST(RaceData, NamesFileFieldAndReason) {
    // Several rows work on the raw text, so they needn't know the shipped value: a 1 written
    // before a number turns 0.5 into 10.5, and a minus changes the sign. A renamed key makes the
    // field go missing.
    const struct {
        std::string file, written, changed, problem;
    } cases[] = {
        {"avatars.json", R"("id": 1001)", R"("id": 1002)", "1001.id: it differs from the key"},
        {"avatars.json", R"("Ability": 7600)", R"("Ability": 0)", "1000.ArsenalConfig.Ability: there is no 0"},
        {"avatars.json", R"("Ability": 7603, "Passive": 7800)", R"("Ability": 7602, "Passive": 7802)",
         "1004.ArsenalConfig: another animal has the same"},
        {"avatars.json", R"("VaultId": 7995)", R"("VaultId": 7990)", "1000.VaultingConfig.VaultId: there is no 7990"},
        {"avatars.json", R"("JumpModifierId": 44)", R"("JumpModifierId": 244)", "JumpModifierId: there is no 244"},
        {"avatars.json", R"("GroundCosine": )", R"("GroundCosine": 1)", "1000.TerrainDetectionConfig: the cosines"},
        {"avatars.json", R"("WallCosine": )", R"("WallCosine": 1)", "WallCosine: above 0.65"},
        {"avatars.json", R"("HeightTolerance": )", R"("HeightTolerance": 1)", "HeightTolerance: above 0.95"},
        {"avatars.json", R"("SplatSpeed")", R"("Splat")", "1000.SplatSpeed: it must exceed"},
        {"powerupDropTables.json", R"("CatchUp": 60)", R"("Special": 60)", "DropTable4vs.CatchUpTable.weights.CatchUp"},
        {"powerupDropTables.json", R"("Trap": )", R"("Trap": 9999)", "PositionIndex.0.weights: their sum is too large"},
        {"powerupDropTables.json", R"("FarDrop)", R"("Drop)", "FarDropTableByPositionIndex: a table for each of 4"},
        {"powerupDropTables.json", "7994", "7990", "CatchUpPowerup: there is no 7990"},
        {"powerupDropTables.json", R"("BackupCategory")", R"("Backup")", "Rules.BackupCategory"},
        {"powerupDropTables.json", R"(2, "Cooldown")", R"(6, "Cooldown")", "CatchUp can't have a cooldown"},
        {"powerupDropTables.json", R"("GuaranteedDrop": 4)", R"("GuaranteedDrop": 2)",
         "LeaderEqualizer.GuaranteedDrop"},
        {"catchUpConfig.json", R"({"Distance": 0})", R"({"Distance": 99999999})", "Leader: thresholds by ascending"},
        {"catchUpConfig.json", R"("ForceRatio")", R"("ExcludedEffects": [244], "ForceRatio")", "there is no 244"},
        {"race.json", R"("State": 3)", R"("State": 4)", "ZoomData: the state 3 is missing"},
        {"mapSceneIndex.json", R"("MapId": 2)", R"("MapId": 22)", "2: each map needs one scene"},
        {"Maps/1.json", R"("FinishPosition": {"X": )", R"("FinishPosition": {"X": -)", "the start must lie left"},
        {"Maps/2.json", "\n", "\n\n", "run `author maps`"},
    };
    ShippedFiles files;
    // The changes follow the order of the table, so a later row for the same file meets the text
    // that the earlier ones have left, and what it replaces must still be there.
    for (const auto& [file, written, changed, problem] : cases) files.Change("Config/Static/" + file, written, changed);
    AuthoredData data;
    CheckRaceData(data);
    for (const auto& [file, written, changed, problem] : cases) {
        EXPECT_THAT(data.Problems, Contains(AllOf(StartsWith("Config/Static/" + file + ": "), HasSubstr(problem))));
    }
}

TEST(RaceData, TellsWhyTheConfigurationDoesNotLoad) {
    ShippedFiles files;
    files.Files.erase("Config/Static/effects.json");
    AuthoredData data;
    CheckRaceData(data);
    // ElementsAre wants this message alone: a configuration that can't be loaded must not bring
    // further problems from checks that lack their data.
    EXPECT_THAT(data.Problems, ElementsAre("Config/Static/effects.json: the file is missing"));
}

}  // namespace
}  // namespace Vantrell::Authoring
