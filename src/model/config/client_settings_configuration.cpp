/*
 * Walks the list of regions from front to back for both answers, so the urls keep its order
 * without their ports, and the first region with a matching id gives the name.
 */
#include "model/config/client_settings_configuration.h"

namespace Vantrell::Game {

std::vector<std::pair<std::string, std::string>> ClientSettingsConfiguration::GetEchoUrls() const {
    std::vector<std::pair<std::string, std::string>> urls;
    for (const ServerRegion& region : ServerRegions) urls.emplace_back(region.Id, region.Echo.Url);
    return urls;
}

std::string ClientSettingsConfiguration::GetRegionName(std::string_view regionId) const {
    for (const ServerRegion& region : ServerRegions) {
        if (region.Id == regionId) return region.Name;
    }
    return "Auto";
}

}  // namespace Vantrell::Game
