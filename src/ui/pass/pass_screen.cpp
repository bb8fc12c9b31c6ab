/*
 * Opens and closes the season pass and ties its parts together by events. On start it marks the
 * pass as seen, previews a reward and settles the first tab, or unloads itself if there is no
 * active pass. Clicks for more tiers arrive through a static event and are handed to the popup,
 * and top-offs and the model's hook both lead to the track's refresh.
 */
#include "ui/pass/pass_screen.h"

#include "app/screens/open_screen.h"
#include "app/services/kv_analytics.h"
#include "avatars/players/rewards/pass_preview.h"
#include "model/hooks.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/buying/currency_top_off.h"
#include "ui/menu/progress/runner_pass_button.h"
#include "ui/pass/advance_tiers.h"
#include "ui/pass/reward_track.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

namespace {

void PreviewFirstRewardOf(const BattlePassSlot& slot) {
    // Free rewards come first; a slot without them shows its first premium one.
    const bool premium = slot.GetNumFree() == 0;
    // The first element is read below, which an empty list doesn't have.
    if (slot.GetRewards(premium).empty()) return;
    const auto [productId, amount] = *slot.GetRewards(premium).begin();
    if (productId > 0) PreviewPassReward({productId, amount, premium}, slot);
}

}  // namespace

const ObjectType<Pass> Pass::Type{
    "Pass",
    BaseScene::Type,
    Required<&Pass::_questTabButton>(),
    Required<&Pass::_passAdvanceTiers>(),
};

void Pass::OnCreate() {
    _advanceClicks = PassAdvanceTiersButton::advanceTiersClick.Subscribe<&Pass::OpenAdvanceTiersOverlay>(this);
    _topOffs = CurrencyTopOff::OnCurrencyTopOffPurchaseCompleted.Subscribe(
        RunnerPassRewardListAdapter::InvokeRefreshActiveElements);  // for the prices that were red
}

void Pass::OnStart() {
    const std::optional<ShownPass> pass = ShownPass::Active();
    if (!pass) return void(SceneManager::Unload(Scene::Pass));
    // Done before the quests may return early, so that opening on either tab counts as seen.
    Storage::BattlePass->SetHasSeenBattlePass(pass->Config->id, true);
    PreviewFirstRewardOf(pass->ActiveSlot());
    // Returns here so that the reward tab isn't logged as visited.
    if (ArgumentsOf<PassArguments>().AutoOpenQuests) return _questTabButton->FakeClick();
    KVAnalytics::LoadScene("Pass_Reward_Tab");
}

// The screen also goes with the menu, when a party's race begins; the menu asks again after it.
void Pass::OnDestroy() {
    if (!SceneManager::IsSceneLoaded(Scene::MainMenu)) return;
    const std::optional<ShownPass> pass = ShownPass::Active();
    // A pass that ran out by the time the screen closes leads to the restart request.
    if (pass && pass->Config->HasEnded()) SceneManager::Load(Scene::SoftRestartRequest);
}

void Pass::OpenAdvanceTiersOverlay(bool clickedFromRewardItem) { _passAdvanceTiers->Setup(clickedFromRewardItem); }

void ConnectPassToModel(Hooks& hooks) {
    // Gives the model a way to redraw the track through a plain hook, without knowing the screen.
    hooks.RefreshRunnerPassRewards = RunnerPassRewardListAdapter::InvokeRefreshActiveElements;
}

}  // namespace Vantrell::Game
