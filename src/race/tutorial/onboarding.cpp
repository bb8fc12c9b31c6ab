/*
 * Leads a race through a list of steps. Each frame adds to the time in the current step, moves on
 * when the step is done or the player has run past a position, and hands the line, controls and
 * hand prompts to the screen. SetStep enters a step: it chooses the index, resets the shared timer
 * and goal flag, and writes the step's demands into the session. Deaths, used controls and server
 * answers raise the goal flag, which the next frame reads. When the list ends or is skipped, a
 * routine fades to the main menu.
 */
#include "race/tutorial/onboarding.h"

#include <algorithm>

#include "app/online/social_server.h"
#include "app/screens/scene_manager.h"
#include "app/services/kv_analytics.h"
#include "model/account/onboarding_steps.h"
#include "model/messages/account.h"
#include "model/preference.h"
#include "platform/frame/routine.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "race/controls/readiness.h"
#include "race/driver/game_controller.h"
#include "race/runner/player.h"
#include "race/tutorial/onboarding_screen.h"
#include "simulation/config/map_config.h"

namespace Vantrell::Game {

const ObjectType<Onboarding> Onboarding::Type{
    "Onboarding",
    Field<&Onboarding::_onboardingSteps>(),
    Field<&Onboarding::_startRunningIndex>(),
    Field<&Onboarding::_playerPrefsSetIndex>(),
    Field<&Onboarding::_exitDelay>(),
    Required<&Onboarding::_screen>(),
    Required<&Onboarding::_fade>(),
    Operation<&Onboarding::OnClickSkipSpeechStep>(),
    Operation<&Onboarding::OnClickSkip>(),
};

namespace {

// Controls outside Sticks count as usable at once; for the others the local player's readiness
// decides, so the hand doesn't prompt for something that can't be used yet.
bool IsUsable(ControlKind control) {
    const bool isStick = std::ranges::count(Sticks, control) > 0;
    return !isStick || Readiness::Of(*GameController::Instance()->LocalPlayerEntity, control).IsUsable;
}

void MarkTutorialAsSeen() { WritePreference("Onboarding_State", 1); }

struct SpokenLine {
    const OnboardingSpeechStep* line = nullptr;
    float end = 0;
    bool showsMascot = false;
};

// Adds up durations until a line ends after the given time. With lines of 2 and 3 seconds, time 1
// gives the first (end 2), and time 2 already gives the second (end 5). Past the end the last line
// is returned, so INFINITY yields the total length. Without lines, the pointer is null and the end
// is 0.
SpokenLine FindLineAt(const OnboardingStep& step, float time) {
    SpokenLine spoken;
    for (const OnboardingSpeechStep& line : step.MascotSpeechSteps) {
        if (spoken.end > time) break;
        spoken = {&line, spoken.end + line.Duration, spoken.showsMascot || line.ShowMascot};
    }
    return spoken;
}

}  // namespace

Onboarding* Onboarding::Instance() { return InWorld<Ref<Onboarding>>(); }

void Onboarding::OnCreate() {
    InWorld<Ref<Onboarding>>() = this;
    // The session is marked in its creation event, because Begin only gets hold of it later. The
    // bots' onboarding behaviour reads this flag.
    _subscriptions.push_back(Qelm::QelmSession::OnSessionCreatedEvent.Subscribe(
        [](Qelm::QelmSession& session) { session.Onboarding = true; }));
    _subscriptions.push_back(VantGesture::OnUsed.Subscribe<&Onboarding::OnControlUsed>(this));
    _subscriptions.push_back(SocialServer::OnNetworkSuccessEvent.Subscribe([this](const Request*,
                                                                                  const Response& answer) {
        // The step is checked when the answer arrives, so a late answer doesn't complete a step
        // that didn't ask for a name.
        _isGoalReached |= GetStep() && GetStep()->ShowSetUsername && answer.Is(RequestTypes::Normal::ChangeUsername);
    }));
}

void Onboarding::Begin() {
    _session = GameController::GetSession();
    std::ranges::copy_if(_session->GameplayEntities, std::back_inserter(_loops),
                         [](const Qelm::GameplayEntity* object) { return object->GetData().looping; });
    // PrepareRace compares LoopTeleporter with positions in this list, so the order must be
    // settled before the first SetStep.
    std::ranges::sort(_loops, {}, [](const Qelm::GameplayEntity* loop) { return loop->GetPosition(0).X; });
    for (Player* player : Player::GetPlayersList()) {
        _subscriptions.push_back(player->OnDied.Subscribe(
            [this](const Qelm::LifeState&) { _isGoalReached |= GetStep() && GetStep()->NextStepWhenBotKilled; }));
    }
    SetStep(0);
}

const OnboardingStep* Onboarding::GetStep() const {
    const bool isOn = _activeOnboardingIndex >= 0 && _activeOnboardingIndex < std::ssize(_onboardingSteps);
    // Exiting gives null even while the index still points at a step. That stops the frame update
    // and the event handlers during the exit delay.
    return isOn && !_isExitingOnboarding ? &_onboardingSteps[_activeOnboardingIndex] : nullptr;
}

void Onboarding::OnFrame() {
    if (!_session && GameController::Instance()) Begin();
    if (!GetStep()) return;
    _timeInStep += FrameTime::Now().Step;
    if (IsStepDone(*GetStep())) SetStep(_activeOnboardingIndex + 1);
    CheckPosition();
    // Both calls above can leave the last step, so the step is looked up again.
    if (GetStep()) Explain(*GetStep());
}

void Onboarding::SetStep(int index) {
    SceneManager::Unload(Scene::SetUsername);
    // The flag still belongs to the step being left, so it must be read before it is reset below.
    // If the goal was reached, steps with AfterGoal false are passed over; a step without a value
    // matches either way.
    while (index < std::ssize(_onboardingSteps) &&
           _onboardingSteps[index].AfterGoal.value_or(_isGoalReached) != _isGoalReached) {
        ++index;
    }
    _activeOnboardingIndex = index;
    // Only the jump's idle time starts over here; the other controls keep theirs across steps.
    _timeInStep = _idleTimes[ControlKind::Jump] = 0;
    _isGoalReached = false;
    if (index == _playerPrefsSetIndex || index >= std::ssize(_onboardingSteps)) MarkTutorialAsSeen();
    const OnboardingStep* step = GetStep();
    if (!step) {
        StartRoutine(Exit(_exitDelay));
        return;
    }
    KVAnalytics::LogOnboardingStep(index);
    PrepareRace(*step);
    // Whom the tutorial meets again has a name.
    if (step->ShowSetUsername && !HasChosenUsername()) SceneManager::Load(Scene::SetUsername);
}

void Onboarding::PrepareRace(const OnboardingStep& step) {
    _session->OnboardingData = step.PowerupPickupId;
    // At -1 no index matches and every loop is stopped; at 1 only the second from the left runs.
    for (int i = 0; i < std::ssize(_loops); ++i) _loops[i]->OnboardingForceStop = i != step.LoopTeleporter;

    auto place = step.BotTeleportByIndex.begin();
    const NOX::Vector2D origin = step.TeleportsAheadOfPlayer
                                     ? GameController::Instance()->LocalPlayerEntity->GetPosition(0)
                                     : NOX::Vector2D::Zero;
    for (Qelm::PlayerEntity* runner : _session->GetAllPlayers()) {
        if (runner->IsLocalPlayer) {
            // With the default of 3, the player is held in steps 0 to 2 and released from step 3
            // on.
            runner->OnboardingForceStop = _activeOnboardingIndex < _startRunningIndex;
            if (!step.SetAbilityCharge) continue;
            const float charge = std::clamp(*step.SetAbilityCharge, 0.0f, 1.0f);
            // The charge is stored as a raw fixed-point share of One, so 0.5 becomes half of One's
            // raw value. A step without a charge leaves the old one alone.
            runner->GetPlayerState(0).ChargeState.Charge = static_cast<int>(charge * NOX::FixedMath::One.raw);
        } else {
            runner->OnboardingForceStop = !step.BotsMoving;
            // Places are handed out in the order of the player list, skipping the local player.
            // With two places and three bots, the third bot stays where it is.
            if (place == step.BotTeleportByIndex.end()) continue;
            runner->ForceSetPosition(0, origin + NOX::Vector2D(place->X, place->Y));
            ++place;
        }
    }
}

bool Onboarding::IsStepDone(const OnboardingStep& step) {
    if (_isGoalReached || (step.ShowSetUsername && IsNameStepDone())) return true;
    // Speech lines of 2 and 3 seconds end the step at 5, whatever its Duration says. A total of 0
    // means that time doesn't end the step.
    const float duration = step.NextStepWhenSpeechDone ? FindLineAt(step, INFINITY).end : step.Duration;
    return duration > 0 && _timeInStep >= duration;
}

// The player may close the screen, and the server may be out of reach or never answer.
bool Onboarding::IsNameStepDone() {
    const SocialServer& server = SocialServer::Instance();
    const bool isPending = server.HasPendingRequestWhere<ChangeUsernameRequest>([](const auto&) { return true; });
    // The five seconds are one allowance for the whole tutorial: waiting on a request and being
    // offline both use it up, and nothing refills it. Since each call counts a frame's time, this
    // must run at most once per frame.
    if (isPending || !server.IsConnected()) _requestPendingTimer -= FrameTime::Now().Step;
    return _requestPendingTimer <= 0 || !SceneManager::IsSceneLoaded(Scene::SetUsername);
}

void Onboarding::CheckPosition() {
    const float x = NOX::FixedMath::ToFloat(GameController::Instance()->LocalPlayerEntity->GetPosition(0).X);
    // Later steps are searched too, so a fast player can jump ahead: in step 2, passing the
    // NextStepX of step 4 enters step 5, unless AfterGoal moves on further. Only the first match
    // is taken; the next frame looks again from there.
    for (int index = _activeOnboardingIndex; index < std::ssize(_onboardingSteps); ++index) {
        const int end = _onboardingSteps[index].NextStepX;
        if (end != -1 && end < x) return SetStep(index + 1);
    }
}

void Onboarding::Explain(const OnboardingStep& step) {
    const SpokenLine spoken = FindLineAt(step, _timeInStep);
    // This is called in every frame of a step; Say itself ignores a line that hasn't changed.
    _screen->Say(spoken.line, spoken.showsMascot);
    for (const auto& [control, show, handPrompt] : step.GetLessons()) {
        if (show > 0 && _timeInStep >= show) _screen->ShowControl(control);
        float& idleTime = _idleTimes[control];
        // Time without a press only grows while the control can be used, and falls back to 0
        // otherwise. With a prompt of 3, the hand appears after 3 usable seconds in a row.
        if (handPrompt > 0) idleTime = IsUsable(control) ? idleTime + FrameTime::Now().Step : 0;
        _screen->PointAt(control, handPrompt > 0 && idleTime >= handPrompt);
    }
    _screen->SetJumpEnabled(!step.DisableJumpButton);
}

void Onboarding::OnControlUsed(ControlKind kind) {
    const OnboardingStep* step = GetStep();
    if (!step) return;
    _idleTimes[kind] = 0;
    _isGoalReached |= kind == ControlKind::Ability && step->NextStepWhenAbilityIsUsed;
}

void Onboarding::OnClickSkipSpeechStep() {
    const SpokenLine spoken = GetStep() ? FindLineAt(*GetStep(), _timeInStep) : SpokenLine();
    // After the last line has run out, FindLineAt still returns it, so the comparison of times is
    // what tells that nothing is left to skip.
    if (!spoken.line || !spoken.line->CanSkipSpeechStep || spoken.end <= _timeInStep) return;
    // Landing exactly on the end selects the next line. Controls that wait for a time in this step
    // come closer as well, as they share the timer.
    _timeInStep = spoken.end;
    // A step that neither its speech nor a duration would end takes the skipped line as its goal.
    _isGoalReached |= !GetStep()->NextStepWhenSpeechDone && GetStep()->Duration <= 0;
}

void Onboarding::OnClickSkip() {
    // Without this check, a click during the exit delay would start a second exit routine.
    if (_isExitingOnboarding) return;
    BaseAnalyticCall::LogEvent("onboarding_skip_map");
    MarkTutorialAsSeen();
    SceneManager::Unload(Scene::SetUsername);
    StartRoutine(Exit(0));
}

Routine Onboarding::Exit(float delay) {
    // This must be set before the wait: otherwise Explain would go on running and bring back the
    // line and the hands that are cleared here.
    _isExitingOnboarding = true;
    _screen->EndSkipping();
    _screen->Say(nullptr, false);
    for (const auto& [control, idleTime] : _idleTimes) _screen->PointAt(control, false);
    co_await Seconds(delay);
    VantGesture::SequenceAllOut();
    _fade->GoToMainMenu();
}

}  // namespace Vantrell::Game
