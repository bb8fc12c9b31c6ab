// What the player calls the device's service for games.
#pragma once

#include <string>

#include "foundation/text/terms.h"
#include "platform/device/application.h"

namespace Vantrell::Game::LocalizationUtils {

// Chooses a translation term by the exact platform name, which GetGameServiceName then translates;
// a platform other than Android or iOS gets the term for an unknown service and not an error.
inline std::string_view GetGameServiceNameTerm() {
    const std::string_view platform = Current<Application>().PlatformName();
    if (platform == "Android") return "SETTINGS/GAME_SERVICE_NAME_GOOGLE";
    return platform == "iOS" ? "SETTINGS/GAME_SERVICE_NAME_APPLE" : "SETTINGS/GAME_SERVICE_NAME_UNKNOWN";
}

inline std::string GetGameServiceName() { return Utils::Extensions::TryApplyTranslation(GetGameServiceNameTerm()); }

}  // namespace Vantrell::Game::LocalizationUtils
