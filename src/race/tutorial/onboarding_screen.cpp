/*
 * Shows the tutorial's speech, controls and pointing hands, and runs the fades around it. The
 * tutorial calls the screen again in every frame, so its methods accept repeated calls: Say
 * compares with the line it last got, ShowControl leaves a control that is already found, and
 * PointAt reuses one hand per control. The fade opens by itself at the start; later it closes,
 * changes to the main menu behind the closed image, opens again and destroys itself.
 */
#include "race/tutorial/onboarding_screen.h"

#include "app/audio/ui_sounds.h"
#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "model/account/player_account.h"
#include "model/remote_config.h"
#include "model/storage.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas_group.h"
#include "platform/device/application.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/look_tweens.h"
#include "race/driver/game_controller.h"
#include "widgets/labels/player_words.h"

namespace Vantrell::Game {

const ObjectType<InGame_Onboarding> InGame_Onboarding::Type{
    "InGame_Onboarding",
    BaseScene::Type,
    Required<&InGame_Onboarding::_controls>(),
    Required<&InGame_Onboarding::_mascot>(),
    Required<&InGame_Onboarding::_coach>(),
    Required<&InGame_Onboarding::_bubble>(),
    Required<&InGame_Onboarding::_skipButton>(),
    Required<&InGame_Onboarding::_hand>(),
    Required<&InGame_Onboarding::_mascotIn>(),
    Required<&InGame_Onboarding::_mascotOut>(),
    Required<&InGame_Onboarding::_newLine>(),
    Required<&InGame_Onboarding::_speech>(),
    Field<&InGame_Onboarding::_skipButtonDelay>(),
};

void InGame_Onboarding::Create() { SceneManager::Load(Scene::InGame_Onboarding); }

void InGame_Onboarding::OnCreate() {
    for (SceneObject* control : _controls->GetChildren()) control->SetActive(false);
    if (QelmRemoteConfig::OnboardingSkipMapButton()) {
        CallAfter(*this, _skipButtonDelay, [this] { _skipButton->SetActive(true); });
    }
}

void InGame_Onboarding::Say(const OnboardingSpeechStep* line, bool showsMascot) {
    // Lines are compared by address, so two different lines with the same text still count as a
    // change and play their animation and sound.
    const OnboardingSpeechStep* before = std::exchange(_line, line);
    if (line == before) return;
    if (!line) return _mascotOut->Play();
    if (!before) {
        // If the mascot returns while its exit is still playing, the exit is finished first so
        // that it can't run on into the entrance.
        _mascotOut->CompleteCurrentSequence();
        _mascot->SetActive(true);
        _mascotIn->Play();
    }

    for (SceneObject* part : _coach) part->SetActive(showsMascot);
    _bubble->SetActive(!line->Text.empty());
    const bool speaksOfKeys = !line->TextForKeys.empty() && !Current<Application>().HasTouchScreen();
    _speech->SetTerm(speaksOfKeys ? line->TextForKeys : line->Text);
    _speech->SetParameter("NAME", Verbatim(Storage::Account->Username()));
    if (_bubble->IsActive()) _newLine->Play();
    PlayUiSound("Pop");
    // A mascot that has just come in is built in the next frame.
    CallAfter(*this, 0.1f, [this, state = line->MascotAnimation] {
        // The state was copied when the call was planned, so this doesn't depend on the line,
        // which may have changed since.
        if (Animator* animator = _mascot->GetComponentInChildren<Animator>()) animator->Play(state, 0);
    });
}

void InGame_Onboarding::ShowControl(ControlKind kind) {
    if (VantGesture::Find(kind)) return;
    // OnCreate switched the controls off, so the search must include inactive objects.
    for (const VantGesture* control : _controls->GetComponentsInChildren<VantGesture>(Inactive::Include)) {
        if (control->GetKind() == kind) control->GetObject()->SetActive(true);
    }
}

// The hand for a control is cloned the first time it is needed and then only switched on and off;
// the original serves as the template. A control that can't be found hides its hand, just as isOn
// being false does.
void InGame_Onboarding::PointAt(ControlKind kind, bool isOn) {
    const VantGesture* control = isOn ? VantGesture::Find(kind) : nullptr;
    Ref<SceneObject>& hand = _hands[kind];
    if (!hand && control) hand = _hand->Clone(_hand->GetParent());
    if (hand) hand->SetActive(control != nullptr);
    if (control) hand->GetTransform().SetPosition(control->GetBasePosition());
}

void InGame_Onboarding::SetJumpEnabled(bool isEnabled) {
    VantGesture* jump = VantGesture::Find(ControlKind::Jump);
    // Before the jump button appears there is nothing to lock. Explain shows controls first and
    // calls this in every frame, so the lock follows once the button is there.
    if (!jump) return;
    jump->SetLocked(!isEnabled);
    Utils::Extensions::GetOrAddComponent<CanvasGroup>(*jump->GetObject())->SetAlpha(isEnabled ? 1 : 0.45f);
}

const ObjectType<OnboardingFade> OnboardingFade::Type{
    "OnboardingFade",
    Required<&OnboardingFade::_image>(),
    Field<&OnboardingFade::_fadeTime>(),
};

void OnboardingFade::OnStart() {
    TweenAlpha(*_image, 0, _fadeTime).OnComplete([this] { _image->SetEnabled(false); });
}

void OnboardingFade::GoToMainMenu() {
    // The race's scene goes away when the main menu loads, and the sequence below has to outlast
    // it.
    GetObject()->SurviveSceneLoads();
    // A player can skip while the opening fade is still running; its completion would switch the
    // image off in the middle of closing.
    KillTweens(*_image);
    _image->SetEnabled(true);
    const auto changeScreens = [] {
        GameController::GotoMainMenu();
        BaseAnalyticCall::LogEvent("onboarding_step_done_mainmenu", LogOnce::Yes);
    };
    constexpr float timeToLoad = 0.1f;
    // With the default fade time this takes 2 + 0.1 + 2 = 4.1 seconds. The short pause keeps the
    // image closed while the screens change.
    Sequence(*this)
        .Append(TweenAlpha(*_image, 1, _fadeTime))
        .AppendCall(changeScreens)
        .AppendPause(timeToLoad)
        .Append(TweenAlpha(*_image, 0, _fadeTime))
        .AppendCall([this] { GetObject()->Destroy(); });
}

}  // namespace Vantrell::Game
