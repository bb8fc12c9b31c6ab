// What the connection to a race server and the probes need of the program around them. They call it from the main
// thread only. Account, settings and configuration come from the player's model unless a host says otherwise; screens
// and crash reports are for the host to fill in.
#pragma once

#include "foundation/time/date_time.h"
#include "model/config/server_ports.h"
#include "model/hooks.h"

namespace Vantrell::Game {
struct LagAmount;
}

namespace Vantrell::Qelm::Network {

class GameServerHost {
public:
    virtual ~GameServerHost() = default;

    // The race has no future. A dialogue with these terms tells the player why.
    virtual void GotoMainMenu(std::string_view headerTerm, std::string_view bodyTerm) = 0;
    virtual void LogBreadcrumb(std::string_view text) = 0;
    virtual void DisplayData(std::string_view id, int64_t value) = 0;  // on the testers' board
    virtual void LogEvent(std::string_view name, Game::AnalyticsParameters parameters);

    virtual std::string PlayerId();
    virtual std::string AuthToken();
    virtual void StartGameWatch(TimeSpan receivedAt, int64_t extraMs);

    // What earlier probes and races have taught about the player's network. Round trips are in milliseconds.
    virtual bool TesterForcesTcp();
    virtual bool ForceTcpConnection();
    virtual void SetForceTcpConnection(bool force);
    virtual bool LastUdpProbeSuccessful();
    virtual void SetLastUdpProbeSuccessful(bool successful);
    virtual int LastGameAddedRTT();
    virtual void SetLastGameAddedRTT(int rtt);

    virtual bool AllowRTTPadding();
    virtual const Game::LagAmount* SimulatedLag();  // null unless a tester has switched it on

    virtual Game::ServerPorts Ports();
    virtual std::string DefaultEchoHost();
    virtual std::vector<std::pair<std::string, std::string>> GetEchoUrls();  // region and host
    virtual int EchoRttNumberOfSamples();
    virtual int PreferredRegionRttThreshold();
    virtual void ResetPreferredRegion();
    virtual void TrySetPreferredRegion(const std::string& region, int rtt);
    virtual std::string PreferredRegion();  // empty for none
    virtual int PreferredRegionRtt();
};

}  // namespace Vantrell::Qelm::Network
