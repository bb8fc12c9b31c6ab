// The regions in which game servers stand, and how to measure the way to them.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "foundation/json/fields.h"
#include "model/config/config_file.h"

namespace Vantrell::Game {

class ClientSettingsConfiguration : public ConfigFile {
public:
    struct Echo {
        std::string Url;  // a host
        int Port = 0;
        static constexpr auto Fields() { return FieldList(Field<&Echo::Url>(), Field<&Echo::Port>()); }
    };
    struct ServerRegion {
        std::string Name;
        std::string Id;
        ClientSettingsConfiguration::Echo Echo;
        static constexpr auto Fields() {
            return FieldList(Field<&ServerRegion::Name>(), Field<&ServerRegion::Id>(), Field<&ServerRegion::Echo>());
        }
    };

    std::vector<std::pair<std::string, std::string>> GetEchoUrls() const;  // region and host
    std::string GetRegionName(std::string_view regionId) const;            // "Auto" for no region

    std::vector<ServerRegion> ServerRegions;  // in the order in which players see them
    int EchoRttNumberOfSamples = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&ClientSettingsConfiguration::ServerRegions>(),
                         Field<&ClientSettingsConfiguration::EchoRttNumberOfSamples>());
    }
};

}  // namespace Vantrell::Game
