// Small components that only scene files name.
#include <gmock/gmock.h>

#include "app/screens/base_scene.h"
#include "app/screens/scene_manager.h"
#include "platform/canvas/canvas_group.h"
#include "platform/touch/touch_input.h"
#include "support/recorded_phone.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {

namespace {

// Calling this again in a test writes new text under the same file name and opens it. The three
// frames give the components time to act before the first check.
void OpenHelpers(TestStage& stage, const std::string& children) {
    stage.Files["scenes/helpers.json"] =
        R"({"objects": [{"name": "Helpers", "components": [{"component": "Canvas"}], "children": [)" + children +
        "]}]}";
    stage.Open("Helpers");
    stage.RunFrames(3);
}

// Gives the transform itself, unlike the stage's own PlaceOf, which gives a point on the screen to
// be tapped.
Transform& PlaceOf(TestStage& stage, const char* name) { return stage.Find(name)->GetTransform(); }

TEST(Followers, GrowAndMoveWithTheirTargetsButNotWithTheWindow) {
    TestStage stage;
    OpenHelpers(stage, R"json(
        {"name": "Leader", "id": "leader", "rectangle": {"size": [200, 100]}},
        {"name": "Shade", "rectangle": {"size": [50, 50]},
         "components": [{"component": "AnchorRelativeSizeDelta", "_target": "#leader", "_pivotOffset": 0.5}]},
        {"name": "Far", "rectangle": {"position": [10, 0]},
         "components": [{"component": "AnchorTo", "_target": "#leader", "_multiplier": 0.5, "_axis": [1, 0, 1]}]})json");
    PlaceOf(stage, "Leader").SetSize({400, 100});
    PlaceOf(stage, "Leader").SetLocalPosition({60, 60, 0});
    stage.RunFrames(2);
    // The leader's width doubled from 200 to 400, so the shade's goes from 50 to 100. Its height
    // stays at 50 because the leader's didn't change.
    EXPECT_EQ(PlaceOf(stage, "Shade").GetSize(), Vector2(100, 50));
    // The leader moved by 60, and half of that added to the starting 10 gives 40. The axis has 0
    // for Y, so the upward move is not followed.
    EXPECT_EQ(PlaceOf(stage, "Far").GetLocalPosition(), Vector3(40, 0, 0));

    stage.Resize(3840, 2160);
    stage.RunFrames(2);
    // A larger window must not be taken for a move of the leader, or the offset would be added a
    // second time.
    EXPECT_NEAR(PlaceOf(stage, "Far").GetLocalPosition().X, 40, 0.01);
    OpenHelpers(stage, R"json({"name": "Large", "rectangle": {},
        "components": [{"component": "ScaleByHeightExtend"}]})json");
    EXPECT_EQ(PlaceOf(stage, "Large").GetLocalScale(), Vector3(2, 2, 2));
}

TEST(TouchStoppers, KeepARoundAreaFromTheButtonBehind) {
    TestStage stage;
    OpenHelpers(stage, R"json(
        {"template": "Widgets/Button", "name": "Wide", "onPress": "#mark.SetActive(true)",
         "rectangle": {"size": [1200, 400]}},
        {"name": "Mark", "id": "mark", "active": false, "rectangle": {}},
        {"name": "Guard", "rectangle": {"size": [400, 400]},
         "look": {"component": "RadialInvisibleRaycastTarget", "Radius": 60}})json");
    const Vector2 middle = stage.PlaceOf("Guard");
    // The guard is 400 wide, so 61 pixels aside is still well inside its rectangle, but outside
    // the radius of 60. The pressed case comes last because nothing switches the mark off again.
    for (const auto& [pixelsAside, isPressed] : {std::pair{0.0f, false}, {59.0f, false}, {61.0f, true}}) {
        stage.TapAt(middle + Vector2(pixelsAside, 0));
        EXPECT_EQ(stage.Find("Mark")->IsActive(), isPressed) << pixelsAside;
        // Waiting this long keeps the next tap from counting as the second half of a double press.
        stage.RunFor(TouchInput::DoublePressTime);
    }
}

TEST(Conditions, ShowWhatFitsTheLabelTheCameraAndTheScreensThatAreOpen) {
    TestGame game;
    game.Files["scenes/shop.json"] = R"({"objects": [{"components": [{"component": "Canvas"},
        {"component": "GenericScene", "_scene": "Shop"}]}]})";
    // The label's term is the second of the two to match, so the whole list has to be searched.
    // Spare carries a camera itself, which must not count as the active camera that would hide it.
    OpenHelpers(game, R"json(
        {"name": "Label", "id": "label", "rectangle": {}, "look": {"component": "LocalizedText", "_term": "MISC/OK"}},
        {"name": "Match", "components": [
            {"component": "OnLocalizeTermMatch", "_localizer": "#label", "_termToMatch": ["MISC/NO", "MISC/OK"],
             "OnMatch": "#agreed.SetActive(true)"}]},
        {"name": "Agreed", "id": "agreed", "active": false, "rectangle": {}},
        {"name": "Spare", "tag": "MainCamera", "components": [{"component": "Camera"}, {"component": "ShowIfNoCameraActive"}]},
        {"name": "Top", "rectangle": {}, "components": [
            {"component": "Canvas"}, {"component": "SetCanvasOrderToTopmostScene", "SortingOrderOffset": 3}]},
        {"name": "Shy", "rectangle": {}, "components": [
            {"component": "CanvasGroup"}, {"component": "CanvasGroupHideIfSceneLoaded", "_hideIfAnyLoaded": ["Shop"]}]})json");
    // Hidden here means an alpha of 0; the object itself stays active.
    const auto isShy = [&] { return game.Find("Shy")->GetComponent<CanvasGroup>()->GetAlpha() == 0; };
    EXPECT_TRUE(game.Find("Agreed")->IsActive());
    EXPECT_TRUE(game.Find("Spare")->IsActive());
    EXPECT_FALSE(isShy());

    SceneManager::Load(Scene::Shop);
    game.RunFrames(2);
    EXPECT_TRUE(isShy());
    // The order is compared with the topmost scene's at this moment, after the shop has opened,
    // and not with a fixed number. The 3 is the offset from the scene text.
    EXPECT_EQ(game.Find("Top")->GetComponent<Canvas>()->GetSortingOrder(),
              BaseScene::GetTopmostSceneSortingOrder() + 3);

    OpenHelpers(game, R"json(
        {"name": "Second", "components": [{"component": "Camera"}, {"component": "ShowIfNoCameraActive"}]})json");
    // This time another camera is already active, so the object hides itself.
    EXPECT_FALSE(game.Find("Second")->IsActive());
}

TEST(Links, OpenAWebsiteAndLeadHome) {
    TestGame game;
    // Records what is asked of the phone, so the address can be checked without a browser.
    RecordedPhone phone;
    game.Files["scenes/shop.json"] = game.Files["scenes/mainmenu.json"] = R"({"objects": []})";
    // Both scenes are loaded so that the button has one to close and one to spare.
    SceneManager::Load(Scene::MainMenu);
    SceneManager::Load(Scene::Shop);
    // The two buttons are 200 apart in height so that a tap on one doesn't land on the other.
    OpenHelpers(game, R"json(
        {"template": "Widgets/Button", "name": "Site", "id": "site", "onPress": "#site.OnClick",
         "rectangle": {"position": [0, 200]}, "components": [{"component": "OpenWebsite", "url": "https://vantrell.example"}]},
        {"template": "Widgets/Button", "name": "Home", "id": "home", "onPress": "#home.OnClick",
         "components": [{"component": "CloseAllScenesExceptOnClick", "_exceptions": ["MainMenu"]}]})json");
    game.Tap("Site");
    game.Tap("Home");
    EXPECT_THAT(phone.Calls, testing::Contains(testing::HasSubstr("https://vantrell.example")));
    // The match is exact: the shop has to be gone, and the menu named as an exception has to
    // remain.
    EXPECT_THAT(SceneManager::GetLoadedScenes(), testing::ElementsAre(Scene::MainMenu));
}

}  // namespace

}  // namespace Vantrell::Game
