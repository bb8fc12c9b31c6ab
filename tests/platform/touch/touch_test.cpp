// Who hears of a finger, and in which order.
#include <gmock/gmock.h>

#include "platform/canvas/canvas_group.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/keyboard.h"
#include "platform/touch/touch_input.h"
#include "support/log_capture.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using Kind = InputEvent::Kind;

// The components below are made by name from the scene file and know nothing of the fixture, so
// they write to this one string. It also shows the order between different objects.
std::string heard;

// Counts the places where the text occurs, so " up" finds a plain release and one in a drag alike,
// but no cancelled press.
int CountOf(std::string_view what) {
    int count = 0;
    for (size_t at = heard.find(what); at != heard.npos; at = heard.find(what, at + 1)) ++count;
    return count;
}

class Listener : public Component {
protected:
    void Hear(std::string_view what) {
        heard += (heard.empty() ? "" : ", ") + GetObject()->Name + " " + std::string(what);
    }
};

// Writes down what a press does to its object. A cancelled press is named so even if it was also a
// drag. Destruction comes last in the release, because nothing of this object may be touched after
// it.
class Presser final : public Listener, public PointerHandler {
public:
    static const ObjectType<Presser> Type;
    bool ActsAtOnce() const override { return IsHarmless; }
    void OnPointerDown(const PointerEvent&) override { Hear("down"); }
    void OnPointerUp(const PointerEvent& pointer) override {
        Hear(pointer.IsCancelled ? "cancelled" : pointer.IsDragging ? "up in a drag" : "up");
        if (DestroysItself) GetObject()->DestroyNow();
    }
    void OnPointerEnter(const PointerEvent&) override { Hear("enter"); }
    void OnPointerExit(const PointerEvent&) override { Hear("exit"); }
    bool DestroysItself = false;
    bool IsHarmless = false;
};
// Scene files use this name to ask for the component.
const ObjectType<Presser> Presser::Type{"Presser"};

class Dragger final : public Listener, public DragHandler {
public:
    static const ObjectType<Dragger> Type;
    void OnBeginDrag(const PointerEvent&) override { Hear("begin"); }
    // The sideways movement since the last report, rounded to whole pixels so that the expected
    // texts stay exact.
    void OnDrag(const PointerEvent& pointer) override { Hear("drag " + std::to_string(std::lround(pointer.Delta.X))); }
    void OnEndDrag(const PointerEvent&) override { Hear("end"); }
};
const ObjectType<Dragger> Dragger::Type{"Dragger"};

class Chosen final : public Listener, public Selectable {
public:
    static const ObjectType<Chosen> Type;
    void OnSelect() override { Hear("selected"); }
    void OnDeselect() override { Hear("deselected"); }
};
const ObjectType<Chosen> Chosen::Type{"Chosen"};

// A canvas with a panel that holds two buttons, and an inactive cover as large as all of them. The
// Button itself has no touch area: its child Face is what a finger hits, so a press has to climb
// to the parent to find its handler.
struct Touches : testing::Test {
    Touches() {
        Stage.Files["scenes/pad.json"] = R"({"name": "Pad", "objects": [{"name": "Screen", "rectangle": {},
          "components": [{"component": "Canvas", "_scaling": "Pixels"}], "children": [
            {"name": "Panel", "rectangle": {"size": [400, 400]}, "look": {"component": "TouchArea"}, "children": [
              {"name": "Button", "rectangle": {"size": [100, 100]},
               "components": [{"component": "Presser"}, {"component": "TouchKey", "_key": "Space"},
                              {"component": "TouchKey", "_key": "Enter"}], "children": [
                {"name": "Face", "rectangle": {"size": [100, 100]}, "look": {"component": "TouchArea"}}]},
              {"name": "Other", "rectangle": {"size": [50, 50], "position": [0, 150]},
               "look": {"component": "TouchArea"}, "components": [{"component": "Presser"}]}]},
            {"name": "Cover", "active": false, "rectangle": {"size": [500, 500]}, "look": {"component": "TouchArea"}}]}]})";
        Stage.Open("Pad");
        // Kept as a place and not looked up again, so tests can press there after the button is
        // hidden, covered or destroyed.
        Button = Stage.PlaceOf("Button");
        heard.clear();
    }
    // Sends one event, runs one frame and returns what was heard since the last reading, which is
    // emptied by it. Events that should share a frame must be queued with AddInput beforehand.
    std::string Finger(Kind kind, Vector2 place, int64_t id = 1) {
        Stage.World.AddInput({.kind = kind, .touch = id, .place = place});
        return HeardInAFrame();
    }
    std::string HeardInAFrame() {
        Stage.RunFrames(1);
        return std::exchange(heard, {});
    }

    TestStage Stage;
    TouchInput& Input = TouchInput::Get();
    Vector2 Button;
};

TEST_F(Touches, ThePressGoesToTheNearestHandlerAndTheReleaseFollowsIt) {
    EXPECT_EQ(Finger(Kind::TouchDown, Button), "Button enter, Button down");
    EXPECT_EQ(Finger(Kind::TouchMove, Stage.PlaceOf("Other")), "Button exit, Other enter");
    // Enter and exit follow the finger, while the release goes to the object that took the press.
    // The finger is gone after it, so Other is left as well.
    EXPECT_EQ(Finger(Kind::TouchUp, Stage.PlaceOf("Other")), "Button up in a drag, Other exit");
}

TEST_F(Touches, TheMouseHoversAndStays) {
    EXPECT_EQ(Finger(Kind::TouchMove, Button, InputEvent::Mouse), "Button enter");
    EXPECT_TRUE(Input.GetTouches().empty());
    EXPECT_EQ(Finger(Kind::TouchDown, Button, InputEvent::Mouse), "Button down");
    // No exit follows, unlike with a finger, since the mouse is still over the button.
    EXPECT_EQ(Finger(Kind::TouchUp, Button, InputEvent::Mouse), "Button up");
}

TEST_F(Touches, WhatCoversOrShutsOffAHandlerKeepsThePressFromIt) {
    // The cover has no handler yet, but its touch area is enough to stop the press.
    Stage.Find("Cover")->SetActive(true);
    Stage.TapAt(Button);
    Stage.Find("Cover")->SetActive(false);
    Stage.Find("Panel")->AddComponent<CanvasGroup>()->SetInteractable(false);
    Stage.Tap("Button");
    EXPECT_EQ(heard, "");
}

// The first press brings the cover or takes it away, and others follow it at the same place.
TEST_F(Touches, APressBelongsToWhatThePlayerSawWhenAiming) {
    SceneObject* cover = Stage.Find("Cover");
    // With a handler of its own the cover reports a press that reaches it. A count of zero thus
    // means that the press was held back and did not just end on something silent.
    Presser &onCover = *cover->AddComponent<Presser>(), &below = *Stage.Find("Button")->GetComponent<Presser>();
    const auto tap = [&] {
        Stage.TouchDown(Button);
        Stage.TouchUp(Button);
    };
    // The key is copied, because the parameter is gone by the time the returned function runs.
    const auto press = [&](Key key) { return [&, key] { Stage.Press(key); }; };
    enum Change { Nothing, Opens, Closes };
    const struct {
        std::string hurry;
        std::function<void()> press;
        Change change;
        // Each pause is counted from the press before it, so four times 0.4 means presses at about
        // 0.4, 0.8, 1.2 and 1.6 seconds after the first.
        std::vector<double> pauses;
        int counted;
        std::function<void()> first = {};  // none: the same
        bool actsAtOnce = false;
    } cases[] = {
        {"a double click", tap, Opens, {0.2}, 0},
        {"one within half a second", tap, Opens, {0.5}, 0},
        {"one who has looked", tap, Opens, {0.6}, 1},
        {"a triple click", tap, Opens, {0.2, 0.2}, 0},
        {"a finger that hammers on", tap, Opens, {0.4, 0.4, 0.4, 0.4}, 3},
        {"a quick hand on the way back", tap, Closes, {0.1, 0.1}, 2, tap, true},
        {"one that closes again what has opened", tap, Opens, {0.3, 0.2}, 0, tap, true},
        {"as often as one likes, where nothing changes", tap, Nothing, {0.1, 0.1, 0.1, 0.1}, 4},
        {"Enter twice", press(Key::Enter), Opens, {0.5}, 0},
        {"Enter again, after a look", press(Key::Enter), Opens, {0.6}, 1},
        {"Enter after a click", press(Key::Enter), Opens, {0.2, 0.2}, 0, tap},
        {"Enter after a click that has changed nothing", press(Key::Enter), Nothing, {0.2}, 1, tap},
        {"Enter twice, to skip and to go on", press(Key::Enter), Closes, {0.2}, 1, {}, true},
        {"a key of a race", press(Key::Space), Opens, {0.1}, 1},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.hurry);
        // The cover starts active if it is to close and is switched after the first press. With
        // Nothing it stays inactive both times.
        cover->SetActive(each.change == Closes);
        onCover.IsHarmless = below.IsHarmless = each.actsAtOnce;
        // Lets the presses and the change of the previous case grow old, so they cannot hold back
        // this one's first press.
        Stage.RunFor(2);
        (each.first ? each.first : each.press)();
        Stage.RunFrames(1);
        cover->SetActive(each.change == Opens);
        // The first press is not part of the count.
        heard.clear();
        for (const double pause : each.pauses) {
            Stage.RunFor(pause);
            each.press();
        }
        Stage.RunFrames(1);
        EXPECT_EQ(CountOf(" up"), each.counted);
    }
}

TEST_F(Touches, WhatIsHeldBackMayStillBeSwiped) {
    Stage.Find("Panel")->AddComponent<Dragger>();
    Stage.TapAt(Button);
    Input.KeepDoublePressFrom(*Stage.Find("Button"));
    heard.clear();
    Finger(Kind::TouchDown, Button);
    // Had the button received the press, it would have been released here as the drag took over.
    // Its silence shows that the press was held back while the drag still found the panel.
    EXPECT_EQ(Finger(Kind::TouchMove, Button + Vector2(20, 0)), "Panel begin, Panel drag 20");
}

TEST_F(Touches, AFrameThatHitchesGivesNobodyTimeToLook) {
    SceneObject* cover = Stage.Find("Cover");
    cover->AddComponent<Presser>();
    Stage.TapAt(Button);
    cover->SetActive(true);
    // Much time passes, but the cover has been shown for two frames, so the next tap must still be
    // held back.
    for (int i = 0; i < 2; ++i) Stage.World.RunFrame(TimeSpan::FromSeconds(FrameTime::LongestStep));
    heard.clear();
    Stage.TapAt(Button);
    EXPECT_EQ(CountOf("down"), 0);
}

TEST_F(Touches, AButtonThatMeansSomethingElseAfterAPressIsPressedOnce) {
    Stage.TapAt(Button);
    // The whole panel is named, and that includes the button inside it. Other is inside too, yet
    // its tap counts, because it comes at another place than the first.
    Input.KeepDoublePressFrom(*Stage.Find("Panel"));
    heard.clear();
    Stage.TapAt(Button);
    EXPECT_EQ(heard, "");
    Stage.Tap("Other");
    EXPECT_EQ(CountOf("Other up"), 1);
}

TEST_F(Touches, WhatOpensByItselfWaitsForAPressAtAnyPlace) {
    // No press came before, so there is no place to compare with. The wait then holds for the
    // whole screen, even for a handler that acts at once.
    Input.NoteOpening();
    Stage.Find("Cover")->SetActive(true);
    Stage.Find("Cover")->AddComponent<Presser>()->IsHarmless = true;
    heard.clear();
    Stage.TapAt(Stage.PlaceOf("Other"));
    EXPECT_EQ(CountOf("down"), 0);
    Stage.RunFor(TouchInput::DoublePressTime);
    Stage.TapAt(Stage.PlaceOf("Other"));
    EXPECT_EQ(CountOf("down"), 1);
}

TEST_F(Touches, ADragBeginsAtTheThresholdAndTakesTheFingerFromTheButton) {
    Stage.Find("Panel")->AddComponent<Dragger>();
    Finger(Kind::TouchDown, Button);
    EXPECT_EQ(Finger(Kind::TouchMove, Button + Vector2(9, 0)), "");
    // The drag begins at a distance of 10 from the press but reports 1, the step since the last
    // frame. The release below moves the finger back by 10, which is reported before the end.
    EXPECT_EQ(Finger(Kind::TouchMove, Button + Vector2(10, 0)), "Button up in a drag, Panel begin, Panel drag 1");
    EXPECT_EQ(Finger(Kind::TouchUp, Button), "Panel drag -10, Panel end, Button exit");
}

TEST_F(Touches, AnObjectThatTakesBothKeepsItsPress) {
    Stage.Find("Button")->AddComponent<Dragger>();
    Finger(Kind::TouchDown, Button);
    // There is no release of the press when the drag begins, as there is when another object takes
    // the drag. Both are still open at the cancel below, which ends them both.
    EXPECT_EQ(Finger(Kind::TouchMove, Button + Vector2(20, 0)), "Button begin, Button drag 20");
    EXPECT_EQ(Finger(Kind::TouchCancel, Button), "Button exit, Button cancelled, Button end");
}

TEST_F(Touches, SwitchingInputOffCancelsPressesAndOnDoesNotRenewThem) {
    Finger(Kind::TouchDown, Button);
    // The press is cancelled in the next frame and not by this line.
    Input.IsEnabled = false;
    EXPECT_EQ(HeardInAFrame(), "Button exit, Button cancelled");
    EXPECT_EQ(Finger(Kind::TouchDown, Button, 2), "");
    Input.IsEnabled = true;
    EXPECT_EQ(Finger(Kind::TouchUp, Button), "");
    // The second finger came down while input was off, so its release means nothing either.
    EXPECT_EQ(Finger(Kind::TouchUp, Button, 2), "");
}

TEST_F(Touches, FingersAreListedInOrderAndASecondMayBeRefused) {
    const auto listed = [&] {
        std::vector<std::pair<int64_t, TouchPhase>> all;
        for (const Touch& touch : Input.GetTouches()) all.emplace_back(touch.Id, touch.Phase);
        return all;
    };
    using testing::ElementsAre, testing::Pair;
    Finger(Kind::TouchDown, Button, 7);
    Stage.World.AddInput({.kind = Kind::TouchDown, .touch = 3, .place = Stage.PlaceOf("Other")});
    // Down and up arrive in the same frame, and neither is lost. The touch is listed once, as
    // ended and still new, behind finger 7, because the order is that of arrival and not of the
    // numbers.
    EXPECT_EQ(Finger(Kind::TouchUp, Stage.PlaceOf("Other"), 3), "Other enter, Other down, Other up, Other exit");
    EXPECT_THAT(listed(), ElementsAre(Pair(7, TouchPhase::Stationary), Pair(3, TouchPhase::Ended)));
    EXPECT_TRUE(Input.GetTouches().back().IsNew);

    Input.AllowsMultiTouch = false;
    Finger(Kind::TouchMove, Button + Vector2(1, 0), 7);
    EXPECT_THAT(listed(), ElementsAre(Pair(7, TouchPhase::Moved)));
    EXPECT_EQ(Finger(Kind::TouchDown, Stage.PlaceOf("Other"), 4), "");
    EXPECT_EQ(Finger(Kind::TouchUp, Button, 4), "");
    EXPECT_EQ(Finger(Kind::TouchDown, Button, 7), "Button exit, Button cancelled, Button enter, Button down")
        << "its release got lost";
}

TEST_F(Touches, HandlersMayVanishUnderTheFinger) {
    Stage.Find("Button")->GetComponent<Presser>()->DestroysItself = true;
    Finger(Kind::TouchDown, Button);
    EXPECT_EQ(Finger(Kind::TouchUp, Button), "Button up");
    // Taken before the object is destroyed, since the release needs the place later.
    const Vector2 other = Stage.PlaceOf("Other");
    Finger(Kind::TouchDown, other);
    Stage.Find("Other")->Destroy();
    EXPECT_EQ(HeardInAFrame(), "");
    EXPECT_EQ(Finger(Kind::TouchUp, other), "");
}

TEST_F(Touches, WhatWasHiddenUnderTheFingerIsNotClickedWhenItIsBack) {
    Finger(Kind::TouchDown, Button);
    Stage.Find("Button")->SetActive(false);
    // An object that is hidden hears no exit and no cancel. Its press is dropped, so the release
    // below only enters and leaves.
    EXPECT_EQ(HeardInAFrame(), "");
    Stage.Find("Button")->SetActive(true);
    EXPECT_EQ(Finger(Kind::TouchUp, Button), "Button enter, Button exit");
}

TEST_F(Touches, SelectionStaysWhilePressesAreInsideAndEndsWithInactivity) {
    SceneObject* button = Stage.Find("Button");
    // Keeps presses out of the text, so that only the selection is heard.
    button->GetComponent<Presser>()->SetEnabled(false);
    button->AddComponent<Chosen>();
    Stage.Tap("Face");
    // The second tap selects nothing anew. Both taps leave their words unread, so the check below
    // sees one "selected" followed by the "deselected" of the press outside.
    Stage.Tap("Face");
    EXPECT_EQ(Input.GetSelected(), button);
    EXPECT_EQ(Finger(Kind::TouchDown, {1, 1}), "Button selected, Button deselected");

    Input.Select(Stage.Find("Panel"));
    Stage.Tap("Other");
    EXPECT_EQ(Input.GetSelected(), Stage.Find("Panel"));
    Stage.Find("Panel")->SetActive(false);
    // Asked without running a frame: the selection must be gone at once.
    EXPECT_FALSE(Input.GetSelected());
}

TEST_F(Touches, AKeyComesUpWhoeverFailsToFollowIt) {
    const LogCapture log;
    // Throws when the key goes down and again when it comes up, which gives the two lines in the
    // log. The key's state has to be kept right in spite of both.
    const Subscription failing =
        Keyboard::Get().OnKey.Subscribe([](Keyboard::AnyKey, bool) { throw std::runtime_error("no such button"); });
    Stage.Press(Key::Enter);
    Stage.RunFrames(1);
    EXPECT_TRUE(Keyboard::Get().WasPressed(Key::Enter));
    EXPECT_FALSE(Keyboard::Get().IsHeld(Key::Enter));
    EXPECT_EQ(log.Lines().size(), 2u);
}

TEST_F(Touches, AKeyIsAFingerAndRepeatsDoNotCount) {
    Stage.World.AddInput({.kind = Kind::KeyDown, .key = Key::Space});
    EXPECT_EQ(HeardInAFrame(), "Button enter, Button down");
    EXPECT_TRUE(Keyboard::Get().WasPressed(Key::Space));
    // A second down without an up between them is a repeat. It neither presses the button again
    // nor counts as a fresh press of the key.
    Stage.World.AddInput({.kind = Kind::KeyDown, .key = Key::Space});
    EXPECT_EQ(HeardInAFrame(), "");
    EXPECT_FALSE(Keyboard::Get().WasPressed(Key::Space));
    Stage.World.AddInput({.kind = Kind::KeyUp, .key = Key::Space});
    EXPECT_EQ(HeardInAFrame(), "Button up, Button exit");
}

}  // namespace

}  // namespace Vantrell
