/*
 * Builds small scenes from JSON text, exports them as maps for the simulation and checks both the
 * data and the problems reported. ExportScene does the whole way from text to ExportedMap, and
 * Mover supplies the text of a moving platform with as many points as asked for. The cases hand
 * over only the objects and, where it matters, the settings of the map, as fragments that must fit
 * into the surrounding JSON.
 */
#include <gmock/gmock.h>

#include "platform/scenes/data_reader.h"
#include "race/track/map_info.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"
#include "support/test_race.h"

namespace Vantrell::Game {
namespace {

using namespace testing;
using Qelm::Units;

// Puts the objects below one root that carries the MapInfo, reads the scene and exports from that
// root. The info text replaces the default completely, so a caller that passes a version gives no
// MapId. The scene owns its objects, which is why the export has to happen before it goes out of
// scope.
ExportedMap ExportScene(const std::string& objects, const std::string& info = R"("MapId": 9)") {
    TestStage stage;
    stage.Files["scenes/trial.json"] = R"({"name": "Trial", "objects": [{"components": [{"component": "MapInfo", )" +
                                       info + R"(}], "children": [)" + objects + "]}]}";
    DataReader reader("scenes/trial.json");
    reader.Open();
    const DataReader::Scene scene = reader.ReadScene();
    SceneObject* root = scene.roots.front().get();
    return root->GetComponent<MapInfo>()->Export(scene.name, {&root, 1});
}

std::string Mover(int points) {
    std::string path;
    // Points lie one unit apart along X, so Mover(4) gives a path through 0, 1, 2 and 3.
    for (int i = 0; i < points; ++i) path += (i > 0 ? "," : "") + Format("{{\"Position\": [{0}, 0]}}", i);
    return R"({"template": "Track/Lift", "movement": {"LoopHandling": "Invert", "Points": [)" + path + "]}}";
}

TEST(MapExport, TakesActiveObjectsInOrderAndTheLastStartLine) {
    const LogCapture log;
    const auto [header, scene, map, problems] = ExportScene(R"(
        {"place": {"position": [1, 0, 0]}, "components": [{"component": "StartLine"}], "children": [
            {"template": "Track/Lever", "fires": ["#pad"], "size": [2, 4]}]},
        {"template": "Track/Bots", "active": false},
        {"template": "Track/Pad", "id": "pad", "duration": 9, "place": {"position": [5, 0, 0]}},
        {"template": "Track/Jelly", "hold": 4, "place": {"position": [9, 0, 0], "rotation": [0, 0, 90]},
         "boost": {"Absolute": {"SpeedBoost": 10}}},
        {"place": {"position": [2, 3, 0]}, "components": [{"component": "StartLine"}]})");
    EXPECT_THAT(problems, IsEmpty());
    EXPECT_EQ(header.displayName, "Trial");
    EXPECT_EQ(map.StartPosition, Units(2, 3));
    EXPECT_EQ(map.FallThroughTeleportLineY, Units(-100));
    EXPECT_THAT(log.Lines(), Contains(HasSubstr("Defaulting to -100")));

    ASSERT_EQ(map.GameplayObjects.size(), 3u);
    const auto &lever = map.GameplayObjects[0], &pad = map.GameplayObjects[1], &jelly = map.GameplayObjects[2];
    // A size of 2 by 4 becomes a box from 0 to 2 across and from -2 to 2 in height, closed by
    // repeating its first corner.
    EXPECT_THAT(lever.points, ElementsAre(Units(0, 2), Units(0, -2), Units(2, -2), Units(2, 2), Units(0, 2)));
    // The target is stored as its index among the exported objects. The inactive Bots between
    // lever and pad take no index, so the pad is 1 and not 2.
    EXPECT_THAT(lever.toTigger, ElementsAre(1));
    EXPECT_TRUE(pad.IsSensor() && !pad.trigger) << "a pad that waits must not set itself off";
    EXPECT_TRUE(jelly.trigger);
    EXPECT_EQ(jelly.Type, Qelm::ChunkType::Jelly);
    EXPECT_EQ(jelly.VelocityTakeOverDuration, 4);
    // The boost turns with its object: at 90 degrees the speed of 10 points along Y. Fixed-point
    // rotation is not exact, hence the tolerance.
    EXPECT_NEAR(NOX::FixedMath::ToFloat(jelly.speedBoost.Y), 10, 0.001);
}

TEST(MapExport, GivesAPlatformAnUndersideAndAPathItsWayBack) {
    const LogCapture log;
    const Qelm::MapConfig map = ExportScene(Mover(4) + R"(, {"place": {"position": [1, 1, 0], "scale": [2, 2, 1]},
        "components": [{"component": "PathTerrain", "Fill": 2, "Points": [[3, 0], [0, 0]]}]})")
                                    .Map;
    // Points are scaled and then moved, so 3 becomes 3 * 2 + 1 = 7. The underside runs back one
    // unit lower, and the first point comes again to close the outline.
    EXPECT_THAT(map.Terrains.at(0).points,
                ElementsAre(Units(7, 1), Units(1, 1), Units(1, 0), Units(7, 0), Units(7, 1)));
    std::vector<int> stops;
    for (const auto& stop : *map.GameplayObjects.at(0).MovementPoints)
        stops.push_back(NOX::FixedMath::ToInt(stop.Point.X));
    // The way back leaves out both ends, since the loop would otherwise stop there twice. Four
    // points thus make 2 * 4 - 2 = 6 stops.
    EXPECT_THAT(stops, ElementsAre(0, 1, 2, 3, 2, 1));
}

TEST(MapExport, TellsWhatCouldNotBeRaced) {
    const LogCapture log;
    // Every case must report exactly one problem, so a fault may not bring others along. Mover(10)
    // is below 16 points as written, but its way back makes it 18.
    const std::pair<std::string, std::string> cases[] = {
        {R"({"name": "Bare", "components": [{"component": "GameplayAI"}]})", "missing colldier  Bare"},
        {R"({"template": "Track/CrushVolume"})", "CrushVolume: it names an object that is not in the map"},
        {R"({"template": "Track/Lever", "fires": ["#off"]}, {"template": "Track/Pad", "id": "off", "active": false})",
         "Lever: it names an object"},
        {R"({"template": "Track/Pad"}, {"template": "Track/Bots"})", "the same middle"},
        {Mover(10), "at most 16 points"},
        {R"({"components": [{"component": "PathTerrain", "Fill": 2}]})", "ground needs two points"},
    };
    for (const auto& [objects, problem] : cases)
        EXPECT_THAT(ExportScene(objects).Problems, ElementsAre(HasSubstr(problem)));
    // A version needs three whole numbers that are not negative. The list has too few parts, too
    // many, a negative one, a letter and an empty one.
    for (const std::string version : {"2.4", "2.4.2.1", "2.-1.0", "2.x.0", "2..0"})
        EXPECT_THAT(ExportScene("", R"("MaxVersion": ")" + version + '"').Problems, SizeIs(1)) << version;
    EXPECT_EQ(ExportScene("", R"("MinVersion": "2.4.2")").Header.minVersion, "2.4.2");
}

}  // namespace
}  // namespace Vantrell::Game
