/*
 * Checks the components that place, size and scale rectangles as the screen or another rectangle
 * changes, and one that stops touches. Each test describes a small canvas in JSON, changes the
 * window, the covered edges or a target, runs some frames and measures the result. Sizes set on a
 * transform are in its own units, while GetScreenRect measures on the screen.
 */
#include <gmock/gmock.h>

#include "platform/touch/touch_input.h"
#include "widgets/canvas_scene.h"

namespace Vantrell::Game {

namespace {

TEST(SafeArea, ContentKeepsClearOfNotchesAndABackdropReachesUnderThem) {
    TestStage stage;
    stage.World.Screen.Covered = {.Left = 48, .Right = 48};
    OpenCanvasWith(stage, R"({"name": "Safe", "rectangle": "$whole", "components": [{"component": "SafeArea"}],
        "children": [{"name": "Backdrop", "rectangle": "$whole",
                      "components": [{"component": "NegateSafeArea", "Left": true}]}]})");
    // Safe begins after the 48 covered pixels. Backdrop undoes this on the left only, so it spans
    // 0 to 912, which is the 960 pixel window less the right edge.
    const auto onScreen = [&](const char* name) { return GetScreenRect(stage.Find(name)->GetTransform()); };
    EXPECT_NEAR(onScreen("Safe").Min.X, 48, 0.01);
    EXPECT_NEAR(onScreen("Backdrop").Min.X, 0, 0.01);
    EXPECT_NEAR(onScreen("Backdrop").Max().X, 912, 0.01);

    // With nothing covered any more, the content must return to the edge. It is given 1.1 seconds
    // to follow.
    stage.World.Screen.Covered = {};
    stage.World.Screen.Orientation = ScreenArea::Turn::LandscapeRight;
    stage.RunFor(1.1);
    EXPECT_NEAR(onScreen("Safe").Min.X, 0, 0.01);
}

// Three children in two columns make two rows, so each cell is 600 / 2 by 100 / 2, or 300 by 50.
// The limiter cuts the width to 250, and its 0 leaves the height free. In the narrower grid a cell
// is 200 wide, below the limit, so it is filled whole.
TEST(Layouts, AStretchyGridFillsItsRectangleAndALimitedOneStopsGrowing) {
    TestStage stage;
    OpenCanvasWith(stage, R"({"name": "Grid", "rectangle": {"size": [600, 100]},
        "components": [{"component": "StretchyGridLayoutGroup", "_columns": 2}],
        "children": [{"rectangle": {}}, {"rectangle": {}}, {"name": "Third", "rectangle": {}, "children": [
            {"name": "Limited", "rectangle": "$whole",
             "components": [{"component": "RectTransformSizeLimiter", "_maxSize": [250, 0]}]}]}]})");
    EXPECT_EQ(stage.Find("Third")->GetTransform().GetSize(), Vector2(300, 50));
    EXPECT_EQ(stage.Find("Limited")->GetTransform().GetSize(), Vector2(250, 50));
    stage.Find("Grid")->GetTransform().SetSize({400, 100});
    stage.RunFrames(1);
    EXPECT_EQ(stage.Find("Limited")->GetTransform().GetSize(), Vector2(200, 50));
}

// Only the 960 by 720 window is tall enough to change anything. There the news stretches across
// the room with a scale of 1.5, and its 1600 matches the window's 1500 plus the 100 of _width. The
// tall case stands between two flat ones, so the last also proves that the usual arrangement comes
// back.
TEST(Layouts, ATallScreenHasLargerPiecesInOtherPlacesAndAFlatOneTheUsual) {
    TestStage stage;
    OpenCanvasWith(stage, R"({"name": "Room", "rectangle": "$whole",
        "components": [{"component": "GrowingArea", "_width": 100, "_content": "#window"},
                       {"component": "TallArrangement", "_fromHeight": 1100,
                        "_places": [{"_target": "#news", "_anchorMin": [0, 0], "_anchorMax": [1, 0], "_size": [0, 40],
                                     "_scale": 1.5}]}],
        "children": [{"name": "Window", "id": "window", "rectangle": {"size": [1500, 600]}},
                     {"name": "News", "id": "news", "rectangle": {"size": [300, 200]}}]})");
    const struct {
        int width;
        float scale;
        Vector2 news;
    } cases[] = {{1280, 1, {300, 200}}, {960, 1.2f, {1600, 40}}, {1680, 1, {300, 200}}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.width);
        stage.Resize(each.width, 720);
        stage.RunFrames(2);
        const Transform& room = stage.Find("Room")->GetTransform();
        EXPECT_NEAR(room.GetLocalScale().X, each.scale, 0.001);
        // Whatever its scale, the room must still span the full width of the window.
        EXPECT_NEAR(GetScreenRect(room).Size.X, each.width, 0.1);
        EXPECT_NEAR(stage.Find("News")->GetTransform().GetSize().X, each.news.X, 0.1);
        EXPECT_NEAR(stage.Find("News")->GetTransform().GetSize().Y, each.news.Y, 0.1);
        EXPECT_NEAR(stage.Find("News")->GetTransform().GetLocalScale().X, each.scale > 1 ? 1.5 : 1, 0.001);
    }
}

Transform& PlaceOf(TestStage& stage, const char* name) { return stage.Find(name)->GetTransform(); }

TEST(Followers, GrowAndMoveWithTheirTargetsButNotWithTheWindow) {
    TestStage stage;
    OpenCanvasWith(stage, R"json(
        {"name": "Leader", "id": "leader", "rectangle": {"size": [200, 100]}},
        {"name": "Shade", "rectangle": {"size": [50, 50]},
         "components": [{"component": "AnchorRelativeSizeDelta", "_target": "#leader", "_pivotOffset": 0.5}]},
        {"name": "Far", "rectangle": {"position": [10, 0]},
         "components": [{"component": "AnchorTo", "_target": "#leader", "_multiplier": 0.5, "_axis": [1, 0, 1]}]})json");
    // The leader doubles in width, and so does the shade, from 50 to 100, with its height
    // unchanged. Far moves by half of the leader's 60 along x, 10 + 30 = 40, and its zero on the y
    // axis keeps it level.
    PlaceOf(stage, "Leader").SetSize({400, 100});
    PlaceOf(stage, "Leader").SetLocalPosition({60, 60, 0});
    stage.RunFrames(2);
    EXPECT_EQ(PlaceOf(stage, "Shade").GetSize(), Vector2(100, 50));
    EXPECT_EQ(PlaceOf(stage, "Far").GetLocalPosition(), Vector3(40, 0, 0));

    // A larger window must not count as movement of the target, so Far stays at 40.
    stage.Resize(3840, 2160);
    stage.RunFrames(2);
    EXPECT_NEAR(PlaceOf(stage, "Far").GetLocalPosition().X, 40, 0.01);
    OpenCanvasWith(stage, R"json({"name": "Large", "rectangle": {},
        "components": [{"component": "ScaleByHeightExtend"}]})json");
    EXPECT_EQ(PlaceOf(stage, "Large").GetLocalScale(), Vector3(2, 2, 2));
}

TEST(TouchStoppers, KeepARoundAreaFromTheButtonBehind) {
    TestStage stage;
    OpenCanvasWith(stage, R"json(
        {"template": "Widgets/Button", "name": "Wide", "onPress": "#mark.SetActive(true)",
         "rectangle": {"size": [1200, 400]}},
        {"name": "Mark", "id": "mark", "active": false, "rectangle": {}},
        {"name": "Guard", "rectangle": {"size": [400, 400]},
         "look": {"component": "RadialInvisibleRaycastTarget", "Radius": 60}})json");
    const Vector2 middle = stage.PlaceOf("Guard");
    // Touches stop within 60 pixels of the centre; at 61 they reach the button, although still
    // inside the guard's square. Nothing switches the mark off again, so the case that presses
    // must come last.
    for (const auto& [pixelsAside, isPressed] : {std::pair{0.0f, false}, {59.0f, false}, {61.0f, true}}) {
        stage.TapAt(middle + Vector2(pixelsAside, 0));
        EXPECT_EQ(stage.Find("Mark")->IsActive(), isPressed) << pixelsAside;
        // Lets the time for a double press go by, so that each tap counts on its own.
        stage.RunFor(TouchInput::DoublePressTime);
    }
}

}  // namespace

}  // namespace Vantrell::Game
