/*
 * Checks how the UDP probes turn echoes, silence and refusals into settings and analytics events.
 * A test first calls Echo to bind a server with chosen delays, then ProbeContact or ProbeRegions,
 * which write the configuration, start the probes and let simulated time run until the outcome is
 * settled. Sockets and model share one clock, so round-trip times come out exact to the
 * millisecond. Without a call of Echo the port is unbound.
 */
#include "net/gameserver/udp_probe.h"

#include <gmock/gmock.h>

#include "model/account/game_settings.h"
#include "net/gameserver/scripted_server.h"
#include "net/sockets/serialize.h"
#include "support/fresh_model.h"

namespace Vantrell::Qelm::Network {
namespace {

using Game::Storage;
using Parameters = Game::AnalyticsParameters;

class Probes : public testing::Test {
protected:
    // Each probe that turns up gets the next of the delays for all its echoes; a negative one means no echoes.
    void Echo(std::vector<int> delays, std::string suffix = "") {
        // Copies delays and suffix into the handler, which goes on working after Echo has
        // returned.
        _socket = network.BindUdp({"", GameServerUdpPort}, [=, this](auto, ByteView datagram, const auto& from) {
            heard.push_back(Socket::Serialize::ParseString(datagram));
            // A probe is known by its source port. try_emplace stores the count so far for a new
            // port and leaves a known one alone, so with {80, 60, 200} the second port to turn up
            // gets 60 for all its datagrams. There must be a delay for each port that sends.
            const int delay = delays[_probes.try_emplace(from.Port, _probes.size()).first->second];
            if (delay < 0) return;
            // The pending operation is kept because dropping it would cancel the echo. The text is
            // copied now, as heard may have grown by the time it is sent.
            _echoes.push_back(
                network.After(TimeSpan::FromMilliseconds(delay), [this, text = heard.back() + suffix, from] {
                    _socket->SendTo(Socket::Serialize::StringToByteArray(text), from);
                }));
        });
    }

    void ProbeContact() {
        model.Configure("Settings/NetworkConfig", R"({"DefaultEchoHost": "127.0.0.1"})");
        UdpProbeUtils::SendContactProbe(host, [&] { contact = true; });
        network.RunFor(TimeSpan::FromSeconds(5));
    }

    void ProbeRegions() {
        model.Configure("Dynamic/clientSettings", R"({"EchoRttNumberOfSamples": 3, "ServerRegions": [
            {"Id": "eu", "Echo": {"Url": "127.0.0.1"}}, {"Id": "us-east", "Echo": {"Url": "127.0.0.1"}},
            {"Id": "asia", "Echo": {"Url": "127.0.0.1"}}, {"Id": "moon", "Echo": {"Url": "moon.example"}}]})");
        UdpProbeUtils::SendRttProbesAndSetPreferredRegion(host);
        network.RunFor(TimeSpan::FromSeconds(20));
    }

    Game::FreshModel model;
    Socket::MemorySockets network{model.Clock};
    RecordingHost host;
    std::vector<std::string> heard;
    bool contact = false;

private:
    std::unique_ptr<Socket::UdpSocket> _socket;
    std::map<int, size_t> _probes;
    std::vector<std::unique_ptr<Socket::Operation>> _echoes;
};

TEST_F(Probes, AnEchoAllowsUdp) {
    Storage::GameSettings->SetForceTcpConnection(true);
    Echo({620});
    ProbeContact();
    // The echo of I0 comes back at 620 ms, after I500 has left and before a third probe would, and
    // its delay is the rtt of the event.
    EXPECT_THAT(heard, testing::ElementsAre("I0", "I500"));
    EXPECT_TRUE(contact && Storage::GameSettings->LastUdpProbeSuccessful);
    EXPECT_FALSE(Storage::GameSettings->ForceTcpConnection());
    EXPECT_EQ(host.Events["udp_probe"], (Parameters{{"contact", true}, {"rtt", 620}}));
}

TEST_F(Probes, SilenceForcesTcp) {
    Echo({-1});
    ProbeContact();
    EXPECT_EQ(heard.size(), 10u);
    EXPECT_FALSE(contact);
    EXPECT_TRUE(Storage::GameSettings->ForceTcpConnection());
    EXPECT_EQ(host.Events["udp_probe"], (Parameters{{"contact", false}}));
}

TEST_F(Probes, ARefusalOrNonsenseDecidesNothing) {
    ProbeContact();
    // The first ProbeContact met a closed port. Now echoes come back with an "x" that was not
    // sent; the four delays serve the contact probe and the three regions with a numeric address.
    Echo({10, 10, 10, 10}, "x");
    ProbeContact();
    ProbeRegions();
    EXPECT_FALSE(contact || Storage::GameSettings->ForceTcpConnection());
    EXPECT_TRUE(host.Events.empty());
}

TEST_F(Probes, TheFastestRegionIsPreferred) {
    Echo({80, 60, 200});
    ProbeRegions();
    // The event writes us-east as us_east in its key but not in the value of region; moon, whose
    // host is a name and not an address, counts as -1.
    EXPECT_EQ(
        host.Events["udp_rtt_probe"],
        (Parameters{{"moon", -1}, {"us_east", 60}, {"eu", 80}, {"asia", 200}, {"region", "us-east"}, {"rtt", 60}}));
}

// 150 ms is already too slow to be preferred though it is the best here. A region that stays
// silent is reported as -1, while an echo after 4900 ms still counts.
TEST_F(Probes, NoRegionIsPreferredWhenAllAreSlow) {
    Echo({150, 4900, -1});
    ProbeRegions();
    EXPECT_EQ(host.Events["udp_rtt_probe"],
              (Parameters{
                  {"moon", -1}, {"eu", 150}, {"asia", -1}, {"us_east", 4900}, {"region", "none"}, {"rtt", INT32_MAX}}));
}

}  // namespace
}  // namespace Vantrell::Qelm::Network
