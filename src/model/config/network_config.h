// Where the servers are, and how testers make the way to them worse.
#pragma once

#include <string>

#include "model/config/authored_records.h"
#include "model/config/server_ports.h"

namespace Vantrell::Game {

struct LagAmount {
    int OneWayLatency = 0;  // milliseconds, as all times here
    float LatencyStandardDeviation = 0;
    float PacketLossRate = 0;  // from 0 to 1
    bool RttPaddingOverrideEnabled = false;
    bool RttPaddingOverrideValue = false;
    bool BufferedMessages = false;  // messages are held back now and then, and leave in a burst
    float BufferedLikelihood = 0;
    int BufferedMinWait = 0;
    int BufferedMaxWait = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&LagAmount::OneWayLatency>(), Field<&LagAmount::LatencyStandardDeviation>(),
                         Field<&LagAmount::PacketLossRate>(), Field<&LagAmount::RttPaddingOverrideEnabled>(),
                         Field<&LagAmount::RttPaddingOverrideValue>(), Field<&LagAmount::BufferedMessages>(),
                         Field<&LagAmount::BufferedLikelihood>(), Field<&LagAmount::BufferedMinWait>(),
                         Field<&LagAmount::BufferedMaxWait>());
    }
};

struct NetworkConfig : AuthoredRecord<NetworkConfig> {
    static constexpr std::string_view Path = "NetworkConfig";

    std::string EntryPointAddress() const { return OverrideEntryPointAddress ? OverriddenAddress : ProductionAddress; }
    std::string EntryPointPostUrl() const {
        if (!OverrideEntryPointAddress) return ProductionPostUrl;
        return Format("{0}://{1}:{2}", UseHttp ? "http" : "https", OverriddenAddress, OverriddenPort);
    }
    // A server that stands in for all others has the bundles, too.
    std::string BundleUrl(std::string_view configHash) const {
        const std::string folder = OverrideEntryPointAddress ? EntryPointPostUrl() + BundleFolder : ConfigBundleUrl;
        return Format("{0}{1}.zip", folder, configHash);
    }
    static constexpr const char* BundleFolder = "/config/";

    // Of a server that has said where it listens.
    void UsePorts(const ServerPorts& ports) {
        Ports = ports;
        OverriddenPort = ports.Http;
    }
    ServerPorts Ports;

    std::string ProductionAddress;  // the entry point's host
    std::string ProductionPostUrl;  // of its secure channel
    std::string ConfigBundleUrl;    // of the folder with the configuration's bundles; ends with a slash
    std::string DefaultEchoHost;    // a race server that tells whether UDP gets through
    std::string StorePageUrl;       // where a player gets the newest version

    bool OverrideEntryPointAddress = false;
    bool UseHttp = false;
    std::string OverriddenAddress;
    int OverriddenPort = 6389;

    bool FakeLag = false;
    LagAmount GameServerLag;
    LagAmount SocialServerLag;
    bool ForceTcpFallback = false;

    static constexpr auto Fields() {
        return FieldList(Field<&NetworkConfig::ProductionAddress>(), Field<&NetworkConfig::ProductionPostUrl>(),
                         Field<&NetworkConfig::ConfigBundleUrl>(), Field<&NetworkConfig::DefaultEchoHost>(),
                         Field<&NetworkConfig::StorePageUrl>(), Field<&NetworkConfig::OverrideEntryPointAddress>(),
                         Field<&NetworkConfig::UseHttp>(), Field<&NetworkConfig::OverriddenAddress>(),
                         Field<&NetworkConfig::OverriddenPort>(), Field<&NetworkConfig::FakeLag>(),
                         Field<&NetworkConfig::GameServerLag>(), Field<&NetworkConfig::SocialServerLag>(),
                         Field<&NetworkConfig::ForceTcpFallback>());
    }
};

}  // namespace Vantrell::Game
