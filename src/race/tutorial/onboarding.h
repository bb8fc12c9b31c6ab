// The tutorial race: a list of steps that hold and release the runners, bring in the controls one by one, and let a
// mascot explain them. While it exists, camera, input and effects keep things simple.
// It is the one thing on the screen that writes to the race, which here has no server to agree with.
#pragma once

#include <map>
#include <vector>

#include "race/tutorial/onboarding_step.h"

namespace Vantrell::Qelm {
class GameplayEntity;
class QelmSession;
}  // namespace Vantrell::Qelm

namespace Vantrell::Game {

class InGame_Onboarding;
class OnboardingFade;

class Onboarding final : public Component {
public:
    static const ObjectType<Onboarding> Type;
    static Onboarding* Instance();  // null outside the tutorial

    int GetStepIndex() const { return _activeOnboardingIndex; }
    void OnClickSkipSpeechStep();
    void OnClickSkip();  // the whole tutorial

private:
    void OnCreate() override;
    void OnFrame() override;

    void Begin();
    const OnboardingStep* GetStep() const;  // null before the first and after the last
    void SetStep(int index);
    void PrepareRace(const OnboardingStep& step);
    bool IsStepDone(const OnboardingStep& step);
    bool IsNameStepDone();
    void CheckPosition();
    void Explain(const OnboardingStep& step);
    void OnControlUsed(ControlKind kind);
    Routine Exit(float delay);

    std::vector<OnboardingStep> _onboardingSteps;
    int _startRunningIndex = 3;
    int _playerPrefsSetIndex = 4;  // with this step, or at the end, the tutorial counts as seen
    float _exitDelay = 3;          // after the last step
    Ref<InGame_Onboarding> _screen;
    Ref<OnboardingFade> _fade;

    Qelm::QelmSession* _session = nullptr;
    std::vector<Qelm::GameplayEntity*> _loops;
    std::vector<Subscription> _subscriptions;
    int _activeOnboardingIndex = -1;
    float _timeInStep = 0;
    std::map<ControlKind, float> _idleTimes;  // since each control was used, in steps that prompt for it
    float _requestPendingTimer = 5;
    bool _isGoalReached = false;
    bool _isExitingOnboarding = false;
};

}  // namespace Vantrell::Game
