/*
 * Runs the real local server as child processes, each on the data of a temporary folder, and finds
 * it again through the notice that belongs to this folder. The tests follow a server from its
 * start to its end, one that can't start, and one that two games share. Processes come and go in
 * real time while the game's own time is advanced by the test, so both have to be waited for, each
 * in its way.
 */
#include "game/start/own_server.h"

#include <chrono>
#include <gmock/gmock.h>
#include <thread>
#include <unistd.h>

#include "app/online/social_server_module.h"
#include "foundation/whole_file.h"
#include "model/config/network_config.h"
#include "model/config/server_notice.h"
#include "net/sockets/sockets.h"
#include "support/screens/test_game.h"
#include "support/temporary_folder.h"

namespace Vantrell::Game {
namespace {

std::filesystem::path Program() {
    // The link leads to the running test program, so the server must lie in the same folder.
    return std::filesystem::read_symlink("/proc/self/exe").replace_filename("local_server");
}

// In real time. The limit is only reached by a test that fails.
bool Eventually(auto condition) {
    // 1200 tries with 50 milliseconds between them make a minute. The condition is asked once more
    // at the end, so it must bear being called repeatedly.
    for (int tries = 0; tries < 1200 && !condition(); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    return condition();
}

TEST(ServerNotice, IsFoundByItsDataOnWhateverPortsItHasGot) {
    const TemporaryFolder anns, bens;
    // This text is no database, so the server has to put the file aside and name the place in
    // BrokenWorld.
    ReplaceWholeFile(anns.Path / "world.sqlite", "no database");
    // Port 0 lets the system choose a free one. The listener holds it until the test ends, so the
    // server has to take another entry port.
    const auto stranger = Socket::Sockets::Default().ListenTcp({"127.0.0.1", 0}, [](auto) {});
    std::optional<ServerProcess> server(
        std::in_place, Program(),
        std::vector<std::string>{"--any-ports", "--entry-port", ToText(stranger->LocalPort()), "--testers", "--data",
                                 anns.Path});
    const ServerProcess::Start start = server->WaitUntilListening();
    EXPECT_EQ(start.Failure, "");
    EXPECT_EQ(start.BrokenWorld, anns.Path / "world.sqlite.broken");
    const auto found = ServerNotice::Find(anns.Path);
    ASSERT_TRUE(found && found->ForTesters);
    EXPECT_NE(found->Ports.Entry, stranger->LocalPort());
    EXPECT_GT(found->Ports.Tcp, 0);
    EXPECT_FALSE(ServerNotice::Find(bens.Path));

    // Ends the server. Its notice doesn't count as gone at once, hence the waiting.
    server.reset();
    EXPECT_TRUE(Eventually([&] { return !ServerNotice::Find(anns.Path); }));
}

TEST(ServerProcess, ThatCannotServeSaysWhyAndIsForgotten) {
    // The kernel's list of this process's children. One that has ended but was never waited for
    // would still be in it.
    const auto children = [] { return ReadWholeFile(Format("/proc/self/task/{0}/children", getpid())); };
    const auto before = children();
    // The ServerProcess is a temporary and is destroyed with this statement, before the list is
    // read again.
    EXPECT_THAT(ServerProcess(Program(), {"--unknown"}).WaitUntilListening().Failure, testing::HasSubstr("--unknown"));
    EXPECT_EQ(children(), before);
}

TEST(OwnServer, IsSharedByTheGamesOfOneWorldAndStartedAgainByWhoMissesIt) {
    TestGame game;
    const TemporaryFolder world;
    std::optional<OwnServer> first(std::in_place, Program(), world.Path, true);
    EXPECT_EQ(first->Join().Failure, "");
    const auto running = ServerNotice::Find(world.Path).value();
    // Asks for no testers, but joins the server that the first game has started with them; equal
    // ports show that no other was started.
    OwnServer second(Program(), world.Path, false);
    EXPECT_EQ(second.Join().Failure, "");
    EXPECT_EQ(ServerNotice::Find(world.Path).value().Ports, running.Ports);
    EXPECT_EQ(NetworkConfig::Instance().Ports, running.Ports);

    // The second game is still at its welcome, and connected to nobody.
    SocialServerModule::Instance();
    second.KeepAlive();
    first.reset();
    ASSERT_TRUE(Eventually([&] { return !ServerNotice::Find(world.Path); }));
    // Game time first, for the second game to miss its server; then real time, for the new process
    // to get ready.
    game.RunFor(6);
    ASSERT_TRUE(Eventually([&] { return ServerNotice::Find(world.Path).has_value(); }));
    const auto anew = ServerNotice::Find(world.Path).value();
    // The second game was made with false, so the flag must come from the server that has gone.
    EXPECT_TRUE(anew.ForTesters) << "as before";
    game.RunFor(2);
    EXPECT_EQ(NetworkConfig::Instance().Ports, anew.Ports);
}

}  // namespace
}  // namespace Vantrell::Game
