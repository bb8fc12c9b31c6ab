// local_server as a process, killed in the middle of its work.
#include <gmock/gmock.h>
#include <random>

#include "backend/wire_player.h"
#include "foundation/whole_file.h"
#include "model/config/server_notice.h"
#include "model/items/item_kinds.h"
#include "model/messages/account.h"
#include "model/messages/purchases.h"
#include "support/child_program.h"
#include "support/temporary_folder.h"

namespace Vantrell::Game::Backend {

namespace {

class ChildServer : public ChildProgram {
public:
    explicit ChildServer(const std::filesystem::path& data)
        : ChildProgram("local_server", {"--child", "--any-ports", "--testers", "--data", data}) {}

    // Runs once the base class has started the program, so a ChildServer that has been constructed
    // already knows its ports. It blocks, reading line after line, until one of them can be read
    // as a notice.
    const Backend::Ports Ports = [this] {
        std::optional<ServerNotice> notice;
        while (!notice) notice = ServerNotice::Read(ReadLine().value());  // after damage, another line comes first
        return notice->Ports;
    }();
};

class TheProgram : public testing::Test {
protected:
    TemporaryFolder folder;
    const std::unique_ptr<Socket::SocketLoop> sockets = Socket::SocketLoop::Create();
    // Refers to *sockets, so it has to be declared after it and is given up before it.
    const Use<Socket::Sockets> use{*sockets};
    const Pump pump = [this] { sockets->RunFor(TimeSpan::FromMilliseconds(0.2)); };
};

TEST_F(TheProgram, LosesAndDoublesNoCoinWheneverItIsKilled) {
    // Twenty lives of 300 purchases at 18 gems cost 108,000 gems at most, so a purchase can't fail
    // for want of gems.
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
        // The coins began at 0, so they tell how many packs were booked: 750 coins mean 3 packs,
        // and then exactly 54 gems must be gone. A purchase that was saved by half breaks this.
        const int packs = player.Login.Inventory.at(Items::Coins) / coinsInAPack;
        ASSERT_EQ(player.Login.Inventory.at(Items::Gems), gems - packs * price);
        ASSERT_GE(packs, atLeast) << "all that were answered";
        ASSERT_LE(packs, atMost);

        atLeast = packs;
        atMost = packs + sentAtOnce;
        const auto countAnswers = [&] { atLeast += static_cast<int>(player.News<PurchaseItemResponse>().size()); };
        for (int i = 0; i < sentAtOnce; ++i) player.Line->SendFrame(Request(PurchaseItemRequest{pack}).Serialize());
        // Draws 0 to 149 further answers to wait for, less than half of what was sent, so that the
        // kill can fall among purchases that are still unanswered.
        const int moment = packs + static_cast<int>(random() % (sentAtOnce / 2));
        player.Line->Await([&] { return countAnswers(), atLeast >= moment; });
        server.Signal(SIGKILL);
        // No answer satisfies this wait, so it also takes in those that were sent just before the
        // kill. What they confirmed must be there in the next life.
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
    // Comes after ann has connected, since her game is what keeps the program alive. The 200
    // milliseconds below give it time to exit if it were going to.
    server.HangUp();
    sockets->RunFor(TimeSpan::FromMilliseconds(200));
    EXPECT_EQ(ann.Code(HeartbeatRequest()), 0);
}

}  // namespace

}  // namespace Vantrell::Game::Backend
