// Tables of ids and JSON in SQLite. One server has the folder for itself. Every failure throws std::runtime_error. What
// is written outlasts the death of the process at any moment. A power cut may take the last transactions with it, but
// never half of one. A start that doesn't get to its end takes nothing from the next one.
// Beside the file lies a copy, which its owner renews now and then. From a file that is found damaged, all that can
// still be read is the newest, and the rest comes from the copy; the damaged file is put aside.
#pragma once

#include <array>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <vector>

#include "foundation/time/clock.h"

struct sqlite3;
struct sqlite3_stmt;

namespace Vantrell::Game::Backend {

// Shared, so that a copy can be written while its owner goes on changing rows.
struct SharedText : std::shared_ptr<const std::string> {
    SharedText() = default;
    SharedText(std::string text) : shared_ptr(std::make_shared<const std::string>(std::move(text))) {}
};

class Database {
public:
    // In the order in which every file has them; a new one goes to the end. The first has been out of use for long: it
    // held the rows that a program couldn't read, by table and id.
    static constexpr std::array<std::string_view, 6> Tables{"unreadable", "accounts", "clans",
                                                            "teams",      "world",    "replays"};

    struct Damage : std::runtime_error {
        using runtime_error::runtime_error;
    };

    struct Change {
        std::string_view Table;
        std::string Id;
        SharedText Json;  // nothing erases the row
    };
    using Rows = std::map<std::string, SharedText>;  // JSON by id

    explicit Database(const std::filesystem::path& folder);  // without one, in memory
    ~Database();

    Rows Load(std::string_view table);
    void Write(std::span<const Change> changes);  // all or none

    // Writes these rows into a new file, and puts the damaged one aside. Gives its new name.
    std::filesystem::path Renew(std::span<const Change> rows);

    // Moves the journal into the file once it has grown, or a copy was made. That waits for the disk, so the owner
    // picks the moment; otherwise a write does it, when the journal has become huge.
    void TidyUp();

    std::filesystem::path CopyFile() const;  // nothing in memory
    // To be called before the rows of a copy are listed. A file that has lost the end of its journal is known by an
    // older number.
    int NumberNextCopy();
    // Any thread may do so, but only one at a time. Where there isn't room enough, it isn't begun.
    static void WriteCopy(const std::filesystem::path& file, std::span<const Change> rows, int number);

    // What this start has found damaged.
    struct Rescue {
        std::filesystem::path Aside;      // where the damaged file is now; nothing where only single rows were damaged
        size_t Newest = 0, FromCopy = 0;  // rows
        std::vector<Change> Lost;         // those that are in neither, as far as anything still names them
        bool HasCopy = false;
        TimeSpan AgeOfCopy;

        bool IsAllLost() const { return Newest + FromCopy == 0; }
    };
    std::optional<Rescue> Rescued;

    // Of a row whose text makes no sense. Nothing if the copy hasn't got it, either.
    SharedText TakeFromCopy(std::string_view table, const std::string& id);

private:
    using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

    struct NewFile {
        std::string Name;
    };
    explicit Database(const NewFile& file);

    void Open();
    void CheckForDamage();
    void PrepareTables(std::string_view journal = "WAL");
    void RescueRows();
    std::filesystem::path TakeRenewedFile() const;
    // Puts a whole file of these rows in the place of the one with that name.
    static void WriteFile(const std::filesystem::path& file, std::span<const Change> rows, int numberOfCopy);

    sqlite3_stmt* Prepare(const std::string& sql);
    void Run(const std::string& sql, std::initializer_list<std::string_view> values = {});
    void NoteCopy(int number);
    [[noreturn]] void Fail() const;

    class Lock;
    const std::unique_ptr<Lock> _lock;  // first to come and last to go
    std::string _file = ":memory:";
    int _untidyWrites = 0;
    int _lastCopy = 0;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> _connection;
    std::map<std::string, Statement> _statements;  // by their text
};

}  // namespace Vantrell::Game::Backend
