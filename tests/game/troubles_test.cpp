#include "game/start/troubles.h"

#include <gtest/gtest.h>

#include "support/fake_servers.h"
#include "support/screens/test_game.h"

namespace Vantrell::Game {
namespace {

TEST(Troubles, AServerThatWasReachedIsStartedAgainUntilItIsBack) {
    TestGame game;
    int starts = 0;
    const Subscription revival = WhenServerIsLost([&] { ++starts; });
    game.RunFor(TimeSpan::FromSeconds(10));
    EXPECT_EQ(starts, 0);  // the start has its own dialogue

    FakeServers& server = SignIn();
    game.RunFor(TimeSpan::FromSeconds(10));
    EXPECT_EQ(starts, 0);

    server.GoOffline();
    game.RunFor(TimeSpan::FromSeconds(8));
    EXPECT_EQ(starts, 2);

    server.IsReachable = true;
    game.RunFor(TimeSpan::FromSeconds(30));  // the client reconnects with a growing wait
    const int startsUntilBack = starts;
    game.RunFor(TimeSpan::FromSeconds(30));
    EXPECT_EQ(starts, startsUntilBack);
}

}  // namespace
}  // namespace Vantrell::Game
