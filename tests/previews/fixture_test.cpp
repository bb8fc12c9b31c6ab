// What tests of screens rely on: mistakes that the fixture must not let pass.
#include <gmock/gmock.h>
#include <gtest/gtest-spi.h>

#include "model/config/game_configuration.h"
#include "support/fresh_model.h"
#include "support/screens/layout_check.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {

namespace {

using testing::HasSubstr;

// The children are pasted in as raw JSON, separated by commas. They hang below the object S, which
// is why the expected paths start with it. The frame that runs lets the scene settle before it is
// examined.
void OpenSample(TestStage& stage, std::string_view children) {
    stage.Files["scenes/sample.json"] =
        R"({"name": "Sample", "objects": [{"name": "S", "components": [{"component": "Canvas"}], "children": [)" +
        std::string(children) + "]}]}";
    stage.Open("Sample");
    stage.RunFrames(1);
}

// The rest must be complete JSON members without a comma at the end. Doubled braces stand for
// single ones in the format.
std::string Thing(std::string_view name, float x, std::string_view rest, std::string_view size = "[300, 100]") {
    return Format(R"({{"name": "{0}", "rectangle": {{"position": [{1}, 0], "size": {2}}}, {3}}})", name, x, size, rest);
}
// Whatever is given as more follows the text directly, so it must begin with a comma.
std::string SampleLabel(std::string_view name, float x, std::string_view text, std::string_view more = "") {
    return Thing(name, x, Format(R"("look": {{"component": "Text", "_text": "{0}"{1}}})", text, more));
}
std::string SampleButton(std::string_view name, float x) {
    return Thing(name, x, R"("template": "Widgets/Pressable")");
}
std::string Panel(std::string_view name, float x, std::string_view size = "[300, 100]") {
    return Thing(name, x, R"("look": {"component": "Shape"})", size);
}
// The rest stands right before the children, so unless it is empty it must end with a comma.
std::string Inside(std::string_view name, std::string_view rest, std::string_view children) {
    return Thing(name, 0, Format(R"({0} "children": [{1}])", rest, children));
}

TEST(TestGame, HasOneClockOneLayerOfFilesAndTheRealTexts) {
    TestGame game;
    // Makes sure that the 3 below is really a change and not the value that was there anyway.
    EXPECT_GT(Config::Game().MaxAnimalLevel, 3);
    game.Configure("Static/gameConfig", R"({"MaxAnimalLevel": 3})");
    EXPECT_EQ(Config::Game().MaxAnimalLevel, 3);

    OpenSample(game, Thing("Ok", 0, R"("look": {"component": "LocalizedText", "_term": "MISC/OK"})"));
    EXPECT_EQ(game.TextOf("Ok"), "OK");
    EXPECT_EQ(Current<Clock>().UtcNow(), game.Clock.UtcNow());
    // The game already holds the model, and a second one beside it is refused.
    EXPECT_THROW(FreshModel(), std::logic_error);
}

TEST(LoggedErrors, FailATestUnlessItReadsOrAllowsThem) {
    const auto log = [] { Core::Log::Loggers::Game.Error("out of carrots"); };
    EXPECT_NONFATAL_FAILURE(log(), "out of carrots");
    // The comma operator keeps the capture alive until the whole expression ends. The error is
    // captured but never read, so it still fails the test.
    EXPECT_NONFATAL_FAILURE((LogCapture(), log()), "out of carrots");
    LogCapture capture;
    log();
    // Reading settles the error about carrots. The one about turnips is never read, but passes
    // because its text contains an allowed word.
    capture.Lines();
    capture.Allow({"turnips"});
    Core::Log::Loggers::Game.Error("out of turnips");
}

TEST(TestStage, RefusesWhatAPlayerCouldNotDo) {
    // A button with a label inside, so that one path serves for tapping as well as for reading
    // "Go".
    const auto both = [](float x) {
        return Thing("It", x, R"("template": "Widgets/Pressable", "children": [)" + SampleLabel("L", 0, "Go") + "]");
    };
    // An empty refusal means that the player can do it. A path may skip levels: Left/It finds the
    // button although Row lies between. In the last case the lid, 300 wide at 0, covers only one
    // of the two buttons; the other spans 250 to 550, and being the only one within reach it isn't
    // ambiguous.
    const struct {
        std::string children, path, refusal;
    } cases[] = {
        {both(0), "It", ""},
        {both(0), "Other", "There is no object Other"},
        {Inside("Off", R"("active": false,)", both(0)), "It", "S/Off/It is inactive"},
        {Inside("Faded", R"("components": [{"component": "CanvasGroup", "_alpha": 0}],)", both(0)), "It", "is hidden"},
        {both(0) + "," + Panel("Lid", 0), "It", "is covered by S/Lid"},
        {both(3000), "It", "is out of sight"},
        {Inside("Window", R"("components": [{"component": "Clip"}],)", both(400)), "It", "is out of sight"},
        {both(400) + "," + Inside("Left", "", Inside("Row", "", both(0))), "It", "is ambiguous"},
        {both(400) + "," + Inside("Left", "", Inside("Row", "", both(0))), "Left/It", ""},
        {both(400) + "," + both(0) + "," + Panel("Lid", 0), "It", ""},
    };
    for (const auto& [children, path, refusal] : cases) {
        SCOPED_TRACE(children);
        TestStage stage;
        OpenSample(stage, children);
        const auto read = [&stage, name = path] { EXPECT_EQ(stage.TextOf(name), "Go"); };
        const auto tap = [&stage, name = path] { stage.Tap(name); };
        if (refusal.empty()) {
            read();
            tap();
        } else {
            // Reading and tapping must refuse for the same reason, so a test can't read what a
            // player couldn't see.
            EXPECT_THAT(read, testing::ThrowsMessage<std::runtime_error>(HasSubstr(refusal)));
            EXPECT_THAT(tap, testing::ThrowsMessage<std::runtime_error>(HasSubstr(refusal)));
        }
    }
}

// Each case names the one mistake expected, or none. Buttons count with their whole rectangle: 300
// wide, they overlap at a distance of 280 and just touch at 300. Labels count only with their
// text, so two short ones 120 apart are fine although their rectangles overlap.
TEST(LayoutCheck, FindsWhatLooksBrokenAndNothingElse) {
    // An ellipsis excuses a plain text that is too long, but not a localized one, which is
    // reported even when it is cut.
    const std::string tooLong = "Wolfeschlegelsteinhausenbergerdorff",
                      cut = R"(, "_wraps": false, "_overflow": "Ellipsis")";
    // Content that can be scrolled into view may lie far outside, as the button at 3000 does.
    // Under a clip alone, a button at 200 is already cut off.
    const std::string scrolling = R"("look": {"component": "TouchArea"}, "components": [{"component": "Clip"},
                                     {"component": "ScrollView", "_content": "#content"}],)";
    // A panel as large as the button hides it by mistake, while one of 3000 by 3000 passes as a
    // backdrop that is meant to cover what lies below.
    const std::pair<std::string, std::string> cases[] = {
        {SampleLabel("A", 0, tooLong, R"(, "_wraps": false)"), "S/A is too small"},
        {SampleLabel("A", 0, tooLong, cut), ""},
        {Thing("A", 0, R"("look": {"component": "LocalizedText", "_term": "MISC/OK")" + cut + "}", "[20, 100]"),
         "S/A is too small"},
        {SampleLabel("A", 0, "One") + "," + SampleLabel("B", 30, "Two"), "S/B overlaps S/A"},
        {SampleLabel("A", 0, "One") + "," + SampleLabel("B", 120, "Two"), ""},
        {SampleLabel("A", 0, "One") + "," + Panel("Card", 0) + "," + SampleLabel("B", 30, "Two"), ""},
        {SampleLabel("A", 0, "One") + "," +
             Thing("Star", 0, R"("look": {"component": "Image", "_sprite": "Icons/Star"})"),
         "S/A lies under S/Star"},
        {SampleLabel("A", 950, "One"), "S/A leaves the screen"},
        {SampleLabel("A", 0, "Buy SHOP/HAT"), "S/A shows the raw SHOP/HAT"},
        {SampleLabel("A", 0, "{[AMOUNT]}"), "S/A shows the raw {[AMOUNT]}"},
        {SampleLabel("A", 0, "N/A 10/20"), ""},
        {SampleButton("A", 900), "S/A leaves the screen"},
        {Inside("Window", R"("components": [{"component": "Clip"}],)", SampleButton("A", 200)), "cut off by a clip"},
        {Inside("List", scrolling, Inside("Content", R"("id": "content",)", SampleButton("A", 3000))), ""},
        {SampleButton("A", 0) + "," + SampleButton("B", 280), "S/A lies under S/B"},
        {SampleButton("A", 0) + "," + SampleButton("B", 300), ""},
        {SampleButton("A", 0) + "," + Panel("Card", 0), "S/A lies under S/Card"},
        {SampleButton("A", 0) + "," + Panel("Backdrop", 0, "[3000, 3000]") + "," + SampleButton("B", 0), ""},
        {Thing("A", 0, R"("look": {"component": "Image"})"), "S/A has no sprite"},
        {Thing("A", 0, R"("active": false, "look": {"component": "Image"})"), ""},
    };
    for (const auto& [children, mistake] : cases) {
        TestStage stage;
        OpenSample(stage, children);
        if (mistake.empty()) {
            EXPECT_THAT(FindLayoutMistakes(), testing::IsEmpty()) << children;
        } else {
            // ElementsAre with one matcher also fails when a second mistake is reported for the
            // same scene.
            EXPECT_THAT(FindLayoutMistakes(), testing::ElementsAre(HasSubstr(mistake))) << children;
        }
    }
}

}  // namespace

}  // namespace Vantrell::Game
