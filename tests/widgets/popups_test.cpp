/*
 * Drives popup bubbles, a panel with a back button and the float message through simulated touches
 * and simulated time. The bubble tests share a scene with one button and one far corner; they get
 * a bubble either by tapping that button or straight from the factory, then read back what is
 * visible, what it says and how often it was hidden. Showing and hiding take time, so a test lets
 * the stage settle before it looks at a final state, and leaves that out where the state must
 * change at once.
 */
#include <gmock/gmock.h>

#include "app/screens/scene_manager.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"
#include "widgets/popups/bubble_companions.h"
#include "widgets/popups/float_message.h"
#include "widgets/popups/popup.h"
#include "widgets/popups/popup_factory.h"

namespace Vantrell::Game {

namespace {

class Bubbles : public testing::Test {
protected:
    // The members are initialised before this body runs, although they are declared further down,
    // so stage can be used here.
    Bubbles() {
        // Help calls OnClick on itself, which is how a tap reaches ShowPopupBubbleOnClick. Corner
        // sits far up and to the right, so that a bubble has too little room there and a tap on it
        // misses the bubble at Help.
        stage.Files["scenes/test.json"] = R"({"objects": [{"components": [{"component": "Canvas"}], "children": [
            {"template": "Widgets/RoundButton", "name": "Help", "id": "help", "components": [
                {"component": "QelmButton", "OnPointerUpCallback": [{"target": "#help", "operation": "OnClick"}]},
                {"component": "ShowPopupBubbleOnClick", "_titleTerm": "MISC/OK", "_descriptionTerm": "All is well"}]},
            {"name": "Corner", "rectangle": {"position": [860, 480], "size": [100, 100]}},
            {"name": "Panel with a way back", "children": [{"name": "Back", "id": "back"}],
             "components": [{"component": "Popup", "_backButton": "#back"}]}]}]})";
        stage.Open("Test");
    }
    // Makes a bubble without showing it and counts its hide events in hidden. The factory returns
    // null for an unfit template, so this is only for content whose template loads.
    PopupBubble& Make(const BubbleContent& content = {.Title = "Hello"}) {
        PopupBubble& bubble = *PopupFactory::Create(content);
        bubble._onHideEvent.Add([this] { ++hidden; });
        return bubble;
    }
    SceneObject* Help() { return stage.Find("Help"); }

    // Declared before stage and so destroyed after it: a bubble hidden while the stage is taken
    // down can still count here.
    int hidden = 0;
    TestStage stage;
};

TEST_F(Bubbles, OpenOnAClickCloseOnATouchElsewhereAndAreUsedAgain) {
    for (int i = 0; i < 3; ++i) {
        stage.Tap("Help");  // also while the last one is still on its way out
        if (i == 1) stage.Settle();
    }
    stage.Settle();
    // Inactive objects are included, so a hidden bubble left over from an earlier tap would make
    // the count two.
    const auto bubbles = Help()->GetComponentsInChildren<PopupBubble>(Inactive::Include);
    ASSERT_EQ(bubbles.size(), 1u);
    EXPECT_EQ(stage.TextOf("PopupBubble"), "OK\nAll is well");

    // The bubble has to keep a touch on its panel to itself. From here on any click that gets
    // through to the button fails the test.
    Help()->GetComponent<QelmButton>()->OnPointerUpCallback.Add([] { FAIL() << "the touch reached the button"; });
    stage.TapAndSettle("Panel");
    EXPECT_TRUE(bubbles[0]->IsVisible());
    stage.TapAt(stage.PlaceOf("Corner"));
    stage.Settle();
    EXPECT_FALSE(bubbles[0]->IsVisible());
}

TEST_F(Bubbles, GoWhenTheirTimeIsUpAndThenForgetIt) {
    PopupBubble& bubble = Make();
    bubble.SetDuration(1).ShowAt(Help());
    stage.RunFor(0.9);
    EXPECT_TRUE(bubble.IsShown());
    stage.Settle();
    EXPECT_EQ(hidden, 1);

    // After Refresh the old duration of 1 second must be gone: the bubble outlasts 3 seconds. With
    // the flag set, the touch on the corner doesn't close it either.
    bubble.Refresh().DisableHasLostFunction = true;
    bubble.Show();
    stage.TapAt(stage.PlaceOf("Corner"));
    stage.RunFor(3);
    EXPECT_TRUE(bubble.IsVisible());
}

// A second ShowAt with the same target works as a switch. No frame runs in between, so the bubble
// must vanish without its way out.
TEST_F(Bubbles, ShownTwiceAtOnePlaceGoAtOnce) {
    PopupBubble& bubble = Make();
    for (const bool isVisible : {true, false, true}) {
        bubble.ShowAt(Help());
        EXPECT_EQ(bubble.IsVisible(), isVisible);
    }
}

TEST_F(Bubbles, MayBeInterruptedOnTheirWayOut) {
    PopupBubble& bubble = Make();
    bubble.ShowAt(Help());
    bubble.Hide();
    // Ends the hiding that is under way. The event may be raised once for both calls, not twice.
    bubble.ForceHide();
    EXPECT_EQ(hidden, 1);

    bubble.Show();
    bubble.Hide();
    // The hiding begun just before must not finish later and take the bubble away again.
    bubble.Show();
    stage.Settle();
    EXPECT_TRUE(bubble.IsVisible());

    bubble.Hide();
    // Takes away the target while the bubble is still leaving. No expectation follows; the frames
    // only have to run through.
    Help()->DestroyNow();
    stage.Settle();
}

TEST_F(Bubbles, ShowOnlyWhatTheyWereGiven) {
    PopupBubble& bubble = Make({.Title = "", .Description = "For {[WHO]}"});
    bubble.SetDescriptionParams({{"", "nobody"}, {"WHO", "Pim"}}).ShowAt(Help());
    // An empty title still counts as a title. Only SetTitleTerm({}) below removes it.
    EXPECT_TRUE(stage.Find("Title")->IsActive());
    EXPECT_FALSE(stage.Find("Actions")->IsActive() || stage.Find("Picture")->IsActive());

    int accepted = 0;
    // Only the first of three actions is given, so only "Yes" may appear among the texts.
    bubble.SetTitleTerm({}).SetActions([&] { ++accepted; }, {}, {});
    stage.Settle();
    EXPECT_FALSE(stage.Find("Title")->IsActive());
    EXPECT_EQ(stage.TextOf("PopupBubble"), "For Pim\nYes");
    stage.TapAndSettle("AcceptButton");
    EXPECT_EQ(std::pair(accepted, hidden), std::pair(1, 1));
}

TEST_F(Bubbles, MayCloseOnAnyButtonInThem) {
    PopupBubble& bubble = Make();
    auto* extra = FindTemplate("Widgets/Button")->Clone(bubble.GetObject())->GetComponent<QelmButton>();
    // Added after the extra button is in place and before the bubble is shown.
    bubble.GetObject()->AddComponent<HideBubbleOnChildButtonPressed>();
    bubble.ShowAt(Help());
    stage.Settle();
    extra->FakeClick();
    EXPECT_FALSE(bubble.IsShown());
}

TEST_F(Bubbles, StayOnTheScreenAndOffTheirTarget) {
    PopupBubble& bubble = Make({.Description = "Some words that need more room than a corner has"});
    // Above Help there is room. Above Corner there isn't, so the bubble has to go below it.
    for (const auto& [name, isAbove] : {std::pair{"Help", true}, std::pair{"Corner", false}}) {
        bubble.ShowAt(stage.Find(name));
        stage.Settle();
        const Rect panel = GetScreenRect(stage.Find("Panel")->GetTransform());
        const Rect target = GetScreenRect(stage.Find(name)->GetTransform());
        EXPECT_TRUE(isAbove ? panel.Min.Y > target.Max().Y : panel.Max().Y < target.Min.Y) << name;
        EXPECT_TRUE(stage.World.Screen.GetSafeArea().Contains(panel.Max())) << name;
        EXPECT_NEAR(bubble.CalculatePosition(*stage.Find("Balloon")).Y, bubble.GetTransform().GetPosition().Y, 0.01);
    }
}

TEST_F(Bubbles, AreNotMadeWithoutTheirTemplate) {
    // The file is replaced after the scene has opened, and a list can't be a template, so the tap
    // finds nothing to make a bubble from.
    stage.Files["templates/prefabs/ui/popupbubble.json"] = "[]";
    const LogCapture log;
    stage.Tap("Help");
    EXPECT_THAT(log.Lines(), testing::Contains(testing::StartsWith("error System:Failed to load Popup Bubble")));
    EXPECT_EQ(PopupFactory::Create({.Template = FindTemplate("Widgets/Button")}), nullptr);
}

TEST_F(Bubbles, APanelsBackButtonFallsBackOnItsDefault) {
    Popup& popup = *FindComponent<Popup>();
    std::string done;
    // With neither an own nor a default action, the button would do nothing and is hidden.
    popup.SetBackAction({});
    EXPECT_FALSE(stage.Find("Back")->IsActive());
    popup.SetBackAction([&] { done += "own "; });
    // Setting a default while an own action exists must not replace that one; it takes over once
    // the own action is cleared.
    popup.SetDefaultAction([&] { done += "default "; });
    popup.OnBackButton();
    popup.SetBackAction({});
    popup.OnBackButton();
    EXPECT_EQ(done, "own default ");
    EXPECT_TRUE(stage.Find("Back")->IsActive());
}

TEST(FloatMessage, ShowsTheLastTermWithTheLastValueOfEachParameterAndGoes) {
    TestStage stage;
    FloatMessageScene::Load("MISC/OK", {{"AMOUNT", "2"}});
    FloatMessageScene::Load("MISC/NO", {{"AMOUNT", "5"}});
    // Brings a term but no value, so AMOUNT keeps the 5 from the call before, and the text is "5
    // days".
    FloatMessageScene::Load("TIME/DAY");
    stage.RunFor(1);
    EXPECT_EQ(stage.TextOf("FloatMessage"), "5 days");
    EXPECT_THAT(FindGraphicsAt(stage.PlaceOf("Ribbon")), testing::IsEmpty());
    FloatMessageScene::Load("MISC/OK");
    // Two seconds after this last call, and three after the first, the message is still there, so
    // a new call starts its time again. One second later it must be gone.
    stage.RunFor(2);
    EXPECT_EQ(stage.TextOf("FloatMessage"), "OK");
    stage.RunFor(1);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::FloatMessage));
}

}  // namespace

}  // namespace Vantrell::Game
