#include "standin/backend/state/database.h"

#include <algorithm>
#include <chrono>
#include <fcntl.h>
#include <fstream>
#include <functional>
#include <set>
#include <sqlite3.h>
#include <sys/file.h>
#include <system_error>
#include <unistd.h>

#include "foundation/format.h"
#include "foundation/log.h"
#include "foundation/whole_file.h"

namespace Vantrell::Game::Backend {

namespace {

namespace fs = std::filesystem;

constexpr int writesWorthTidying = 500;

// Only the folder's owner can read it, and SQLite gives its journal the same rights.
void CreatePrivateFile(const fs::path& file) {
    if (!fs::exists(file)) std::ofstream{file};
    GiveToOwnerOfFolder(file);
    fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write);
}

// SQLite notes in a file whether a journal beside it belongs to it. Once ~Database has closed it, none does.
bool IsWholeByItself(const std::string& file) {
    constexpr int placeOfNote = 18, without = 1;
    std::ifstream content(file, std::ios::binary);
    return content.seekg(placeOfNote).get() == without;
}

std::string RenewedOf(const std::string& file) { return file + ".renewed"; }
std::string DraftOf(const fs::path& file) { return file.string() + ".draft"; }

void RemoveDraftOf(const fs::path& file) {
    std::error_code ignored;  // there is none, as a rule
    for (const char* end : {"", "-wal", "-shm"}) fs::remove(DraftOf(file) + end, ignored);
}

// Only the last connection that ends as it should moves the journal into the file. Until then it may be all that is
// left of the newest rows, and its absence would tell the next start that somebody has put an older file back.
void KeepJournalOf(sqlite3* connection) { sqlite3_db_config(connection, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr); }

// Of a file of these rows, at the most: SQLite leaves less than a page empty for each.
uintmax_t EstimateSize(std::span<const Database::Change> rows) {
    constexpr uintmax_t page = 4096;
    uintmax_t size = 0;
    for (const Database::Change& row : rows) size += page + (row.Json ? row.Json->size() : 0);
    return size;
}

// What is left of a file, however damaged it is.
class Remains {
public:
    explicit Remains(const fs::path& file) : _connection(nullptr, sqlite3_close) {
        sqlite3* connection = nullptr;
        sqlite3_open_v2(file.c_str(), &connection, SQLITE_OPEN_READWRITE, nullptr);
        _connection.reset(connection);
        KeepJournalOf(connection);
        Select("PRAGMA locking_mode = EXCLUSIVE", {}, [](auto...) {});
        Select("PRAGMA cell_size_check = ON", {}, [](auto...) {});
    }

    // Damage hides what lies behind it, so each table is read from both ends. What lies between two damaged places is
    // found by its id.
    Database::Rows Read(std::string_view table, const std::set<std::string>& ids) const {
        Database::Rows rows;
        const auto keep = [&](std::string id, std::string json) { rows.emplace(std::move(id), std::move(json)); };
        for (const char* order : {"ASC", "DESC"}) {
            if (Select(Format("SELECT id, json FROM {0} NOT INDEXED WHERE json_valid(json) ORDER BY rowid {1}", table,
                              order),
                       {}, keep))
                return rows;
        }
        for (const std::string& id : ids) {
            if (rows.contains(id)) continue;
            if (SharedText row = Find(table, id)) rows.emplace(id, std::move(row));
        }
        return rows;
    }

    SharedText Find(std::string_view table, const std::string& id) const {
        SharedText row;
        Select(Format("SELECT id, json FROM {0} WHERE id = ?1 AND json_valid(json)", table), id,
               [&](const std::string&, std::string json) { row = std::move(json); });
        return row;
    }

    int NumberOfCopy() const {
        int number = 0;
        Select("SELECT user_version, '' FROM pragma_user_version", {},
               [&](const std::string& text, const std::string&) { number = std::atoi(text.c_str()); });
        return number;
    }

    // The index may still name rows that can't be read.
    void ListIds(std::string_view table, std::set<std::string>& ids) const {
        const auto keep = [&](std::string id, const std::string&) { ids.insert(std::move(id)); };
        for (const char* order : {"ASC", "DESC"}) {
            if (Select(Format("SELECT id, id FROM {0} ORDER BY id {1}", table, order), {}, keep)) return;
        }
    }

private:
    // False when damage ends it early.
    bool Select(const std::string& sql, std::string_view value,
                const std::function<void(std::string, std::string)>& onRow) const {
        sqlite3_stmt* statement = nullptr;
        int result = sqlite3_prepare_v2(_connection.get(), sql.c_str(), -1, &statement, nullptr);
        sqlite3_bind_text(statement, 1, value.data(), static_cast<int>(value.size()), SQLITE_STATIC);
        const auto text = [&](int column) {
            const auto* letters = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            return std::string(letters ? letters : "");
        };
        while (result == SQLITE_OK || result == SQLITE_ROW) {
            result = sqlite3_step(statement);
            if (result == SQLITE_ROW) onRow(text(0), text(1));
        }
        sqlite3_finalize(statement);
        return result == SQLITE_DONE;
    }

    std::unique_ptr<sqlite3, int (*)(sqlite3*)> _connection;
};

TimeSpan AgeOf(const fs::path& file) {
    using std::chrono::duration_cast;
    std::error_code error;
    const auto written = fs::last_write_time(file, error);
    const auto age = error ? fs::file_time_type::duration() : fs::file_time_type::clock::now() - written;
    return TimeSpan::FromSeconds(std::max(0.0, std::chrono::duration<double>(age).count()));
}

// Any thread may do so: SQLite has no lock on this file, which closing it would end.
void WriteToDisk(const fs::path& journal) {
    const int file = open(journal.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return;  // where there is none, each transaction waits for the disk
    const int result = fsync(file);
    const std::error_code error(errno, std::generic_category());
    close(file);
    if (result != 0) throw std::system_error(error, journal.string());
}

}  // namespace

// SQLite's own lock ends whenever a damaged file changes places with a new one. The system ends this one, with the
// process.
class Database::Lock {
public:
    explicit Lock(const fs::path& folder) {
        fs::create_directories(folder);
        const fs::path file = folder / "world.sqlite.lock";
        _file = open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
        if (_file >= 0 && flock(_file, LOCK_EX | LOCK_NB) == 0) {
            GiveToOwnerOfFolder(file);
            return;
        }
        const std::error_code error(errno, std::generic_category());
        if (_file >= 0) close(_file);
        if (error == std::errc::operation_would_block) {
            throw std::runtime_error(Format("{0} is in use by another server", folder.string()));
        }
        throw std::system_error(error, file.string());
    }
    ~Lock() { close(_file); }
    Lock(const Lock&) = delete;
    Lock& operator=(const Lock&) = delete;

private:
    int _file;
};

Database::Database(const fs::path& folder)
    : _lock(folder.empty() ? nullptr : std::make_unique<Lock>(folder)), _connection(nullptr, sqlite3_close) {
    bool isGone = false, hadJournal = false;
    if (!folder.empty()) {
        _file = folder / "world.sqlite";
        RemoveDraftOf(CopyFile());  // it may have filled the disk
        TakeRenewedFile();
        if (fs::exists(CopyFile()) && !std::ifstream(CopyFile())) {  // it may have what this file is about to miss
            Core::Log::Loggers::System.Warn("{0} can't be read, and is kept as {1}", CopyFile().string(),
                                            PutAside(CopyFile()).string());
        }
        isGone = fs::exists(CopyFile()) && (!fs::exists(_file) || fs::file_size(_file) == 0);
        hadJournal = fs::exists(_file + "-wal");
        if (hadJournal && IsWholeByItself(_file)) hadJournal = !fs::remove(_file + "-wal");  // it is another file's
        CreatePrivateFile(_file);
    }
    try {
        if (isGone) throw Damage(_file);
        Open();
        CheckForDamage();
        if (fs::exists(CopyFile()) && Remains(CopyFile()).NumberOfCopy() > _lastCopy) {
            if (hadJournal) throw Damage(_file);  // and has lost the end of it
            PutAside(CopyFile());                 // somebody has put an older file back
        }
        PrepareTables();
    } catch (const Damage&) {
        RescueRows();
    }
}

Database::Database(const NewFile& file) : _file(file.Name), _connection(nullptr, sqlite3_close) {
    CreatePrivateFile(_file);
    Open();
    PrepareTables("OFF");  // it is whole before anybody else sees it
}

Database::~Database() {
    _statements.clear();
    sqlite3_exec(_connection.get(), "PRAGMA journal_mode = DELETE", nullptr, nullptr, nullptr);  // see IsWholeByItself
}

// Changes nothing yet.
void Database::Open() {
    sqlite3* connection = nullptr;
    const int result = sqlite3_open(_file.c_str(), &connection);
    _connection.reset(connection);
    if (result != SQLITE_OK) Fail();
    KeepJournalOf(connection);
    Run("PRAGMA locking_mode = EXCLUSIVE");
    sqlite3_stmt* number = Prepare("PRAGMA user_version");
    _lastCopy = sqlite3_step(number) == SQLITE_ROW ? sqlite3_column_int(number, 0) : 0;
    if (sqlite3_reset(number) != SQLITE_OK) Fail();
}

void Database::PrepareTables(std::string_view journal) {
    // Where the disk has no room for this, the old mode is only slower.
    sqlite3_exec(_connection.get(), Format("PRAGMA journal_mode = {0}", journal).c_str(), nullptr, nullptr, nullptr);
    for (const char* sql : {"PRAGMA synchronous = NORMAL", "PRAGMA wal_autocheckpoint = 65536",
                            "PRAGMA journal_size_limit = 8000000", "BEGIN EXCLUSIVE"}) {
        Run(sql);
    }
    for (const std::string_view table : Tables) {
        Run(Format("CREATE TABLE IF NOT EXISTS {0} (id TEXT PRIMARY KEY NOT NULL, json TEXT NOT NULL)", table));
    }
    for (const std::string_view table : Tables) {
        Run(Format("INSERT OR IGNORE INTO {0} SELECT substr(id, {1}), json FROM unreadable WHERE id LIKE '{0} %'",
                   table, table.size() + 2));
    }
    Run("DELETE FROM unreadable");
    Run("COMMIT");
}

void Database::CheckForDamage() {
    sqlite3_stmt* check = Prepare("PRAGMA integrity_check(1)");
    const bool isSound = sqlite3_step(check) == SQLITE_ROW &&
                         reinterpret_cast<const char*>(sqlite3_column_text(check, 0)) == std::string_view("ok");
    sqlite3_reset(check);
    if (!isSound) throw Damage(_file);
}

// What was erased since the copy may come back with it; losing a record would be worse.
void Database::RescueRows() {
    _statements.clear();
    _connection.reset();
    Rescue rescue{.HasCopy = fs::exists(CopyFile()), .AgeOfCopy = AgeOf(CopyFile())};
    std::vector<Change> rows;
    {
        const Remains damaged(_file), copy(CopyFile());
        _lastCopy = std::max(damaged.NumberOfCopy(), copy.NumberOfCopy());
        const bool isCopyNewer = _lastCopy > damaged.NumberOfCopy();
        for (const std::string_view table : Tables) {
            std::set<std::string> ids;
            for (const Remains* file : {&damaged, &copy}) file->ListIds(table, ids);
            Rows found = damaged.Read(table, ids), others = copy.Read(table, ids);
            if (isCopyNewer) found.swap(others);
            const size_t newest = found.size();
            found.merge(others);
            (isCopyNewer ? rescue.FromCopy : rescue.Newest) += newest;
            (isCopyNewer ? rescue.Newest : rescue.FromCopy) += found.size() - newest;
            for (const std::string& id : ids) {
                if (!found.contains(id)) rescue.Lost.push_back({table, id, std::string()});
            }
            for (const auto& [id, json] : found) rows.push_back({table, id, json});
        }
    }
    rows.insert(rows.end(), rescue.Lost.begin(), rescue.Lost.end());
    rescue.Aside = Renew(rows);
    Rescued = std::move(rescue);
}

SharedText Database::TakeFromCopy(std::string_view table, const std::string& id) {
    if (!fs::exists(CopyFile())) return {};
    SharedText row = Remains(CopyFile()).Find(table, id);
    if (!row) return row;
    if (!Rescued) Rescued = {.HasCopy = true, .AgeOfCopy = AgeOf(CopyFile())};
    ++Rescued->FromCopy;
    return row;
}

int Database::NumberNextCopy() {
    NoteCopy(_lastCopy + 1);
    _untidyWrites = writesWorthTidying;
    return ++_lastCopy;
}

// Each number is another statement, so none is kept.
void Database::NoteCopy(int number) {
    const std::string sql = Format("PRAGMA user_version = {0}", number);
    if (sqlite3_exec(_connection.get(), sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK) Fail();
}

void Database::WriteFile(const fs::path& file, std::span<const Change> rows, int numberOfCopy) try {
    RemoveDraftOf(file);  // that the end of a program has left
    {
        Database database{NewFile{DraftOf(file)}};
        database.NoteCopy(numberOfCopy);
        database.Write(rows);
    }
    fs::rename(DraftOf(file), file);
} catch (...) {
    RemoveDraftOf(file);
    throw;
}

void Database::WriteCopy(const fs::path& file, std::span<const Change> rows, int number) {
    if (fs::space(file.parent_path()).available < EstimateSize(rows)) throw std::runtime_error("the disk is too full");
    // After a power cut, a copy whose number the journal has lost would pass for the sign of damage.
    WriteToDisk(file.parent_path() / "world.sqlite-wal");
    WriteFile(file, rows, number);
}

fs::path Database::CopyFile() const { return _file == ":memory:" ? "" : _file + ".copy"; }

fs::path Database::Renew(std::span<const Change> rows) {
    // From here on the new file is the world, even if the process ends before it has got its name.
    WriteFile(RenewedOf(_file), rows, _lastCopy);
    _statements.clear();
    _connection.reset();
    const fs::path aside = TakeRenewedFile();
    Open();
    PrepareTables();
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

Database::Rows Database::Load(std::string_view table) {
    sqlite3_stmt* select = Prepare(Format("SELECT id, json FROM {0}", table));
    const auto text = [&](int column) { return reinterpret_cast<const char*>(sqlite3_column_text(select, column)); };
    Rows rows;
    while (sqlite3_step(select) == SQLITE_ROW) rows.emplace(text(0), std::string(text(1)));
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
    if (_untidyWrites < writesWorthTidying) return;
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
    const int code = sqlite3_extended_errcode(_connection.get());
    constexpr int generalCode = 0xFF;
    const bool isDamage = (code & generalCode) == SQLITE_CORRUPT || code == SQLITE_NOTADB ||
                          code == SQLITE_IOERR_READ || code == SQLITE_IOERR_SHORT_READ ||
                          code == SQLITE_IOERR_CORRUPTFS;
    if (isDamage) throw Damage(reason);
    throw std::runtime_error(reason);
}

}  // namespace Vantrell::Game::Backend
