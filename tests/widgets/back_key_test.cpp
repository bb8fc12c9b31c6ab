/*
 * Checks what the Escape key does to a stack of three screens, with popups and dialogues on top.
 * The fixture writes small scene files and loads them in order, so that Settings lies above Shop
 * and Shop above the main menu. The tests then press Escape, with pauses of chosen length, and
 * look at what has closed. Timing matters: Escape() waits until things have settled, while a bare
 * Press followed by RunFor imitates hurried presses.
 */
#include <gmock/gmock.h>

#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "support/screens/test_stage.h"
#include "widgets/popups/popup_window.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;

class BackKey : public testing::Test {
protected:
    BackKey() {
        // The files have to be in place before the scenes are loaded below.
        stage.Files["scenes/mainmenu.json"] = R"({"objects": [{"components": [
            {"component": "Canvas"}, {"component": "GenericScene", "_scene": "MainMenu"},
            {"component": "BackButtonExitGame"}]}]})";
        // Each popup starts inactive, so a test opens just those it needs.
        for (const std::string name : {"Shop", "Settings"}) {
            stage.Files["scenes/" + SceneManager::ToSceneName(*SceneManager::TryGetScene(name)) + ".json"] =
                R"({"objects": [{"template": "Widgets/Screen", "name": ")" + name + R"(",
                    "components": [{"component": "GenericScene", "_scene": ")" +
                name + R"("}],
                    "children": [{"template": "Widgets/Popup", "active": false}]}]})";
        }
        for (const Scene scene : {Scene::MainMenu, Scene::Shop, Scene::Settings}) SceneManager::Load(scene);
        stage.Settle();
    }

    void Escape() {
        stage.Press(Key::Escape);
        stage.Settle();
    }
    // The reference belongs to the screen's scene and must not be used once Escape has unloaded
    // it.
    PopupWindow& OpenPopupOf(const std::string& screen) {
        PopupWindow& popup = *stage.Find(screen + "/Popup")->GetComponent<PopupWindow>();
        popup.Open();
        stage.Settle();
        return popup;
    }

    TestStage stage;
};

TEST_F(BackKey, ClosesOneThingAtATimeFromTheTopAndThenQuits) {
    // The two are initialised from left to right, so the shop's popup opens last although its
    // screen lies lower.
    const Ref<PopupWindow> upper = &OpenPopupOf("Settings"), lower = &OpenPopupOf("Shop");
    Escape();
    EXPECT_FALSE(upper->IsOpen());
    EXPECT_TRUE(lower->IsOpen()) << "it was opened later, but on a lower screen";
    Escape();
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::MainMenu, Scene::Shop));
    Escape();
    EXPECT_FALSE(lower->IsOpen());
    Escape();
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::MainMenu));
    EXPECT_FALSE(stage.World.IsQuitting()) << "that press was the shop's";
    // Follows the press that closed the shop too closely and is ignored. After a further second,
    // the same press quits.
    Escape();
    EXPECT_FALSE(stage.World.IsQuitting()) << "in a hurry";
    stage.RunFor(1);
    Escape();
    EXPECT_TRUE(stage.World.IsQuitting());
}

TEST_F(BackKey, LeavesInAHurryWhatTheLastPressHasBroughtUp) {
    // Presses are 0.2 seconds apart, without settling in between.
    const auto hammer = [&](int times) {
        for (; times > 0; --times) {
            stage.Press(Key::Escape);
            stage.RunFor(0.2);
        }
    };
    // Closes Settings, the topmost screen. That is why just the main menu is left at the end.
    hammer(1);
    ModalDialogue::Show("MISC/OK", "MISC/OK");
    stage.RunFor(0.2);
    // Both presses come too soon after the one before. The extra 0.4 seconds then make a gap of
    // 0.6, and the next press closes the dialogue.
    hammer(2);
    EXPECT_TRUE(ModalDialogue::IsShowing());
    stage.RunFor(0.4);
    hammer(1);
    EXPECT_FALSE(ModalDialogue::IsShowing());
    OpenPopupOf("Shop");
    // Popups and screens need no such pause: the first press closes the popup and the second, 0.2
    // seconds later, the shop.
    hammer(2);
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::MainMenu)) << "it knows the way back";
}

TEST_F(BackKey, NeverEndsTheGameInAHurry) {
    stage.Press(Key::Escape);
    ModalDialogue::Show("MISC/OK", "MISC/OK", ModalDialogue::QuitButton());
    // Half a second between presses is too short here. As five of them in a row change nothing,
    // the pause has to be free of presses, and time since the dialogue appeared does not count.
    for (int presses = 0; presses < 5; ++presses) {
        stage.RunFor(0.5);
        EXPECT_FALSE(stage.World.IsQuitting()) << presses;
        stage.Press(Key::Escape);
    }
    stage.Settle();
    Escape();
    EXPECT_TRUE(stage.World.IsQuitting());
}

TEST_F(BackKey, AnswersADialogueOnlyWhereThatIsHarmless) {
    std::string answer;
    const auto option = [&](std::string name) {
        // Copies name, which ends with this call, but refers to answer, which outlives the
        // dialogues.
        return ModalDialogue::Option("MISC/OK", [&, name] { answer = name; });
    };
    // Escape picks cancel where there is one, or else a sole option. Between accept and other it
    // picks neither, so the answer stays empty.
    const struct {
        ModalDialogue::Choice accept, cancel, other;
        std::string expected;
    } cases[] = {
        {option("accept"), option("cancel"), option("other"), "cancel"},
        {option("accept"), {}, {}, "accept"},
        {{}, {}, option("other"), "other"},
        {option("accept"), {}, option("other"), ""},
    };
    for (const auto& each : cases) {
        answer.clear();
        ModalDialogue::Show("MISC/OK", "MISC/OK", each.accept, each.cancel, each.other);
        stage.Settle();
        Escape();
        EXPECT_EQ(answer, each.expected);
        // The press must not also reach the screen behind the dialogue.
        EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::Settings));
    }
}

TEST_F(BackKey, APopupIsLeftByItsBackdropUnlessItHasNoCloseButton) {
    PopupWindow& popup = OpenPopupOf("Settings");
    stage.TapAt(stage.PlaceOf("Settings/Popup/Window"));
    EXPECT_TRUE(popup.IsOpen());
    // This point lies outside the window, on the backdrop.
    stage.TapAt({20, 20});
    EXPECT_FALSE(popup.IsOpen());

    OpenPopupOf("Settings");
    // Without its close button the popup ignores both the backdrop and Escape, and the press does
    // not pass on to Settings either.
    stage.Find("Settings/Popup/CloseButton")->SetActive(false);
    stage.TapAt({20, 20});
    Escape();
    EXPECT_TRUE(popup.IsOpen());
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::Settings));
}

}  // namespace

}  // namespace Vantrell::Game
