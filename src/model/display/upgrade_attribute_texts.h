// The figures of a powerup as its owner reads them, and what the next level adds to one.
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "simulation/config/powerups/upgrade_attributes.h"

namespace Vantrell::Qelm {
struct AvatarConfig;
}

namespace Vantrell::Utils {

struct UpgradeAttributeUtils {
    struct LocalizationData {
        std::string Term;
        std::vector<std::pair<std::string, std::string>> Parameters;  // name and value
    };
    static LocalizationData GetAttributeLocalizationData(const Qelm::AvatarConfig& avatar,
                                                         const Qelm::UpgradeAttribute& attribute);

    struct Difference {
        std::optional<std::string> Text;  // absent where a figure stays as it is, empty for a grade
        bool HasUpgrade = false;
    };
    static Difference GetUpgradeDifference(const Qelm::AvatarConfig& avatar, const Qelm::UpgradeAttribute& currentLevel,
                                           const Qelm::UpgradeAttribute& upgradeLevel);
};

}  // namespace Vantrell::Utils
