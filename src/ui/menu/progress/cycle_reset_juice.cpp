/*
 * Plays, once, the amounts that wait in a store shared through Waiting. OnStart takes them out,
 * and PlayReset first runs PlayPawTokens, whose arrivals make ShowArrived set the pass button's
 * bar, and then sends off the trophies, followed by the medals. Meanwhile the routine is kept in
 * the button's CycleResetRoutine, which holds back the button's own refreshes.
 */
#include "ui/menu/progress/cycle_reset_juice.h"

#include <algorithm>
#include <cmath>

#include "app/audio/ui_sounds.h"
#include "model/items/item_kinds.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"
#include "widgets/currency/currency_juice.h"
#include "widgets/currency/flying_reward.h"

namespace Vantrell::Game {

const ObjectType<CycleResetJuice> CycleResetJuice::Type{
    "CycleResetJuice",
    Required<&CycleResetJuice::_playerTrophyRect>(),
    Required<&CycleResetJuice::_playerProfileRect>(),
    Required<&CycleResetJuice::_passButtonPawtokenRect>(),
    Required<&CycleResetJuice::_passButtonBar>(),
    Required<&CycleResetJuice::_runnerPassButton>(),
    Field<&CycleResetJuice::_capJuiceAmount>(),
};

CycleResetJuice::Amounts& CycleResetJuice::Waiting() { return InWorld<Amounts>(); }

void CycleResetJuice::OnStart() {
    // Amounts are left waiting if there is no active pass or no paw token among them, even when
    // there are trophies or medals.
    if (!Storage::BattlePass->TryGetActiveBattlePass() || Waiting().PawtokenJuice <= 0) return;
    StartRoutine(PlayReset(std::exchange(Waiting(), {})));
}

Routine CycleResetJuice::PlayReset(Amounts amounts) {
    _runnerPassButton->CycleResetRoutine = StartRoutine(PlayPawTokens(amounts.PawtokenJuice));
    while (_runnerPassButton->CycleResetRoutine.IsRunning()) co_await NextFrame();
    SpawnLegendaryTrophiesJuice(std::min(amounts.LegendaryTrophyJuice, _capJuiceAmount),
                                std::min(amounts.LegendaryMedalJuice, _capJuiceAmount));
}

Routine CycleResetJuice::PlayPawTokens(int amount) {
    _pawtokenAmount = amount;
    co_await NextFrame();  // the menu sets its buttons first

    // Back to the state before the gain. ShowArrived(0) then records the tier and progress that
    // later arrivals are compared with.
    _runnerPassButton->ShowAsBefore(amount, false);
    ShowArrived(0);
    const Ref<CurrencyJuice> juice =
        CurrencyJuice::Spawn(*_playerTrophyRect, *_passButtonPawtokenRect, std::min(amount, _capJuiceAmount),
                             Items::PawTokens, [self = Ref(this)](float share) {
                                 PlayUiSound("PawTokensTick");
                                 if (self) self->ShowArrived(share);
                             });
    while (juice) co_await NextFrame();
    _runnerPassButton->RefreshHard(false);
}

void CycleResetJuice::ShowArrived(float share) {
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    if (!pass) return;
    // The model has the whole gain already, so what is still flying is taken off: of 300 tokens at
    // a share of 0.25, 75 have landed and 225 are under way. The full amount counts here, although
    // at most _capJuiceAmount pieces fly.
    const int underWay = _pawtokenAmount - static_cast<int>(std::lrint(static_cast<float>(_pawtokenAmount) * share));
    const auto [progress, required, tier] =
        pass->Config.GetActiveBarStatus(pass->Progression.GetTotalProgress() - underWay, pass->Progression);

    // The second test catches a bar that starts over while the tier stays the same. The call with
    // share 0 only sets the baseline and must not flash.
    const bool hasRolledOver = share > 0 && (tier != _shownTier || progress < _shownProgress);
    _shownTier = tier;
    _shownProgress = progress;
    // Must come before Initialize: it shows the present state of the model, and the bar is then
    // put back to what has landed.
    if (hasRolledOver) _runnerPassButton->RefreshHard(false);
    _passButtonBar->Initialize(0, required, progress, 0, ShareOfRange(progress, 0, required));

    const Ref<BarFlash> flash = _passButtonBar->GetComponent<BarFlash>();
    if (hasRolledOver && flash) flash->Flash(1, 0.2f, 0, [flash] { flash->Flash(0, 0.2f, 0.2f); });
}

void CycleResetJuice::SpawnLegendaryTrophiesJuice(int legendaryTrophies, int legendaryMedals) {
    FlyReward(*_playerTrophyRect, {.ProductId = Items::LegendaryTrophies,
                                   .Amount = legendaryTrophies,
                                   .To = _playerProfileRect,
                                   .OnComplete = [=, this] { SpawnLegendaryMedalsJuice(legendaryMedals); }});
}

void CycleResetJuice::SpawnLegendaryMedalsJuice(int amount) {
    FlyReward(*_playerTrophyRect, {.ProductId = Items::LegendaryMedals, .Amount = amount, .To = _playerProfileRect});
}

}  // namespace Vantrell::Game
