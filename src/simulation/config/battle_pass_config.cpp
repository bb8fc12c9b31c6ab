/*
 * Derives each tier's step id and its own share of the progress from the running totals of the
 * track.
 */
#include "simulation/config/battle_pass_config.h"

namespace Vantrell::Qelm {

void BattlePassConfig::BattlePass::Init() {
    for (auto& [step, slot] : track) {
        // Totals of 100 and 250 at steps 1 and 2 give 100 and 150; after a gap in the ids the
        // whole total counts.
        const auto before = track.find(step - 1);
        slot.StepId = step;
        slot.DeltaProgress = slot._requiredProgress - (before == track.end() ? 0 : before->second._requiredProgress);
    }
}

}  // namespace Vantrell::Qelm
