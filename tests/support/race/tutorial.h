// The tutorial, played with the keys by a pupil who does what the mascot says.
#pragma once

#include "app/screens/scene_manager.h"
#include "platform/text/localized_text.h"
#include "race/driver/game_controller.h"
#include "race/tutorial/onboarding.h"
#include "race/tutorial/onboarding_screen.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {

// Loads the tutorial scene and plays it with key presses chosen from the words in the mascot's
// speech. StartTutorial must come first, since PlayTutorialUpTo returns at once when there is no
// Onboarding instance.
inline void StartTutorial(TestStage& game) {
    SceneManager::Load(Scene::Onboarding001, LoadMode::Single);
    InGame_Onboarding::Create();
    game.RunFrames(2);
}

inline void PressLetter(TestStage& game, char32_t letter) {
    // Down and up go into separate frames, so one letter takes two frames.
    for (const auto kind : {InputEvent::Kind::KeyDown, InputEvent::Kind::KeyUp}) {
        game.World.AddInput({.kind = kind, .letter = letter});
        game.RunFrames(1);
    }
}

// Gives no name. Throws when the pupil is stuck.
inline void PlayTutorialUpTo(TestStage& game, int step) {
    for (int turn = 0; Onboarding::Instance() && Onboarding::Instance()->GetStepIndex() < step; ++turn) {
        if (turn > 400) throw std::runtime_error(Format("Stuck in step {0}", Onboarding::Instance()->GetStepIndex()));
        game.RunFrames(8);
        // When the name screen was just closed, or the mascot is hidden, the turn ends without a
        // key.
        if (SceneManager::Unload(Scene::SetUsername) || !game.Find("Mascot")->IsActive()) continue;
        const std::string words = game.Find("Mascot/Speech")->GetComponent<LocalizedText>()->GetTerm();
        const auto says = [&](std::string_view part) { return words.find(part) != words.npos; };
        // The checks are independent: a term with both JUMP and POWERUP gets Space and, at least
        // four frames later, the letter d.
        if (says("JUMP") || says("CLIMB")) game.Press(Key::Space);
        game.RunFrames(4);
        if (says("POWERUP")) PressLetter(game, 'd');
        if (says("ABILITY")) PressLetter(game, 'f');
    }
}

}  // namespace Vantrell::Game
