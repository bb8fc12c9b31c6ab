/*
 * Joins the config of the active season pass with the player's progression, and answers from the
 * two what widgets ask, such as the next tier or how full the bar is. Progress is asked of the
 * shared progression at each call, not stored here. Once the season is over, it can send the
 * player to the end screen.
 */
#include "ui/pass/shown_pass.h"

#include "app/screens/scene_manager.h"
#include "foundation/log.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "widgets/bars/lag_progress_bar.h"

namespace Vantrell::Game {

std::optional<ShownPass> ShownPass::Active() {
    const auto active = Storage::BattlePass->TryGetActiveBattlePass();
    // An empty track would leave ActiveSlot with nothing to return.
    if (!active || active->Config.track.empty()) return {};
    return ShownPass{&active->Config, Storage::BattlePass->GetBattlePassProgression(active->Config.id, true)};
}

std::optional<ShownPass> ShownPass::ActiveOrLog(std::string_view error) {
    std::optional<ShownPass> pass = Active();
    if (!pass) Core::Log::Loggers::Scene.Error("{0}", error);
    return pass;
}

const BattlePassSlot& ShownPass::NextSlot() const {
    const BattlePassSlot* next = Config->GetNextRequired(Progress());
    return next ? *next : ActiveSlot();
}

const BattlePassSlot* ShownPass::FirstClaimableSlot() const {
    return Progression->GetFirstTierWithClaimableReward(*Config, Progress());
}

ShownPass::Way ShownPass::WayToNextTier(int fewer) const {
    const auto bar = Config->GetActiveBarStatus(Progress() - fewer, *Progression);
    const int required = bar.RequiredProgressInTier;
    // Also keeps the remainder below from dividing by zero.
    if (required <= 0) return {};
    // Whole repeats drop out: 250 paw tokens in a tier of 100 show as 50 of 100.
    const int current = bar.ProgressInTier > required ? bar.ProgressInTier % required : bar.ProgressInTier;
    return {current, required, ShareOfRange(current, 0, required)};
}

std::string ShownPass::TitleTerm() const { return Format("PASS_SEASONS/SEASON_TITLE_{0}", Config->GetFirstId()); }

bool ShownPass::ShowEndIfOver() const {
    if (!Config->HasEnded()) return false;
    SceneManager::Load(Scene::SoftRestartRequest);
    return true;
}

const Product* ShownPass::TierProduct() const { return StoreConfiguration::TryGetTierProgressProduct(Config->id); }

}  // namespace Vantrell::Game
