/*
 * Lets parts of a screen follow the steps kept in the account. The hide element rereads them on
 * each refresh while it is enabled and sets its canvas group to match, the completer marks one
 * step as it is created, and the switch raises an event when it is called. The last two ask
 * QualifiesForPrompt, which may itself complete a step that the player is past.
 */
#include "ui/menu/onboarding/step_followers.h"

#include <algorithm>

#include "model/account/player_account.h"
#include "model/social/friends_state.h"
#include "model/social/party_state.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/menu/onboarding/onboarding_prompter.h"

namespace Vantrell::Game {

namespace {

bool AreAllDone(const std::vector<OnboardingSetting>& steps) {
    // An empty list counts as done: an element without steps is shown, and a switch without steps
    // raises _isCompleted.
    return std::ranges::all_of(steps, [](auto step) { return Storage::Account->IsOnboardingStepCompleted(step); });
}

bool HasCompany() {
    const FriendsState& friends = *Storage::Friends;
    return friends.Friends.Count() > 0 || friends.FriendRequests.Count() > 0 || Storage::Party->Invites.Count() > 0;
}

}  // namespace

const ObjectType<OnboardingHideElement> OnboardingHideElement::Type{
    "OnboardingHideElement",
    Field<&OnboardingHideElement::_requiredCompletedToShow>(),
    Field<&OnboardingHideElement::_leadsToFriends>(),
};

void OnboardingHideElement::OnCreate() {
    _canvasGroup = GetComponent<CanvasGroup>();
    if (!_canvasGroup) _canvasGroup = GetObject()->AddComponent<CanvasGroup>();
    Refresh();
}

void OnboardingHideElement::OnEnable() {
    const auto refresh = [this] { Refresh(); };
    _refreshes.push_back(OnboardingPrompter::OnRefreshOnboardingPrompts.Subscribe(refresh));
    if (!_leadsToFriends) return;
    _refreshes.push_back(Storage::Friends->Friends.OnChangedEvent.Subscribe(refresh));
    _refreshes.push_back(Storage::Friends->FriendRequests.OnChangedEvent.Subscribe(refresh));
    _refreshes.push_back(Storage::Party->Invites.OnChangedEvent.Subscribe(refresh));
    // These lists may have changed while the element was disabled and not subscribed, so they are
    // read again.
    Refresh();
}

void OnboardingHideElement::Refresh() {
    const bool isShown = AreAllDone(_requiredCompletedToShow) || (_leadsToFriends && HasCompany());
    if (_canvasGroup) Utils::Extensions::Set(*_canvasGroup, isShown ? 1 : 0, isShown, isShown);
}

const ObjectType<OnboardingCompleter> OnboardingCompleter::Type{
    "OnboardingCompleter",
    Field<&OnboardingCompleter::_stepToComplete>(),
};

void OnboardingCompleter::OnCreate() {
    // A step that isn't due yet stays open, and since this is asked only on creation, the
    // component doesn't catch up later.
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
    // Returning here keeps it to one event per call.
    if (AreAllDone(_isOnboardingActive)) return _isCompleted.Raise();
    // The lambda supplies the default argument, which a plain function pointer would lose. any_of
    // stops at the first step that is due, so those after it aren't judged.
    const auto isDue = [](OnboardingSetting step) { return OnboardingPrompter::QualifiesForPrompt(step); };
    (std::ranges::any_of(_isOnboardingActive, isDue) ? _isActive : _notYetActive).Raise();
}

}  // namespace Vantrell::Game
