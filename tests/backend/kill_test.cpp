// local_server as a process, killed in the middle of its work.
#include <csignal>
#include <gmock/gmock.h>
#include <random>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>

#include "backend/wire_player.h"
#include "foundation/whole_file.h"
#include "model/items/item_kinds.h"
#include "model/messages/account.h"
#include "model/messages/purchases.h"
#include "support/temporary_folder.h"

namespace Vantrell::Game::Backend {

namespace {

// It ends by itself when this does, and so never outlives the test.
class ChildServer {
public:
    explicit ChildServer(const std::filesystem::path& data) {
        const std::string path = std::filesystem::read_symlink("/proc/self/exe").replace_filename("local_server");
        const char* words[] = {path.c_str(), "--child", "--any-ports", "--testers", "--data", data.c_str(), nullptr};
        int ends[2];
        EXPECT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends), 0);
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        for (const int stream : {STDIN_FILENO, STDOUT_FILENO})
            posix_spawn_file_actions_adddup2(&files, ends[1], stream);
        EXPECT_EQ(posix_spawn(&_id, path.c_str(), &files, nullptr, const_cast<char**>(words), environ), 0);
        posix_spawn_file_actions_destroy(&files);
        close(ends[1]);
        Pipe.reset(fdopen(ends[0], "r"));
        std::ignore = std::fscanf(Pipe.get(), "renewed %*s ");  // a line that only comes after damage
        EXPECT_EQ(std::fscanf(Pipe.get(), "listening %*s entry %d http %d", &Ports.Entry, &Ports.Http), 2);
    }
    ~ChildServer() {
        Pipe.reset();
        if (_id > 0) waitpid(_id, nullptr, 0);
    }

    void Kill() const { ASSERT_TRUE(_id > 0 && kill(_id, SIGKILL) == 0); }

    Backend::Ports Ports;
    std::unique_ptr<FILE, int (*)(FILE*)> Pipe{nullptr, std::fclose};

private:
    pid_t _id = 0;
};

class TheProgram : public testing::Test {
protected:
    TemporaryFolder folder;
    const std::unique_ptr<Socket::SocketLoop> sockets = Socket::SocketLoop::Create();
    const Use<Socket::Sockets> use{*sockets};
    const Pump pump = [this] { sockets->RunFor(TimeSpan::FromMilliseconds(0.2)); };
};

TEST_F(TheProgram, LosesAndDoublesNoCoinWheneverItIsKilled) {
    constexpr int gems = 10'000'000, pack = 9001, price = 18, coinsInAPack = 250, sentAtOnce = 300;
    Credentials ann;
    {
        const ChildServer server(folder.Path);
        WirePlayer player(server.Ports, pump);
        ASSERT_EQ(player.Code(AddItemsRequest{player.AsTester(), {{Items::Gems, gems}, {Items::Coins, 0}}}), 0);
        ann = player;
    }

    std::mt19937 random(7);
    int atLeast = 0, atMost = 0;
    for (int life = 0; life < 20; ++life) {
        const ChildServer server(folder.Path);
        WirePlayer player(server.Ports, pump, ann);
        const int packs = player.Login.Inventory.at(Items::Coins) / coinsInAPack;
        ASSERT_EQ(player.Login.Inventory.at(Items::Gems), gems - packs * price);
        ASSERT_GE(packs, atLeast) << "all that were answered";
        ASSERT_LE(packs, atMost);

        atLeast = packs;
        atMost = packs + sentAtOnce;
        const auto countAnswers = [&] { atLeast += static_cast<int>(player.News<PurchaseItemResponse>().size()); };
        for (int i = 0; i < sentAtOnce; ++i) player.Line->SendFrame(Request(PurchaseItemRequest{pack}).Serialize());
        const int moment = packs + static_cast<int>(random() % (sentAtOnce / 2));
        player.Line->Await([&] { return countAnswers(), atLeast >= moment; });
        server.Kill();
        player.Line->Await([] { return false; });
        countAnswers();
    }
}

TEST_F(TheProgram, BeginsANewWorldBesideADamagedOne) {
    ReplaceWholeFile(folder.Path / "world.sqlite", "no database");
    const ChildServer server(folder.Path);
    WirePlayer ann(server.Ports, pump);
    EXPECT_EQ(ann.Code(HeartbeatRequest()), 0);
    EXPECT_EQ(ReadWholeFile(folder.Path / "world.sqlite.broken"), "no database");
}

TEST_F(TheProgram, OutlivesItsParentWhileAGameIsConnected) {
    ChildServer server(folder.Path);
    WirePlayer ann(server.Ports, pump);
    server.Pipe.reset();
    sockets->RunFor(TimeSpan::FromMilliseconds(200));
    EXPECT_EQ(ann.Code(HeartbeatRequest()), 0);
}

}  // namespace

}  // namespace Vantrell::Game::Backend
