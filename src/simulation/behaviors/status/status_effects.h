// Giving a status effect to a runner and taking it away again. Only runners carry effects.
#pragma once

#include <span>

#include "simulation/config/effects/status_effect_config.h"

namespace Vantrell::Qelm {

class PlayerEntity;

// False when the runner has the effect already and the record ignores duplicates. The catch-up rules may shorten it.
bool ApplyStatusEffect(const Entity& caster, PlayerEntity& target, const StatusEffectConfig& config, int offset);

// Every entry of these ids goes from those whom the flags name; each effect ends as if its time were up.
void RemoveStatusEffects(Entity& caster, Targets whom, std::span<const int> statusEffectIds, int offset);

}  // namespace Vantrell::Qelm
