// Prompts lead a new player through the first steps: a bubble or a pointer that shows while its step qualifies.
// The account keeps the steps that are done, model/account/onboarding_steps.h has their order, and prompt_rules.cpp
// says when each is due. Asking may complete a step, where the player turns out to be past it.
#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "foundation/event.h"
#include "model/account/synced_settings.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_group.h"
#include "platform/text/localized_text.h"

namespace Vantrell::Game {

class OnboardingPrompterManager;

class OnboardingPrompter : public Component {
public:
    static const ObjectType<OnboardingPrompter> Type;

    static bool QualifiesForPrompt(OnboardingSetting step, bool checkOtherIndependentSteps = true);
    static bool HasFinishedOnboarding();
    static void CheckAutoCompletedSteps();
    static void Refresh();          // after whatever may complete or open a step
    static void LeadToFirstRace();  // who has only raced for fun would go on without winning anything
    static void OnClaimRunnersRoadReward();
    static void OnPurchaseOffer();
    static std::optional<int> FindAnimalReadyForNewLevel();  // one that none of the player's has reached

    static inline Event<> OnRefreshOnboardingPrompts;

    virtual void RefreshOnboardingPrompt();
    void SetVisible(bool visible);
    bool IsVisible() const { return !_canvasGroup || _canvasGroup->GetAlpha() > 0; }
    OnboardingSetting GetOnboardingStep() const { return _onboardingStep; }
    void SetOnboardingStep(OnboardingSetting step) { _onboardingStep = step; }
    bool HasManager() const;

    bool ShowPrompt = false;  // it is due, though a screen in front may hide it

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override { RefreshOnboardingPrompt(); }
    void OnDisable() override { _subscriptions.clear(); }
    void OnDestroy() override;
    virtual void OnHideAfterWasVisible() {}

    OnboardingSetting _onboardingStep = OnboardingSetting::None;
    Ref<CanvasGroup> _canvasGroup;
    Ref<Canvas> _canvas;

private:
    Ref<OnboardingPrompterManager> _manager;
    int _subStep = 0;
    Ref<LocalizedText> _readyAnimal;  // names the one that is ready for a new level
    std::vector<Subscription> _subscriptions;
};

// Walks through a step that takes several prompts on one screen: only those of its current sub-step may show.
class OnboardingPrompterManager final : public Component {
public:
    static const ObjectType<OnboardingPrompterManager> Type;

    static void NextStep(const LoadedScene* scene, int nextSubStep) { NextOnboardingSubStep.Raise(scene, nextSubStep); }
    static inline Event<const LoadedScene*, int> NextOnboardingSubStep;

    void AddPrompter(const OnboardingPrompter& prompter, int subStep) { _prompters.emplace_back(&prompter, subStep); }
    void RemovePrompter(const OnboardingPrompter& prompter);
    bool IsPrompterActive(const OnboardingPrompter& prompter) const;

private:
    void OnCreate() override;

    std::vector<std::pair<const OnboardingPrompter*, int>> _prompters;
    int _subStep = 0;
    Subscription _nextSubStep;
};

}  // namespace Vantrell::Game
