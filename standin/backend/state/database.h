// Tables of ids and JSON in SQLite. One server has the file for itself. Every failure throws std::runtime_error, and
// one that no second try would mend throws Damage. What is written outlasts the death of the process at any moment. A
// power cut may take the last transactions with it, but never half of one.
#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>

struct sqlite3;
struct sqlite3_stmt;

namespace Vantrell::Game::Backend {

class Database {
public:
    struct Damage : std::runtime_error {
        using runtime_error::runtime_error;
    };
    // Of that folder. The next database there begins empty. Gives the file's new name.
    static std::filesystem::path PutAside(const std::filesystem::path& folder);

    struct Change {
        std::string_view Table;  // a name of ours, never one from outside
        std::string Id;
        std::optional<std::string> Json;  // nothing erases the row
    };

    explicit Database(const std::filesystem::path& folder);  // without one, in memory

    std::map<std::string, std::string> Load(std::string_view table);  // makes it if need be
    void Write(std::span<const Change> changes);                      // all or none

    // Moves the journal into the file once it has grown. That waits for the disk, so the owner picks the moment;
    // otherwise a write does it, when the journal has become huge.
    void TidyUp();

private:
    using Statement = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;

    sqlite3_stmt* Prepare(const std::string& sql);
    void Run(const std::string& sql, std::initializer_list<std::string_view> values = {});
    [[noreturn]] void Fail() const;

    std::string _file;
    int _untidyWrites = 0;
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> _connection;
    std::map<std::string, Statement> _statements;  // by their text
};

}  // namespace Vantrell::Game::Backend
