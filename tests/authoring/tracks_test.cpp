/*
 * Turns short track scripts into maps and compares the ground, objects and hints for bots with
 * figures worked out by hand; the last test spoils a sound map, one field at a time, to see that
 * CheckMap names the field and the reason. Most tests go through Build, which supplies the map's
 * header and end, so their scripts hold only the part that matters. The walk starts at 0,0, and
 * positions in the expected values follow from adding up its words.
 */
#include <gmock/gmock.h>

#include "authoring/tracks/map_checks.h"
#include "authoring/tracks/track_script.h"
#include "engine/fixed_json.h"
#include "foundation/json/write_json.h"
#include "foundation/services/data_files.h"
#include "support/test_race.h"

namespace Vantrell::Authoring {
namespace {

using namespace Qelm;
using namespace testing;

MapConfig Build(const std::string& words) { return ReadTracks("map(id=1 name=A)\n" + words + "\nend").front().map; }

TEST(Tracks, TheShippedMapsAreWhatTheScriptSays) {
    for (const auto& [path, text] : GenerateMapFiles()) {
        // Compares with == inside EXPECT_TRUE so that a failure doesn't print two whole files.
        EXPECT_TRUE(Current<DataFiles>().Read(path) == text) << path << " is out of date; run `author maps`";
    }
    for (const Track& track : ReadTracks(*Current<DataFiles>().Read(tracksFile))) {
        // FirstDifference returns an empty text when the maps are equal.
        EXPECT_EQ(Vantrell::FirstDifference(ShippedRaceConfig().GetMap(track.header.mapId), track.map), "");
    }
}

TEST(Tracks, TheWalkBecomesGroundFromRightToLeft) {
    const auto [header, scene, map, sceneFile] = ReadTracks(R"(
        map(id=7 name=Bramble_Run theme=candy category=vertical pool=3)  # a comment
          F10 B1.5 F10 R20,4 P5,9,1 S-2 B2,-1 F50
        end)")
                                                     .front();
    // The underscore in the name becomes a space for display, but is dropped from the scene's file
    // name.
    EXPECT_EQ(WriteJson(header, Omit::Absent),
              R"({"mapId":7,"displayName":"Bramble Run","theme":2,"Category":2,"mapPool":3})");
    EXPECT_EQ(scene.Filename, "BrambleRun");
    // The walk reaches 20,0, climbs to 40,4, and crosses a pit 5 wide whose floor lies at 4 - 9 =
    // -5 and whose far edge at 4 + 1 = 5. The step takes it down to 3, and F50 ends at 95. The
    // ground also reaches 30 to the left of the start, with a wall 8 high there and one 60 high at
    // the right end.
    EXPECT_THAT(map.Terrains.front().points,
                ElementsAre(Units(95, 63), Units(95, 3), Units(45, 3), Units(45, 5), Units(45, -5), Units(40, -5),
                            Units(40, 4), Units(20, 0), Units(-30, 0), Units(-30, 8)));
    // The second box is placed relative to the walk at 45,3: one back and two up gives 44,5.
    EXPECT_THAT(map.PowerupBoxes, ElementsAre(Units(10, 1.5), Units(44, 5)));
    // The finish stands 30 before the end, at 95 - 30 = 65, and the line for falling lies 10 below
    // the lowest ground, at -5 - 10 = -15.
    EXPECT_EQ(map.FinishPosition, Units(65, 3));
    EXPECT_EQ(map.FallThroughTeleportLineY, Units(-15));
}

TEST(Tracks, ARoofIsGroundAndTheCaveBelowItIsOnlySeen) {
    const MapConfig map = Build("F20 S-8 roof(x=7 y=8 w=20) roof(x=10 y=11 w=5 solid) F90");
    // The ground and two roofs make three; the cave adds no terrain of its own.
    ASSERT_THAT(map.Terrains, SizeIs(3));
    // The offsets count from the walk at 20,-8, so the roof spans 27 to 47 with its top at 0. It
    // is 3 thick.
    EXPECT_THAT(map.Terrains[1].points, ElementsAre(Units(47, 0), Units(27, 0), Units(27, -3), Units(47, -3)));
}

TEST(Tracks, NamedObjectsWaitAndTheOthersStartByThemselves) {
    const MapConfig map =
        Build("F10 trigger(fires=gate) lift(to=0,4 name=gate) lift(y=1 to=0,4) lift(y=2 to=1,0 name=gate) F90");
    // Ids count from 0 in the order of the script. Both lifts named gate, 1 and 3, are set off
    // together.
    EXPECT_THAT(map.GameplayObjects.front().toTigger, ElementsAre(1, 3));
    // An extra object at the end starts what has no name, here the lift with id 2.
    EXPECT_EQ(map.GameplayObjects.back().triggerType, ETriggerType::ON_START);
    EXPECT_THAT(map.GameplayObjects.back().toTigger, ElementsAre(2));
}

// The areas of the map that forbid bots to jump, as left, right, bottom and top.
std::vector<std::array<double, 4>> OpenGround(const std::string& words) {
    using NOX::FixedMath::ToDouble;
    std::vector<std::array<double, 4>> areas;
    for (const TerrainChunk& object : Build(words).GameplayObjects) {
        if (!object.AI || object.AllowJump) continue;
        const auto [left, right] = std::ranges::minmax(object.points, {}, &Vector2D::X);
        const auto [bottom, top] = std::ranges::minmax(object.points, {}, &Vector2D::Y);
        // Each area is reduced to its bounding box, so a sloping one spans from its lowest to its
        // highest point.
        areas.push_back({ToDouble(left.X), ToDouble(right.X), ToDouble(bottom.Y), ToDouble(top.Y)});
    }
    return areas;
}

TEST(Tracks, BotsStayOnTheirFeetWhereNothingAheadAsksForAJump) {
    using Areas = std::vector<std::array<double, 4>>;
    // Areas start at 15, stop 5 before a step or obstacle and reach 2.5 above the ground. After a
    // rise they resume 2.5 later: the step at 100 gives 95 and 102.5. After a drop they resume at
    // the edge. Ramps are cut into pieces, so the first 8 of R16,8 climb from 0 to 4 and the
    // area's top is 4 + 2.5 = 6.5.
    const std::pair<std::string, Areas> cases[] = {
        {"F100 S2 F50 S-3 F95", {{15, 95, 0, 2.5}, {102.5, 145, 2, 4.5}, {150, 245, -1, 1.5}}},
        {"F50 P9,4,1 F91", {{15, 45, 0, 2.5}, {50, 54, -4, -1.5}, {61.5, 150, 1, 3.5}}},
        {"F50 cloud(y=2 w=6) F100", {{15, 45, 0, 2.5}, {56, 150, 0, 2.5}}},
        {"F50 road(y=6 w=20) F100", {{15, 150, 0, 2.5}}},  // overhead
        {"F40 R16,8 F94", {{15, 40, 0, 2.5}, {40, 48, 0, 6.5}, {48, 56, 4, 10.5}, {56, 150, 8, 10.5}}},
    };
    for (const auto& [words, areas] : cases) EXPECT_EQ(OpenGround(words), areas) << words;
}

TEST(Tracks, BotsAreToldToJumpBeforeStepsUpUnlessSomethingThrowsThem) {
    // The hint begins 7 before the step, so steps at 50 and 100 give 43 and 93. A step of 8 gets
    // none, nor does a step down or one behind a mushroom.
    const std::pair<std::string, std::vector<double>> cases[] = {
        {"F50 S2 F50 S7 F100", {43, 93}},
        {"F50 S8 F50 S-3 F90", {}},
        {"F50 mushroom F8 S7 F90", {}},
    };
    for (const auto& [words, places] : cases) {
        std::vector<double> told;
        for (const TerrainChunk& object : Build(words).GameplayObjects) {
            const AIVolumePerDifficulty* best =
                object.GetAIVolumeJumpSettingForDifficulty(BotDifficultySetting::Expert);
            // A chance of 0 counts as not being told.
            if (!best || best->Perc == 0) continue;
            told.push_back(NOX::FixedMath::ToDouble(std::ranges::min(object.points, {}, &Vector2D::X).X));
        }
        EXPECT_EQ(told, places) << words;
    }
}

TEST(Tracks, AMistakeIsToldWithItsLineAndWord) {
    const std::pair<std::string, std::string> cases[] = {
        {"F1O", "line 2: F1O: '1O' is no number"},
        {"F10\nP5,5", "line 3: P5,5: the ground is made of"},
        {"bush", "bush: there is no such object"},
        {"pad(bost=3)", "pad: there is no option bost"},
        {"pad(w=3", "pad: the bracket isn't closed"},
        {"pad(w=3 w=4)", "w is given twice"},
        {"pad(hold=-1)", "hold can't be '-1'"},
        {"lift(to=4)", "to=dx,dy was expected"},
        {"lift(to=0,4 end=soon)", "end can't be 'soon'"},
        {"bots(jump=1)", "each of four difficulties"},
        {"switch(fires=door)", "line 3: end: no object has the name door"},
        {"map(id=2 name=B)", "a track stands between"},
        {"end map(id=1 name=B)", "another map has this id"},
    };
    for (const auto& mistake : cases) {
        EXPECT_THAT([&] { Build(mistake.first); }, ThrowsMessage<std::runtime_error>(HasSubstr(mistake.second)));
    }
}

TEST(MapChecks, NameFieldAndReason) {
    // Its objects: 0 the lift, 1 the spikes, 2 their hint for bots, 3 and 4 the crusher, 5 the portal; the starter is
    // the last.
    const MapConfig sound = Build("F50 road(y=9) lift(y=6 to=9,0) F10 spikes F10 crusher F10 portal(to=9,0) F100");
    // Lambdas without captures convert to plain function pointers. The script has no boxes, so
    // clearing the objects leaves nothing to pick up or meet, and 250 boxes pass the limit of 252
    // only because the 7 objects count as well.
    const std::pair<void (*)(MapConfig&), std::string> cases[] = {
        {[](MapConfig& map) { map.FinishPosition.X = Units(-1); }, "StartPosition: the start must lie left"},
        {[](MapConfig& map) { map.StartPosition.Y = Units(-1); }, "StartPosition: there is no ground"},
        {[](MapConfig& map) { std::ranges::reverse(map.Terrains[0].points); },
         "Terrains.0.points: the top of the ground"},
        {[](MapConfig& map) { std::ranges::reverse(map.Terrains[1].points); },
         "Terrains.1.points: the top of the ground"},
        {[](MapConfig& map) { map.Terrains[0].points[0].X = Units(2001); }, "Terrains.0.points: coordinates"},
        {[](MapConfig& map) { map.Terrains[0].points[1].Y = Units(100); }, "Terrains.0.points.2: it rises by more"},
        {[](MapConfig& map) { map.GameplayObjects.clear(); }, "PowerupBoxes: without a box or an object"},
        {[](MapConfig& map) { map.PowerupBoxes.resize(250); }, "at most 252"},
        {[](MapConfig& map) { map.GameplayObjects[1].id = 0; }, "GameplayObjects.1.id: another object"},
        {[](MapConfig& map) { map.GameplayObjects[0].toTigger = {77}; },
         "GameplayObjects.0.toTigger: no object has the id 77"},
        {[](MapConfig& map) { map.GameplayObjects[0].toTigger = {map.GameplayObjects.back().id}; },
         "GameplayObjects.0.toTigger: the links lead back"},
        {[](MapConfig& map) { map.GameplayObjects.pop_back(); },
         "GameplayObjects.1.id: it does nothing until it is set off"},
        {[](MapConfig& map) { map.GameplayObjects[0].MovementPoints->pop_back(); }, "a path needs two points"},
        {[](MapConfig& map) { map.GameplayObjects[0].MovementPoints->back().Duration = 0; },
         "MovementPoints.1.Duration"},
        {[](MapConfig& map) { map.GameplayObjects[0].MovementPoints->back().Point.X = Units(98); },
         "crosses a multiple of 100"},
        {[](MapConfig& map) { map.GameplayObjects[1].respawn = {}; }, "GameplayObjects.1.respawn"},
        {[](MapConfig& map) { map.GameplayObjects[1].duration = 0; }, "GameplayObjects.1.duration"},
        {[](MapConfig& map) { map.FinishPosition.X = Units(61); },
         "GameplayObjects.1.points: a hazard must lie before"},
        {[](MapConfig& map) { map.GameplayObjects[4].CrusherGameplayObjectId = 1; },
         "GameplayObjects.4.CrusherGameplayObjectId"},
        {[](MapConfig& map) { map.GameplayObjects[5].teleport.Y = Units(-3); }, "GameplayObjects.5.teleport"},
    };
    const auto problemsOf = [](const MapConfig& map) {
        // Fresh data for each map keeps the problems of one case from satisfying the next.
        AuthoredData data;
        CheckMap(data, "1.json", map);
        return data.Problems;
    };
    // The unspoiled map must have no problems, or a case could pass on one that was there before.
    EXPECT_THAT(problemsOf(sound), IsEmpty());
    for (const auto& [spoil, problem] : cases) {
        MapConfig map = sound;
        spoil(map);
        EXPECT_THAT(problemsOf(map), Contains(AllOf(StartsWith("1.json: "), HasSubstr(problem))));
    }
}

}  // namespace
}  // namespace Vantrell::Authoring
