/*
 * Answers BarButton's questions from the active season pass and adds a subtitle and a
 * notification. Changes in the pass's progression lead to RefreshHard, except while a flight or a
 * cycle reset is moving the bar. OnClick opens the pass, or the app store if the pass has no
 * config here.
 */
#include "ui/menu/progress/runner_pass_button.h"

#include "app/online/authentication.h"
#include "app/screens/open_screen.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "platform/canvas/safe_setters.h"
#include "platform/objects/object_fields.h"
#include "ui/menu/onboarding/onboarding_prompter.h"
#include "ui/pass/shown_pass.h"

namespace Vantrell::Game {

namespace {

auto GetActivePass() { return Storage::BattlePass->TryGetActiveBattlePass(); }

ShownPass::Way GetPassBar(int delta) {
    const auto pass = ShownPass::Active();
    return pass ? pass->WayToNextTier(delta) : ShownPass::Way{.Required = 600};
}

bool AreThereClaimableTiers(int delta) {
    const auto pass = GetActivePass();
    // Asks with the progress of delta units ago, so a tier reached only by the gain does not yet
    // count as claimable in the earlier state.
    return pass && pass->Progression.HasAnyClaimableRewards(pass->Config, pass->Progression.GetTotalProgress() - delta);
}

bool AreThereNewQuests() { return Storage::BattlePass->NewQuestCount() > 0; }

}  // namespace

const ObjectType<RunnerPassButton> RunnerPassButton::Type{
    "RunnerPassButton",
    BarButton::Type,
    Required<&RunnerPassButton::_subtitle>(),
    Field<&RunnerPassButton::_notification>(),
    Operation<&RunnerPassButton::OnClick>(),
};

void RunnerPassButton::OnCreate() {
    BarButton::OnCreate();
    Utils::Extensions::SafeSetActive(_notification, false);
    if (const auto pass = GetActivePass())
        _progress = pass->Progression.OnUpdateProgression.Subscribe([this](auto&) { RefreshUnlessCounting(); });
}

int RunnerPassButton::GetBarCurrent(int delta) const { return GetPassBar(delta).Current; }
int RunnerPassButton::GetBarMax(int delta) const { return GetPassBar(delta).Required; }
// New quests are not tied to delta: while there are some, the earlier state is claimable too.
bool RunnerPassButton::IsClaimable(int delta) const { return AreThereClaimableTiers(delta) || AreThereNewQuests(); }

void RunnerPassButton::RefreshUnlessCounting() {
    // A refresh now would jump to the end of the gain. Both routines see to a refresh of their own
    // when they finish.
    if (!_juiceRoutine.IsRunning() && !CycleResetRoutine.IsRunning()) RefreshHard(false);
}

void RunnerPassButton::RefreshHard(bool inTransition) {
    if (!Storage::BattlePass->HasConfigForActiveRunnerPass()) {
        // Calls the base directly to get the claimable look without this class's subtitle, and
        // returns before the bar is set.
        BarButton::SetClaimable(false);
        return _subtitle->SetTerm("SHARED/UPDATE_APP");
    }
    BarButton::RefreshHard(inTransition);
    const auto pass = GetActivePass();
    const bool hasNotice = pass && Storage::BattlePass->HasPremiumClaimableNotification(pass->Config.id);
    Utils::Extensions::SafeSetActive(_notification, hasNotice && !IsClaimable(0));
}

void RunnerPassButton::SetClaimable(bool inTransition) {
    BarButton::SetClaimable(inTransition);
    _subtitle->SetTerm(AreThereClaimableTiers(0) ? "SHARED/CLAIMREWARDS" : "PASS/NEWQUESTS");
}

// BeginNextBar calls this after its RefreshHard, which sets _notification by itself and would undo
// this if it came later. The stored flag lets later refreshes show the notice until OnClick clears
// it.
void RunnerPassButton::OnJuiceTransitionFull() {
    const auto pass = GetActivePass();
    if (!pass || !pass->Progression.AreTherePremiumTiersICouldClaimIfUpgraded(pass->Config)) return;
    Storage::BattlePass->SetPremiumClaimableNotification(pass->Config.id, true);
    Utils::Extensions::SafeSetActive(_notification, true);
}

void RunnerPassButton::OnClick() {
    BattlePassState& passes = *Storage::BattlePass;
    if (!passes.HasConfigForActiveRunnerPass()) return OpenAppStore();
    const auto pass = GetActivePass();
    if (!pass) return;

    const int id = pass->Config.id;
    // Read before the screen opens, so that opening it can't change the answer.
    const bool showIntro = !passes.HasSeenBattlePassIntro(id) && !passes.HasSeenBattlePass(id) &&
                           OnboardingPrompter::HasFinishedOnboarding();
    // Quests open by themselves only if there is nothing to claim. If the screen does not open,
    // the notification stays.
    if (!OpenScreen(PassArguments{.AutoOpenQuests = !AreThereClaimableTiers(0) && AreThereNewQuests()})) return;
    passes.SetPremiumClaimableNotification(id, false);
    Utils::Extensions::SafeSetActive(_notification, false);
    if (showIntro) SceneManager::Load(Scene::PassIntro);
}

}  // namespace Vantrell::Game
