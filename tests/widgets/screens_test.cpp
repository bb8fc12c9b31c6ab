/*
 * Tests the small components that make screens react to each other: conditions that show or hide
 * objects, buttons that leave a screen, the focus overlay and the network warning. Each test
 * writes tiny scenes into memory, loads them through SceneManager, lets frames or seconds pass,
 * and then looks at the objects or at the list of loaded scenes. The order of loading is part of
 * what is tested, since several of these components act on what is open already.
 */
#include <gmock/gmock.h>

#include "app/online/social_server_module.h"
#include "app/screens/scene_manager.h"
#include "platform/canvas/canvas_group.h"
#include "support/recorded_phone.h"
#include "support/screens/test_game.h"
#include "widgets/canvas_scene.h"
#include "widgets/screens/focus_overlay_highlighter.h"
#include "widgets/screens/network_warning.h"

namespace Vantrell::Game {

namespace {

TEST(Conditions, ShowWhatFitsTheLabelTheCameraAndTheScreensThatAreOpen) {
    TestGame game;
    // The Shop scene has a Canvas and a GenericScene, so that it counts as a screen with a sorting
    // order of its own.
    game.Files["scenes/shop.json"] = R"({"objects": [{"components": [{"component": "Canvas"},
        {"component": "GenericScene", "_scene": "Shop"}]}]})";
    // The label shows the second of the two terms in _termToMatch, so a match with any entry has
    // to switch Agreed on.
    OpenCanvasWith(game, R"json(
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
    const auto isShy = [&] { return game.Find("Shy")->GetComponent<CanvasGroup>()->GetAlpha() == 0; };
    EXPECT_TRUE(game.Find("Agreed")->IsActive());
    EXPECT_TRUE(game.Find("Spare")->IsActive());
    EXPECT_FALSE(isShy());

    SceneManager::Load(Scene::Shop);
    // The components notice the new scene in frames of their own, not during Load.
    game.RunFrames(2);
    EXPECT_TRUE(isShy());
    // Compared with the order as it is now, not with a fixed number, since that depends on the
    // screens that are open.
    EXPECT_EQ(game.Find("Top")->GetComponent<Canvas>()->GetSortingOrder(),
              BaseScene::GetTopmostSceneSortingOrder() + 3);

    // Spare is active by now, so this second camera has to give way, whereas Spare stayed on when
    // it was alone.
    OpenCanvasWith(game, R"json(
        {"name": "Second", "components": [{"component": "Camera"}, {"component": "ShowIfNoCameraActive"}]})json");
    EXPECT_FALSE(game.Find("Second")->IsActive());
}

TEST(Links, OpenAWebsiteAndLeadHome) {
    TestGame game;
    RecordedPhone phone;
    // Empty scenes are enough, as only the list of loaded ones is looked at.
    game.Files["scenes/shop.json"] = game.Files["scenes/mainmenu.json"] = R"({"objects": []})";
    SceneManager::Load(Scene::MainMenu);
    SceneManager::Load(Scene::Shop);
    // Site stands 200 units above Home, so that a tap on one can't land on the other. Both call
    // OnClick on themselves.
    OpenCanvasWith(game, R"json(
        {"template": "Widgets/Button", "name": "Site", "id": "site", "onPress": "#site.OnClick",
         "rectangle": {"position": [0, 200]}, "components": [{"component": "OpenWebsite", "url": "https://vantrell.example"}]},
        {"template": "Widgets/Button", "name": "Home", "id": "home", "onPress": "#home.OnClick",
         "components": [{"component": "CloseAllScenesExceptOnClick", "_exceptions": ["MainMenu"]}]})json");
    game.Tap("Site");
    game.Tap("Home");
    EXPECT_THAT(phone.Calls, testing::Contains(testing::HasSubstr("https://vantrell.example")));
    EXPECT_THAT(SceneManager::GetLoadedScenes(), testing::ElementsAre(Scene::MainMenu));
}

TEST(FocusOverlay, OnlyWhatItPointsAtCanBeTappedAndThatClosesIt) {
    TestStage stage;
    OpenCanvasWith(stage, R"({"template": "Widgets/Button", "name": "Play",
        "components": [{"component": "FocusOverlayHighlighter", "_myCategories": ["PlayButton"]}]})");
    // The overlay closes only when both hold: Play belongs to one of the categories, and input is
    // allowed. The first two cases each lack one of these, and the third also shows that
    // categories can be combined.
    const struct {
        FocusOverlayCategory categories;
        bool allowInput, closes;
    } cases[] = {{FocusOverlayCategory::PawTokenChest, true, false},
                 {FocusOverlayCategory::PlayButton, false, false},
                 {FocusOverlayCategory::PawTokenChest | FocusOverlayCategory::PlayButton, true, true}};
    for (const auto& each : cases) {
        FocusOverlay::Load(each.categories, {}, each.allowInput);
        stage.RunFor(0.5);
        stage.TapAt(stage.PlaceOf("Play"));
        EXPECT_EQ(SceneManager::IsSceneLoaded(Scene::FocusOverlay), !each.closes);
        // Also called when the tap has closed the overlay already, so each round starts without
        // one.
        FocusOverlay::Unload();
        stage.RunFor(0.5);
        // The highlighted button must not keep a Canvas once the overlay is gone.
        EXPECT_FALSE(stage.Find("Play")->GetComponent<Canvas>());
    }
}

TEST(NetworkWarning, ClosesWhatLiesOnTheMenuAndOffersToQuitAfterAWhile) {
    TestGame game;
    game.Files["scenes/mainmenu.json"] = game.Files["scenes/shop.json"] = R"({"objects": []})";
    SceneManager::Load(Scene::Shop);
    // The first update comes while only Shop is open and the second right after resuming. Neither
    // may bring up the warning, which the one check below covers.
    SocialServerModule::OnUpdated.Raise();
    SceneManager::Load(Scene::MainMenu);
    SocialServerModule::OnResumed.Raise();
    SocialServerModule::OnUpdated.Raise();
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::NetworkWarning));

    // The time allowed after resuming is over by now, so the same update closes Shop and puts the
    // warning on the menu.
    game.RunFor(2.1);
    SocialServerModule::OnUpdated.Raise();
    EXPECT_THAT(SceneManager::GetLoadedScenes(), testing::ElementsAre(Scene::MainMenu, Scene::NetworkWarning));
    // The button that quits is offered only after a wait, which 31 seconds outlast.
    game.RunFor(31);
    game.Tap("AcceptButton");
    EXPECT_TRUE(game.World.IsQuitting());
}

}  // namespace

}  // namespace Vantrell::Game
