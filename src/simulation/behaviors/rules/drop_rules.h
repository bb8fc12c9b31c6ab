// Which categories a box may give to a runner right now. config/drop_tables.h describes each rule and their order; what
// they need to know of earlier drops lies in the snapshots.
#pragma once

#include <vector>

#include "simulation/behaviors/behavior.h"

namespace Vantrell::Qelm {

struct DropTableConfig;

// Notes when each category last dropped, and how often in a row for each runner.
class DropTracker : public SessionBehavior {
public:
    static constexpr int TrackedCategories = 5;  // from Aggressive to BlueShell

    using SessionBehavior::SessionBehavior;

    void SetupBehavior(int offset) override;
    void OnPowerupCategoryDrop(PlayerEntity& receivingPlayer, PowerupCategory category, int offset) override;
};

// A rule that is written wrong leaves no category, and says so in the log.
class PowerupDropRulesBehavior : public ConfiguredSessionBehavior<DropTableConfig> {
public:
    using ConfiguredSessionBehavior::ConfiguredSessionBehavior;

    void GatherValidPowerupDropsForPlayer(PlayerEntity& player, std::vector<PowerupCategory>& validCategories,
                                          int offset) override;
};

}  // namespace Vantrell::Qelm
