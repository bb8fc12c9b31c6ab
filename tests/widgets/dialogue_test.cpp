// The dialogue belongs to the room app, but its template is made of this room's widgets.
#include <gmock/gmock.h>

#include "app/audio/audio_pool.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "support/log_capture.h"
#include "support/recorded_speaker.h"
#include "support/screens/test_stage.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

namespace {

using testing::ElementsAre;

// Each test starts with the main menu loaded and no dialogue asked for. Answers made by Noted
// leave their term in done, so a test can tell which actions ran and in which order.
class Dialogues : public testing::Test {
protected:
    Dialogues() {
        QelmAudioPooler::GetAudioSourcePooler();
        stage.Files["scenes/mainmenu.json"] = R"({"objects": [{"name": "Menu"}]})";
        SceneManager::Load(Scene::MainMenu);
        stage.RunFrames(1);
    }
    // The term serves as both the button's label and the entry in done. The lambda copies it,
    // since the reference may be gone by the time the button is pressed.
    ModalDialogue::Option Noted(const std::string& term) {
        return ModalDialogue::Option(term, [this, term] { done.push_back(term); });
    }
    // What the player reads once it has opened.
    std::string Read() {
        // Half a second lets an answered dialogue make way for the next one. An empty result means
        // that no dialogue object exists.
        stage.RunFor(0.5);
        return FindObject("ModalDialogue") ? stage.TextOf("ModalDialogue") : "";
    }

    RecordedSpeaker speaker;
    TestStage stage;
    std::vector<std::string> done;
};

// The options are passed as accept, cancel and extra, but the text reads cancel, extra, accept:
// "No", "Later", "Yes". Without options there is a single "OK", and with only a cancel option just
// that button is shown.
TEST_F(Dialogues, TakeTheirTurnsInOneScreenAndEveryAnswerSounds) {
    ModalDialogue::Show("One", "First");
    // Title and description have separate parameters, so the same WHO gives "Pim" in one and "Fox"
    // in the other, where the value is itself a term to be translated.
    ModalDialogue::Show("To {[WHO]}", "Dear {[WHO]}", Noted("Yes"), Noted("No"), Noted("Later"), {{"WHO", "Pim"}},
                        {{"WHO", "PRODUCTS/1000"}}, ModalDialogue::Style::White);
    ModalDialogue::Show("Three", "Last", {}, Noted("Away"));
    const auto panelColor = [&] { return stage.Find("Panel")->GetComponent<Graphic>()->GetColor(); };

    EXPECT_EQ(Read(), "One\nFirst\nOK");
    stage.Tap("AcceptButton");
    EXPECT_EQ(Read(), "To Pim\nDear Fox\nNo\nLater\nYes");
    EXPECT_EQ(panelColor(), Color::White);
    stage.Tap("OptionButton");
    EXPECT_EQ(Read(), "Three\nLast\nAway");
    // The white style belongs to one request and must not stick to the next dialogue in the same
    // screen.
    EXPECT_NE(panelColor(), Color::White);
    stage.Tap("CancelButton");

    EXPECT_EQ(Read(), "");
    // The first dialogue had no noted option, so three taps give three sounds but only two
    // entries.
    EXPECT_THAT(done, ElementsAre("Later", "Away"));
    EXPECT_EQ(speaker.Sounds.size(), 3u);
    EXPECT_THAT(SceneManager::GetLoadedScenes(), ElementsAre(Scene::MainMenu));
}

TEST_F(Dialogues, DimTheScreenOverOneSecond) {
    ModalDialogue::Show("One", "First");
    // The template holds the final alpha. The live overlay should reach half of it after 0.5
    // seconds and all of it after another 0.5.
    const float full = ModalDialogue::GetModalPrefab()->FindById("overlay")->GetComponent<Graphic>()->GetColor().A;
    for (const float share : {0.5f, 1.0f}) {
        stage.RunFor(0.5);
        EXPECT_NEAR(stage.Find("Overlay")->GetComponent<Graphic>()->GetColor().A, full * share, 0.05);
    }
}

TEST_F(Dialogues, TheLastAnswerCountsOnce) {
    ModalDialogue::Show("One", "First", Noted("Yes"));
    Read();
    // No frame runs between the two clicks, so the button is still there for the second one, which
    // must not run the action again.
    for (int i = 0; i < 2; ++i) stage.Find("AcceptButton")->GetComponent<QelmButton>()->FakeClick();
    EXPECT_THAT(done, ElementsAre("Yes"));
}

// In the first round one dialogue is open and two wait; in the second none has opened yet. Either
// way IsShowing turns false at once, before another frame, and no action runs.
TEST_F(Dialogues, AreForcedAwayWithoutActionsEvenBeforeTheyOpen) {
    for (const bool isOpen : {true, false}) {
        for (const char* title : {"One", "Two", "Three"}) ModalDialogue::Show(title, "", Noted("Yes"));
        if (isOpen) Read();
        ModalDialogue::ForceHide();
        EXPECT_FALSE(ModalDialogue::IsShowing());
        EXPECT_EQ(Read(), "");
    }
    EXPECT_TRUE(done.empty());
}

// A dialogue is identified by its description, not its title, as both share the title "Well". The
// loops cover taking back the first or the second, before and after opening, and the other one
// must then be shown.
TEST_F(Dialogues, AreTakenBackOneByOneWhereverTheyWait) {
    for (const std::string early : {"First", "Second"}) {
        for (const bool isOpen : {true, false}) {
            for (const char* words : {"First", "Second"}) ModalDialogue::Show("Well", words, Noted("Yes"));
            if (isOpen) Read();
            ModalDialogue::TakeBack(early);
            EXPECT_FALSE(ModalDialogue::IsAsked(early));
            const std::string other = early == "First" ? "Second" : "First";
            EXPECT_EQ(Read(), "Well\n" + other + "\nYes");
            // This one is already gone, so taking it back again must change nothing for the one
            // still shown.
            ModalDialogue::TakeBack(early);
            ModalDialogue::TakeBack(other);
            EXPECT_EQ(Read(), "");
        }
    }
    ModalDialogue::Show("Well", "Alone");
    ModalDialogue::TakeBack("Alone");
    EXPECT_EQ(Read(), "");
    EXPECT_FALSE(ModalDialogue::IsShowing());
    EXPECT_TRUE(done.empty());
}

// Load closes the main menu only when no other dialogue has been asked for. ForceHide clears both
// earlier requests, so that "Fatal" is alone when it is loaded.
TEST_F(Dialogues, AFatalOneClosesAllOtherScreensUnlessOneIsOpen) {
    ModalDialogue::Show("One", "First");
    ModalDialogue::Load("Two", "Waits");
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::MainMenu));
    ModalDialogue::ForceHide();

    ModalDialogue::Load("Fatal", "Gone");
    EXPECT_EQ(Read(), "Fatal\nGone\nOK");
    EXPECT_EQ(FindObject("Menu"), nullptr);
}

// The answer first replaces the loaded screens and then asks for another dialogue. That request
// must outlive both the change of screens and the closing of the dialogue whose answer made it.
TEST_F(Dialogues, OneThatAnAnswerAsksForSurvivesItsChangeOfScreens) {
    ModalDialogue::Show("One", "First", ModalDialogue::Option("Home", [] {
                            SceneManager::Load(Scene::MainMenu, LoadMode::Single);
                            ModalDialogue::Show("Two", "Next");
                        }));
    Read();
    stage.Tap("AcceptButton");
    EXPECT_EQ(Read(), "Two\nNext\nOK");
}

// The second call passes no scene and gets the same object back, still placed in the menu.
// IsShowing also covers this kind, although the dialogue's own screen is never loaded.
TEST_F(Dialogues, InASceneShareOneObjectWhichGoesWithTheLast) {
    LoadedScene* menu = stage.World.Scenes.Find("mainmenu");
    const Ref<ModalDialogue> dialogue = ModalDialogue::ShowInScene("One", "For {[WHO]}", menu);
    // Parameters may be set after the call that shows the dialogue. They fill the first text and
    // still apply with a second request queued.
    dialogue->SetDescriptionParams({{"WHO", "Pim"}});
    EXPECT_EQ(ModalDialogue::ShowInScene("Two", "Next", nullptr), dialogue);
    EXPECT_EQ(dialogue->GetObject()->GetScene(), menu);
    EXPECT_TRUE(ModalDialogue::IsShowing() && !SceneManager::IsSceneLoaded(Scene::ModalDialogue));

    for (const char* words : {"One\nFor Pim\nOK", "Two\nNext\nOK"}) {
        EXPECT_EQ(Read(), words);
        stage.Tap("AcceptButton");
    }
    EXPECT_FALSE(dialogue || ModalDialogue::IsShowing());
}

TEST_F(Dialogues, TheScreenAndOneInASceneCanBothBeAnswered) {
    ModalDialogue::Show("Screen", "", Noted("Screen's"));
    ModalDialogue::ShowInScene("Placed", "", Noted("Placed one's"), {}, {}, nullptr);
    // Both dialogues have an AcceptButton. The one in the screen is answered first, and the next
    // tap reaches the one placed in the scene.
    for (int i = 0; i < 2; ++i) {
        Read();
        stage.Tap("AcceptButton");
    }
    EXPECT_THAT(done, ElementsAre("Screen's", "Placed one's"));
    EXPECT_FALSE(ModalDialogue::IsShowing());
}

// Opened directly, the screen has no request to show, yet its cancel button works and writes one
// line to the log.
TEST_F(Dialogues, WithoutARequestTheSampleIsShown) {
    const LogCapture log;
    SceneManager::Load(Scene::ModalDialogue);
    Read();
    stage.Tap("CancelButton");
    EXPECT_THAT(log.Lines(), ElementsAre("info Cancel"));
}

}  // namespace

}  // namespace Vantrell::Game
