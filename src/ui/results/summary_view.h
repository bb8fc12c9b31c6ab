// Reveals the panels of the results one after another, each when the one before has played, and at last the button
// that leads on. A new panel is an entry in the scene's `_showSequence`, and an ISequenceable if it takes its time.
#pragma once

#include <vector>

#include "foundation/json/fields.h"
#include "model/account/synced_settings.h"
#include "ui/menu/progress/runners_road_hide_element.h"
#include "ui/results/pacing.h"

namespace Vantrell::Game {

class PostGameView : public Component {
public:
    static const ObjectType<PostGameView> Type;
    void SetBg(bool active);

private:
    void OnEnable() override { SetBg(true); }
    void OnDisable() override { SetBg(false); }

    Ref<SceneObject> _background;
};

struct ViewOnboardingRequirement {
    Ref<SceneObject> View;
    OnboardingSetting OnboardingRequirement = OnboardingSetting::None;

    static constexpr auto Fields() {
        using Self = ViewOnboardingRequirement;
        return FieldList(Field<&Self::View>(), Field<&Self::OnboardingRequirement>());
    }
};

struct ViewRunnerPassRequirement {
    Ref<SceneObject> View;
    RunnersRoadHideIf HideIf = RunnersRoadHideIf::RunnerPassNotUnlockedYet;

    static constexpr auto Fields() {
        return FieldList(Field<&ViewRunnerPassRequirement::View>(), Field<&ViewRunnerPassRequirement::HideIf>());
    }
};

class SummaryView final : public PostGameView {
public:
    static const ObjectType<SummaryView> Type;

    bool SequenceComplete() const { return _isComplete; }
    void SkipSequence();            // all panels come at once, and play side by side
    void PauseForAnimalRankedUp();  // until the rewards of a rank, an animal's or a team's, are closed

    // Of several requirements for one element the last holds.
    bool IsOnboardingRequirementMet(const SceneObject& element) const;
    bool IsRunnerPassRequirementMet(const SceneObject& element) const;

private:
    void OnStart() override;
    bool IsAdmitted(const SceneObject* element) const;
    void Run(Routine routine);
    Routine ShowTheRest();
    Routine ResumeAfterRankRewards();
    Routine ShowButtonAfterSkip();

    std::vector<Ref<SceneObject>> _showSequence;
    std::vector<ViewOnboardingRequirement> _onboardingRequirements;
    std::vector<ViewRunnerPassRequirement> _runnerPassRequirements;
    float _showDelay = 0.5f;           // before a panel, and again after it
    Ref<SceneObject> _buttonContinue;  // one of the sequence
    float _showButtonContinueDelayRegular = 1, _showButtonContinueDelaySkip = 2;

    RoutineHandle _showRoutine;
    bool _isComplete = false;
};

}  // namespace Vantrell::Game
