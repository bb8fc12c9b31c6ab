/*
 * Checks how canvases are sized, ordered, touched, mirrored and drawn. The fixture writes small
 * scenes as JSON, opens them in a TestStage and asks which graphics lie at a point, topmost first.
 * Tests then change components and ask again, running a frame first where the layout has to follow
 * a new screen size, camera or language. Scenes add up within a test until their objects are
 * destroyed, so the order in which they are opened matters.
 */
#include "platform/canvas/canvas.h"

#include <gmock/gmock.h>

#include "platform/canvas/canvas_group.h"
#include "platform/canvas/mirroring.h"
#include "platform/canvas/shape.h"
#include "platform/drawing/drawing.h"
#include "platform/text/languages.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using testing::ElementsAre;

// Objects on a canvas whose units are pixels, counted from the middle of the screen.
class CanvasTest : public testing::Test {
protected:
    // Wraps the children in a canvas and opens it as a scene of its own. The running number gives
    // each scene a new file name, so one test can have several open at once.
    void Open(const std::string& children, const std::string& name = "Screen") {
        stage.Files["scenes/s" + std::to_string(++_scenes) + ".json"] =
            R"({"objects": [{"name": ")" + name +
            R"(", "components": [{"component": "Canvas", "_scaling": "Pixels"}], "children": [)" + children + "]}]}";
        stage.Open("S" + std::to_string(_scenes));
    }
    // Both extras are pasted into the JSON as they are and must begin with a comma: "more" adds
    // fields to the object, "look" adds fields to its Shape.
    static std::string Box(const std::string& name, const std::string& more = "", const std::string& look = "") {
        return R"({"name": ")" + name + R"(", "rectangle": {"size": [100, 100]}, "look": {"component": "Shape")" +
               look + "}" + more + "}";
    }
    // Names of the graphics that a touch would meet, topmost first, at an offset from the middle
    // of the screen.
    std::vector<std::string> At(float x, float y) {
        std::vector<std::string> names;
        for (const Graphic* graphic : FindGraphicsAt(stage.World.Screen.GetSize() * 0.5f + Vector2(x, y))) {
            names.push_back(graphic->GetObject()->Name);
        }
        return names;
    }
    // Neither the object nor the component is checked for null, so both must exist.
    template <class T>
    T& Get(const char* name) {
        return *stage.Find(name)->GetComponent<T>();
    }

    TestStage stage;

private:
    int _scenes = 0;
};

TEST_F(CanvasTest, FollowsTheScreenInUnitsOfTheReferenceSize) {
    Open("");
    // The reference is 1920 by 1080. Whole takes the smaller of the two ratios, so that all of the
    // reference fits: for 1200 by 540 these are 0.625 and 0.5, and dividing by 0.5 gives 2400 by
    // 1080. Width and Height go by their own side alone, and Pixels ignores the reference.
    const struct {
        CanvasScaling scaling;
        int width, height;
        Vector2 size;
    } cases[] = {
        {CanvasScaling::Whole, 1200, 540, {2400, 1080}}, {CanvasScaling::Whole, 960, 720, {1920, 1440}},
        {CanvasScaling::Width, 960, 400, {1920, 800}},   {CanvasScaling::Height, 720, 540, {1440, 1080}},
        {CanvasScaling::Pixels, 700, 300, {700, 300}},
    };
    for (const auto& [scaling, width, height, size] : cases) {
        Get<Canvas>("Screen").SetScaling(scaling, {1920, 1080});
        stage.World.Screen = {width, height};
        stage.RunFrames(1);
        const Transform& transform = stage.Find("Screen")->GetTransform();
        EXPECT_EQ(transform.GetSize(), size);
        EXPECT_EQ(GetScreenRect(transform), (Rect{{}, stage.World.Screen.GetSize()}));
        // A second frame with nothing new must leave the transform untouched, or all that depends
        // on its version would be worked out again each frame.
        const int64_t version = transform.GetVersion();
        stage.RunFrames(1);
        EXPECT_EQ(transform.GetVersion(), version);
    }
}

TEST_F(CanvasTest, FindsWhatIsPaintedLastFirst) {
    Open(Box("Lifted", R"(, "components": [{"component": "Canvas", "_overridesSorting": true, "_sortingOrder": 5}])") +
         "," + Box("Parent", R"(, "children": [)" + Box("Child") + "]") + "," + Box("Sibling"));
    Open(Box("Newer"), "Second");
    // Lifted has a sorting order of its own and beats even the newer scene. Between canvases of
    // equal order the later one is on top; within one, children cover their parent and later
    // siblings cover earlier ones.
    EXPECT_THAT(At(0, 0), ElementsAre("Lifted", "Newer", "Sibling", "Child", "Parent"));

    // Turning off the outer canvas also hides Lifted, although that has a canvas of its own.
    Get<Canvas>("Screen").SetEnabled(false);
    EXPECT_THAT(At(0, 0), ElementsAre("Newer"));
    Get<Canvas>("Screen").SetEnabled(true);
    // No frame is run after these changes: the order must be right at the very next question.
    stage.Find("Sibling")->SetSiblingIndex(0);
    stage.Find("Lifted")->DestroyNow();
    EXPECT_THAT(At(0, 0), ElementsAre("Newer", "Child", "Parent", "Sibling"));

    Get<Canvas>("Second").SetSortingOrder(-1);
    stage.Find("Child")->SetActive(false);
    // Parent is still painted but no longer found, while Sibling stays. With the order of -1,
    // Newer falls behind the first canvas.
    Get<Shape>("Parent").SetTakesTouches(false);
    EXPECT_THAT(At(0, 0), ElementsAre("Sibling", "Newer"));
}

TEST_F(CanvasTest, GroupsMultiplyAndGateTouches) {
    const std::string group = R"(, "components": [{"component": "CanvasGroup", "_alpha": 0.5}])";
    Open(Box("Outer", group + R"(, "children": [)" + Box("Inner", group) + "]"));
    // Set on the outer group only, yet it must hold for everything below it.
    Get<CanvasGroup>("Outer").SetTakesTouches(false);
    Get<CanvasGroup>("Outer").SetInteractable(false);
    EXPECT_THAT(At(0, 0), ElementsAre());
    // 0.5 times 0.5, which floats hold exactly, so it can be compared without a tolerance.
    EXPECT_EQ(GetGroupAlpha(*stage.Find("Inner")), 0.25f);
    EXPECT_FALSE(IsInteractableInGroups(*stage.Find("Inner")));

    Get<CanvasGroup>("Inner").SetIgnoresParentGroups(true);
    // Cut off from its parents, the inner group goes by its own settings. An alpha of 0 makes it
    // invisible but doesn't keep touches away.
    Get<CanvasGroup>("Inner").SetAlpha(0);
    EXPECT_THAT(At(0, 0), ElementsAre("Inner"));
    EXPECT_TRUE(IsInteractableInGroups(*stage.Find("Inner")));
}

TEST_F(CanvasTest, TouchesKeepToTheFormOfALook) {
    stage.Files["sprites/corner.json"] = R"({"shapes": [{"box": [0, 0, 32, 32, 0], "fill": "#FFF"}]})";
    // Points are offsets from the middle of a box that reaches 50 each way. On the ellipse (34,
    // 34) is 48.1 from the middle and (37, 37) is 52.3. A margin of 10 moves the edge to 60.
    // Turned by 45 degrees, the box reaches 70.7 along the axis but only 50 towards (45, 45),
    // which is 63.6 away. The image misses at -75 though its rectangle goes to -100, as the
    // picture isn't stretched across it. The clip is a circle of radius 20, and (18, 18) is 25.5
    // from its middle.
    const struct {
        std::string object;
        Vector2 hit, miss;
    } cases[] = {
        {Box("It", "", R"(, "_radius": [0, 40, 0, 0])"), {-48, 48}, {48, 48}},
        {Box("It", "", R"(, "_isEllipse": true)"), {34, 34}, {37, 37}},
        {Box("It", "", R"(, "_path": "M0 0h9L0 9z")"), {-10, 10}, {10, -10}},
        {Box("It", "", R"(, "_touchMargin": 10)"), {58, 0}, {62, 0}},
        {Box("It", R"(, "place": {"rotation": [0, 0, 45]})"), {68, 0}, {45, 45}},
        {R"({"rectangle": {"size": [200, 100]}, "look": {"component": "Image", "_sprite": "Corner", "_hitAlpha": 0.5}})",
         {-25, 25},
         {-75, 25}},
        {R"({"rectangle": {"size": [40, 40]}, "components": [{"component": "Clip", "_radius": 20}], "children": [)" +
             Box("It") + "]}",
         {18, 0},
         {18, 18}},
    };
    for (const auto& [object, hit, miss] : cases) {
        Open(object);
        EXPECT_EQ(At(hit.X, hit.Y).size(), 1u) << object;
        EXPECT_EQ(At(miss.X, miss.Y).size(), 0u) << object;
        // A scale of zero can't be inverted to bring the point into the object, and such an object
        // must simply not be found.
        stage.Find("Screen")->GetChild(0)->GetTransform().SetLocalScale({});
        EXPECT_EQ(At(0, 0).size(), 0u) << object;
        // Otherwise the box of this case would still answer in the next one, and two objects would
        // be called Screen.
        stage.Find("Screen")->DestroyNow();
    }
}

TEST_F(CanvasTest, FillsTheViewOfItsCameraAndLiesBelowOverlays) {
    // Opened first on purpose: by age alone it would lie below the other canvas, but an overlay
    // comes before one that belongs to a camera.
    Open(Box("Over"), "Overlay");
    Open(Box("Seen"));
    Camera* camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    Get<Canvas>("Screen").SetMode(CanvasMode::Camera);
    Get<Canvas>("Screen").SetCamera(camera);
    for (const bool isOrthographic : {true, false}) {
        camera->IsOrthographic = isOrthographic;
        // An odd place and a turn about all three axes, so that a canvas that didn't follow its
        // camera would be noticed.
        camera->GetTransform().SetPosition({7, 3, -10});
        camera->GetTransform().SetRotation(Quaternion::FromEuler({10, 20, 30}));
        stage.RunFrames(1);
        EXPECT_THAT(At(48, 48), ElementsAre("Over", "Seen"));
        EXPECT_THAT(At(52, 48), ElementsAre());
        const Transform& seen = stage.Find("Seen")->GetTransform();
        // The box sits in the middle of the screen, at (480, 270), and one unit is one pixel, so
        // (10, 20) must land on (490, 290) with either kind of camera. The next line goes the same
        // way back.
        EXPECT_LT((LocalToScreen(seen, {10, 20}) - Vector2(490, 290)).Length(), 0.05f);
        EXPECT_LT((*ScreenToLocal(seen, {490, 290}) - Vector2(10, 20)).Length(), 0.05f);
    }
}

TEST_F(CanvasTest, IsMirroredForThoseWhoReadFromTheRight) {
    Open(R"({"name": "Words", "rectangle": {"position": [-200, 0], "size": [100, 100]},
             "look": {"component": "Text", "_text": "ab", "_align": "Left", "_takesTouches": true}})");
    Text& words = Get<Text>("Words");
    const auto firstLetter = [&] { return LocalToScreen(words.GetTransform(), words.GetCaretRect(0).Center()).X; };
    const float middle = stage.World.Screen.GetSize().X / 2, width = words.GetPreferredWidth();
    // The rectangle is 100 wide around -200, so its left edge, where the text begins, is at -250.
    EXPECT_NEAR(firstLetter(), middle - 250, 0.1f);

    Languages::Get().SetLanguage("ar");
    stage.RunFrames(1);
    EXPECT_THAT(At(200, 0), ElementsAre("Words"));
    // The rectangle moves to the other side and its right edge is now at 250. The text ends there,
    // so its first letter stands one text width before that; the letters themselves keep their
    // order.
    EXPECT_NEAR(firstLetter(), middle + 250 - width, 0.1f) << "it stands on the right, and is read as ever";
    // Each caret place must lead back to itself, which fails if touches are mirrored but the
    // letters aren't, or the other way round.
    for (const size_t caret : {0, 1, 2}) EXPECT_EQ(words.FindCaretAt(words.GetCaretRect(caret).Center()), caret);
    // The text is already on the right through the mirroring, and this call must not move it a
    // second time.
    Utils::StringUtils::RightAdjustTextIfContainsArabic("ب", &words);
    EXPECT_NEAR(firstLetter(), middle + 250 - width, 0.1f);

    // Takes the whole canvas out of the mirroring while the language stays the same.
    stage.Find("Screen")->AddComponent<KeepsSides>();
    stage.RunFrames(1);
    EXPECT_THAT(At(-200, 0), ElementsAre("Words"));
}

TEST_F(CanvasTest, DrawsShapesSpritesAndTextsInOneCall) {
    stage.Files["sprites/dot.json"] = R"({"shapes": [{"circle": [32, 32, 30], "fill": "#FFF"}]})";
    std::string objects = Box("First");
    for (const char* look : {R"("Image", "_sprite": "Dot")", R"("Text", "_text": "a", "_material": "Text/Plain")",
                             R"("Shape", "_path": "M0 0h1v1z")"}) {
        objects +=
            R"(, {"name": "Next", "rectangle": {"size": [20, 20]}, "look": {"component": )" + std::string(look) + "}}";
    }
    // The list is put in twice, so that the kinds of graphic alternate and couldn't share a call
    // merely by standing next to their like.
    Open(objects + "," + objects);
    Drawing& drawing = stage.World.Get<Drawing>();
    EXPECT_EQ(drawing.Rehearse(), 1);
    Material grey("UI/Grey");
    Get<Graphic>("Next").SetMaterial(&grey);
    // One graphic with another material splits the single call into what comes before it, itself
    // and what comes after, since the order of painting must be kept.
    EXPECT_EQ(drawing.Rehearse(), 3);
    stage.Find("Screen")->AddComponent<CanvasGroup>()->SetAlpha(0);
    EXPECT_EQ(drawing.Rehearse(), 0);
}

}  // namespace

}  // namespace Vantrell
