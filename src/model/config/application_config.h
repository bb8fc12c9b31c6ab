// What the login learns about versions, for the loading sequence that follows it: whether the configuration has to be
// downloaded or built anew.
#pragma once

#include <string>

#include "model/config/authored_records.h"

namespace Vantrell::Game {

struct ApplicationConfig : AuthoredRecord<ApplicationConfig> {
    static constexpr std::string_view Path = "ApplicationConfig";

    // Of the configuration on this device. Files that were downloaded since count from the next load on.
    void LoadLocalConfigHash();
    const std::string& GetLocalConfigHash();

    // The app's version, or that of the server where it is lower.
    std::string GetClampedVersion() const;

    std::string ServerMinVersion;
    std::string ServerConfigHash;
    bool FlagRefreshConfig = false;
    bool FlagDownloadConfig = false;

    static constexpr auto Fields() {
        return FieldList(Field("ServerVersion", &ApplicationConfig::_serverVersion),
                         Field<&ApplicationConfig::ServerMinVersion>(), Field<&ApplicationConfig::ServerConfigHash>());
    }

private:
    std::string _serverVersion = "0.0.0";
    std::string _localConfigHash;
};

}  // namespace Vantrell::Game
