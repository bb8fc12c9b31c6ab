/*
 * Reveals the elements of a sequence in order, each only if its requirements are met. One routine
 * at a time does the work: the normal run, the run that resumes after rank popups, or the late
 * button after a skip. What has been shown is not recorded apart: an active element counts as
 * shown, which lets the run start over and find its place. The flag for completion ends the
 * sequence for skips, pauses and whatever hides itself with it.
 */
#include "ui/results/summary_view.h"

#include <algorithm>

#include "app/screens/scene_manager.h"
#include "model/account/player_account.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// The popups need a moment to load. Asked at once, the scene manager might know of none, and the
// sequence would go on beneath them.
constexpr float SecondsForRankRewardsToOpen = 0.3f;

template <class Requirement>
const Requirement* FindLastFor(const std::vector<Requirement>& requirements, const SceneObject& element) {
    // Searches from the end and compares objects by identity. With entries for A, B and A again, A
    // gets the third. Null means that the element has no requirement, which both callers take as
    // met.
    const auto last = std::find_if(requirements.rbegin(), requirements.rend(),
                                   [&](const Requirement& each) { return each.View.Get() == &element; });
    return last == requirements.rend() ? nullptr : &*last;
}

}  // namespace

const ObjectType<PostGameView> PostGameView::Type{"PostGameView", Field<&PostGameView::_background>()};

void PostGameView::SetBg(bool active) { Utils::Extensions::SafeSetActive(_background, active); }

const ObjectType<SummaryView> SummaryView::Type{
    "SummaryView",
    PostGameView::Type,
    Field<&SummaryView::_showSequence>(),
    Field<&SummaryView::_onboardingRequirements>(),
    Field<&SummaryView::_runnerPassRequirements>(),
    Field<&SummaryView::_showDelay>(),
    Field<&SummaryView::_buttonContinue>(),
    Field<&SummaryView::_showButtonContinueDelayRegular>(),
    Field<&SummaryView::_showButtonContinueDelaySkip>(),
    Operation<&SummaryView::SkipSequence>(),
    Operation<&SummaryView::PauseForAnimalRankedUp>(),
};

bool SummaryView::IsOnboardingRequirementMet(const SceneObject& element) const {
    const auto* requirement = FindLastFor(_onboardingRequirements, element);
    return !requirement || Storage::Account->IsOnboardingStepCompleted(requirement->OnboardingRequirement);
}

bool SummaryView::IsRunnerPassRequirementMet(const SceneObject& element) const {
    const auto* requirement = FindLastFor(_runnerPassRequirements, element);
    return !requirement || !RunnersRoadHideElement::ShouldHide(requirement->HideIf);
}

// The check for null comes first because the other two take references.
bool SummaryView::IsAdmitted(const SceneObject* element) const {
    return element && IsOnboardingRequirementMet(*element) && IsRunnerPassRequirementMet(*element);
}

// Everything has to be inactive before the run starts, since ShowTheRest passes over what is
// active.
void SummaryView::OnStart() {
    for (const auto& element : _showSequence) Utils::Extensions::SafeSetActive(element, false);
    Run(ShowTheRest());
}

// One routine at a time, however pauses and skips follow each other.
void SummaryView::Run(Routine routine) {
    _showRoutine.Stop();
    _showRoutine = StartRoutine(std::move(routine));
}

// Can be started again at any point. If a pause came after the second of five panels, the next run
// skips the two active ones and goes on with the third.
Routine SummaryView::ShowTheRest() {
    co_await NextFrame();  // in which the panels that have nothing to tell hide themselves
    for (const Ref<SceneObject>& element : _showSequence) {
        if (!IsAdmitted(element) || element->IsActive() || !element->GetParent()->IsActive()) continue;
        const bool isButton = element == _buttonContinue;
        co_await Seconds(isButton ? _showButtonContinueDelayRegular : _showDelay);
        element->SetActive(true);
        // A button that can be seen must get the next press, so the sequence doesn't linger after it.
        if (!isButton) co_await Seconds(_showDelay);
        co_await WaitForSequenceOf(element);
    }
    _isComplete = true;
}

void SummaryView::SkipSequence() {
    // Sets the flag at once, not when the button comes. A second press then does nothing, and
    // neither does a pause, which would otherwise stop the routine that brings the button.
    if (std::exchange(_isComplete, true)) return;
    for (const auto& element : _showSequence) {
        // The button is held back here and comes after a delay of its own, so that a further press
        // meant to skip doesn't hit it.
        if (IsAdmitted(element) && element != _buttonContinue) element->SetActive(true);
    }
    Run(ShowButtonAfterSkip());
}

Routine SummaryView::ShowButtonAfterSkip() {
    co_await Seconds(_showButtonContinueDelaySkip);
    if (IsAdmitted(_buttonContinue)) _buttonContinue->SetActive(true);
}

// Stops the run wherever it is waiting. A panel that is already active stays so, and its sequence
// isn't waited for again.
void SummaryView::PauseForAnimalRankedUp() {
    if (!_isComplete) Run(ResumeAfterRankRewards());
}

Routine SummaryView::ResumeAfterRankRewards() {
    co_await Seconds(SecondsForRankRewardsToOpen);
    // Looks once a frame and goes on when neither popup is loaded, also if none has opened.
    while (SceneManager::IsSceneLoaded(Scene::AnimalRankedUp) || SceneManager::IsSceneLoaded(Scene::TeamRankedUp))
        co_await NextFrame();
    co_await ShowTheRest();
}

// For what is only there while the sequence runs, such as the area that skips it.
class HideAfterSummary final : public Component {
public:
    static const ObjectType<HideAfterSummary> Type;

private:
    // A skip completes the sequence at once, so this object goes before the continue button has
    // come. Without a view there is nothing to wait for, and it hides too.
    void OnFrame() override {
        if (!_summaryView || _summaryView->SequenceComplete()) GetObject()->SetActive(false);
    }

    Ref<SummaryView> _summaryView;
};

const ObjectType<HideAfterSummary> HideAfterSummary::Type{"HideAfterSummary", Field<&HideAfterSummary::_summaryView>()};

}  // namespace Vantrell::Game
