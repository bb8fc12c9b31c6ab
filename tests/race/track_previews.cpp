/*
 * Registers pictures of the tracks: the start of each shipped map, and chosen places along them.
 * TrackAt builds both kinds, and whether it is given a place decides how far the race is taken
 * before the picture.
 */
#include "support/race/local_race.h"
#include "support/screens/previews.h"
#include "support/test_race.h"

namespace Vantrell::Game {
namespace {

// The runners are put down a second's run before the place that is worth seeing.
Preview TrackAt(std::string name, int mapId, std::optional<Vector2> place = {}) {
    // The captures are copies because the function is called after TrackAt has returned. Without a
    // place the race is left at its countdown; with one the countdown is skipped first, so that
    // the runners can run on from where they are put.
    const auto open = [=](TestGame& game) {
        StartLocalRace(game, mapId);
        if (!place) return;
        SkipCountdown(game);
        PutRunnersAt(game, *place);
    };
    return {"Track/" + name, open, 1};
}

// Built from the race config, so a map that is added there gets its picture without a change here.
const Previews startsOfAllTracks{[] {
    Previews::List starts;
    for (const Qelm::MapHeader& map : Qelm::ShippedRaceConfig().Maps) {
        std::string name = map.displayName + "/Start";
        // Takes the spaces out of the display name, which gives it the same form as the names
        // written by hand below.
        std::erase(name, ' ');
        starts.push_back(TrackAt(name, map.mapId));
    }
    return starts;
}};

// Each entry has a name, a map id and the position where the runners are put, so the place to be
// seen lies further along. Height matters as much as distance: ThornHollow has two entries at X
// 110, one at Y -2 and one at 7.5, on different levels. When the layout of a map changes, its
// positions here have to follow.
const Previews trackPreviews{
    TrackAt("MeadowDash/Thorns", 1, {{192, -3}}),       TrackAt("MeadowDash/HighRoad", 1, {{464, -10}}),
    TrackAt("MeadowDash/Finish", 1, {{630, -12}}),      TrackAt("DeepWoods/Steps", 2, {{54, 1}}),
    TrackAt("DeepWoods/Ravine", 2, {{98, 10}}),         TrackAt("DeepWoods/Crowns", 2, {{262, 13}}),
    TrackAt("DeepWoods/Switch", 2, {{408, 4}}),         TrackAt("SugarFlats/Waves", 3, {{72, 1}}),
    TrackAt("SugarFlats/Press", 3, {{198, 1}}),         TrackAt("SugarFlats/Wafers", 3, {{318, -4}}),
    TrackAt("CaramelPeak/Climb", 4, {{98, 16}}),        TrackAt("CaramelPeak/Hoist", 4, {{176, 11}}),
    TrackAt("CaramelPeak/Pipe", 4, {{264, 24}}),        TrackAt("CaramelPeak/Finish", 4, {{535, 4}}),
    TrackAt("CloudPrairie/Gap", 5, {{58, 1}}),          TrackAt("CloudPrairie/Clouds", 5, {{206, 10}}),
    TrackAt("CloudPrairie/Ferry", 5, {{346, -3}}),      TrackAt("SkyStairs/Stairs", 6, {{40, 1}}),
    TrackAt("SkyStairs/Chasm", 6, {{96, 13}}),          TrackAt("SkyStairs/Drop", 6, {{166, 24}}),
    TrackAt("SkyStairs/Flight", 6, {{350, 17}}),        TrackAt("MoleTunnels/Lanterns", 7, {{100, -6}}),
    TrackAt("MoleTunnels/Holes", 7, {{236, 3}}),        TrackAt("MoleTunnels/Skylight", 7, {{246, -5}}),
    TrackAt("MoleTunnels/Hall", 7, {{408, -9}}),        TrackAt("ThornHollow/Planks", 8, {{86, 7}}),
    TrackAt("ThornHollow/Hollow", 8, {{110, -2}}),      TrackAt("ThornHollow/Hill", 8, {{110, 7.5f}}),
    TrackAt("ThornHollow/WayOut", 8, {{150, -2}}),      TrackAt("ToffeeSlope/Climb", 9, {{66, 8}}),
    TrackAt("ToffeeSlope/Summit", 9, {{128, 25}}),      TrackAt("ToffeeSlope/Lip", 9, {{172, 20}}),
    TrackAt("ToffeeSlope/Valley", 9, {{556, -32}}),     TrackAt("BiscuitWorks/Gate", 10, {{72, 1}}),
    TrackAt("BiscuitWorks/Presses", 10, {{262, 4}}),    TrackAt("RainbowDoors/Door", 11, {{104, 6}}),
    TrackAt("RainbowDoors/ThreeDoors", 11, {{356, 6}}), TrackAt("MoonBridges/Bridge", 12, {{104, 7}}),
    TrackAt("MoonBridges/Cellar", 12, {{124, -1}}),     TrackAt("MoonBridges/TwoBridges", 12, {{278, 6}}),
    TrackAt("MoonBridges/Wall", 12, {{396, 6}}),        TrackAt("FirstSteps/Jump", 100, {{52, 1}}),
    TrackAt("FirstSteps/Wall", 100, {{142, 6}}),        TrackAt("FirstSteps/Finish", 100, {{416, 13}}),
    TrackAt("TestTrack/Helpers", 101, {{58, 1}}),       TrackAt("TestTrack/Lift", 101, {{178, 1}}),
    TrackAt("TestTrack/Levers", 101, {{268, 1}}),       TrackAt("TestTrack/Portal", 101, {{372, 1}}),
};

}  // namespace
}  // namespace Vantrell::Game
