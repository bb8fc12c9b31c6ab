#include "standin/backend/listener.h"

#include <gmock/gmock.h>

#include "backend/wire_player.h"
#include "support/log_capture.h"
#include "support/memory_sockets.h"

namespace Vantrell::Game::Backend {

namespace {

TEST(Listener, ServesOneConnectionsFloodBesideTheOthers) {
    TestClock clock;
    LogCapture log;
    Socket::MemorySockets network(clock);
    std::map<const Connection*, int> served;
    Listener listener({network.Here, 0}, Listener::OfFrames(1000, [&](Connection& from, auto) {
                          ++served[&from];
                          clock.Advance(TimeSpan::FromMilliseconds(1));
                      }));
    const Pump turn = [&] {
        network.RunFor({});
        listener.Update();
    };
    WireLine flood(listener.Port(), turn), other(listener.Port(), turn);
    for (int i = 0; i < 100; ++i) flood.SendFrame("{}");
    other.SendFrame("{}");
    network.RunFor({});
    const auto counts = [&] {
        std::vector<int> all;
        for (const auto& [connection, count] : served) all.push_back(count);
        std::ranges::sort(all);
        return all;
    };
    EXPECT_THAT(counts(), testing::ElementsAre(1, 4));
    EXPECT_TRUE(listener.HasWaitingFrames());
    for (int i = 0; i < 25; ++i) turn();
    EXPECT_THAT(counts(), testing::ElementsAre(1, 100));

    for (int i = 0; i < 2000; ++i) flood.SendFrame(std::string(1000, 'x'));
    turn();
    turn();
    EXPECT_TRUE(flood.IsClosed && !other.IsClosed);
}

}  // namespace

}  // namespace Vantrell::Game::Backend
