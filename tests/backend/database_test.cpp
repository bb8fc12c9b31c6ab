// A world's file that the disk has damaged.
#include <fstream>
#include <random>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include "backend/backend_test.h"
#include "foundation/json/document.h"
#include "foundation/whole_file.h"
#include "model/messages/friends.h"
#include "model/messages/leaderboards.h"
#include "model/messages/purchases.h"
#include "support/full_disk.h"
#include "support/temporary_folder.h"

namespace Vantrell::Game::Backend {

namespace {

// Has to match the page size of the world's file, or the damage would straddle two pages.
constexpr size_t pageSize = 4096;

// Overwrites whole pages with noise, counted from 0, so page 3 starts at byte 12288. The seed is
// the page's number, which makes a failure repeatable.
void DamagePages(const std::filesystem::path& world, size_t first, size_t count = 1) {
    std::mt19937 random(static_cast<uint32_t>(first));
    std::string noise(count * pageSize, '\0');
    std::ranges::generate(noise, [&] { return static_cast<char>(random()); });
    // Opened for reading and writing, which keeps the rest of the file; for writing alone it would
    // be emptied.
    std::fstream file(world, std::ios::in | std::ios::out | std::ios::binary);
    file.seekp(static_cast<std::streamoff>(first * pageSize)).write(noise.data(), std::ssize(noise));
}

// While it lives, the disk can't read this page of the file.
class BadSector {
public:
    // Puts TryToRead in place of the pread64 that SQLite calls. The state is static because a
    // plain function pointer has no object, so one BadSector can live at a time.
    BadSector(const std::filesystem::path& world, size_t page) {
        badPage = page;
        badFile = NumberOf(world);
        // The real function has to be fetched before it is replaced, since TryToRead passes the
        // other reads on to it.
        read = reinterpret_cast<Read>(vfs->xGetSystemCall(vfs, "pread64"));
        vfs->xSetSystemCall(vfs, "pread64", reinterpret_cast<sqlite3_syscall_ptr>(&TryToRead));
    }
    // A null pointer makes SQLite go back to its own default.
    ~BadSector() { vfs->xSetSystemCall(vfs, "pread64", nullptr); }

private:
    // Which it keeps under another name.
    static ino_t NumberOf(const std::filesystem::path& file) {
        struct stat about {};
        // The inode stays the same when the file is renamed. A missing file gives 0.
        return stat(file.c_str(), &about) == 0 ? about.st_ino : 0;
    }

    using Read = ssize_t (*)(int, void*, size_t, off64_t);

    static ssize_t TryToRead(int file, void* bytes, size_t size, off64_t at) {
        const size_t bad = badPage * pageSize, from = at;
        // The descriptor's link in /proc leads to the open file, so the inode is compared and not
        // the name. A read fails as soon as it touches the bad page: for page 3, 288 bytes from
        // 12000 end just before it and pass, while 289 fail.
        if (NumberOf(Format("/proc/self/fd/{0}", file)) != badFile || from >= bad + pageSize || from + size <= bad)
            return read(file, bytes, size, at);
        errno = EIO;
        return -1;
    }

    static inline sqlite3_vfs* const vfs = sqlite3_vfs_find(nullptr);
    static inline Read read = nullptr;
    static inline size_t badPage = 0;
    static inline ino_t badFile = 0;
};

// A hundred players and their clans, of which every third has changed since the copy.
class DamagedDatabase : public testing::Test {
protected:
    DamagedDatabase() {
        for (int number = 0; number < 130; ++number) {
            // 7919 shares no factor with 1000, so the 130 ids differ, and they are written out of
            // order: number 1 gives 1919 and number 2 gives 1838.
            const std::string id = Format("{0}", 1000 + number * 7919 % 1000);
            // Every twentieth row is longer than two pages, so it spills into further ones, and
            // damage there must be noticed too.
            const size_t length = number % 20 == 0 ? 9000 : 700;
            const std::string_view table = number < 100 ? "accounts" : "clans";
            const auto row = [&](const char* age) {
                return Format("{{\"{0}\": \"{1}\"}}", age, std::string(length, 'x'));
            };
            older.push_back({table, id, row("older")});
            newest.push_back({table, id, row(number % 3 == 0 ? "newer" : "older")});
        }
        // The order makes the two ages: the copy is taken while the older rows are in the world,
        // and the newest are written after it. The database closes at the end of this constructor,
        // so that the tests can open the folder.
        Database world(folder.Path);
        world.Write(older);
        Database::WriteCopy(world.CopyFile(), older, world.NumberNextCopy());
        world.Write(newest);
    }

    // Tells how many are as old as the copy.
    size_t OpenAndCountOldRows(const std::filesystem::path& damaged) {
        Database database(damaged);
        std::map<std::string_view, Database::Rows> found;
        for (const std::string_view table : {"accounts", "clans"}) found[table] = database.Load(table);
        size_t old = 0;
        for (size_t i = 0; i < newest.size(); ++i) {
            const SharedText row = found[newest[i].Table][newest[i].Id];
            // Compared with the newest first, so a row that never changed doesn't count as old.
            if (row && *row == *newest[i].Json) continue;
            // A row that is neither the newest nor the older text, or is missing, fails the test.
            // Being old is allowed here and left to the caller to judge.
            EXPECT_TRUE(row && *row == *older[i].Json) << newest[i].Table << " " << newest[i].Id << " is lost";
            ++old;
        }
        // Old rows must have been reported as rescued from the copy; the world may not go back in
        // time silently.
        EXPECT_GE(database.Rescued.value_or(Database::Rescue()).FromCopy, old);
        return old;
    }

    // Works on a copy of the whole folder, so each damage meets an undamaged world with its copy
    // beside it.
    size_t OpenDamaged(const std::function<void(const std::filesystem::path&)>& damage) {
        const TemporaryFolder copy;
        std::filesystem::copy(
            folder.Path, copy.Path,
            std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
        damage(copy.Path);
        return OpenAndCountOldRows(copy.Path);
    }

    const TemporaryFolder folder;
    std::vector<Database::Change> older, newest;
};

TEST_F(DamagedDatabase, HasEveryRowAgainWhateverIsDamaged) {
    const size_t pages = file_size(folder.Path / "world.sqlite") / pageSize;
    ASSERT_GT(pages, 40u);
    size_t oldest = 0;
    for (size_t page = 0; page < pages; ++page) {
        SCOPED_TRACE(Format("page {0} of {1}", page, pages));
        oldest += OpenDamaged([&](auto& world) { DamagePages(world / "world.sqlite", page); });
        // Two neighbouring pages as well; the last page has no neighbour.
        if (page + 1 < pages) OpenDamaged([&](auto& world) { DamagePages(world / "world.sqlite", page, 2); });
        // Stops at the first page that fails, since the following ones would mostly repeat the
        // message.
        if (HasFailure()) return;
    }
    // The average is rounded down, so 245 old rows over 41 pages still pass as 5.
    EXPECT_LE(oldest / pages, 5u);  // what most pages hold

    // Larger damage, where only the rows' survival counts and not how many are old. The last tenth
    // of 55 pages starts at page 49 and covers 6.
    const struct {
        const char* what;
        std::function<void(const std::filesystem::path&)> damage;
    } cases[] = {
        {"the last tenth",
         [&](auto& world) { DamagePages(world / "world.sqlite", pages * 9 / 10, pages - pages * 9 / 10); }},
        {"cut short", [&](auto& world) { resize_file(world / "world.sqlite", pages * 9 / 10 * pageSize); }},
        {"empty", [&](auto& world) { resize_file(world / "world.sqlite", 0); }},
        {"gone", [&](auto& world) { std::filesystem::remove(world / "world.sqlite"); }},
        {"all of it", [&](auto& world) { DamagePages(world / "world.sqlite", 0, pages); }},
    };
    for (const auto& [what, damage] : cases) {
        SCOPED_TRACE(what);
        OpenDamaged(damage);
    }
}

TEST_F(DamagedDatabase, HasWhatLiesBetweenTheDamagedPlacesOfBothFiles) {
    // A short row takes a little over 700 bytes, so five fit into 4096 and a sixth doesn't.
    constexpr size_t rowsInAPage = 5;
    for (const char* name : {"world.sqlite", "world.sqlite.copy"}) {
        const std::string content = ReadWholeFile(folder.Path / name).value();
        // None of these is one of the long rows. In the file the id stands right before its JSON,
        // so searching for both together finds the row itself, and the division gives its page.
        for (const int row : {10, 50, 90})
            DamagePages(folder.Path / name, content.find(newest[row].Id + "{") / pageSize);
    }
    const Database database(folder.Path);
    // The same rows are hit in both files, so they may be lost, with their neighbours on the three
    // pages but nothing beyond.
    EXPECT_LE(database.Rescued->Lost.size(), 3 * rowsInAPage);
}

TEST_F(DamagedDatabase, IsNoOlderThanItsCopyWithoutTheEndOfItsJournal) {
    // Puts the older rows into the file itself, so that the newest, written next, are still in the
    // journal when the files are taken.
    Database(folder.Path).Write(older);
    Database world(folder.Path);
    world.Write(newest);
    Database::WriteCopy(world.CopyFile(), newest, world.NumberNextCopy());
    const TemporaryFolder killed;
    // Copied while the world is open, as a killed process would leave them.
    for (const char* file : {"world.sqlite", "world.sqlite.copy"}) copy_file(folder.Path / file, killed.Path / file);
    ReplaceWholeFile(killed.Path / "world.sqlite-wal", "damaged");
    {
        // The first start has no room for the repair and must fail without spoiling what the
        // second one needs.
        const FullDisk full;
        EXPECT_THROW(Database{killed.Path}, std::runtime_error);
    }
    EXPECT_EQ(OpenAndCountOldRows(killed.Path), 0u) << "also after a start that couldn't mend it";
}

TEST_F(DamagedDatabase, IsTouchedByNobodyWhileAServerHasIt) {
    const Database world(folder.Path);
    const std::filesystem::path draft = folder.Path / "world.sqlite.copy.draft";
    // Stands for a copy that the running server is still writing. The refused second start may not
    // clear it away.
    ReplaceWholeFile(draft, "on its way");
    EXPECT_THROW(Database{folder.Path}, std::runtime_error);
    EXPECT_TRUE(exists(draft));
}

TEST_F(DamagedDatabase, HasEverythingInOneFileSoonAfterEachCopy) {
    Database world(folder.Path);
    world.Write(older);
    world.Write(newest);
    world.NumberNextCopy();
    world.TidyUp();
    const TemporaryFolder backup;
    // The journal is left behind on purpose: TidyUp must have moved its rows into the file.
    copy_file(folder.Path / "world.sqlite", backup.Path / "world.sqlite");
    EXPECT_EQ(OpenAndCountOldRows(backup.Path), 0u);
}

TEST_F(DamagedDatabase, KeepsACopyThatItCannotRead) {
    const std::filesystem::path copy = folder.Path / "world.sqlite.copy";
    std::filesystem::remove(copy);
    // A socket can't be opened as a file, not even by root, so this copy is unreadable to anyone.
    ASSERT_EQ(mknod(copy.c_str(), S_IFSOCK | S_IRUSR, 0), 0);  // for root, the rights of a file are no obstacle
    Database world(folder.Path);
    Database::WriteCopy(copy, newest, world.NumberNextCopy());
    // The unreadable thing is put aside under another name, and the new copy takes its place.
    EXPECT_TRUE(is_socket(folder.Path / "world.sqlite.copy.broken") && is_regular_file(copy));
}

TEST_F(DamagedDatabase, TakesNoMemoryForTheNumbersOfItsCopies) {
    Database world(folder.Path);
    const auto before = sqlite3_memory_used();
    for (int copies = 0; copies < 100; ++copies) world.NumberNextCopy();
    // For a hundred numbers this leaves under a hundred bytes each.
    EXPECT_LT(sqlite3_memory_used() - before, 10'000);
}

TEST_F(DamagedDatabase, IsTheBackupThatSomebodyHasPutBack) {
    using std::filesystem::copy_options;
    // Taken while the file holds the newest rows, so a world that later shows the older ones has
    // not used this backup.
    const std::string backup = ReadWholeFile(folder.Path / "world.sqlite").value();
    const TemporaryFolder killed, killedAgain;
    {
        Database world(folder.Path);
        world.Write(older);
        Database::WriteCopy(world.CopyFile(), older, world.NumberNextCopy());
        // Copied while the database is open, so the journal comes along.
        copy(folder.Path, killed.Path, copy_options::recursive);
    }
    ReplaceWholeFile(killed.Path / "world.sqlite", backup);  // beside the journal of the newer one
    {
        Database world(killed.Path);
        // A backup beside a foreign journal and a copy with other rows is no damage, and nothing
        // may be rescued into it.
        EXPECT_FALSE(world.Rescued);
        world.NumberNextCopy();
        // Killed again after the next number was given. The start that follows must still prefer
        // the backup to the copy.
        copy(killed.Path, killedAgain.Path, copy_options::recursive);
    }
    EXPECT_EQ(OpenAndCountOldRows(killedAgain.Path), 0u);
}

TEST_F(DamagedDatabase, LeavesNothingOfACopyThatCannotBeWritten) {
    const SharedText large = std::string(50'000'000, 'x');
    const size_t fitting = std::filesystem::space(folder.Path).available / large->size();
    // More than twice what is free: with 1 GB available 20 rows fit, and 41 are written.
    const std::vector<Database::Change> tooMuch(2 * fitting + 1, {"accounts", "1", large});
    const std::filesystem::path copy = folder.Path / "world.sqlite.copy", blocked = folder.Path / "blocked";
    EXPECT_THROW(Database::WriteCopy(copy, tooMuch, 9), std::runtime_error);
    // A folder with something in it can't be replaced by a file, so here the writing works and the
    // last step fails.
    create_directories(blocked / "by a folder");
    EXPECT_THROW(Database::WriteCopy(blocked, newest, 9), std::runtime_error);
    EXPECT_FALSE(exists(folder.Path / "world.sqlite.copy.draft") || exists(folder.Path / "blocked.draft"));
}

TEST_F(DamagedDatabase, HasEveryRowAgainWhereTheDiskCannotReadAPage) {
    for (const size_t page : {0, 1, 3, 50}) {
        SCOPED_TRACE(page);
        OpenDamaged([&](auto& world) {
            // Finds the file by its inode, so it is made while the file is in place, and the disk
            // reads again when this function ends.
            const BadSector sector(world / "world.sqlite", page);
            OpenAndCountOldRows(world);
            // OpenDamaged opens the folder once more after this, and then what is left has to give
            // all the rows without the file.
            std::filesystem::remove(world / "world.sqlite");
        });
    }
}

class DamagedWorld : public BackendTest {
protected:
    // The base class has started a server without this folder, so it is replaced by one that
    // stores its world here.
    DamagedWorld() {
        settings.DataFolder = folder.Path;
        Start(settings);
    }
    // The folder is a member of this class and would be deleted before the base class's server,
    // which still writes when it ends.
    ~DamagedWorld() override { server.reset(); }

    // Stops the server first, since a database that is in use can't be opened a second time. The
    // test has to call Start before it goes on.
    std::string ReadRow(std::string_view table, const std::string& id) {
        server.reset();
        return *Database(folder.Path).Load(table).at(id);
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
    // The first page stays whole, so the file still looks like a database until something behind
    // it is read.
    DamagePages(folder.Path / "world.sqlite", 1, pages - 1);
    // The purchase meets the damage and still has to succeed. The 300 coins after the restart show
    // that it was stored.
    EXPECT_EQ(ann.Code(PurchaseItemRequest{9001}), 0);
    Start(settings);
    EXPECT_EQ(WirePlayer(server->Server.GetPorts(), Turn(), ann).Login.Inventory.at(Items::Coins), 300);
    EXPECT_THAT(log.Lines(), Contains(testing::HasSubstr("are in a new file")));
}

TEST_F(DamagedWorld, TellsThePlayersOfARowThatIsLostWithoutACopy) {
    WirePlayer ann = Register("Ann");
    const std::string row = ReadRow("accounts", ann.PlayerId);
    std::filesystem::remove(folder.Path / "world.sqlite.copy");
    const std::string file = ReadWholeFile(folder.Path / "world.sqlite").value();
    DamagePages(folder.Path / "world.sqlite", file.find(row.substr(0, 100)) / pageSize);
    // The second start has to know of the loss as well, not just the one that discovers it.
    for (const int start : {1, 2}) {
        Start(settings);
        EXPECT_EQ(WirePlayer(server->Server.GetPorts(), Turn(), ann).LogIn().ErrorCode, ErrorCodes::AccountDamaged)
            << start;
    }
    EXPECT_THAT(log.Lines(), Contains(testing::HasSubstr("rows are lost")));
}

TEST_F(DamagedWorld, TakesARowWhoseTextMakesNoSenseFromTheCopy) {
    WirePlayer ann = Register("Ann");
    // The database reads this row without trouble; it is the JSON in it that breaks off.
    WriteRow("accounts", ann.PlayerId, "{\"Name\": ");
    for (const int start : {1, 2}) {
        Start(settings);
        EXPECT_EQ(WirePlayer(server->Server.GetPorts(), Turn(), ann).Login.Username, "Ann") << start;
        // The first start mends the row in the file, so the second has nothing left to rescue.
        EXPECT_EQ(server->World().Rescued().has_value(), start == 1);
    }
}

TEST_F(DamagedWorld, IsCopiedOnceAQuarterOfAnHourWhileItChanges) {
    const std::filesystem::path copy = folder.Path / "world.sqlite.copy";
    const auto isCopied = [&](int patience) {
        server->Update();
        // The copy isn't there as soon as Update returns, so this waits about a millisecond a try,
        // up to 20 seconds where a copy is expected.
        for (int tries = 0; tries < patience && !exists(copy); ++tries) usleep(1000);
        // Tells whether there was a copy and clears it away for the next question.
        return std::filesystem::remove(copy);
    };
    WirePlayer ann = Register("Ann");
    EXPECT_TRUE(isCopied(20'000)) << "after a start";
    Give(ann, {{Items::Gems, 1}});
    EXPECT_FALSE(isCopied(200));
    clock.Advance(TimeSpan::FromMinutes(15));
    EXPECT_TRUE(isCopied(20'000));
    clock.Advance(TimeSpan::FromMinutes(15));
    EXPECT_FALSE(isCopied(200)) << "nothing has happened";
}

TEST_F(DamagedWorld, EndsWithACopyOfTheNewestAlsoWhileOneIsBeingWritten) {
    WirePlayer ann = Register("Ann");
    // About six megabytes, so that the copy started below is likely still being written when the
    // server ends.
    for (int number = 0; number < 600; ++number) {
        server->World().Transact([&] {
            server->World().Replays.EditOrAdd(Format("{0}", number)) = {{'"' + std::string(10'000, 'x') + '"'}};
        });
    }
    clock.Advance(TimeSpan::FromMinutes(15));
    server->Update();
    // Given after that copy was started, so the gems are missing from it and a second one is
    // needed at the end.
    Give(ann, {{Items::Gems, 7}});
    server.reset();
    // The copy takes the place of the file, so the next start shows what was in the copy.
    rename(folder.Path / "world.sqlite.copy", folder.Path / "world.sqlite");
    Start(settings);
    EXPECT_EQ(AccountOf(ann).Inventory.at(Items::Gems), 7);
    EXPECT_THAT(log.Lines(), Not(Contains(testing::HasSubstr("couldn't be written"))));
}

TEST_F(DamagedWorld, WhatANewerProgramHasAddedCostsOnlyItself) {
    WirePlayer ann = Register("Ann");
    std::string row = ReadRow("accounts", ann.PlayerId);
    const std::string settingsKey = "\"SyncedSettings\":{";
    ASSERT_NE(row.find(settingsKey), row.npos) << row;
    // Settings that are empty, {}, become {"Moods":7}, a field that this program doesn't know.
    row.insert(row.find(settingsKey) + settingsKey.size(), "\"Moods\":7");
    WriteRow("accounts", ann.PlayerId, row);
    Start(settings);
    EXPECT_EQ(WirePlayer(server->Server.GetPorts(), Turn(), ann).Login.Username, "Ann");
}

// Its own new fields cost nothing; this one has changed what a field means.
TEST_F(DamagedWorld, KeepsClansDuosAndFriendsWhileAnOlderProgramCannotReadTheAccounts) {
    WirePlayer ann = Register("Ann"), ben = Register("Ben");
    ann.Code(FriendRequest{ben.PlayerId});
    ben.Code(FriendRequest{ann.PlayerId});
    server.reset();
    const auto load = [&](std::string_view table) {
        std::map<std::string, std::string> rows;
        for (const auto& [id, json] : Database(folder.Path).Load(table)) rows[id] = *json;
        return rows;
    };
    const auto accounts = load("accounts"), clans = load("clans"), duos = load("teams");
    const std::string level = "\"Level\":";
    std::vector<Database::Change> newer;
    for (const auto& [id, json] : accounts) {
        if (id == ben.PlayerId) continue;
        const size_t at = json.find(level) + level.size();
        // Turns "Level":1, into "Level":{"Of":1}, so the field is still there but no longer a
        // number. Ben's row was left out and stays readable.
        newer.push_back({"accounts", id,
                         json.substr(0, at) + "{\"Of\":" + json.substr(at, 1) + "}" + json.substr(json.find(',', at))});
    }
    Database(folder.Path).Write(newer);

    Start(settings);
    EXPECT_EQ(WirePlayer(server->Server.GetPorts(), Turn(), ann).LogIn().ErrorCode, ErrorCodes::AccountDamaged);
    // An account that can't be read keeps its place, so its resident isn't created anew.
    EXPECT_THAT(server->World().Players.All(), SizeIs(accounts.size())) << "no resident comes twice";
    WirePlayer again(server->Server.GetPorts(), Turn(), ben);
    ASSERT_THAT(again.Login.Friends, SizeIs(1));
    // Her name is still known to Ben, although her own account can't be loaded.
    EXPECT_EQ(again.Login.Friends.front().Username, "Ann");
    // Gives the server weeks of updates in which it could overwrite the rows that it didn't
    // understand.
    SkipDays(40);
    server.reset();
    EXPECT_EQ(load("clans"), clans);
    for (const Database::Change& row : newer) EXPECT_EQ(load("accounts").at(row.Id), *row.Json);
    EXPECT_THAT(load("teams"), SizeIs(duos.size()));
}

TEST_F(DamagedWorld, LetsEverybodyElsePlayWhicheverFieldsANewerProgramHasChanged) {
    WirePlayer ann = Register("Ann"), ben = Register("Ben");
    ann.Code(FriendRequest{ben.PlayerId});
    ben.Code(FriendRequest{ann.PlayerId});
    server.reset();
    // The original rows. All cases of a table are made from them, so a case replaces the changes
    // of the one before.
    std::map<std::string_view, Database::Rows> tables;
    for (const std::string_view table : {"accounts", "clans", "teams", "world"}) {
        tables[table] = Database(folder.Path).Load(table);
    }
    const DateTime start = clock.UtcNow();
    std::vector<Database::Change> changed;
    for (const auto& [table, rows] : tables) {
        std::set<std::string> fields;
        for (const auto& [id, json] : rows) {
            const Json::Node row = Json::ParseDocument(*json, id);
            for (const auto& [field, value] : row.items()) fields.insert(field);
        }
        while (!fields.empty()) {
            std::vector<std::string> some;  // at once, since each case starts a server
            while (!fields.empty() && some.size() < 5) some.push_back(fields.extract(fields.begin()).value());
            SCOPED_TRACE(Format("{0}: {1} to {2}", table, some.front(), some.back()));
            for (const auto& [id, json] : rows) {
                Json::Node row = Json::ParseDocument(*json, id);
                for (const std::string& field : some) {
                    // Gives the field another type in any case: an object becomes a number, and
                    // all else becomes an object. A row that lacked the field gets it as well.
                    row[field] = row[field].is_object() ? Json::Node(7) : Json::Node{{"New", 7}};
                }
                changed.push_back({table, id, id == ben.PlayerId ? json : SharedText(row.dump())});
            }
            Database(folder.Path).Write(changed);
            changed.clear();
            // The case before has moved the clock on by a week.
            clock.Set(start);
            Start(settings);
            WirePlayer again(server->Server.GetPorts(), Turn(), ben);
            EXPECT_EQ(again.Login.Username, "Ben");
            // Lets a weekly cycle end, which goes over all accounts and not just Ben's.
            SkipDays(7);
            EXPECT_EQ(again.Code(GetGlobalDuosLeaderboard()), 0);
            EXPECT_EQ(again.Code(Request(Normal::GetGlobalLeaderboard, LeaderboardRequest{})), 0);
            server.reset();
        }
        // Only queued here; the first write for the next table puts these rows back together with
        // its own changes.
        for (const auto& [id, json] : rows) changed.push_back({table, id, json});
    }
}

TEST_F(DamagedWorld, RefusesATransactionThatWouldTakeAnotherOnesChangesWithIt) {
    const std::string ann = Register("Ann").PlayerId;
    World& world = server->World();
    EXPECT_THROW(world.Transact([&] {
        world.Players.Edit(ann).Name = "Zoe";
        log.Allow({"being changed"});
        // Refused without running its function, because the outer transaction has already changed
        // something, and one failing would undo the other's work. The refusal logs a line, which
        // is allowed just before.
        EXPECT_FALSE(world.TryTransact([] { FAIL(); }));
        EXPECT_EQ(world.Players.At(ann).Name, "Zoe");
        throw std::runtime_error("refused");
    }),
                 std::runtime_error);
    // The exception has undone the outer change.
    EXPECT_EQ(world.Players.At(ann).Name, "Ann");
    // While the outer one has changed nothing yet, the inner one may run, and its change stays.
    world.Transact([&] { EXPECT_TRUE(world.TryTransact([&] { world.Players.Edit(ann).Name = "Eve"; })); });
    EXPECT_EQ(world.Players.At(ann).Name, "Eve");
}

TEST_F(DamagedWorld, TakesBackWhatAnEarlierProgramHasPutAside) {
    WirePlayer ann = Register("Ann");
    const std::string row = ReadRow("accounts", ann.PlayerId);
    // Imitates the earlier layout: the account's own row has no text, and its JSON lies in another
    // table under the name of the first table and the id.
    Database(folder.Path)
        .Write(std::vector<Database::Change>{{"accounts", ann.PlayerId, {}},
                                             {"unreadable", "accounts " + ann.PlayerId, row}});
    Start(settings);
    EXPECT_EQ(WirePlayer(server->Server.GetPorts(), Turn(), ann).Login.Username, "Ann");
}

}  // namespace

}  // namespace Vantrell::Game::Backend
