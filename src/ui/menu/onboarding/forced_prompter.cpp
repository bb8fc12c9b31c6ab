/*
 * Holds the player to a step of the onboarding: it switches on a background and lifts chosen
 * elements above the prompter's canvas, one group at a time. RefreshOnboardingPrompt starts or
 * ends this, and NextSequence goes on to the next group. Each lift leaves an action in its group
 * that puts the element back. The living prompters are listed per world, where Get and GetLatest
 * find them.
 */
#include "ui/menu/onboarding/forced_prompter.h"

#include <algorithm>

#include "app/screens/scene_manager.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "widgets/layout/canvas_order.h"

namespace Vantrell::Game {

namespace {

// Plain pointers that own nothing: OnCreate adds each prompter and OnDestroy takes it out.
struct ForcedPrompts {
    std::vector<OnboardingPrompterForced*> instances;  // the oldest first
};

// Gives what puts the element back.
std::function<void()> Lift(SceneObject& element, int order) {
    // Noted before a canvas may be added, since an added one is later removed while an existing
    // one gets its old values back.
    const bool hadCanvas = element.GetComponent<Canvas>();
    const Ref<Canvas> canvas = hadCanvas ? element.GetComponent<Canvas>() : element.AddComponent<Canvas>();
    const Ref<SetCanvasOrderOffsetFromParent> offset = element.GetComponent<SetCanvasOrderOffsetFromParent>();
    const bool didOverride = canvas->OverridesSorting();
    const int oldOrder = canvas->GetSortingOrder();

    if (offset) offset->SetEnabled(false);
    canvas->SetOverridesSorting(true);
    canvas->SetSortingOrder(order);
    // Captures copies, as it runs long after Lift has returned. The element may be destroyed by
    // then, hence the checks of both references.
    return [=] {
        if (offset) offset->SetEnabled(true);
        if (!canvas) return;
        // Gone at once, so that the next group can lift the same element without taking this
        // canvas for the element's own.
        if (!hadCanvas) return canvas->DestroyNow();
        canvas->SetOverridesSorting(didOverride);
        canvas->SetSortingOrder(oldOrder);
    };
}

}  // namespace

const ObjectType<OnboardingPrompterForced> OnboardingPrompterForced::Type{
    "OnboardingPrompterForced",
    OnboardingPrompter::Type,
    Field<&OnboardingPrompterForced::_autoplay>(),
    Field<&OnboardingPrompterForced::_backgroundImage>(),
    Field<&OnboardingPrompterForced::_highLightSequence>(),
    Field<&OnboardingPrompterForced::OnShow>(),
    Field<&OnboardingPrompterForced::OnPromptDestroyed>(),
    Field<&OnboardingPrompterForced::OnClickBackground>(),
    Operation<&OnboardingPrompterForced::ManualPlay>(),
    Operation<&OnboardingPrompterForced::NextSequence>(),
    Operation<&OnboardingPrompterForced::OnClickBackgroundButton>(),
};

void ForcedSequence::Cleanup() {
    // The list is emptied before the actions run, so a second call does nothing.
    for (const auto& putBack : std::exchange(CleanupActions, {})) putBack();
}

OnboardingPrompterForced* OnboardingPrompterForced::Get(OnboardingSetting onboardingStep) {
    const auto& instances = InWorld<ForcedPrompts>().instances;
    const auto found = std::ranges::find(instances, onboardingStep, &OnboardingPrompter::GetOnboardingStep);
    return found == instances.end() ? nullptr : *found;
}

OnboardingPrompterForced* OnboardingPrompterForced::GetLatest() {
    const auto& instances = InWorld<ForcedPrompts>().instances;
    return instances.empty() ? nullptr : instances.back();
}

void OnboardingPrompterForced::OnCreate() { InWorld<ForcedPrompts>().instances.push_back(this); }

void OnboardingPrompterForced::OnDestroy() {
    std::erase(InWorld<ForcedPrompts>().instances, this);
    // The lifted elements may outlive the prompter and mustn't stay lifted.
    CleanupHighlight();
    OnPromptDestroyed.Raise();
}

void OnboardingPrompterForced::ManualPlay() {
    // Without _autoplay each refresh returns at once. The flag stays set, so later refreshes work
    // too.
    _autoplay = true;
    RefreshOnboardingPrompt();
}

void OnboardingPrompterForced::RefreshOnboardingPrompt() {
    if (!GetObject()->IsActive() || !_autoplay) return;
    OnboardingPrompter::RefreshOnboardingPrompt();
    if (!ShowPrompt) {
        // A show may still be waiting for the reward screen and would otherwise lift elements
        // after the cleanup.
        _showRoutine.Stop();
        CleanupHighlight();
    } else if (!_showRoutine.IsRunning()) {
        // A show that has finished runs again at the next refresh, but Highlight doesn't lift the
        // same group twice.
        _showRoutine = StartRoutine(Show());
    }
}

Routine OnboardingPrompterForced::Show() {
    co_await Until([] { return !SceneManager::IsSceneLoaded(Scene::ItemReward); });
    if (_backgroundImage) _backgroundImage->SetEnabled(true);
    Highlight();
    OnShow.Raise();
}

void OnboardingPrompterForced::AddHighlightedObject(SceneObject& element, int sequenceIndex) {
    if (!_canvas || sequenceIndex < 0 || sequenceIndex >= std::ssize(_highLightSequence)) return;
    _highLightSequence[sequenceIndex].CleanupActions.push_back(Lift(element, _canvas->GetSortingOrder() + 1));
}

void OnboardingPrompterForced::NextSequence() {
    // The last group stays: of three groups, index 2 has no successor, as 2 + 1 >= 3.
    if (!ShowPrompt || _highlightIndex + 1 >= std::ssize(_highLightSequence)) return;
    ++_highlightIndex;
    Highlight();
}

void OnboardingPrompterForced::NextSequenceIfLess(int newSequence) {
    // Goes on by one group, and not once newSequence is reached. Called twice with 1 from index 0,
    // it moves only the first time.
    if (_highlightIndex < newSequence) NextSequence();
}

void OnboardingPrompterForced::Highlight() {
    // What is lifted twice would never be put back.
    if (_highLightSequence.empty() || std::exchange(_liftedIndex, _highlightIndex) == _highlightIndex) return;
    // The last group is put back before the next is lifted, so an element in both has its own
    // order again when Lift notes it.
    if (_highlightIndex > 0) _highLightSequence[_highlightIndex - 1].Cleanup();
    ForcedSequence& group = _highLightSequence[_highlightIndex];
    group.CleanupActions.clear();
    for (SceneObject* element : group.ToHighlight) {
        if (element) AddHighlightedObject(*element, _highlightIndex);
    }
}

void OnboardingPrompterForced::CleanupHighlight() {
    // Matches no group, so the next Highlight lifts the current one again. _highlightIndex is
    // kept, and the prompt resumes where it was.
    _liftedIndex = -1;
    for (ForcedSequence& group : _highLightSequence) group.Cleanup();
}

}  // namespace Vantrell::Game
