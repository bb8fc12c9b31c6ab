// The small helpers that screens share: stepped motion, mappers, event assets, look-ups.
#include <gmock/gmock.h>

#include "platform/objects/object_fields.h"
#include "platform/toolbox/hierarchy.h"
#include "platform/toolbox/mappers.h"
#include "platform/toolbox/scriptable_singleton.h"
#include "platform/toolbox/stepped_motion.h"
#include "platform/toolbox/vant_event.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using namespace Core::Utils::CoroutineUtils;
using namespace Core::Utils::Mappers;
using namespace Utils::Extensions;
using Core::Utils::ScriptableSingleton;
using Core::Utils::Events::VantEvent;
using testing::ElementsAre;
using testing::FloatNear;

// Keeps what it is told, and also what it held when it was created, which shows whether a copy is
// filled before OnCreate runs.
class Logbook final : public Component {
public:
    static const ObjectType<Logbook> Type;
    void Note(const std::string& line) { Lines += line; }
    void OnCreate() override { LinesAtCreation = Lines; }
    std::string Lines, LinesAtCreation;
};
// Lines is registered as a field, so that a copy takes it over, and Note as an operation, so that
// responses in scene files can call it by name.
const ObjectType<Logbook> Logbook::Type{"Logbook", Field<&Logbook::Lines>(), Operation<&Logbook::Note>()};

struct SteppedMotion : testing::Test {
    // What is shown after the start and after each fixed step, for as long as the routine runs.
    std::vector<float> Watch(Routine routine, Vector3 (Transform::*get)() const) {
        const RoutineHandle run = Runner->StartRoutine(std::move(routine));
        // Read before a frame runs, since starting the routine already takes it to its first
        // pause.
        std::vector<float> seen{(Place.*get)().X};
        // The limit of 200 ends the watch over a routine that never finishes.
        while (run.IsRunning() && seen.size() < 200) {
            Stage.World.RunFrame(TimeSpan::FromSeconds(1) * 0.02);
            seen.push_back((Place.*get)().X);
        }
        return seen;
    }

    TestStage Stage;
    // Routines run on this object and not on the one they move, so that one may be destroyed under
    // them.
    Logbook* Runner = SceneObject::Create("Runner")->AddComponent<Logbook>();
    SceneObject* Object = SceneObject::Create("Object");
    Transform& Place = Object->GetTransform();
};

TEST_F(SteppedMotion, WritesOnceAStepAndEndsExactly) {
    // A speed of 10 over steps of 0.02 s moves 0.2 at a time.
    EXPECT_THAT(Watch(MoveFromTo(&Place, {}, {1, 0}, 10), &Transform::GetPosition),
                testing::Pointwise(FloatNear(1e-5f), {0.2f, 0.4f, 0.6f, 0.8f, 1.0f, 1.0f, 1.0f}));
    const auto delayed = Watch(MoveFromTo(&Place, {3, 0}, {4, 0}, 30, 0.09f), &Transform::GetPosition);
    // The delay of 0.09 s outlasts four steps, in which the object stays at 1, where the last move
    // left it, and not at 3. Then 30 * 0.02 = 0.6 takes it to 3.6, and the next step, which would
    // reach 4.2, is held at 4.
    EXPECT_THAT(delayed, ElementsAre(1, 1, 1, 1, 1, FloatNear(3.6f, 1e-5f), 4, 4));

    const auto scales =
        Watch(ScaleInCoroutine(Object, 0.01f, 2, {}, {1, 1, 1}, true, {1, 0}), &Transform::GetLocalScale);
    EXPECT_EQ(scales.front(), 1);
    // The scale swings past its goal by more than a tenth and still ends at exactly 2.
    EXPECT_GT(std::ranges::max(scales), 2.2f);
    EXPECT_EQ(scales.back(), 2);
}

TEST_F(SteppedMotion, NoDistanceAtNoSpeedGoesStraightToTheEnd) {
    // A duration worked out as distance over speed would be 0 / 0 here, and the motion must end
    // all the same.
    EXPECT_THAT(Watch(MoveFromTo(&Place, {5, 0}, {5, 0}, 0), &Transform::GetPosition), ElementsAre(5, 5));
}

TEST_F(SteppedMotion, OutlivesItsObject) {
    const LogCapture log;
    const RoutineHandle runs[] = {
        Runner->StartRoutine(MoveFromTo(&Place, {}, {1, 0}, 2)),
        Runner->StartRoutine(MoveFromToAnchored(&Place, {}, {1, 0}, 2)),
        Runner->StartRoutine(ScaleInCoroutine(Object, 0.1f, 2, {}, {1, 0}, false)),
    };
    Object->Destroy();
    // A way of 1 at a speed of 2 takes 0.5 s, which is more than 10 frames and less than 25. The
    // routines run out their time although what they move is gone, and log nothing.
    Stage.RunFrames(10);
    for (const RoutineHandle& run : runs) EXPECT_TRUE(run.IsRunning());
    Stage.RunFrames(15);
    for (const RoutineHandle& run : runs) EXPECT_FALSE(run.IsRunning());
    EXPECT_THAT(log.Lines(), ElementsAre());
}

// GoogleTest lets no suite mix TEST and TEST_F, hence a name other than the fixture's.
TEST(SteppedMotionCurves, HitTheirKnownValues) {
    // With four numbers the curve goes from 3 to 3 + 4 = 7 in a time of 2 and swings past 7 on the
    // way, as at 0.3. With two it is 1 - (1 - 0.5)^3 = 0.875.
    EXPECT_EQ(EaseOut(0, 2, 3, 4), 3);
    EXPECT_EQ(EaseOut(2, 2, 3, 4), 7);
    EXPECT_NEAR(EaseOut(0.3f, 2, 3, 4), 8.41421f, 1e-4f);
    EXPECT_EQ(EaseOut(0.5, 3), 0.875f);
    EXPECT_EQ(EaseOut(0.5, 2), 0.75f);
}

TEST(Mappers, GiveTheFirstPairWithExactlyThatKey) {
    TestStage stage;
    stage.Files["assets/byid.json"] = R"({"asset": "IntColorMapper", "_list": [
        {"Key": 0, "Value": "#FF0000"}, {"Key": 1, "Value": "#00FF00"}, {"Key": 1, "Value": "#0000FF"}]})";
    stage.Files["assets/byname.json"] =
        R"({"asset": "StringColorMapper", "_list": [{"Key": "Gold", "Value": "#FFFFFF"}]})";
    // The search stops at the first pair with key 1, so the blue one is never given. The key 2 is
    // missing: Get falls back to Color::Clear, and TryGet says that there is nothing.
    EXPECT_EQ(FindAsset<IntColorMapper>("ById")->Get(1), (Color{0, 1, 0, 1}));
    EXPECT_EQ(FindAsset<IntColorMapper>("ById")->Get(2), Color::Clear);
    EXPECT_FALSE(FindAsset<IntColorMapper>("ById")->TryGet(2));
    EXPECT_EQ(FindAsset<StringColorMapper>("ByName")->TryGet("Gold"), Color::White);
    EXPECT_FALSE(FindAsset<StringColorMapper>("ByName")->TryGet("gold"));
}

// The values neither begin at 0 nor rise, so a mapper that counted up from 0 instead of using
// DeclaredValues would be found out.
enum class Season { Winter = 3, Summer = 1 };
constexpr auto DeclaredValues(Season) { return std::array{Season::Winter, Season::Summer}; }

TEST(Mappers, OfAnEnumerationBeginWithAllItsValues) {
    EnumMapper<Season, int> mapper;
    mapper.Reset();
    EXPECT_EQ(mapper.TryGet(Season::Winter), 0);
    EXPECT_FALSE(mapper.TryGet(Season()));
}

struct Rules final : ScriptableSingleton<Rules> {
    static const ObjectType<Rules> Type;
    static constexpr std::string_view FilePath = "Objects/Rules";
};
const ObjectType<Rules> Rules::Type{"Rules"};
// Without a FilePath there is nowhere to look, which is logged as a warning of its own.
struct Homeless final : ScriptableSingleton<Homeless> {
    static const ObjectType<Homeless> Type;
};
const ObjectType<Homeless> Homeless::Type{"Homeless"};

TEST(ScriptableSingleton, IsLookedForUntilItIsThere) {
    TestStage stage;
    const LogCapture log;
    EXPECT_FALSE(Homeless::Instance());
    EXPECT_FALSE(Rules::Instance());
    // A failure is not kept: the next call looks again and finds the file, whose path is FilePath
    // in lower case under assets.
    stage.Files["assets/objects/rules.json"] = R"({"asset": "Rules"})";
    ASSERT_TRUE(Rules::Instance());
    EXPECT_EQ(Rules::Instance(), Rules::Instance());
    EXPECT_THAT(log.Lines(), ElementsAre("warning [ScriptableSingleton] No file path found for Homeless!",
                                         "error [ScriptableSingleton] No instance of Homeless found!",
                                         "error [ScriptableSingleton] No instance of Rules found!"));
}

TEST(VantEvent, ReachesEachListenerOnceWhateverTheResponsesDisable) {
    // The response that notes the name comes first. What more adds follows in the same list and so
    // brings its own comma.
    const auto listener = [](const std::string& name, const std::string& more) {
        return R"({"name": ")" + name + R"(", "id": ")" + name + R"(", "components": [{"component": "VantEventListener",
                   "_event": "Bell", "_onEvent": [{"target": "#logbook", "operation": "Note", "argument": ")" +
               name + "\"}" + more + "]}]}";
    };
    const auto hide = [](const std::string& name) {
        return R"(, {"target": "#)" + name + R"(", "operation": "SetActive", "argument": false})";
    };
    // C is heard first, being the last listener in the scene. It may hide itself without
    // disturbing the round, but a listener that it hides before its turn is passed over: hiding A
    // gives CB.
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
    // The single load closes Yard, but CoreDoNotDestroy keeps its listener. Rope in Tower answers
    // Pull by raising Bell, which is named without # because it is an asset, and the old listener
    // notes it.
    stage.World.Scenes.Load("Tower", LoadMode::Single);
    stage.RunFrames(1);
    FindAsset<VantEvent>("Pull")->Raise();
    EXPECT_EQ(FindComponent<Logbook>()->Lines, "ding");
}

TEST(Hierarchy, LookUpsKeepToTheirRange) {
    TestStage stage;
    const auto add = [](SceneObject* parent) { return SceneObject::Create("Twin", parent)->AddComponent<Logbook>(); };
    // All objects share one name. Below root are bare, which has no Logbook, and child, which is
    // inactive; grandchild is below bare.
    Logbook* root = add(nullptr);
    SceneObject* bare = SceneObject::Create("Twin", root->GetObject());
    Logbook* grandchild = add(bare);
    Logbook* child = add(root->GetObject());
    child->GetObject()->SetActive(false);

    // An inactive child counts, a grandchild does not.
    EXPECT_THAT(GetComponentsInImmediateChildren<Logbook>(*root), ElementsAre(child));
    EXPECT_EQ(TryGetComponentInImmediateChildren<Logbook>(*root), child);
    // This search begins at the component's own object. The next one looks at the parent alone and
    // climbs no further, so grandchild finds nothing beyond bare.
    EXPECT_EQ(TryGetComponentInParent<Logbook>(*child), child);
    EXPECT_EQ(TryGetComponentInImmediateParent<Logbook>(*child), root);
    EXPECT_FALSE(TryGetComponentInImmediateParent<Logbook>(*grandchild));
    EXPECT_FALSE(TryGetComponentInImmediateParent<Logbook>(*root));
    EXPECT_EQ(Find_R(root->GetTransform(), "Twin"), &root->GetTransform());
    // Of the two children named Twin the later one is given, though bare comes first.
    EXPECT_EQ(TryFindImmediateChild(root->GetTransform(), "Twin"), &child->GetTransform());

    root->Lines = "all is well";
    const Logbook* copy = CopyTo(*root, *bare);
    // The copied field was filled in before OnCreate ran.
    EXPECT_EQ(copy->LinesAtCreation, "all is well");
    EXPECT_EQ(GetOrAddComponent<Logbook>(*bare), copy);

    DestroyChildren(root->GetTransform());
    stage.RunFrames(1);
    EXPECT_EQ(root->GetObject()->GetChildCount(), 0);
}

TEST(Hierarchy, AnyAxisCanPointAnywhere) {
    TestStage stage;
    Transform& place = SceneObject::Create("Arrow")->GetTransform();
    const std::pair<TransformAxis, Vector3> axes[] = {
        {TransformAxis::Up, {0, 1, 0}},    {TransformAxis::Down, {0, -1, 0}},   {TransformAxis::Left, {-1, 0, 0}},
        {TransformAxis::Right, {1, 0, 0}}, {TransformAxis::Forward, {0, 0, 1}}, {TransformAxis::Backward, {0, 0, -1}}};
    for (const auto& [axis, local] : axes) {
        // The slanted direction has a length of 1, as 0.2304 + 0.36 + 0.4096 = 1. Each is passed
        // on three times as long, which must not matter, and the object starts from the turn that
        // the case before left.
        for (const Vector3 direction : {Vector3(1, 0, 0), Vector3(0, -1, 0), Vector3(0.48f, 0.6f, -0.64f)}) {
            SetAxis(place, axis, direction * 3);
            EXPECT_LT((place.ToWorld(local) - direction).Length(), 1e-4f) << static_cast<int>(axis);
        }
    }
    // The angle is in degrees and turns from the X axis towards the Y axis.
    EXPECT_LT((Rotate({1, 0}, 90) - Vector2(0, 1)).Length(), 1e-6f);
}

}  // namespace

}  // namespace Vantrell
