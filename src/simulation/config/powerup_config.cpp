/*
 * Tells whether a powerup can be aimed and within which arcs, and reads powerups by number from
 * JSON.
 */
#include "simulation/config/powerup_config.h"

#include "engine/fixed_json.h"
#include "foundation/json/read_json.h"

namespace Vantrell::Qelm {

bool PowerupConfig::CanAim() const {
    // AutoAimOnly rules out aiming even with an AimConfig, which otherwise counts even when
    // AimType is NONE.
    if (AutoAimConfig && AutoAimConfig->AimingMode == Qelm::AutoAimConfig::AimMode::AutoAimOnly) return false;
    return AimConfig || AimType != PowerupAimType::NONE;
}

AimConfig PowerupConfig::GetOrCreateAimConfig() const {
    return AimConfig ? *AimConfig : SimulationExtensions::ToAimConfig(AimType);
}

OrderedMap<int, PowerupConfig> ReadPowerups(std::string_view json, std::string_view source) {
    return ReadJson<OrderedMap<int, PowerupConfig>>(json, source);
}

}  // namespace Vantrell::Qelm
