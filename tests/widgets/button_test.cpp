/*
 * Tests QelmButton and its toggle groups by touching widgets in small scenes built from JSON text.
 * A test opens a scene from Widget strings, attaches recorders with Follow, plays touches through
 * the stage, and then compares the recorded words, the sounds and the look of the widget's parts.
 * The recorders write to one string shared by the fixture, so they must be attached before the
 * touch they are meant to hear.
 */
#include <gmock/gmock.h>

#include "app/audio/audio_pool.h"
#include "platform/canvas/canvas_group.h"
#include "platform/objects/object_fields.h"
#include "support/log_capture.h"
#include "support/recorded_speaker.h"
#include "support/screens/test_stage.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Buttons : public testing::Test {
protected:
    Buttons() { QelmAudioPooler::GetAudioSourcePooler(); }
    // Doubled braces come out of Format as single ones, and {0} takes the children. The scene name
    // picks the file, so a test can hold two scenes open side by side.
    void Open(std::string_view children, const std::string& scene = "test") {
        stage.Files["scenes/" + scene + ".json"] = Format(
            R"({{"objects": [{{"components": [{{"component": "Canvas", "_scaling": "Pixels"}}], "children": [{0}]}}]}})",
            children);
        stage.Open(scene);
    }
    // The fields are pasted straight after the component's name, so they must begin with a comma.
    // The result begins with a brace, and tests use insert(1, ...) to add an id right behind it.
    static std::string Widget(std::string_view kind, std::string_view name, std::string_view fields = "", int x = 0) {
        return Format(R"({{"template": "Widgets/{0}", "name": "{1}", "rectangle": {{"position": [{3}, 0]}},
                           "components": [{{"component": "QelmButton" {2}}}]}})",
                      kind, name, fields, x);
    }
    QelmButton& Get(std::string_view name) { return *stage.Find(name)->GetComponent<QelmButton>(); }
    // Each recorded word ends in a space, so the string reads as the sequence of callbacks, such
    // as "down inactive ".
    QelmButton& Follow(std::string_view name) {
        QelmButton& button = Get(name);
        button.OnPointerDownCallback.Add([this] { told += "down "; });
        button.OnPointerUpCallback.Add([this] { told += "click "; });
        button.OnPointerExitCallback.Add([this] { told += "exit "; });
        button.OnPointerUpInactiveCallback.Add([this] { told += "inactive "; });
        button.OnSwitchChangedCallback.Add([this](bool on) { told += on ? "on " : "off "; });
        return button;
    }
    // The vertical scale of the body is 1 at rest and smaller while the button is pressed.
    float HeightOf(std::string_view name) {
        return stage.Find(name)->FindById("body")->GetTransform().GetLocalScale().Y;
    }
    Graphic& LookOf(std::string_view name, std::string_view id) {
        return *stage.Find(name)->FindById(id)->GetComponent<Graphic>();
    }

    // Members are destroyed in reverse order, so the stage goes first and its buttons can still
    // reach the speaker and the string while they are torn down.
    RecordedSpeaker speaker;
    std::string told;
    TestStage stage;
};

struct Gesture {
    const char* name;
    const char* fields;
    bool isInList;
    int heldFrames;
    float movedBy;  // pixels upwards; the button ends after 64
    InputEvent::Kind end;
    const char* told;
};
class Gestures : public Buttons, public testing::WithParamInterface<Gesture> {};

TEST_P(Gestures, ClickOrNotAndLeaveTheButtonInShape) {
    const Gesture& gesture = GetParam();
    const std::string button = Widget("Button", "Go", gesture.fields);
    // In a list, the button lies inside the content of a ScrollView, which competes with it for
    // the same drag.
    Open(!gesture.isInList ? button
                           : Format(R"({{"rectangle": {{"size": [400, 400]}}, "children": [
        {{"id": "content", "rectangle": {{"size": [400, 400]}}, "children": [{0}]}}],
        "components": [{{"component": "ScrollView", "_content": "#content"}}]}})",
                                    button));
    Follow("Go");

    const Vector2 start = stage.PlaceOf("Go"), end = start + Vector2(0, gesture.movedBy);
    stage.TouchDown(start);
    stage.RunFrames(gesture.heldFrames);
    // The button gives way to the touch in all of the rows, even when it is asleep.
    EXPECT_LT(HeightOf("Go"), 1);
    stage.TouchMove(end);
    stage.World.AddInput({.kind = gesture.end, .place = end});
    stage.RunFor(1);

    EXPECT_EQ(told, gesture.told);
    // A click makes one sound. Leaving, cancelling, dragging and touching a sleeping button make
    // none.
    EXPECT_EQ(speaker.Sounds.size(), told == "click " ? 1u : 0u);
    EXPECT_EQ(HeightOf("Go"), 1);
}

constexpr auto up = InputEvent::Kind::TouchUp, cancel = InputEvent::Kind::TouchCancel;
// Rows that differ in one number mark a limit. A finger moved 200 pixels away still clicks after 2
// frames but leaves after 6, and in a list 9 pixels are a click where 10 are a scroll. With
// _invalidateOnDrag, a move of 30 tells nothing at all, though the same move is a click without
// it. The down callback is heard just from the sleeping button.
constexpr Gesture gestures[] = {
    {"Tap", "", false, 6, 0, up, "click "},
    {"Wander", "", false, 6, 30, up, "click "},
    {"SlipOff", "", false, 2, 200, up, "click "},
    {"Leave", "", false, 6, 200, up, "exit "},
    {"Cancel", "", false, 2, 0, cancel, "exit "},
    {"TrembleInList", "", true, 6, 9, up, "click "},
    {"Scroll", "", true, 6, 10, up, "exit "},
    {"Drag", R"(, "_invalidateOnDrag": true)", false, 6, 30, up, ""},
    {"Asleep", R"(, "_interactable": false)", false, 6, 0, up, "down inactive "},
};
INSTANTIATE_TEST_SUITE_P(Buttons, Gestures, testing::ValuesIn(gestures),
                         [](const auto& one) { return one.param.name; });

// Has no behaviour of its own; carrying ClosesOnClick is enough to change the sound of the button
// on the same object.
class Closer final : public Component, public ClosesOnClick {
public:
    static const ObjectType<Closer> Type;
};
const ObjectType<Closer> Closer::Type{"Closer"};

TEST_F(Buttons, SoundLikeWhatTheyDo) {
    Open(Format("{0}, {1}, {2}, {3}", Widget("RoundButton", "Plain", "", -300),
                Widget("CloseButton", "Tagged", "", -100), Widget("RoundButton", "Closing", "", 100),
                Widget("RoundButton", "Mute", R"(, "_muteSounds": true)", 300)));
    stage.Find("Closing")->AddComponent<Closer>();
    for (const char* name : {"Plain", "Tagged", "Closing", "Mute"}) stage.Tap(name);
    // Four taps give three sounds, as the muted button adds none. The indices below therefore
    // follow the order of the taps.
    ASSERT_EQ(speaker.Sounds.size(), 3u);
    EXPECT_TRUE(speaker.Sounds[0].IsOf("Ui/Click"));
    EXPECT_TRUE(speaker.Sounds[1].IsOf("Ui/Close") && speaker.Sounds[2].IsOf("Ui/Close"));
}

TEST_F(Buttons, ThatSayWhyTheySleepAreHeard) {
    Open(Widget("Button", "Go",
                R"(, "_interactable": false, "OnPointerUpInactiveCallback": "#go:FloatMessageSpawner.OnClick"},
                                   {"component": "FloatMessageSpawner", "_messageTerm": "SHOP/NEED_MORE_COINS")")
             .insert(1, R"("id": "go", )"));
    // A sleeping button without such a message is silent, as in the Asleep gesture.
    stage.Tap("Go");
    ASSERT_EQ(speaker.Sounds.size(), 1u);
    EXPECT_TRUE(speaker.Sounds[0].IsOf("Ui/Denied"));
}

TEST_F(Buttons, FallAsleepAndWakeUpAsTheyWere) {
    Open(R"({"template": "Widgets/Button", "name": "Go", "active": false, "components": [
        {"component": "CanvasGroup"}, {"component": "HideButtonWhenNotInteractive", "_targetAlpha": 0.5}]})");
    // The object is still inactive here, so the sleeping look must be remembered and put on when
    // it is first shown.
    Get("Go").SetIsInteractable(false);  // before it was ever shown
    stage.Find("Go")->SetActive(true);
    const CanvasGroup& group = *Get("Go").GetComponent<CanvasGroup>();
    EXPECT_NE(LookOf("Go", "face").GetMaterial(), nullptr);
    // Both parts have to be false: the gloss is hidden and the group lets no touches in.
    EXPECT_FALSE(stage.Find("Gloss")->IsActive() || group.TakesTouches());
    EXPECT_EQ(group.GetAlpha(), 0.5f);

    Get("Go").SetIsInteractable(true);
    EXPECT_EQ(LookOf("Go", "face").GetMaterial(), nullptr);
    EXPECT_TRUE(stage.Find("Gloss")->IsActive() && group.TakesTouches());
    EXPECT_EQ(group.GetAlpha(), 1);
}

TEST_F(Buttons, ASwitchFlipsAndTellsOnlyOfThePlayersDoing) {
    Open(Widget("Switch", "Music"));
    QelmButton& music = Follow("Music");
    stage.Tap("Music");
    stage.RunFor(1);
    EXPECT_EQ(LookOf("Music", "lit").GetColor().A, 1);
    EXPECT_GT(stage.PlaceOf("Knob").X, stage.PlaceOf("Music").X);

    // Setting the switch from code moves the knob but is not reported. Otherwise an "off " would
    // stand between the two clicks at the end.
    music.SetSwitch(false);
    stage.RunFor(1);
    EXPECT_EQ(LookOf("Music", "lit").GetColor().A, 0);
    EXPECT_LT(stage.PlaceOf("Knob").X, stage.PlaceOf("Music").X);
    music.FakeClick();
    EXPECT_EQ(told, "click on click on ");
}

TEST_F(Buttons, OneToggleOfAGroupIsSelectedAndEachSceneHasItsOwn) {
    constexpr std::string_view on = R"(, "_isDefaultOn": true)";
    stage.Files["scenes/other.json"] = stage.Files["scenes/test.json"] = "{}";
    // Both scenes hold a tab that is on by default. They use the same group name, yet selecting in
    // one must leave the other alone.
    Open(Widget("Tab", "Elsewhere", on, 300), "other");
    Open(Format(R"({0}, {1}, {{"name": "Cover", "components": [{{"component": "Canvas"}},
                   {{"component": "HideCanvasIfQelmButtonToggled", "_button": "#b"}}]}})",
                Widget("Tab", "A", on, -300), Widget("Tab", "B").insert(1, R"("id": "b", )")));
    Follow("A");
    // Tapping the tab that is already selected does nothing: no callback and no sound.
    stage.Tap("A");
    EXPECT_EQ(told, "");
    EXPECT_THAT(speaker.Sounds, IsEmpty());

    stage.Tap("B");
    EXPECT_TRUE(!Get("A").Toggled() && Get("B").Toggled() && Get("Elsewhere").Toggled());
    EXPECT_EQ(LookOf("A", "lit").GetColor().A, 0);
    EXPECT_EQ(LookOf("B", "lit").GetColor().A, 1);
    EXPECT_FALSE(stage.Find("Cover")->GetComponent<Canvas>()->IsEnabled());

    // Without auto toggle the tap is still reported as a click, but the selection stays as it was.
    Get("A").SetAutoToggle(false);
    stage.Tap("A");
    EXPECT_EQ(told, "click ");
    EXPECT_FALSE(Get("A").Toggled());
}

TEST_F(Buttons, TogglesAreSelectedByIndexUntilTheirSceneGoes) {
    Open(Format("{0}, {1}", Widget("Tab", "A"), Widget("Tab", "B")));
    ToggleButtonGroup& groups = ToggleButtonGroup::Instance();
    // The name differs from that of the opened scene while the index is the same. The groups are
    // found all the same, so the index decides, and the name shows up in the log lines below.
    const LoadedScene scene("Same", stage.World.Scenes.Find("test")->GetIndex());
    const auto select = [&](int index, bool sorts) {
        groups.SetToggleButtonSelectedByIndex(scene, ToggleGroupName::Group0, index, sorts);
        return std::pair(Get("A").Toggled(), Get("B").Toggled());
    };
    stage.Find("B")->MoveToFront();
    // Moving B to the front puts it before A among the siblings, so index 0 means B when sorting.
    // Without sorting it means A, and this also shows that the sorted order isn't kept.
    EXPECT_EQ(select(0, true), std::pair(false, true));
    EXPECT_EQ(select(0, false), std::pair(true, false));
    // An index past the end selects nothing and also switches off what was on.
    EXPECT_EQ(select(2, false), std::pair(false, false));

    const LogCapture log;
    groups.SetToggleButtonSelectedByIndex(scene, ToggleGroupName::Group1, 0, false);
    for (const char* name : {"A", "B"}) stage.Find(name)->DestroyNow();
    groups.SetToggleButtonSelectedByIndex(scene, ToggleGroupName::Group0, 0, false);
    stage.World.Scenes.Unload("test");
    stage.RunFrames(1);
    groups.SetToggleButtonSelectedByIndex(scene, ToggleGroupName::Group0, 0, false);
    // The three lines tell three states apart: a group that had no buttons, a group whose buttons
    // are all destroyed, and a scene that is gone.
    EXPECT_THAT(log.Lines(), ElementsAre("error System:Missing buttons for group Group1 in scene Same",
                                         "error System:No buttons for group Group0 in scene Same",
                                         "error System:Missing scene in dictionary Same"));
}

}  // namespace

}  // namespace Vantrell::Game
