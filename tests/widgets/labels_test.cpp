/*
 * Checks labels whose text comes from outside the translations: words typed by players, running
 * times and keyboard input. Each test puts a component on a small stage, feeds it values and reads
 * back the text or the reports it gives.
 */
#include <gmock/gmock.h>

#include "platform/text/markup.h"
#include "widgets/canvas_scene.h"
#include "widgets/labels/mobile_keyboard_controller.h"
#include "widgets/labels/player_words.h"
#include "widgets/labels/time_labels.h"

namespace Vantrell::Game {

namespace {

TEST(PlayerWords, NeverActAsMarkupATermOrANumber) {
    TestStage stage;
    OpenCanvasWith(stage, R"({"name": "Line", "rectangle": {"size": [1800, 100]},
        "look": {"component": "LocalizedText", "_term": "SOCIAL/PARTY_INVITE"}})");
    LocalizedText& line = *stage.Find("Line")->GetComponent<LocalizedText>();
    // The words look like tags, broken tags, a term, a parameter and numbers. Each must come out
    // letter for letter, both inside a translated sentence and inside a style.
    for (const std::string words : {"<color=red>Pip", "</style><b>", "<<b>b>", "<char=<>", "I <3 you >", "MISC/OK",
                                    "{[PLAYER]}", "Zoë <", "12345", "-12345.5"}) {
        line.SetParameter("PLAYER", Verbatim(words));
        EXPECT_EQ(line.GetPlainText(), words + " invites you");
        EXPECT_EQ(StyledText::FromMarkup(InStyle(Verbatim(words), "Gold")).GetPlain(), words);
    }
}

// The same component runs all cases in turn. Five whole seconds take 90 down to 85, "1m 25s", or
// up to 95, "1m 35s"; passing false keeps it at 90. Two seconds stop at zero, and 200 days are
// shown as 100.
TEST(TimeLabels, CountInBothDirectionsAndStayWithinTheirRange) {
    TestStage stage;
    OpenCanvasWith(stage, R"({"template": "Widgets/Timer"})");
    auto& time = *stage.Find("Time")->GetComponent<LocalizationTimeManager>();
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { time.SetSecondsRemaining(90); }, "1m 25s"},
        {[&] { time.SetSecondsRemaining(90, false); }, "1m 30s"},
        {[&] { time.SetSecondsAgo(90); }, "1m 35s"},
        {[&] { time.WithLocalizedTimeFormat(LocalizedTimeFormat::Short).SetSecondsRemaining(2); }, "0s"},
        {[&] { time.WithLocalizedTimeFormat(LocalizedTimeFormat::Verbose).SetSecondsAgo(200 * 86400); }, "100 days"},
    };
    for (const auto& [set, expected] : cases) {
        set();
        stage.RunFor(5.5);
        time.OnLocalize();
        EXPECT_EQ(stage.TextOf("Timer"), expected);
    }
}

// The opening text is reported first, then the typed change, then one end: Enter sends and Escape
// drops. The extra frames after the key would reveal a second end.
TEST(MobileKeyboard, ReportsChangesAndThenOneEnd) {
    TestStage stage;
    SceneObject::Create("Keyboard")->AddComponent<MobileKeyboardController>();
    for (const auto& [key, end] : {std::pair{Key::Enter, "sent hi!"}, std::pair{Key::Escape, "dropped hi!"}}) {
        std::vector<std::string> heard;
        const auto note = [&](std::string what) {
            return [&, what](const std::string& text) { heard.push_back(what + text); };
        };
        MobileKeyboardController::OpenKeyboard(note(""), note("sent "), note("dropped "), "hi", false);
        stage.RunFrames(1);
        stage.Type("!");
        stage.Press(key);
        stage.RunFrames(3);
        EXPECT_THAT(heard, testing::ElementsAre("hi", "hi!", end));
    }
}

}  // namespace

}  // namespace Vantrell::Game
