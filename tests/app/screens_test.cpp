/*
 * Checks how screens open, close, sort and hide, on a stage whose scene files are JSON texts
 * written by the tests. Screens writes such a file, loads the scene and runs one frame, because a
 * load puts the scene on record at once while its objects come to life in the next frame. Loads
 * and unloads are noted in told as "+Shop" or "-Shop", which lets a test check their order.
 */
#include <gmock/gmock.h>

#include "app/screens/focus_overlay.h"
#include "app/screens/scene_manager.h"
#include "app/screens/screen_components.h"
#include "model/messages/message.h"
#include "platform/objects/object_fields.h"
#include "support/log_capture.h"
#include "support/screens/started_services.h"
#include "support/screens/test_stage.h"

namespace Vantrell::Game {

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Screens : public testing::Test {
protected:
    // `more` are further members of the root object.
    void Write(Scene scene, std::string_view fields = "", std::string_view canvas = "", std::string_view more = "") {
        // {1} lands among the members of GenericScene, {2} among those of Canvas and {3} in the
        // root object. Each is pasted straight after another member, so a text that is not empty
        // must begin with a comma.
        stage.Files["scenes/" + SceneManager::ToSceneName(scene) + ".json"] =
            Format(R"({{"objects": [{{"name": "{0}", "components": [{{"component": "Canvas" {2}}},
                      {{"component": "GenericScene", "_scene": "{0}" {1}}}] {3}}}]}})",
                   scene, fields, canvas, more);
    }
    BaseScene& Open(Scene scene, std::string_view fields = "", std::string_view canvas = "",
                    std::string_view more = "") {
        Write(scene, fields, canvas, more);
        SceneManager::Load(scene);
        stage.RunFrames(1);
        return *SceneManager::TryGetScene(scene);
    }
    void Close(Scene scene) {
        EXPECT_TRUE(SceneManager::Unload(scene));
        stage.RunFrames(1);
    }

    static constexpr std::string_view overlay = R"(, "_overlay": true)", fullScreen = R"(, "_fullScreenBlocker": true)";
    RecordedPhone phone;
    TestStage stage;
    std::vector<std::string> told;
    Subscription loads =
        SceneManager::OnLoadedScene.Subscribe([this](Scene one) { told.push_back(Format("+{0}", one)); });
    Subscription unloads =
        SceneManager::OnUnloadedScene.Subscribe([this](Scene one) { told.push_back(Format("-{0}", one)); });
};

TEST_F(Screens, AreOnRecordAtOnceAndLiveFromTheNextFrame) {
    StartServices(phone, stage);
    Write(Scene::Shop);
    EXPECT_FALSE(SceneManager::Load(Scene::Unknown));
    EXPECT_TRUE(SceneManager::Load(Scene::Shop));
    EXPECT_FALSE(SceneManager::Load(Scene::Shop));
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::Shop));
    EXPECT_FALSE(BaseScene::IsOpen<GenericScene>());
    EXPECT_THAT(told, ElementsAre("+Shop"));
    EXPECT_THAT(phone.Calls,
                ElementsAre("event load_scene sceneName=Shop", "breadcrumb Loading scene Shop, Additive at frame 4"));

    stage.RunFrames(1);
    EXPECT_THAT(BaseScene::Scenes(), ElementsAre(BaseScene::TryGetScene<GenericScene>()));
    EXPECT_EQ(stage.World.FramesPerSecond, 30);
    EXPECT_FALSE(stage.World.HasVerticalSync);

    Write(Scene::MainMenu);
    // Loaded this way, the main menu replaces the shop: on record at once, and after a frame the
    // shop's object is gone too.
    EXPECT_TRUE(SceneManager::Load(Scene::MainMenu, false, false));
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::MainMenu));
    stage.RunFrames(1);
    EXPECT_EQ(SceneManager::TryGetScene(Scene::Shop), nullptr);
}

TEST_F(Screens, CloseInTheirOrder) {
    for (const Scene scene : {Scene::MainMenu, Scene::Shop, Scene::PreGame, Scene::Chat}) Open(scene);
    told.clear();
    // PreGame is passed over although it is not in the list, and Chat behind it is still reached.
    // PreGame has to be unloaded by name.
    SceneManager::UnloadAllExcept({Scene::MainMenu});
    EXPECT_THAT(told, ElementsAre("-Shop", "-Chat")) << "and the search goes on";
    SceneManager::Unload(Scene::PreGame);

    Open(Scene::Shop);
    SceneManager::MarkSceneAsLoaded(Scene::Credits);  // the world has none, so it stays on record
    told.clear();
    // Here the newest goes first: Credits cannot be unloaded and is left on record, then Shop and
    // MainMenu follow.
    SceneManager::UnloadAll();
    EXPECT_THAT(told, ElementsAre("-Shop", "-MainMenu"));
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::Credits));
}

TEST_F(Screens, CannotStopARestart) {
    // Both files exist, so the refusal below comes from the open SoftRestart and not from a
    // missing scene. Loading may still replace it.
    for (const Scene scene : {Scene::MainMenu, Scene::Loading}) Write(scene);
    Open(Scene::SoftRestart);
    EXPECT_FALSE(SceneManager::Load(Scene::MainMenu, LoadMode::Single));
    Open(Scene::PreGame);  // its button was pressed just before
    SceneManager::UnloadAllExcept({Scene::MainMenu});
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::SoftRestart));
    EXPECT_TRUE(SceneManager::Load(Scene::Loading, LoadMode::Single));
}

TEST_F(Screens, AreKnownByNameAndNumber) {
    // Names match in any case, and numbers when a scene has them. A text that merely begins with a
    // digit, such as "3x", is no number.
    const std::pair<const char*, std::optional<Scene>> cases[] = {
        {"mAINmenu", Scene::MainMenu},
        {"31", Scene::ModalDialogue},
        {"70", Scene::Clans_Info},
        {"27", {}},
        {"3x", {}},
        {"", {}},
    };
    for (const auto& [name, scene] : cases) EXPECT_EQ(SceneManager::TryGetScene(name), scene) << name;

    const LogCapture log;
    EXPECT_EQ(SceneManager::TryGetScene(Scene::Unknown), nullptr);
    EXPECT_THAT(log.Lines(), ElementsAre("error Scene:Tried to get unknown scene!"));
}

TEST_F(Screens, SortAboveTheLastOfTheirPriorityAndKnowTheirRealOrder) {
    const BaseScene& first = Open(Scene::MainMenu);
    EXPECT_TRUE(first.IsInFront());
    const BaseScene& second = Open(Scene::Shop);
    EXPECT_EQ(second.GetCanvasSortingOrder(), 25);
    EXPECT_TRUE(second.IsInFront());
    EXPECT_FALSE(first.IsInFront());

    // Orders rise in steps of 25. Closing Shop frees 25, but the next screen is counted from the
    // highest, Pass with 50, so Clans gets 75. Chat, an overlay, has a priority of its own: it
    // does not raise the order of Clans and stays in front of it, though Clans is newer.
    EXPECT_EQ(Open(Scene::Pass).GetCanvasSortingOrder(), 50);
    Close(Scene::Shop);
    EXPECT_EQ(BaseScene::GetTopmostSceneSortingOrder(), 50);

    const BaseScene& high = Open(Scene::Chat, overlay);
    const BaseScene& last = Open(Scene::Clans);
    EXPECT_EQ(BaseScene::GetSceneDrawOrderIndex(*stage.World.Scenes.Find("chat")), 100);
    EXPECT_EQ(last.GetCanvasSortingOrder(), 75);
    EXPECT_TRUE(high.IsInFront());
    EXPECT_FALSE(last.IsInFront());
}

TEST_F(Screens, AreHiddenBehindANewerFullScreenOne) {
    const BaseScene& menu = Open(Scene::MainMenu, fullScreen);
    const BaseScene& shop = Open(Scene::Shop, Format("{0}{1}", fullScreen, overlay));
    const BaseScene& chat = Open(Scene::Chat);
    // Age decides here, not the sorting order: Chat lies beneath the overlay Shop yet stays
    // visible, because it was opened later.
    EXPECT_TRUE(shop.IsVisible() && chat.IsVisible());
    // Hiding both disables the canvas and sets the alpha to 0, and closing the shop has to undo
    // both. The written file has no CanvasGroup, so the scene's own code must bring it.
    EXPECT_FALSE(menu.IsVisible() || menu.GetComponent<Canvas>()->IsEnabled());
    EXPECT_EQ(menu.GetComponent<CanvasGroup>()->GetAlpha(), 0);

    Close(Scene::Shop);
    EXPECT_TRUE(menu.IsVisible() && menu.GetComponent<Canvas>()->IsEnabled());
    EXPECT_EQ(menu.GetComponent<CanvasGroup>()->GetAlpha(), 1);
}

TEST_F(Screens, InCameraSpaceComeNearerTheNewerTheyAre) {
    constexpr std::string_view camera = R"(, "_mode": "Camera")";
    constexpr std::string_view child =
        R"(, "children": [{"components": [{"component": "CanvasZOffset", "ZOffset": 50}]}])";
    const auto depthIn = [](const BaseScene& screen) {
        return screen.GetObject()->GetChild(0)->GetTransform().GetLocalPosition().Z;
    };
    EXPECT_EQ(depthIn(Open(Scene::MainMenu, "", "", child)), 0);
    const BaseScene& shop = Open(Scene::Shop, "", camera, child);
    // The depth is 20000, less 2000 for the one screen opened before, plus the child's ZOffset of
    // 50. With the main menu closed the 2000 fall away, which gives 20050. The menu's child stayed
    // at 0 because its canvas is not in Camera mode.
    EXPECT_EQ(depthIn(shop), 18050);
    Close(Scene::MainMenu);
    EXPECT_EQ(depthIn(shop), 20050);
}

TEST_F(Screens, MakePartsOfOthersGiveWay) {
    Open(Scene::MainMenu, "", "", R"(, "children": [{"name": "Shy", "components": [
        {"component": "DeactivateIfSceneActive", "_scenesDeactivating": ["Shop", "Chat"]}]}])");
    Open(Scene::Pass);
    EXPECT_TRUE(stage.Find("Shy")->IsActive());
    // Chat is in the list, Pass is not. The component sits on the very object it turns off, so it
    // must go on noticing scenes while that object is inactive.
    Open(Scene::Chat);
    EXPECT_FALSE(stage.Find("Shy")->IsActive());
    Close(Scene::Chat);
    EXPECT_TRUE(stage.Find("Shy")->IsActive());
}

class Listening final : public BaseScene {
public:
    static const ObjectType<Listening> Type;
    // Must be set before the first answer arrives, for the callbacks use it unchecked.
    std::vector<std::string>* Heard = nullptr;

private:
    void SuccessCallback(const Request*, const Response&) override { Heard->push_back(GetObject()->Name + " yes"); }
    void ErrorCallback(const Request*, const Response&) override { Heard->push_back(GetObject()->Name + " no"); }
};
const ObjectType<Listening> Listening::Type{"Listening", BaseScene::Type};

TEST_F(Screens, AllHearTheServersAnswers) {
    for (const char* name : {"old", "new"}) SceneObject::Create(name)->AddComponent<Listening>()->Heard = &told;
    BaseScene::OnNetworkSuccess(nullptr, {});
    BaseScene::OnNetworkError(nullptr, {});
    EXPECT_THAT(told, ElementsAre("old yes", "new yes", "old no", "new no"));
}

// Its hooks call nothing of its base.
class Forgetful final : public BaseScene {
public:
    static const ObjectType<Forgetful> Type;

private:
    void OnCreate() override {
        // The screen is already on record when its own hook runs.
        EXPECT_TRUE(IsOpen<Forgetful>());
        if (GetObject()->Name == "Hasty") GetObject()->Destroy();
    }
    // The throw must not keep the screen from being signed off. Its text ends up in the log, which
    // is why the test allows it.
    void OnDestroy() override { throw std::runtime_error("no farewell"); }
};
const ObjectType<Forgetful> Forgetful::Type{"Forgetful", BaseScene::Type};

TEST_F(Screens, SignOnAndOffWhateverTheirOwnHooksDo) {
    LogCapture log;
    log.Allow({"no farewell"});
    BaseScene& menu = Open(Scene::MainMenu);
    for (const char* name : {"Patient", "Hasty"}) {
        SceneObject* object = SceneObject::Create(name);
        object->AddComponent<Forgetful>();
        // Even Hasty, which its own hook has already destroyed, covers the menu until the next
        // frame, and the Destroy below is its second.
        EXPECT_FALSE(menu.IsVisible()) << name;
        object->Destroy();
        stage.RunFrames(1);
        EXPECT_THAT(BaseScene::Scenes(), ElementsAre(&menu)) << name;
        EXPECT_TRUE(menu.IsVisible()) << name;
    }
}

TEST_F(Screens, TheFocusOverlayTellsWhatToHighlightAndHidesItself) {
    using Category = FocusOverlayCategory;
    stage.Files["scenes/focusoverlay.json"] = R"({"objects": [{"components": [{"component": "FocusOverlay"}]}]})";
    const Subscription shows = FocusOverlay::OnShowFocusOverlay.Subscribe(
        [&](Category categories, bool input) { told.push_back(Format("show {0} {1}", categories, int{input})); });
    const Subscription hides = FocusOverlay::OnHideFocusOverlay.Subscribe([&] { told.emplace_back("hide"); });
    const LogCapture log;

    FocusOverlay::Load(Category::None, {}, true);
    EXPECT_THAT(log.Lines(), ElementsAre("error System:Tried to highlight nothing, would lock the game, returning.."));
    FocusOverlay::Load(Category::PawTokenChestFinger, 1, true);
    stage.RunFor(2);
    // Emptying told lets the next check see just what comes later. For this category no scene was
    // loaded, and no "hide" followed within 2 seconds.
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("show 2 1"));

    // Joined, the two categories make 5. The overlay is to last 1 second, so it is still there at
    // 0.9 and gone by 1.2, and its scene is unloaded before "hide" is raised.
    FocusOverlay::Load(Category::PawTokenChest | Category::PlayButton, 1, false);
    stage.RunFor(0.9);
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("+FocusOverlay", "show 5 0"));
    stage.RunFor(0.3);
    EXPECT_THAT(told, ElementsAre("-FocusOverlay", "hide"));
    EXPECT_THAT(BaseScene::Scenes(), IsEmpty());
}

}  // namespace

}  // namespace Vantrell::Game
