// The ready-made templates, and the short forms in which they are used.
#include <gmock/gmock.h>

#include "platform/scenes/data_check.h"
#include "support/screens/test_stage.h"
#include "widgets/popups/popup_window.h"

namespace Vantrell::Game {

namespace {

// Tests that look for Rows, Popup or OpenScreen call this first, as those are on the page behind
// the tab.
void OpenFramesPage(TestStage& stage) {
    stage.Open("Gallery");
    stage.RunFrames(2);
    stage.TapAndSettle("FramesTab");
}

TEST(Widgets, TakeInheritedAndForwardedParameters) {
    TestStage stage;
    // The raw string needs its json delimiter, because the calls in it end with a bracket and a
    // quote, which would close a plain one. The scene has no BackButton of its own, so onBack must
    // reach the one in the screen's template.
    stage.Files["scenes/short.json"] = R"json({"objects": [{"template": "Widgets/Screen", "content": [
        {"name": "Flag", "id": "flag", "active": false},
        {"template": "Widgets/DangerButton", "name": "Raise", "caption": "MISC/OK", "onPress": "#flag.SetActive(true)"}],
        "onBack": ["#flag.SetActive(false)"]}]})json";
    stage.Open("Short");
    stage.RunFor(0.6);
    EXPECT_EQ(stage.TextOf("Raise"), "OK");
    stage.TapAndSettle("Raise");
    EXPECT_TRUE(stage.Find("Flag")->IsActive());
    stage.TapAndSettle("BackButton");
    EXPECT_FALSE(stage.Find("Flag")->IsActive());
}

TEST(Widgets, WrongParametersAreNamed) {
    TestStage stage;
    stage.Files["templates/odd.json"] = R"({"parameters": {"words": "#nobody:Text._text"}})";
    stage.Files["scenes/odd.json"] = R"({"objects": [{"template": "Widgets/Tab", "captoin": "MISC/OK"}]})";
    // Mistakes elsewhere in the data don't fail this test; these two must be among those found.
    // The misspelt captoin has to stay, since the message quotes it.
    EXPECT_THAT(
        FindDataMistakes(),
        testing::IsSupersetOf(
            {"templates/odd.json: parameters: words: #nobody leads nowhere",
             "scenes/odd.json: Tab: captoin: this field is unknown; Widgets/Tab takes caption, captionText, onPress"}));
}

TEST(Widgets, ACardKeepsItsSeamAndPlateOutOfALayout) {
    TestStage stage;
    OpenFramesPage(stage);
    SceneObject& card = *stage.Find("Rows");
    // Both are children of a card whose content is laid out. If the layout took them for content
    // too, it would move or resize them, and these numbers would change.
    EXPECT_EQ(card.FindById("seam")->GetTransform().GetLayout().SizeDelta, Vector2(-36, -36));
    EXPECT_EQ(card.FindById("plate")->GetTransform().GetLayout().AnchoredPosition, Vector2(44, -2));
}

TEST(Widgets, APopupOpensAndClosesAgainAndAgain) {
    TestStage stage;
    OpenFramesPage(stage);
    SceneObject& popup = *stage.Find("Popup");
    int closings = 0;
    popup.GetComponent<PopupWindow>()->OnClosed.Add([&] { ++closings; });
    // The second round finds what a first closing leaves behind, such as a window that stays
    // shrunk. Each closing must be told exactly once, so the count equals the round.
    for (int round = 1; round <= 2; ++round) {
        stage.TapAndSettle("OpenPopup");
        EXPECT_TRUE(popup.IsActive());
        EXPECT_FLOAT_EQ(popup.FindById("popupWindow")->GetTransform().GetLocalScale().X, 1);
        stage.TapAndSettle("PopupDone");
        EXPECT_FALSE(popup.IsActive());
        EXPECT_EQ(closings, round);
    }
}

TEST(Widgets, TheBackButtonClosesItsScreen) {
    TestStage stage;
    OpenFramesPage(stage);
    stage.TapAndSettle("OpenScreen");
    const Ref<SceneObject> screen = stage.Find("GalleryScreen");
    // Without this, a screen that never opened would pass the last check.
    ASSERT_TRUE(screen);
    stage.TapAndSettle("BackButton");
    // The Ref turns empty when its object is gone, so this asks for more than an inactive screen.
    EXPECT_FALSE(screen);
}

}  // namespace

}  // namespace Vantrell::Game
