/*
 * Checks data that scenes share as assets: tables from keys to values, objects of which there is
 * one, and events that call listeners. Each test writes asset and scene files into a test stage
 * and looks the assets up by name. For the events, listeners described in the scene files answer
 * by calling operations on other objects, and a logbook component collects what they say in the
 * order in which they say it.
 */
#include <gmock/gmock.h>

#include "platform/objects/object_fields.h"
#include "platform/scenes/mappers.h"
#include "platform/scenes/scriptable_singleton.h"
#include "platform/scenes/vant_event.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using namespace Core::Utils::Mappers;
using Core::Utils::ScriptableSingleton;
using Core::Utils::Events::VantEvent;
using testing::ElementsAre;

TEST(Mappers, GiveTheFirstPairWithExactlyThatKey) {
    TestStage stage;
    stage.Files["assets/byid.json"] = R"({"asset": "IntColorMapper", "_list": [
        {"Key": 0, "Value": "#FF0000"}, {"Key": 1, "Value": "#00FF00"}, {"Key": 1, "Value": "#0000FF"}]})";
    stage.Files["assets/byname.json"] =
        R"({"asset": "StringColorMapper", "_list": [{"Key": "Gold", "Value": "#FFFFFF"}]})";
    // Two pairs have the key 1 and the first wins: green, not blue. For a missing key Get gives
    // Color::Clear, where TryGet gives nothing. Asset names are found whatever their case, keys
    // are not.
    EXPECT_EQ(FindAsset<IntColorMapper>("ById")->Get(1), (Color{0, 1, 0, 1}));
    EXPECT_EQ(FindAsset<IntColorMapper>("ById")->Get(2), Color::Clear);
    EXPECT_FALSE(FindAsset<IntColorMapper>("ById")->TryGet(2));
    EXPECT_EQ(FindAsset<StringColorMapper>("ByName")->TryGet("Gold"), Color::White);
    EXPECT_FALSE(FindAsset<StringColorMapper>("ByName")->TryGet("gold"));
}

enum class Season { Winter = 3, Summer = 1 };
// Only the type of the argument matters: it picks this overload for Season.
constexpr auto DeclaredValues(Season) { return std::array{Season::Winter, Season::Summer}; }

TEST(Mappers, OfAnEnumerationBeginWithAllItsValues) {
    EnumMapper<Season, int> mapper;
    mapper.Reset();
    EXPECT_EQ(mapper.TryGet(Season::Winter), 0);
    // Reset gave each declared value a pair with a zero. Season() is 0, which is neither Winter
    // (3) nor Summer (1), so it has no pair.
    EXPECT_FALSE(mapper.TryGet(Season()));
}

struct Rules final : ScriptableSingleton<Rules> {
    static const ObjectType<Rules> Type;
    static constexpr std::string_view FilePath = "Objects/Rules";
};
const ObjectType<Rules> Rules::Type{"Rules"};
// Has no FilePath, which costs a warning before the error.
struct Homeless final : ScriptableSingleton<Homeless> {
    static const ObjectType<Homeless> Type;
};
const ObjectType<Homeless> Homeless::Type{"Homeless"};

TEST(ScriptableSingleton, IsLookedForUntilItIsThere) {
    TestStage stage;
    const LogCapture log;
    EXPECT_FALSE(Homeless::Instance());
    EXPECT_FALSE(Rules::Instance());
    // The failed look-up before this must not be remembered, or the new file would never be found.
    stage.Files["assets/objects/rules.json"] = R"({"asset": "Rules"})";
    ASSERT_TRUE(Rules::Instance());
    EXPECT_EQ(Rules::Instance(), Rules::Instance());
    EXPECT_THAT(log.Lines(), ElementsAre("warning [ScriptableSingleton] No file path found for Homeless!",
                                         "error [ScriptableSingleton] No instance of Homeless found!",
                                         "error [ScriptableSingleton] No instance of Rules found!"));
}

class Logbook final : public Component {
public:
    static const ObjectType<Logbook> Type;
    void Note(const std::string& line) { Lines += line; }
    std::string Lines;
};
const ObjectType<Logbook> Logbook::Type{"Logbook", Operation<&Logbook::Note>()};

TEST(VantEvent, ReachesEachListenerOnceWhateverTheResponsesDisable) {
    // Builds an object whose listener first notes its own name. As more continues the list of
    // responses, it must be empty or begin with a comma.
    const auto listener = [](const std::string& name, const std::string& more) {
        return R"({"name": ")" + name + R"(", "id": ")" + name + R"(", "components": [{"component": "VantEventListener",
                   "_event": "Bell", "_onEvent": [{"target": "#logbook", "operation": "Note", "argument": ")" +
               name + "\"}" + more + "]}]}";
    };
    const auto hide = [](const std::string& name) {
        return R"(, {"target": "#)" + name + R"(", "operation": "SetActive", "argument": false})";
    };
    // Listeners answer last first, so C's responses run before B and A are reached. C has noted
    // itself by then: hiding C still gives CBA, hiding A gives CB, and hiding all three leaves C.
    const std::pair<std::string, std::string_view> cases[] = {
        {"", "CBA"}, {hide("C"), "CBA"}, {hide("A"), "CB"}, {hide("C") + hide("B") + hide("A"), "C"}};
    for (const auto& [response, heard] : cases) {
        TestStage stage;
        stage.Files["assets/bell.json"] = R"({"asset": "VantEvent"})";
        stage.Files["scenes/yard.json"] =
            R"({"name": "Yard", "objects": [{"name": "Logbook", "id": "logbook", "components": [{"component": "Logbook"}]},)" +
            listener("A", "") + "," + listener("B", "") + "," + listener("C", response) + "]}";
        stage.Open("Yard");
        FindAsset<VantEvent>("Bell")->Raise();
        EXPECT_EQ(FindComponent<Logbook>()->Lines, heard);
    }
}

TEST(VantEvent, IsOneForAllScenesAndForWhatOutlivesThem) {
    TestStage stage;
    stage.Files["assets/bell.json"] = R"({"asset": "VantEvent"})";
    stage.Files["scenes/yard.json"] = R"({"name": "Yard", "objects": [{"id": "self", "components": [
        {"component": "CoreDoNotDestroy"}, {"component": "Logbook"}, {"component": "VantEventListener", "_event": "Bell",
         "_onEvent": [{"target": "#self", "operation": "Note", "argument": "ding"}]}]}]})";
    stage.Files["scenes/tower.json"] = R"({"name": "Tower", "objects": [{"name": "Rope", "components": [
        {"component": "VantEventListener", "_event": "Pull", "_onEvent": [{"target": "Bell", "operation": "Raise"}]}]}]})";
    stage.Files["assets/pull.json"] = R"({"asset": "VantEvent"})";
    stage.Open("Yard");
    // Yard closes, but CoreDoNotDestroy keeps its object. Pull reaches Rope in Tower, whose
    // response raises the asset Bell, and the survivor from Yard still listens to that same Bell.
    stage.World.Scenes.Load("Tower", LoadMode::Single);
    stage.RunFrames(1);
    FindAsset<VantEvent>("Pull")->Raise();
    EXPECT_EQ(FindComponent<Logbook>()->Lines, "ding");
}

}  // namespace

}  // namespace Vantrell
