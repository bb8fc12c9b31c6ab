// The one powerup that a runner holds: whether a pickup is accepted, which powerup it becomes, and when the slot is
// empty again. Every peer makes the same choice, since the roll's seed comes from the runner's id and place.
#pragma once

#include <vector>

#include "simulation/behaviors/behavior.h"

namespace Vantrell::Qelm {

class InventoryEntityBehavior final : public RunnerBehavior {
public:
    InventoryEntityBehavior(PlayerEntity& player, QelmSession& session);  // the runner has its Outfit

    // specific: a powerup's id, which replaces what is held; below 1 for a roll.
    bool OnAddInventory(int offset, int sourceId, int specific) override;
    void PostFixedUpdate(int offset, bool inRewind) override;

private:
    struct Drop {
        int powerupId = 0;  // none
        PowerupCategory category = PowerupCategory::None;
    };

    Drop SelectInventoryToGive(int offset, int specific);
    Drop Roll(int offset);

    std::vector<PowerupCategory> _validDropCategories;
};

}  // namespace Vantrell::Qelm
