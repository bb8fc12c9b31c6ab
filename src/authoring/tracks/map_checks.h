// What a map must be like for a race on it to work, beyond what makes it fail to load.
#pragma once

#include <string_view>

#include "authoring/checks/data_check.h"
#include "simulation/config/map_config.h"

namespace Vantrell::Authoring {

void CheckMap(AuthoredData& data, std::string_view file, const Qelm::MapConfig& map);

}  // namespace Vantrell::Authoring
