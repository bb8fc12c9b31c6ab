// Tables of ids and JSON in SQLite. One server has the file for itself. Every failure throws std::runtime_error. What
// is written outlasts the death of the process at any moment. A power cut may take the last transactions with it, but
// never half of one. A file that is found damaged is kept beside a new one, which gets all that can still be read.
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

struct sqlite3;
struct sqlite3_stmt;

namespace Vantrell::Game::Backend {

class Database {
public:
    // In the order in which every file has them; a new one goes to the end.
    static constexpr std::array<std::string_view, 6> Tables{"unreadable", "accounts", "clans",
                                                            "teams",      "world",    "replays"};

    struct Damage : std::runtime_error {
        using runtime_error::runtime_error;
    };

    struct Change {
        std::string_view Table;
        std::string Id;
        std::optional<std::string> Json;  // nothing erases the row
    };

    explicit Database(const std::filesystem::path& folder);  // without one, in memory

    std::map<std::string, std::string> Load(std::string_view table);
    void Write(std::span<const Change> changes);  // all or none

    // Writes these rows into a new file, and puts the damaged one aside. Gives its new name.
    std::filesystem::path Renew(std::span<const Change> rows);

    // Moves the journal into the file once it has grown. That waits for the disk, so the owner picks the moment;
    // otherwise a write does it, when the journal has become huge.
    void TidyUp();

    // What this start has got out of a damaged file.
    struct Rescue {
        std::filesystem::path Aside;  // where that file is now
        size_t Saved = 0;             // rows
        std::vector<Change> Lost;     // without their JSON
    };
    std::optional<Rescue> Rescued;

private:
    using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

    struct Draft {
        std::string File;
    };
    explicit Database(const Draft& draft);  // an empty one

    void Open();
    void CheckForDamage();
    void RescueRows();
    std::filesystem::path TakeRenewedFile() const;

    sqlite3_stmt* Prepare(const std::string& sql);
    void Run(const std::string& sql, std::initializer_list<std::string_view> values = {});
    [[noreturn]] void Fail() const;

    std::string _file = ":memory:";
    int _untidyWrites = 0;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> _connection;
    std::map<std::string, Statement> _statements;  // by their text
};

}  // namespace Vantrell::Game::Backend
