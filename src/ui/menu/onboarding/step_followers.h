// For scene files: parts of a screen that depend on steps of the introduction. A set of steps is a list of their names.
#pragma once

#include <vector>

#include "foundation/event.h"
#include "model/account/synced_settings.h"
#include "platform/canvas/canvas_group.h"
#include "platform/objects/authored_event.h"

namespace Vantrell::Game {

// Its object can't be seen or touched until all its steps are done. What leads to friends can also be there from when
// the player has one, or is asked by somebody.
class OnboardingHideElement final : public Component {
public:
    static const ObjectType<OnboardingHideElement> Type;

    void Refresh();
    bool IsVisible() const { return !_canvasGroup || _canvasGroup->GetAlpha() > 0; }

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { _refreshes.clear(); }

    std::vector<OnboardingSetting> _requiredCompletedToShow;
    bool _leadsToFriends = false;
    Ref<CanvasGroup> _canvasGroup;
    std::vector<Subscription> _refreshes;
};

// For a step that is done by merely arriving on a screen.
class OnboardingCompleter final : public Component {
public:
    static const ObjectType<OnboardingCompleter> Type;

private:
    void OnCreate() override;

    OnboardingSetting _stepToComplete = OnboardingSetting::None;
};

// Raises one of three events: all its steps are done, one of them is due, or neither.
class OnboardingSwitch final : public Component {
public:
    static const ObjectType<OnboardingSwitch> Type;
    void DoSwitch();

private:
    std::vector<OnboardingSetting> _isOnboardingActive;
    AuthoredEvent<> _isCompleted, _isActive, _notYetActive;
};

}  // namespace Vantrell::Game
