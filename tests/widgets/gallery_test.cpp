#include <gmock/gmock.h>

#include "support/log_capture.h"
#include "support/screens/known_pictures.h"
#include "support/screens/test_screen.h"

namespace Vantrell::Game {

namespace {

void TapAndWait(TestStage& stage, std::string_view name) {
    stage.Tap(name);
    stage.RunFor(TimeSpan::FromSeconds(0.6));
}

TEST(Gallery, CanBeWalkedThroughWithoutAComplaint) {
    const LogCapture log;
    TestStage stage;
    stage.Open("Gallery");
    for (const char* name : {"LettersTab", "PicturesTab", "PopupsTab", "Question", "AcceptButton", "Queue"}) {
        TapAndWait(stage, name);
    }
    stage.TapAt(stage.PlaceOf("ListsTab"));
    EXPECT_TRUE(stage.Find("PopupsPage")->IsActive()) << "the dialogue lets no touch through";
    for (const char* name : {"AcceptButton", "CancelButton", "OptionButton", "ListsTab", "ToEnd"})
        TapAndWait(stage, name);

    TapAndWait(stage, "NameField");
    stage.Type("Zola");
    TapAndWait(stage, "EnterRanking");
    stage.RunFor(TimeSpan::FromSeconds(0.5));
    EXPECT_THAT(stage.TextOf("Ranking"), testing::HasSubstr("1\nZola\n30003"));
    EXPECT_THAT(log.Lines(), testing::IsEmpty());
}

TEST(Gallery, ShowsItsButtonsAndTheDialogue) {
    TestScreen screen(480, 270);
    screen.Stage.Open("Gallery");
    const auto after = [&](std::string_view name) {
        screen.Stage.RunFor(TimeSpan::FromSeconds(0.5));
        screen.Stage.Tap(name);
        screen.Stage.RunFor(TimeSpan::FromSeconds(1.2));
        return screen.TakePicture();
    };
    ExpectLooksLike(after("OpenBubble"), "tests/widgets/pictures/buttons.png");
    ExpectLooksLike(after("OpenDialogue"), "tests/widgets/pictures/dialogue.png");
}

}  // namespace

}  // namespace Vantrell::Game
