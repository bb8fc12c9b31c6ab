/*
 * Decides whether a pickup fills the runner's one slot, chooses the powerup and empties the slot
 * after its use. The constructor fixes the categories that a roll starts from; OnAddInventory
 * checks the slot, selects a drop, stores it and then reports its category to the session. The
 * slot lies in the runner's state at the given offset, while the category list belongs to this
 * object.
 */
#include "simulation/behaviors/rules/inventory.h"

#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"
#include "simulation/session/qelm_session.h"

namespace Vantrell::Qelm {

InventoryEntityBehavior::InventoryEntityBehavior(PlayerEntity& player, QelmSession& session)
    : RunnerBehavior(player, session) {
    using enum PowerupCategory;
    for (const PowerupCategory category : {Aggressive, Defensive, Global, Trap, BlueShell}) {
        if (player.Outfit.powerupLoadout.GetSelectedPowerupForCategory(category) > 0)
            _validDropCategories.push_back(category);
    }
    // Its powerup comes from the drop config and not from the loadout, so no selection is needed.
    _validDropCategories.push_back(CatchUp);
}

bool InventoryEntityBehavior::OnAddInventory(int offset, int sourceId, int specific) {
    InventoryState& inventory = _player.GetPlayerState(offset).InventoryState;
    if (specific < 1) {
        if (inventory.PowerupID > 0) return false;
        if (inventory.RejectPowerupBoxes && PowerupBoxEntity::IsPowerupBox(_session, sourceId)) return false;
    }
    const Drop drop = SelectInventoryToGive(offset, specific);
    // Nothing has been written yet, so a failed selection leaves the held powerup and the pickup
    // frame as they were.
    if (drop.powerupId < 1) return false;

    inventory.PowerupID = drop.powerupId;
    inventory.LastPickupPowerupFrame = _session.GetFrameCounter();
    _session.OnPowerupCategoryDrop(_player, drop.category, offset);
    return true;
}

// The slot stays filled through the whole frame of its use.
void InventoryEntityBehavior::PostFixedUpdate(int offset, bool /*inRewind*/) {
    InventoryState& inventory = _player.GetPlayerState(offset).InventoryState;
    // The test for > 0 keeps a use frame of 0 from emptying the slot in frame 0.
    if (inventory.LastUsePowerupFrame > 0 && inventory.LastUsePowerupFrame == _session.GetFrameCounter())
        inventory.PowerupID = 0;
}

InventoryEntityBehavior::Drop InventoryEntityBehavior::SelectInventoryToGive(int offset, int specific) {
    if (!_session.Onboarding && specific < 1) return Roll(offset);
    // While Onboarding is set, its id wins even over a specific one. An id that the config lacks
    // gives an empty Drop.
    const int id = _session.Onboarding ? _session.OnboardingData : specific;
    const PowerupConfig* powerup = _session.GetConfig().GetPowerup(id);
    return powerup ? Drop{id, powerup->Category} : Drop{};
}

InventoryEntityBehavior::Drop InventoryEntityBehavior::Roll(int offset) {
    const auto& valid = _session.FilterInvalidPowerupDropsForPlayer(_player, _validDropCategories, offset);
    const DropTable* table = _session.GetDropTable(_player, offset);
    const int64_t seed = (_player.GetPosition(offset).X * _player.GetId()).raw % NOX::NOXRandom::MaxNumber;
    const std::optional<PowerupCategory> category = table ? table->Roll(valid, seed) : std::nullopt;
    // A missing table and a roll without a result both end as no drop.
    if (!category) return {};
    if (category == PowerupCategory::CatchUp) return {_session.GetConfig().DropTableConfig.CatchUpPowerup, *category};
    return {_player.Outfit.powerupLoadout.GetSelectedPowerupForCategory(*category), *category};
}

}  // namespace Vantrell::Qelm
