/*
 * Keeps a prompt's visibility in line with its step. A refresh joins the manager's sub-step and
 * the step's rule into ShowPrompt, and the canvas group follows from that; a change of scenes only
 * reapplies the flag, without asking the rule again. Prompters listen for refreshes, game modes
 * and scenes while they are enabled. A manager keeps plain pointers to its prompters, entered on
 * creation and taken out on destruction, and a new sub-step makes it refresh the prompts.
 */
#include "ui/menu/onboarding/onboarding_prompter.h"

#include <algorithm>

#include "app/screens/scene_manager.h"
#include "app/services/kv_analytics.h"
#include "foundation/log.h"
#include "model/account/game_settings.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "simulation/player_data/item_terms.h"

namespace Vantrell::Game {

const ObjectType<OnboardingPrompter> OnboardingPrompter::Type{
    "OnboardingPrompter",
    Field<&OnboardingPrompter::_onboardingStep>(),
    Field<&OnboardingPrompter::_canvasGroup>(),
    Field<&OnboardingPrompter::_canvas>(),
    Field<&OnboardingPrompter::_manager>(),
    Field<&OnboardingPrompter::_subStep>(),
    Field<&OnboardingPrompter::_readyAnimal>(),
};

const ObjectType<OnboardingPrompterManager> OnboardingPrompterManager::Type{"OnboardingPrompterManager"};

void OnboardingPrompter::OnCreate() {
    if (_manager) _manager->AddPrompter(*this, _subStep);
}

void OnboardingPrompter::OnDestroy() {
    if (_manager) _manager->RemovePrompter(*this);
}

bool OnboardingPrompter::HasManager() const { return _manager; }

void OnboardingPrompter::OnEnable() {
    const auto onScreensChanged = [this](Scene) {
        // Loading one of these hides the prompt but leaves ShowPrompt alone, so unloading the last
        // of them can bring it back without a new verdict.
        constexpr Scene inFront[] = {Scene::PreGame, Scene::InGame, Scene::ItemReward};
        SetVisible(ShowPrompt && std::ranges::none_of(inFront, &SceneManager::IsSceneLoaded));
    };
    _subscriptions.push_back(OnRefreshOnboardingPrompts.Subscribe([this] { RefreshOnboardingPrompt(); }));
    _subscriptions.push_back(
        Storage::GameSettings->OnGameModeChanged.Subscribe([this](Qelm::GameMode) { RefreshOnboardingPrompt(); }));
    _subscriptions.push_back(SceneManager::OnLoadedScene.Subscribe(onScreensChanged));
    _subscriptions.push_back(SceneManager::OnUnloadedScene.Subscribe(onScreensChanged));
}

void OnboardingPrompter::RefreshOnboardingPrompt() {
    const bool isActive = !_manager || _manager->IsPrompterActive(*this);
    // The old value tells a change from a repeat: the hook runs only on true to false, the log
    // only on false to true. A prompt whose sub-step isn't current skips its rule, which might
    // otherwise complete the step.
    const bool wasShown = std::exchange(ShowPrompt, isActive && QualifiesForPrompt(_onboardingStep));
    SetVisible(ShowPrompt);
    if (const auto ready = _readyAnimal ? FindAnimalReadyForNewLevel() : std::nullopt)
        _readyAnimal->SetParameter("ANIMAL", NameTermOf(*ready));
    if (wasShown && !ShowPrompt) OnHideAfterWasVisible();
    if (!wasShown && ShowPrompt) KVAnalytics::LogOnboardingShowStep(_onboardingStep);
}

void OnboardingPrompter::SetVisible(bool visible) {
    if (_canvasGroup) Utils::Extensions::Set(*_canvasGroup, visible ? 1 : 0, visible, visible);
}

void OnboardingPrompterManager::OnCreate() {
    _nextSubStep = NextOnboardingSubStep.Subscribe([this](const LoadedScene* scene, int subStep) {
        // Managers share one static event, so each has to ignore sub-steps meant for another
        // scene.
        if (scene != GetObject()->GetScene()) return;
        _subStep = subStep;
        Core::Log::Loggers::Game.Info("OnboardingPrompterManager.OnNextOnboardingStep {0}", subStep);
        OnboardingPrompter::Refresh();
    });
}

void OnboardingPrompterManager::RemovePrompter(const OnboardingPrompter& prompter) {
    // An entry left behind would point to a destroyed prompter.
    std::erase_if(_prompters, [&](const auto& entry) { return entry.first == &prompter; });
}

bool OnboardingPrompterManager::IsPrompterActive(const OnboardingPrompter& prompter) const {
    // Both halves have to match: at sub-step 1, a prompter entered with 0 is inactive, and so is
    // one never added.
    return std::ranges::count(_prompters, std::pair(&prompter, _subStep)) > 0;
}

}  // namespace Vantrell::Game
