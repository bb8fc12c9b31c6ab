// All status effects that a powerup's configuration holds, whichever behaviour hands them out.
#pragma once

#include <string_view>
#include <vector>

#include "simulation/config/powerups/powerup_config.h"

namespace Vantrell::Authoring {

// Only refers to the powerup it was taken from, which must outlive it.
struct HandedOutEffect {
    std::string_view settingsName;  // such as "ApplyStatusEffectOnHitConfig"
    const Qelm::StatusEffectConfig& effect;
};

// Goes by the shape of each settings type, found at compile time. Settings that keep their effects
// in another shape are passed over silently and need a branch of their own here. Don't pass a
// temporary, since the results point into it.
inline std::vector<HandedOutEffect> HandedOutEffects(const Qelm::PowerupConfig& powerup) {
    std::vector<HandedOutEffect> effects;
    ForEachField<Qelm::PowerupConfig>([&](const auto& field) {
        const auto& settings = powerup.*field.member;
        const auto add = [&](const Qelm::StatusEffects& list) {
            for (const Qelm::StatusEffectConfig& effect : list.Effects) effects.push_back({field.key, effect});
        };
        if constexpr (requires { settings->StatusEffects.Effects; }) {
            if (settings) add(settings->StatusEffects);
        } else if constexpr (requires { settings->Events.front().StatusEffects; }) {
            // The loop condition also covers settings that are not set.
            for (size_t i = 0; settings && i < settings->Events.size(); ++i) add(settings->Events[i].StatusEffects);
        }
    });
    return effects;
}

}  // namespace Vantrell::Authoring
