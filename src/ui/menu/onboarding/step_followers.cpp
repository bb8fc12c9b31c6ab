#include "ui/menu/onboarding/step_followers.h"

#include <algorithm>

#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/menu/onboarding/onboarding_prompter.h"

namespace Vantrell::Game {

namespace {

bool AreAllDone(const std::vector<OnboardingSetting>& steps) {
    return std::ranges::all_of(steps, [](auto step) { return Storage::Account->IsOnboardingStepCompleted(step); });
}

}  // namespace

const ObjectType<OnboardingHideElement> OnboardingHideElement::Type{
    "OnboardingHideElement",
    Field<&OnboardingHideElement::_requiredCompletedToShow>(),
};

void OnboardingHideElement::OnCreate() {
    _canvasGroup = GetComponent<CanvasGroup>();
    if (!_canvasGroup) _canvasGroup = GetObject()->AddComponent<CanvasGroup>();
    Refresh();
}

void OnboardingHideElement::OnEnable() {
    _refreshes = OnboardingPrompter::OnRefreshOnboardingPrompts.Subscribe([this] { Refresh(); });
}

void OnboardingHideElement::Refresh() {
    const bool isShown = AreAllDone(_requiredCompletedToShow);
    if (_canvasGroup) Utils::Extensions::Set(*_canvasGroup, isShown ? 1 : 0, isShown, isShown);
}

const ObjectType<OnboardingCompleter> OnboardingCompleter::Type{
    "OnboardingCompleter",
    Field<&OnboardingCompleter::_stepToComplete>(),
};

void OnboardingCompleter::OnCreate() {
    if (OnboardingPrompter::QualifiesForPrompt(_stepToComplete))
        Storage::Account->SetIsOnboardingStepCompleted(_stepToComplete, true);
    SetEnabled(false);
}

const ObjectType<OnboardingSwitch> OnboardingSwitch::Type{
    "OnboardingSwitch",
    Field<&OnboardingSwitch::_isOnboardingActive>(),
    Field<&OnboardingSwitch::_isCompleted>(),
    Field<&OnboardingSwitch::_isActive>(),
    Field<&OnboardingSwitch::_notYetActive>(),
    Operation<&OnboardingSwitch::DoSwitch>(),
};

void OnboardingSwitch::DoSwitch() {
    if (AreAllDone(_isOnboardingActive)) return _isCompleted.Raise();
    const auto isDue = [](OnboardingSetting step) { return OnboardingPrompter::QualifiesForPrompt(step); };
    (std::ranges::any_of(_isOnboardingActive, isDue) ? _isActive : _notYetActive).Raise();
}

}  // namespace Vantrell::Game
