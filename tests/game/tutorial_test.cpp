/*
 * Plays the tutorial in a test game and checks how it moves from step to step: by what the pupil
 * does, by time running out, by a touch or by skipping. The step index of Onboarding tells how far
 * it has got, and the preference Onboarding_State whether the lessons are done with, 0 before and
 * 1 after. Time is the game's own, so the limits in seconds don't depend on the speed of the
 * machine.
 */
#include "support/race/tutorial.h"

#include <gmock/gmock.h>

#include "app/screens/modal_dialogue.h"
#include "model/account/player_account.h"
#include "model/preference.h"
#include "model/storage.h"

namespace Vantrell::Game {
namespace {

constexpr int lastStep = 11;

float SecondsSince(TestGame& game, double start) { return game.World.Time.SinceLaunch - start; }

TEST(Tutorial, TeachesAPupilInAboutAMinute) {
    TestGame game;
    StartTutorial(game);
    PlayTutorialUpTo(game, 3);

    // Each lesson ends by what the pupil does, long before its time is up. Who stops before the throw begins anew.
    for (const int step : {4, 5, 6, 8, 9, 10, lastStep}) {  // the seventh is for who hits nobody
        // Read before the next part is played: in the round for step 9 the pupil stands at step 8,
        // and the state is already 1. So it is the hit that settles it, not the end of the
        // tutorial.
        EXPECT_EQ(ReadPreference<int>("Onboarding_State"), step > 8 ? 1 : 0);
        const double start = game.World.Time.SinceLaunch;
        PlayTutorialUpTo(game, step);
        EXPECT_EQ(Onboarding::Instance()->GetStepIndex(), step);
        EXPECT_LT(SecondsSince(game, start), 18) << "before step " << step;
    }
    EXPECT_EQ(ReadPreference<int>("Onboarding_State"), 1);
    // Counted from the launch, so the steps before the loop are included.
    EXPECT_LT(SecondsSince(game, 0), 75);
}

TEST(Tutorial, AsksOnlyWhoHasNoNameYet) {
    // "Runner" counts as having no name yet, "Moss" as a chosen one.
    for (const char* name : {"Runner", "Moss"}) {
        TestGame game;
        Storage::Account->SetUsername(name);
        StartTutorial(game);
        while (Onboarding::Instance()->GetStepIndex() < 1) game.RunFrames(8);
        EXPECT_EQ(SceneManager::IsSceneLoaded(Scene::SetUsername), name == std::string("Runner"));
    }
}

TEST(Tutorial, GoesOnWithoutANameWhereNoServerCanBeReached) {
    TestGame game;
    StartTutorial(game);
    while (Onboarding::Instance()->GetStepIndex() < 1) game.RunFrames(8);
    // The window for the name is still open after four seconds and gone after six, with the
    // tutorial one step further.
    game.RunFor(4);
    EXPECT_TRUE(SceneManager::IsSceneLoaded(Scene::SetUsername));
    game.RunFor(2);
    EXPECT_FALSE(SceneManager::IsSceneLoaded(Scene::SetUsername));
    EXPECT_EQ(Onboarding::Instance()->GetStepIndex(), 2);
}

TEST(Tutorial, EscapeAsksBeforeItSkipsTheLessons) {
    TestGame game;
    StartTutorial(game);
    game.RunFor(3.5);
    game.Press(Key::Escape);
    game.Settle();
    // Escape has merely opened the question; the state changes when it is accepted.
    EXPECT_EQ(ReadPreference<int>("Onboarding_State"), 0);
    game.TapAndSettle("ModalDialogue/AcceptButton");
    EXPECT_EQ(ReadPreference<int>("Onboarding_State"), 1);
    EXPECT_FALSE(game.CanTouch("InGame_Onboarding/Skip")) << "it would ask over the main menu";
}

TEST(Tutorial, ATouchHurriesTheMascotOn) {
    for (const bool isHurried : {false, true}) {
        TestGame game;
        StartTutorial(game);
        // Two seconds in all are too short for the mascot to go on by itself, so step 1 is owed to
        // the touch.
        game.RunFor(1.5);
        if (isHurried) game.TapAndSettle("Mascot/Bubble");
        game.RunFor(0.5);
        EXPECT_EQ(Onboarding::Instance()->GetStepIndex(), isHurried ? 1 : 0);
    }
}

TEST(Tutorial, ExplainsTheThrowAnewAndLetsGoOfWhoOnlyJumps) {
    TestGame game;
    StartTutorial(game);
    PlayTutorialUpTo(game, 6);
    std::vector<std::string> words;
    // The limit of 155 rounds keeps the test from hanging if the last step is never reached.
    for (int second = 0; second < 155 && Onboarding::Instance()->GetStepIndex() < lastStep; ++second) {
        game.RunFrames(30);
        const std::string now = game.Find("Mascot/Speech")->GetComponent<LocalizedText>()->GetTerm();
        // Notes a term just when it changes, so each explanation appears once per showing, in
        // order.
        if (words.empty() || words.back() != now) words.push_back(now);
        EXPECT_EQ(ReadPreference<int>("Onboarding_State"), 0);  // nobody was hit, so the lesson is still owed
    }
    EXPECT_EQ(Onboarding::Instance()->GetStepIndex(), lastStep);
    EXPECT_THAT(words, testing::ElementsAre("TUTORIAL/POWERUP_KEYS", "TUTORIAL/POWERUP_AGAIN_KEYS",
                                            "TUTORIAL/ABILITY_KEYS", "TUTORIAL/FINISH", "TUTORIAL/GOODBYE"));
}

TEST(Tutorial, PointsAtTheThrowOnceThereIsSomethingToThrow) {
    TestGame game;
    StartTutorial(game);
    PlayTutorialUpTo(game, 6);
    const auto isPointing = [&] {
        // There may be several hands next to each other under one parent; a single active one is
        // enough.
        return std::ranges::any_of(game.Find("Hand")->GetParent()->GetChildren(), [](const SceneObject* one) {
            return one->Name.starts_with("Hand") && one->IsActive();
        });
    };
    // Who only jumps misses all boxes.
    for (int frame = 0; frame < 240; ++frame) {
        // Takes away whatever was picked up before each frame, so the runner has nothing to throw,
        // as if every box had been missed.
        GameController::Instance()->LocalPlayerEntity->GetPlayerState(0).InventoryState.PowerupID = 0;
        game.RunFrames(1);
        ASSERT_FALSE(isPointing()) << "after " << frame << " frames";
    }
    // Now nothing is taken away any more, so a box that is hit leads to the hand.
    game.RunFor(10);
    EXPECT_TRUE(isPointing());
}

TEST(Tutorial, BringsTheRivalsBackForWhoThrowsLate) {
    TestGame game;
    StartTutorial(game);
    PlayTutorialUpTo(game, 6);
    // Idle for so long that the rivals from the start of the lesson are out of reach.
    game.RunFor(26);
    const double start = game.World.Time.SinceLaunch;
    PlayTutorialUpTo(game, 8);
    // Exactly 8: step 7, for who hits nobody, must not be where it ends.
    EXPECT_EQ(Onboarding::Instance()->GetStepIndex(), 8);
    EXPECT_LT(SecondsSince(game, start), 5);
}

}  // namespace
}  // namespace Vantrell::Game
