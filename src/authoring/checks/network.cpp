// What the probes and the simulated lag need of their settings.
#include "authoring/checks/data_check.h"
#include "foundation/format.h"
#include "model/config/client_settings_configuration.h"
#include "model/config/network_config.h"

namespace Vantrell::Authoring {

namespace {

constexpr std::string_view clientSettings = "Config/Dynamic/clientSettings.json";
constexpr std::string_view networkConfig = "Config/Settings/NetworkConfig.json";

template <class Record>
Record Read(std::string_view path) {
    // If nothing can be read at this path, an empty object is parsed in its place, so that
    // ReadJson still gets a document.
    return ReadJson<Record>(Current<DataFiles>().Read(path).value_or("{}"), path);
}

}  // namespace

// The handler covers the whole body: a JsonError from the client settings ends the check before
// the network configuration is read, and leaves a single entry in Problems. Whatever was reported
// before the throw stays.
void CheckNetwork(AuthoredData& data) try {
    const auto settings = Read<Game::ClientSettingsConfiguration>(clientSettings);
    if (settings.ServerRegions.empty()) data.Report(clientSettings, "ServerRegions", "at least one was expected");
    if (settings.EchoRttNumberOfSamples < 1) {
        data.Report(clientSettings, "EchoRttNumberOfSamples", "without a sample no region is ever preferred");
    }

    const auto network = Read<Game::NetworkConfig>(networkConfig);
    if (network.DefaultEchoHost.empty()) data.Report(networkConfig, "DefaultEchoHost", "is missing");
    // Equal bounds pass: 40 and 40 are accepted, while a maximum of 30 with a minimum of 40 is
    // reported.
    if (network.GameServerLag.BufferedMaxWait < network.GameServerLag.BufferedMinWait) {
        data.Report(networkConfig, "GameServerLag.BufferedMaxWait", "lies below BufferedMinWait");
    }
} catch (const JsonError& error) {
    data.Problems.push_back(error.what());
}

}  // namespace Vantrell::Authoring
