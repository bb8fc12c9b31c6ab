/*
 * Drives a local race with simulated keys, touches and frames and checks what the controls make of
 * them. The fixture starts a race with the slam unlocked and runs past the countdown, so that a
 * test can add events, advance a frame and read the input that the runner last submitted. Tests
 * that need a powerup put it into the inventory first, since an empty stick gives no action. Other
 * tests follow the dialogue for leaving the race and the arrival of the controls during the
 * countdown.
 */
#include <gmock/gmock.h>

#include "app/diagnostics/testers_mode.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "model/account/device_settings.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "race/controls/gesture.h"
#include "support/race/local_race.h"

namespace Vantrell::Game {
namespace {

using Qelm::QelmInput;

TEST(HeldButton, LosesNoPressAndMeltsNoTwo) {
    HeldButton button;
    button.Press();
    button.Release();
    EXPECT_TRUE(button.Take());
    // This press follows a take that was already true, so one false take has to come between the
    // two or they would read as a single long press. After that gap the button stays true for as
    // long as it is held.
    button.Press();
    EXPECT_FALSE(button.Take());
    EXPECT_TRUE(button.Take());
    EXPECT_TRUE(button.Take());
    button.Release();
    EXPECT_FALSE(button.Take());
}

class Controls : public testing::Test {
protected:
    Controls() {
        // Unlocked before the race starts, because the countdown brings in only the controls that
        // the player has.
        Storage::Account->HasUnlockedSlamAbility = true;
        runner = StartLocalRace(game).LocalPlayerEntity;
        SkipCountdown(game);
    }

    // The twenty frames let the powerup reach the player's hand before the test goes on.
    void Hold(int powerupId) {
        runner->AddInventory(0, 0, powerupId);
        game.RunFrames(20);
    }

    // Each call advances the game by one frame, so two calls in a row read two successive inputs.
    QelmInput NextInput() {
        game.RunFrames(1);
        return runner->GetLastSubmittedInput();
    }

    TestGame game;
    // Belongs to the race that the constructor starts; the fixture never frees it.
    Qelm::PlayerEntity* runner;
};

TEST_F(Controls, AKeyThatIsDownForLessThanAFrameReachesTheNextInput) {
    Hold(7001);
    // An uncharged ability ignores its key, so without a full charge the row for 'f' would fail.
    runner->GetPlayerState(0).ChargeState.Charge = NOX::FixedMath::One.raw;
    game.RunFrames(1);
    // Each row pairs a key or a letter with the input field it must set; the member pointer lets
    // one loop check them all.
    const std::tuple<Key, char32_t, bool QelmInput::*> keys[] = {
        {Key::Space, 0, &QelmInput::Jump},         {Key::Up, 0, &QelmInput::Jump},
        {Key::Other, 'w', &QelmInput::Jump},       {Key::Down, 0, &QelmInput::SlamButton},
        {Key::Other, 's', &QelmInput::SlamButton}, {Key::Other, 'f', &QelmInput::AbilityButton},
        {Key::Other, 'd', &QelmInput::Action},
    };
    for (const auto& [key, letter, button] : keys) {
        // Down and up are both queued before a frame runs, so no frame finds the key held. The
        // press must still show in exactly one input.
        game.World.AddInput({.kind = InputEvent::Kind::KeyDown, .key = key, .letter = letter});
        game.World.AddInput({.kind = InputEvent::Kind::KeyUp, .key = key, .letter = letter});
        EXPECT_TRUE(NextInput().*button) << static_cast<int>(key) << static_cast<char>(letter);
        EXPECT_FALSE(NextInput().*button);
    }
}

TEST(SlamKey, WorksOnlyOnceItsButtonIsUnlocked) {
    for (const bool isUnlocked : {false, true}) {
        // A fresh game for each case, so that the race starts with the flag as this round sets it.
        TestGame game;
        Storage::Account->HasUnlockedSlamAbility = isUnlocked;
        const Qelm::PlayerEntity& runner = *StartLocalRace(game).LocalPlayerEntity;
        SkipCountdown(game);
        game.World.AddInput({.kind = InputEvent::Kind::KeyDown, .letter = 's'});
        game.RunFrames(1);
        EXPECT_EQ(runner.GetLastSubmittedInput().SlamButton, isUnlocked);
    }
}

TEST_F(Controls, EscapeAsksBeforeItLeavesTheRace) {
    // Leaving at the end of the test loads the main menu, so an empty scene stands ready for it.
    game.Files["scenes/mainmenu.json"] = R"({"objects": []})";
    game.Press(Key::Escape);
    game.Settle();
    // The second Escape closes the dialogue that the first one opened, and the race goes on.
    game.Press(Key::Escape);
    game.Settle();
    EXPECT_FALSE(ModalDialogue::IsShowing());
    EXPECT_TRUE(GameController::Instance());

    const auto leave = [&] {
        game.Press(Key::Escape);
        game.Settle();
        game.TapAndSettle("ModalDialogue/AcceptButton");
    };
    leave();
    ASSERT_TRUE(GameController::Instance()) << "without an account, the same race begins again";
    // The fixture had already run the countdown out, so frames left to the start prove that this
    // is a new race.
    EXPECT_GT(GameController::Instance()->GetFramesToStart(), 0);
    Storage::Account->SetPlayerId("ann");
    leave();
    EXPECT_EQ(SceneManager::GetLoadedScenes(), std::vector{Scene::MainMenu});
}

TEST_F(Controls, WhoComesHomeIsNoLongerAskedWhetherToLeave) {
    game.Press(Key::Escape);
    game.Settle();
    ASSERT_TRUE(ModalDialogue::IsShowing());
    // The race ends while the question is still open, and the dialogue has to go without an
    // answer.
    GameController::Instance()->SendPrematureFinish();
    game.Settle();
    EXPECT_FALSE(ModalDialogue::IsShowing());
}

TEST_F(Controls, AStickAimsFromWhereTheFingerCameDown) {
    Hold(7002);
    const Vector2 press{200, 250};
    game.TouchDown(press);
    EXPECT_FALSE(NextInput().HasAim);
    // Aim counts steps of five degrees from the right, 18 to a quarter turn. Each way lies about
    // one degree past an axis, less than a step, so (-1, 60) at 90.95 degrees still gives 18.
    for (const auto& [way, aim] : {std::pair{Vector2(60, 1), 0}, {{-1, 60}, 18}, {{-60, -1}, 36}, {{1, -60}, 54}}) {
        game.TouchMove(press + way);
        const QelmInput input = NextInput();
        EXPECT_TRUE(input.Action && input.HasAim);
        EXPECT_EQ(input.Aim, aim);
    }
    game.TouchUp(press);
    EXPECT_FALSE(NextInput().Action);
}

TEST_F(Controls, ADragPointsOnlyWhereItAims) {
    Hold(7002);
    // With the charge full and an item in hand both sticks can be used, so a missing aim is down
    // to the stick itself.
    runner->GetPlayerState(0).ChargeState.Charge = NOX::FixedMath::One.raw;
    game.RunFrames(2);
    for (const auto& [stick, aims] : {std::pair<std::string, bool>{"Powerup", true}, {"Ability", false}}) {
        const Vector2 base = game.PlaceOf(stick + "/Base");
        game.TouchDown(base);
        game.TouchMove(base + Vector2(0, 60));
        game.RunFrames(1);
        EXPECT_EQ(game.Find(stick + "/Aim")->IsActive(), aims);
        game.TouchUp(base);
    }
}

TEST_F(Controls, AKeyThatTakesTheAimOffAStickIsForTestersOnly) {
    Hold(7002);
    game.TouchDown({200, 250});
    game.TouchMove({260, 250});
    // The key is never released, so it is still down when testers mode goes on and the same drag
    // then loses its aim.
    game.World.AddInput({.kind = InputEvent::Kind::KeyDown, .letter = 'e'});
    EXPECT_TRUE(NextInput().HasAim);
    TestersMode::TurnOn();
    EXPECT_FALSE(NextInput().HasAim);
}

TEST_F(Controls, AShieldActsOnThePressAndOnlyOnce) {
    Hold(7100);
    game.TouchDown(game.PlaceOf("Powerup/Base"));
    EXPECT_TRUE(NextInput().Action);
    // The finger is still down here; holding on must not use the shield a second time.
    EXPECT_FALSE(NextInput().Action);
}

TEST_F(Controls, AFingerThatWaitsOnTheEmptyStickThrowsWhatTheNextBoxHolds) {
    const Vector2 base = game.PlaceOf("Powerup/Base");
    game.TouchDown(base);
    // Dragged straight up while there is nothing to throw. The drag is remembered, and once the
    // item arrives it aims at 18, a quarter turn.
    game.TouchMove(base + Vector2(0, 90));
    EXPECT_FALSE(NextInput().Action);
    Hold(7002);
    EXPECT_TRUE(NextInput().Action);
    // The item stays in hand while the finger holds it and is gone only after the release.
    EXPECT_EQ(runner->GetPlayerState(0).InventoryState.PowerupID, 7002);
    EXPECT_EQ(NextInput().Aim, 18);
    game.TouchUp(base);
    game.RunFrames(10);
    EXPECT_EQ(runner->GetPlayerState(0).InventoryState.PowerupID, 0);
}

TEST_F(Controls, AnEmptyStickAndAnUnchargedAbilityDoNothing) {
    game.TouchDown(game.PlaceOf("Powerup/Base"));
    EXPECT_FALSE(NextInput().Action);
    game.TouchUp(game.PlaceOf("Powerup/Base"));
    game.TouchDown(game.PlaceOf("Ability/Base"));
    EXPECT_FALSE(NextInput().AbilityButton);
}

TEST(Countdown, BringsInTheControlsThatThePlayerHasUnlockedEvenWhenFramesAreSkipped) {
    TestGame game;
    Storage::DeviceSettings->FlipControls.Set(true);
    GameController& race = StartLocalRace(game);
    // Runs 7/30 of a second per frame from here on, about seven simulation frames at a time, so
    // the countdown can't rely on meeting each number exactly.
    EXPECT_FALSE(VantGesture::Find(ControlKind::Jump));
    while (race.GetFramesToStart() > 0) game.World.RunFrame(TimeSpan::FromSeconds(7.0 / 30));

    EXPECT_EQ(game.TextOf("Countdown/Counter"), "GO!");
    EXPECT_TRUE(VantGesture::Find(ControlKind::Jump) && VantGesture::Find(ControlKind::Powerup));
    EXPECT_FALSE(VantGesture::Find(ControlKind::Slam) || VantGesture::Find(ControlKind::Special));
    // Flipped controls put the jump to the left of the powerup.
    EXPECT_LT(game.PlaceOf("Jump/Base").X, game.PlaceOf("Powerup/Base").X);
    game.RunFrames(40);
    EXPECT_FALSE(game.World.Scenes.Find("Countdown"));
}

}  // namespace
}  // namespace Vantrell::Game
