#include "standin/backend/state/database.h"

#include <algorithm>
#include <fstream>
#include <sqlite3.h>

#include "foundation/format.h"
#include "foundation/whole_file.h"
#include "standin/backend/state/salvage.h"

namespace Vantrell::Game::Backend {

namespace {

namespace fs = std::filesystem;

// Only this user can read it, and SQLite gives its journal the same rights.
void CreatePrivateFile(const fs::path& file) {
    if (!fs::exists(file)) std::ofstream{file};
    fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write);
}

std::string DraftOf(const std::string& file) { return file + ".draft"; }
std::string RenewedOf(const std::string& file) { return file + ".renewed"; }

}  // namespace

Database::Database(const fs::path& folder) : _connection(nullptr, sqlite3_close) {
    if (!folder.empty()) {
        fs::create_directories(folder);
        _file = folder / "world.sqlite";
        TakeRenewedFile();
        CreatePrivateFile(_file);
    }
    try {
        Open();
        CheckForDamage();
    } catch (const Damage&) {
        RescueRows();
    }
}

Database::Database(const Draft& draft) : _file(draft.File), _connection(nullptr, sqlite3_close) {
    for (const char* end : {"", "-wal", "-shm"}) fs::remove(_file + end);
    CreatePrivateFile(_file);
    Open();
}

void Database::Open() {
    sqlite3* connection = nullptr;
    const int result = sqlite3_open(_file.c_str(), &connection);
    _connection.reset(connection);
    if (result != SQLITE_OK) Fail();
    // What is deleted is overwritten, so a row that is found in a damaged file is the newest of its id.
    for (const char* sql : {"PRAGMA locking_mode = EXCLUSIVE", "PRAGMA journal_mode = WAL",
                            "PRAGMA synchronous = NORMAL", "PRAGMA wal_autocheckpoint = 65536",
                            "PRAGMA journal_size_limit = 8000000", "PRAGMA secure_delete = ON", "BEGIN EXCLUSIVE"}) {
        Run(sql);
    }
    for (const std::string_view table : Tables) {
        Run(Format("CREATE TABLE IF NOT EXISTS {0} (id TEXT PRIMARY KEY NOT NULL, json TEXT NOT NULL)", table));
    }
    Run("COMMIT");
}

void Database::CheckForDamage() {
    sqlite3_stmt* check = Prepare("PRAGMA integrity_check(1)");
    const bool isSound = sqlite3_step(check) == SQLITE_ROW &&
                         reinterpret_cast<const char*>(sqlite3_column_text(check, 0)) == std::string_view("ok");
    sqlite3_reset(check);
    if (!isSound) throw Damage(_file);
}

void Database::RescueRows() {
    _statements.clear();
    _connection.reset();
    const std::string sound = DraftOf(_file);
    Database{Draft{sound}};
    const std::vector<Change> rows = Salvage(_file, sound);
    Rescued = {Renew(rows)};
    std::ranges::copy_if(rows, std::back_inserter(Rescued->Lost), [](const Change& row) { return !row.Json; });
    Rescued->Saved = rows.size() - Rescued->Lost.size();
}

fs::path Database::Renew(std::span<const Change> rows) {
    Database{Draft{DraftOf(_file)}}.Write(rows);
    if (fs::exists(DraftOf(_file) + "-wal")) throw std::runtime_error("There is no room to mend " + _file);
    _statements.clear();
    _connection.reset();
    // From here on the new file is the world, even if the process ends before it has got its name.
    fs::rename(DraftOf(_file), RenewedOf(_file));
    const fs::path aside = TakeRenewedFile();
    Open();
    return aside;
}

fs::path Database::TakeRenewedFile() const {
    if (!fs::exists(RenewedOf(_file))) return {};
    const fs::path aside = fs::exists(_file) ? PutAside(_file) : fs::path();
    if (aside.empty() && fs::exists(_file)) throw std::runtime_error(_file + " is damaged, and can't be put aside");
    for (const char* journal : {"-wal", "-shm"}) {
        std::error_code ignored;  // there may be none
        if (!aside.empty()) fs::rename(_file + journal, aside.string() + journal, ignored);
        fs::remove(_file + journal, ignored);
    }
    fs::rename(RenewedOf(_file), _file);
    return aside;
}

std::map<std::string, std::string> Database::Load(std::string_view table) {
    sqlite3_stmt* select = Prepare(Format("SELECT id, json FROM {0}", table));
    const auto text = [&](int column) { return reinterpret_cast<const char*>(sqlite3_column_text(select, column)); };
    std::map<std::string, std::string> rows;
    while (sqlite3_step(select) == SQLITE_ROW) rows.emplace(text(0), text(1));
    if (sqlite3_reset(select) != SQLITE_OK) Fail();
    return rows;
}

void Database::Write(std::span<const Change> changes) try {
    Run("BEGIN");
    for (const Change& change : changes) {
        if (change.Json) {
            Run(Format("INSERT INTO {0} VALUES (?1, ?2) ON CONFLICT (id) DO UPDATE SET json = ?2", change.Table),
                {change.Id, *change.Json});
        } else {
            Run(Format("DELETE FROM {0} WHERE id = ?1", change.Table), {change.Id});
        }
    }
    Run("COMMIT");
    ++_untidyWrites;
} catch (const std::runtime_error&) {
    sqlite3_exec(_connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);  // fails where SQLite has done so itself
    throw;
}

void Database::TidyUp() {
    constexpr int writesWorthIt = 500;
    if (_untidyWrites < writesWorthIt) return;
    _untidyWrites = 0;
    sqlite3_wal_checkpoint(_connection.get(), nullptr);  // if it fails, the journal still has everything
}

sqlite3_stmt* Database::Prepare(const std::string& sql) {
    if (const auto known = _statements.find(sql); known != _statements.end()) return known->second.get();
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(_connection.get(), sql.c_str(), -1, &statement, nullptr) != SQLITE_OK) Fail();
    _statements.emplace(sql, Statement(statement, sqlite3_finalize));
    return statement;
}

void Database::Run(const std::string& sql, std::initializer_list<std::string_view> values) {
    sqlite3_stmt* statement = Prepare(sql);
    int place = 0;
    for (const std::string_view value : values) {
        sqlite3_bind_text(statement, ++place, value.data(), static_cast<int>(value.size()), SQLITE_STATIC);
    }
    while (sqlite3_step(statement) == SQLITE_ROW) {
    }
    if (sqlite3_reset(statement) != SQLITE_OK) Fail();
}

void Database::Fail() const {
    const std::string reason = Format("{0}: {1}", _file, sqlite3_errmsg(_connection.get()));
    const int code = sqlite3_errcode(_connection.get());
    if (code == SQLITE_CORRUPT || code == SQLITE_NOTADB) throw Damage(reason);
    throw std::runtime_error(reason);
}

}  // namespace Vantrell::Game::Backend
