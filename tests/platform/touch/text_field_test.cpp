// Typing into a field.
#include "platform/touch/text_field.h"

#include <gmock/gmock.h>

#include "platform/canvas/safe_setters.h"
#include "platform/device/application.h"
#include "platform/touch/keyboard.h"
#include "platform/touch/touch_input.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

using testing::ElementsAre;

// The scene and the listeners are set up by Open and not by a constructor, so a test can open the
// form several times with other settings. All three events go into the one list Heard, which lets
// a test check their order as well as their texts.
struct TextFields : testing::Test {
    // The settings are pasted raw behind the placeholder, inside the braces of the TextField
    // component. They must therefore start with a comma, and they may even close the component and
    // begin another one.
    void Open(const std::string& settings = "") {
        Stage.Files["scenes/form.json"] = R"({"name": "Form", "objects": [{"rectangle": {},
          "components": [{"component": "Canvas", "_scaling": "Pixels"}], "children": [
            {"name": "Elsewhere", "rectangle": {"size": [50, 50], "position": [0, 200]}},
            {"name": "Field", "id": "field", "rectangle": {"size": [200, 60]}, "look": {"component": "TouchArea"},
             "components": [{"component": "TextField", "_label": "#typed", "_placeholder": "#hint")" +
                                          settings + R"(}], "children": [
                {"id": "hint", "rectangle": {}, "look": {"component": "Text", "_text": "Your name"}},
                {"name": "Typed", "id": "typed", "rectangle": {"size": [200, 60]},
                 "look": {"component": "Text", "_size": 30, "_align": "Left", "_wraps": false}}]}]}]})";
        Stage.World.Scenes.Load("Form", LoadMode::Single);
        Stage.RunFrames(1);
        Field = FindComponent<TextField>();
        Field->OnValueChanged.Add([this](const std::string& text) { Heard.push_back("change " + text); });
        Field->OnEndEdit.Add([this](const std::string& text) { Heard.push_back("end " + text); });
        Field->OnSubmit.Add([this](const std::string& text) { Heard.push_back("submit " + text); });
    }
    void Press(std::initializer_list<Key> keys) {
        for (const Key key : keys) Stage.Press(key);
        Stage.RunFrames(1);
    }

    std::vector<std::string> Heard;
    TestStage Stage;
    TextField* Field = nullptr;
};

TEST_F(TextFields, TakeTextFromTapToEnter) {
    Open();
    Stage.Type("lost");
    EXPECT_EQ(Stage.TextOf("Field"), "Your name");
    Stage.Tap("Field");
    Stage.Type("Zoë<b>");
    EXPECT_EQ(Stage.TextOf("Field"), "Zoë<b>");
    // Traced on "Zoë<b>": Delete takes the Z, Backspace behind the ë takes that letter whole, and
    // the last Backspace takes the b, which leaves "o<>". The keys share one frame, and the list
    // below holds a single change for them all.
    Press({Key::Home, Key::Delete, Key::Right, Key::Right, Key::Backspace, Key::End, Key::Left, Key::Backspace});
    Press({Key::Enter});
    Stage.Type("lost");
    EXPECT_THAT(Heard, ElementsAre("change Zoë<b>", "change o<>", "end o<>", "submit o<>"));
}

TEST_F(TextFields, EndWithoutSubmittingInEveryOtherWay) {
    // Each way must give the same two entries as the others, with no submit among them.
    const std::function<void()> ways[] = {
        [&] { Stage.TapAt(Stage.PlaceOf("Elsewhere")); },
        [&] { Field->SetInteractable(false); },
        [&] {
            Press({Key::Escape});
            EXPECT_FALSE(Keyboard::Get().WasPressed(Key::Escape)) << "the screen must not go back as well";
        },
        [&] {
            // A second entry takes the typing over from the field. It lives until the end of this
            // lambda, so the "lost" typed here goes to it, and the one typed after it must not
            // fall back to the field.
            const TextEntry other("", {});
            Stage.Type("lost");
        },
    };
    for (const auto& end : ways) {
        Open();
        Heard.clear();
        Field->BeginEditing();
        Stage.Type("a");
        end();
        Stage.Type("lost");
        EXPECT_THAT(Heard, ElementsAre("change a", "end a"));
    }
}

// Those who would hear of it may be half destroyed themselves.
TEST_F(TextFields, TellNobodyOfTheirEndWhenDestroyed) {
    Open();
    Stage.Tap("Field");
    // The letter is queued without running a frame, so it is still waiting when the scene goes.
    // Neither its change nor the end of the editing may be heard.
    Stage.World.AddInput({.kind = InputEvent::Kind::Text, .text = "a"});
    Stage.World.Scenes.Unload("Form");
    Stage.RunFrames(1);
    EXPECT_THAT(Heard, ElementsAre());
}

TEST_F(TextFields, RefuseWhatTheirRulesForbid) {
    // A forbidden character is dropped and typing goes on behind it. In "-1x2.-5.0" the x, the
    // minus that is not in front and the second point fall out, leaving "-12.50". The limit counts
    // characters and not bytes, or three would not hold "äöü".
    const struct {
        std::string settings, typed, kept;
    } cases[] = {
        {"", "a\n\tb", "ab"},
        {R"(, "_isMultiline": true)", "a\nb", "a\nb"},
        {R"(, "_mostCharacters": 3)", "äöüß", "äöü"},
        {R"(, "_isNumber": true)", "-1x2.-5.0", "-12.50"},
        {R"(, "_isInteractable": false)", "a", ""},
    };
    for (const auto& [settings, typed, kept] : cases) {
        Open(settings);
        Stage.Tap("Field");
        Stage.Type(typed);
        EXPECT_EQ(Field->GetText(), kept) << settings;
        // Without this wait the next round's tap could pass for the second half of a double press.
        Stage.RunFor(TouchInput::DoublePressTime);
    }
}

TEST_F(TextFields, CanBeCleanedWhileThePlayerTypesInTheMiddle) {
    // The settings close the TextField here and put an InputChecker beside it that works on the
    // same field.
    Open(R"(, "_text": "az"}, {"component": "InputChecker", "Input": "#field", "RemoveWhitespace": true)");
    Field->BeginEditing();
    Press({Key::Left});
    // The caret stands between a and z, and the checker takes out the space and the "!". The caret
    // has to move back with them: if it kept its place of four characters, the c would land behind
    // the z.
    Stage.Type("b !");
    Stage.Type("c");
    EXPECT_EQ(Stage.TextOf("Field"), "abcz");
}

TEST_F(TextFields, TheCaretGoesWhereThePressIsAndStaysInSight) {
    Open(R"(, "_text": "a text that is far too long for its field")");
    const Rect field = GetScreenRect(Field->GetTransform());
    Field->BeginEditing();
    Stage.RunFrames(1);
    EXPECT_NEAR(Stage.PlaceOf("Caret").X, field.Max().X, 0.1f);
    // Editing ends here, and the text must show its beginning again. Otherwise the press at the
    // left edge would hit a letter from the middle.
    Press({Key::Enter});
    Stage.TouchDown(field.Min + Vector2(1, 30));
    Stage.RunFrames(1);
    Stage.Type(">");
    EXPECT_THAT(Field->GetText(), testing::StartsWith(">a text"));
}

TEST_F(TextFields, SelectCopyAndPasteByKeys) {
    // Stands in for the application's clipboard as long as it lives. A new one is made for each
    // case, so what one case copies does not reach the next.
    struct Clipboard : Application {
        void CopyToClipboard(std::string_view text) override { Held = text; }
        std::string ReadClipboard() override { return Held; }
        std::string Held = "two\nlines";
        Use<Application> use{*this};
    };
    using enum Key;
    constexpr auto down = InputEvent::Kind::KeyDown;
    const auto plain = [](Key key) { return InputEvent{.kind = down, .key = key}; };
    const auto shift = [](Key key) { return InputEvent{.kind = down, .key = key, .withShift = true}; };
    const auto word = [](Key key) { return InputEvent{.kind = down, .key = key, .withControl = true}; };
    const auto control = [](char32_t letter) {
        return InputEvent{.kind = down, .letter = letter, .withControl = true};
    };
    // Some cases hide a rule. Control with Right stops behind "run", so Control with Delete takes
    // " fox" including the space. Copying with nothing selected leaves the clipboard alone, and
    // its line break is pasted as a space into a single line. With room for five characters, "run"
    // takes "tw" and then refuses the "!". In the last case one Left passes the e with its accent,
    // and one Backspace removes the whole joined emoji.
    const struct {
        std::string settings;
        std::vector<InputEvent> keys;
        std::string kept;  // after "!" is typed
    } cases[] = {
        {R"("run fox")", {shift(Left), shift(Left)}, "run f!"},
        {R"("run fox")", {shift(Home), plain(Left), plain(Right)}, "r!un fox"},
        {R"("run fox ")", {word(Backspace)}, "run !"},
        {R"("run fox")", {plain(Home), word(Right), word(Delete)}, "run!"},
        {R"("run")", {control('a'), control('c'), plain(End), control('v')}, "runrun!"},
        {R"("run")", {shift(Left), control('x'), plain(Home), control('v')}, "n!ru"},
        {R"("run")", {control('c'), control('a'), control('v')}, "two lines!"},
        {R"("run", "_mostCharacters": 5)", {control('v')}, "runtw"},
        {R"("a\ud83d\udc69\u200d\ud83d\ude80e\u0301")", {plain(Left), plain(Backspace)}, "a!e\u0301"},
    };
    for (const auto& [settings, keys, kept] : cases) {
        Clipboard clipboard;
        Open(R"(, "_text": )" + settings);
        Field->BeginEditing();
        for (const InputEvent& key : keys) Stage.World.AddInput(key);
        Stage.Type("!");
        EXPECT_EQ(Field->GetText(), kept);
    }
}

TEST_F(TextFields, SelectByDraggingAndByPressingTwice) {
    Open(R"(, "_text": "run fox run")");
    const Vector2 start = GetScreenRect(Field->GetTransform()).Min + Vector2(10, 30);
    Stage.TapAt(start);
    Stage.TapAt(start);
    EXPECT_TRUE(FindObject("Selection"));
    Stage.Type("jumping");
    EXPECT_EQ(Field->GetText(), "jumping fox run");
    // The field is 200 wide, so a drag of 300 to the left leaves it at the start of the text.
    // Where it begins among the letters depends on their widths, hence the loose check below.
    Stage.Drag("Field", {-300, 0});
    Stage.Press(Key::Delete);
    Stage.RunFrames(2);
    EXPECT_THAT(Field->GetText(),
                testing::AllOf(testing::EndsWith("fox run"), testing::Not(testing::HasSubstr("jump"))));
    EXPECT_FALSE(FindObject("Selection"));
}

TEST_F(TextFields, FollowATextThatIsSetSafelyOnTheirLabel) {
    Open();
    // The reference outlives the label's object, and setting a text through it afterwards must do
    // nothing. Neither call below is reported as a change.
    const Ref<Text> label = Field->GetLabel();
    Utils::Extensions::SetTextSafe(label, "set");
    EXPECT_EQ(Field->GetText(), "set");
    Field->GetObject()->DestroyNow();
    Utils::Extensions::SetTextSafe(label, "too late");
    EXPECT_THAT(Heard, ElementsAre());
}

}  // namespace

}  // namespace Vantrell
