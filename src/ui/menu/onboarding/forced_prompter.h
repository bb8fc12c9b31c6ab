// A prompt that can't be ignored: it darkens the screen and lifts what the player is to touch above its backdrop, one
// group of elements after another. Screens find it by its step, add elements of their own, and move it on.
#pragma once

#include <functional>
#include <vector>

#include "platform/canvas/graphic.h"
#include "platform/frame/routine.h"
#include "platform/objects/authored_event.h"
#include "ui/menu/onboarding/onboarding_prompter.h"

namespace Vantrell::Game {

struct ForcedSequence {
    void Cleanup();

    std::vector<Ref<SceneObject>> ToHighlight;
    std::vector<std::function<void()>> CleanupActions;  // put back what was lifted

    static constexpr auto Fields() { return FieldList(Field<&ForcedSequence::ToHighlight>()); }
};

// It takes no part in a manager's sub-steps: one that names a manager never shows.
class OnboardingPrompterForced final : public OnboardingPrompter {
public:
    static const ObjectType<OnboardingPrompterForced> Type;

    // Null when there is none.
    static OnboardingPrompterForced* Get(OnboardingSetting onboardingStep);  // the oldest
    static OnboardingPrompterForced* GetLatest();

    void ManualPlay();
    void RefreshOnboardingPrompt() override;

    // At once. Added to a group that is still to be shown, the element stays lifted for good.
    void AddHighlightedObject(SceneObject& element, int sequenceIndex);
    void NextSequence();
    void NextSequenceIfLess(int newSequence);  // by one group, however far ahead that one is

    void OnClickBackgroundButton() { OnClickBackground.Raise(); }

    AuthoredEvent<> OnShow, OnPromptDestroyed, OnClickBackground;

private:
    void OnCreate() override;
    void OnDestroy() override;
    Routine Show();
    void Highlight();
    void CleanupHighlight();

    bool _autoplay = true;  // else it waits for ManualPlay
    Ref<Graphic> _backgroundImage;
    std::vector<ForcedSequence> _highLightSequence;

    int _highlightIndex = 0, _liftedIndex = -1;
    RoutineHandle _showRoutine;
};

}  // namespace Vantrell::Game
