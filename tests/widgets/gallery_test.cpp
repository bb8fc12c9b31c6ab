/*
 * Walks through the widget gallery as a player would, failing on any logged line, and compares two
 * of its states with stored pictures.
 */
#include <gmock/gmock.h>

#include "support/log_capture.h"
#include "support/screens/known_pictures.h"
#include "support/screens/test_screen.h"

namespace Vantrell::Game {

namespace {

TEST(Gallery, CanBeWalkedThroughWithoutAComplaint) {
    const LogCapture log;
    TestStage stage;
    stage.Open("Gallery");
    for (const char* name : {"LettersTab", "PicturesTab", "PopupsTab", "Question", "AcceptButton", "Queue"}) {
        stage.TapAndSettle(name);
    }
    // A plain tap on the tab's position, while a dialogue is open, must leave the popups page
    // active. The three answers that follow clear the way, so the same tab then works.
    stage.TapAt(stage.PlaceOf("ListsTab"));
    EXPECT_TRUE(stage.Find("PopupsPage")->IsActive()) << "the dialogue lets no touch through";
    for (const char* name : {"AcceptButton", "CancelButton", "OptionButton", "ListsTab", "ToEnd"})
        stage.TapAndSettle(name);

    stage.TapAndSettle("NameField");
    stage.Type("Zola");
    stage.TapAndSettle("EnterRanking");
    stage.RunFor(0.5);
    EXPECT_THAT(stage.TextOf("Ranking"), testing::HasSubstr("1\nZola\n30,003"));
    EXPECT_THAT(log.Lines(), testing::IsEmpty());
}

TEST(Gallery, ShowsItsButtonsAndTheDialogue) {
    TestScreen screen(480, 270);
    screen.Stage.Open("Gallery");
    // Both pictures come from one gallery, so the dialogue is photographed after the bubble was
    // opened. The longer wait after the tap lets motion end.
    const auto after = [&](std::string_view name) {
        screen.Stage.RunFor(0.5);
        screen.Stage.Tap(name);
        screen.Stage.RunFor(1.2);
        return screen.TakePicture();
    };
    ExpectLooksLike(after("OpenBubble"), "tests/widgets/pictures/buttons.png");
    ExpectLooksLike(after("OpenDialogue"), "tests/widgets/pictures/dialogue.png");
}

}  // namespace

}  // namespace Vantrell::Game
