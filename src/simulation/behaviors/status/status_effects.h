// Giving a status effect to a runner and taking it away again. Only runners carry effects.
#pragma once

#include "simulation/config/status_effect_config.h"

namespace Vantrell::Qelm {

class PlayerEntity;

// False when the runner has the effect already and the record ignores duplicates. The catch-up rules may shorten it.
bool ApplyStatusEffect(const Entity& caster, PlayerEntity& target, const StatusEffectConfig& config, int offset);

// Every entry of the id goes; the effect ends as if its time were up.
void RemoveStatusEffect(PlayerEntity& target, int statusEffectId, int offset);

}  // namespace Vantrell::Qelm
