// A world's file that the disk has damaged.
#include <fstream>
#include <random>

#include "backend/backend_test.h"
#include "foundation/whole_file.h"
#include "model/messages/friends.h"
#include "model/messages/purchases.h"
#include "support/temporary_folder.h"

namespace Vantrell::Game::Backend {

namespace {

constexpr size_t pageSize = 4096;

void DamagePage(const std::filesystem::path& folder, size_t page) {
    std::mt19937 random(static_cast<uint32_t>(page));
    std::string noise(pageSize, '\0');
    std::ranges::generate(noise, [&] { return static_cast<char>(random()); });
    std::fstream file(folder / "world.sqlite", std::ios::in | std::ios::out | std::ios::binary);
    file.seekp(static_cast<std::streamoff>(page * pageSize)).write(noise.data(), std::ssize(noise));
}

TEST(DamagedDatabase, LosesOnlyTheRowsOfThatPageWhicheverItIs) {
    constexpr int mostRowsOnAPage = pageSize / 100;
    const TemporaryFolder folder, copy;
    std::vector<Database::Change> rows;
    for (int number = 0; number < 120; ++number) {
        const std::string id = Format("{0}", 1000 + number * 7919 % 1000);
        rows.push_back(
            {number % 2 == 0 ? "accounts" : "clans", id, std::string(number % 30 == 0 ? 20'000 : 100, 'x') + id});
    }
    Database(folder.Path).Write(rows);
    const size_t pages = file_size(folder.Path / "world.sqlite") / pageSize;
    ASSERT_GT(pages, 30u);
    for (size_t page = 0; page < pages; ++page) {
        copy_file(folder.Path / "world.sqlite", copy.Path / "world.sqlite",
                  std::filesystem::copy_options::overwrite_existing);
        DamagePage(copy.Path, page);
        Database database(copy.Path);
        std::map<std::string_view, std::map<std::string, std::string>> found;
        for (const std::string_view table : Database::Tables) found[table] = database.Load(table);
        const auto lost =
            std::ranges::count_if(rows, [&](const auto& row) { return found[row.Table][row.Id] != row.Json; });
        ASSERT_LE(lost, mostRowsOnAPage) << "page " << page;
    }
}

class DamagedWorld : public BackendTest {
protected:
    DamagedWorld() {
        settings.DataFolder = folder.Path;
        Start(settings);
    }
    ~DamagedWorld() override { server.reset(); }

    std::string ReadRow(std::string_view table, const std::string& id) {
        server.reset();
        return Database(folder.Path).Load(table).at(id);
    }
    void WriteRow(std::string_view table, const std::string& id, const std::string& json) {
        server.reset();
        Database(folder.Path).Write(std::vector<Database::Change>{{table, id, json}});
    }

    TemporaryFolder folder;
    Settings settings = TestServer::ForTesters();
};

TEST_F(DamagedWorld, IsWholeAgainAfterTheNextWriteWhileTheServerRuns) {
    WirePlayer ann = Register("Ann");
    Give(ann, {{Items::Gems, 18}});
    // More than SQLite keeps in memory, and all of it moved from the journal into the file.
    for (int number = 0; number < 600; ++number) {
        server->World().Transact([&] {
            server->World().Replays.EditOrAdd(Format("{0}", number)) = {{'"' + std::string(10'000, 'x') + '"'}};
        });
    }
    server->World().TidyUp();
    const size_t pages = file_size(folder.Path / "world.sqlite") / pageSize;
    for (size_t page = 1; page < pages; ++page) DamagePage(folder.Path, page);
    EXPECT_EQ(ann.Code(PurchaseItemRequest{9001}), 0);
    Start(settings);
    EXPECT_EQ(WirePlayer(server->Server.GetPorts(), Turn(), ann).Login.Inventory.at(Items::Coins), 300);
    EXPECT_THAT(log.Lines(), Contains(testing::HasSubstr("are in a new file")));
}

TEST_F(DamagedWorld, TellsThePlayersOfARowThatIsLost) {
    WirePlayer ann = Register("Ann");
    const std::string row = ReadRow("accounts", ann.PlayerId);
    const std::string file = ReadWholeFile(folder.Path / "world.sqlite").value();
    DamagePage(folder.Path, file.find(row.substr(0, 100)) / pageSize);
    Start(settings);
    EXPECT_EQ(WirePlayer(server->Server.GetPorts(), Turn(), ann).LogIn().ErrorCode, ErrorCodes::AccountDamaged);
    EXPECT_THAT(log.Lines(), Contains(testing::HasSubstr("The world was damaged")));
}

TEST_F(DamagedWorld, WhatANewerProgramHasAddedCostsOnlyItself) {
    WirePlayer ann = Register("Ann");
    std::string row = ReadRow("accounts", ann.PlayerId);
    const std::string settingsKey = "\"SyncedSettings\":{";
    ASSERT_NE(row.find(settingsKey), row.npos) << row;
    row.insert(row.find(settingsKey) + settingsKey.size(), "\"Moods\":7");
    WriteRow("accounts", ann.PlayerId, row);
    Start(settings);
    EXPECT_EQ(WirePlayer(server->Server.GetPorts(), Turn(), ann).Login.Username, "Ann");
}

TEST_F(DamagedWorld, AnAccountThatCanBeReadAgainComesBackToItsFriendsAndItsClan) {
    WirePlayer ann = Register("Ann"), ben = Register("Ben");
    ann.Code(FriendRequest{ben.PlayerId});
    ben.Code(FriendRequest{ann.PlayerId});
    const std::string clan = server->World().Clans.All().begin()->first;
    const std::string resident = server->World().Clans.At(clan).LeaderId();
    const std::string row = ReadRow("accounts", ann.PlayerId), residentsRow = ReadRow("accounts", resident);
    WriteRow("accounts", ann.PlayerId, "[1]");
    WriteRow("accounts", resident, "[2]");
    Start(settings);
    EXPECT_THAT(WirePlayer(server->Server.GetPorts(), Turn(), ben).Login.Friends, IsEmpty());
    EXPECT_FALSE(server->World().Clans.At(clan).Members.contains(resident));

    WriteRow("unreadable", "accounts " + ann.PlayerId, row);
    WriteRow("unreadable", "accounts " + resident, residentsRow);
    Start(settings);
    EXPECT_EQ(WirePlayer(server->Server.GetPorts(), Turn(), ann).Login.Username, "Ann");
    EXPECT_THAT(WirePlayer(server->Server.GetPorts(), Turn(), ben).Login.Friends, SizeIs(1));
    EXPECT_TRUE(server->World().Clans.At(clan).Members.contains(resident));
}

}  // namespace

}  // namespace Vantrell::Game::Backend
