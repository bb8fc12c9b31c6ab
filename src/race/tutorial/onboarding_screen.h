// What the tutorial shows over its race: the mascot with its words, the controls so far, and a hand that points.
#pragma once

#include <map>

#include "app/screens/base_scene.h"
#include "platform/text/localized_text.h"
#include "race/tutorial/onboarding_step.h"

namespace Vantrell {
class Animator;
}

namespace Vantrell::Game {

class InGame_Onboarding final : public BaseScene {
public:
    static const ObjectType<InGame_Onboarding> Type;

    static void Create();  // over the tutorial's track

    void Say(const OnboardingSpeechStep* line, bool showsMascot);  // null: the mascot leaves
    void ShowControl(ControlKind kind);
    void PointAt(ControlKind kind, bool isOn);
    void SetJumpEnabled(bool isEnabled);
    void EndSkipping() { _skipButton->SetActive(false); }

    Scene GetScene() const override { return Scene::InGame_Onboarding; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnCreate() override;

    Ref<SceneObject> _controls, _skipButton;
    Ref<SceneObject> _mascot, _bubble;     // the second lies in the first
    std::vector<Ref<SceneObject>> _coach;  // and so do these, without which only the bubble is seen
    Ref<SceneObject> _hand;                // copied for each control that it points at
    Ref<Core::Sequencer> _mascotIn, _mascotOut, _newLine;
    Ref<LocalizedText> _speech;
    float _skipButtonDelay = 0;

    const OnboardingSpeechStep* _line = nullptr;
    std::map<ControlKind, Ref<SceneObject>> _hands;
};

// The curtain before the tutorial and after it. It outlives the race, to open on the main menu.
class OnboardingFade final : public Component {
public:
    static const ObjectType<OnboardingFade> Type;

    void GoToMainMenu();

private:
    void OnStart() override;

    Ref<Graphic> _image;
    float _fadeTime = 2;
};

}  // namespace Vantrell::Game
