/*
 * Completes a powerup's settings once they have been read, and answers how it may be aimed. Init
 * derives what it can, then reports the gaps that FindMissingSettings finds by holding the
 * catalogue's behaviours against the record. A gap is logged and does not stop the loading.
 */
#include "simulation/config/powerups/powerup_config.h"

#include "engine/fixed_json.h"
#include "foundation/json/read_json.h"
#include "foundation/log.h"
#include "simulation/entities/powerup_catalogue.h"

namespace Vantrell::Qelm {

void PowerupConfig::Init() {
    if (DetectTerrainConfig) DetectTerrainConfig->DeriveMissingCosines();
    for (std::string_view missing : FindMissingSettings())
        Core::Log::Loggers::Engine.Error("The powerup {0} has no {1}; its behaviour gets the defaults", Id, missing);
}

std::vector<std::string_view> PowerupConfig::FindMissingSettings() const {
    std::vector<std::string_view> missing;
    if (const CatalogueRow* row = FindPowerupType(Id)) {
        for (const BehaviorRecipe& behavior : row->behaviors) {
            if (!behavior.hasSettings(*this)) missing.push_back(behavior.settingsName);
        }
    }
    return missing;
}

bool PowerupConfig::CanAim() const {
    // This comes first so that AutoAimOnly refuses a manual aim even where an AimConfig or an
    // AimType is present.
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
