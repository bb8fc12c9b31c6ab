/*
 * Reads what it can out of a damaged database file. Salvage works on a copy, gives it the first
 * page of a sound file if no tables can be listed, and queries each table. Where a query breaks
 * off, Pages parses the raw file without SQLite, and its rows are matched with the ids that a
 * second query still lists. Ids whose text is found nowhere come back without Json.
 */
#include "standin/backend/state/salvage.h"

#include <fstream>
#include <functional>
#include <set>
#include <sqlite3.h>

#include "foundation/format.h"
#include "foundation/whole_file.h"

namespace Vantrell::Game::Backend {

namespace {

namespace fs = std::filesystem;

using Rows = std::map<std::string, std::string>;  // JSON by id

constexpr size_t pageSize = 4096;

// What SQLite's file format says of a table's leaves and of the pages in which long rows go on. Reading beyond the end
// of anything throws std::out_of_range.
class Pages {
public:
    explicit Pages(std::string_view file) : _file(file) {}

    Rows ReadLeaves() const {
        constexpr char leafOfATable = 0x0D;
        Rows rows;
        // The first page is left out, since it begins with the header of the file and not with a
        // leaf's type.
        for (size_t start = pageSize; start + pageSize <= _file.size(); start += pageSize) {
            const std::string_view page = _file.substr(start, pageSize);
            if (page[0] != leafOfATable) continue;
            for (uint64_t cell = 0; cell < Number(page, 3, 2); ++cell) {
                try {
                    // A leaf doesn't name its table, so rows of all tables share one map, and the
                    // first with an id stays.
                    rows.insert(ReadRow(page.substr(Number(page, 8 + 2 * cell, 2))));
                } catch (const std::exception&) {
                    continue;  // this row is damaged; the next may be whole
                }
            }
        }
        return rows;
    }

private:
    static uint64_t Number(std::string_view bytes, size_t at, size_t size) {
        uint64_t number = 0;
        for (size_t i = 0; i < size; ++i) number = number << 8 | static_cast<uint8_t>(bytes.at(at + i));
        return number;
    }

    // Seven bits come from each byte, and a set top bit means that more follow: 0x81 0x48 gives
    // 128 + 72 = 200. A ninth byte counts in full.
    static uint64_t TakeVarint(std::string_view& bytes) {
        constexpr int longest = 9;
        uint64_t number = 0;
        for (int i = 1;; ++i) {
            const auto byte = static_cast<uint8_t>(bytes.at(0));
            bytes.remove_prefix(1);
            if (i == longest) return number << 8 | byte;
            number = number << 7 | (byte & 0x7F);
            if (byte < 0x80) return number;
        }
    }

    std::pair<std::string, std::string> ReadRow(std::string_view cell) const {
        const uint64_t size = TakeVarint(cell);
        TakeVarint(cell);  // the number of the row
        const std::string record = ReadPayload(cell, size);
        std::string_view types = record;
        const uint64_t headSize = TakeVarint(types);
        const size_t idSize = SizeOfText(TakeVarint(types)), jsonSize = SizeOfText(TakeVarint(types));
        // Turns away bytes that don't add up to a row. An id of 3 letters and JSON of 10 have the
        // types 19 and 33; with a head of 3 bytes the record must have 16.
        if (headSize + idSize + jsonSize != record.size()) throw std::out_of_range("a row has another size");
        return {record.substr(headSize, idSize), record.substr(headSize + idSize)};
    }

    static size_t SizeOfText(uint64_t type) {
        if (type < 13 || type % 2 == 0) throw std::out_of_range("a column is no text");
        return (type - 13) / 2;
    }

    std::string ReadPayload(std::string_view cell, uint64_t size) const {
        constexpr size_t longestInLeaf = pageSize - 35, leastInLeaf = (pageSize - 12) * 32 / 255 - 23;
        constexpr size_t inOtherPage = pageSize - 4;
        if (size > _file.size()) throw std::out_of_range("a row is larger than the file");
        size_t here = size;
        if (size > longestInLeaf) {
            // The leaf keeps what leaves the other pages full, if that fits: of 5000 bytes 908
            // stay here and 4092 go on. Of 4500 it would be all, which is over 4061, so 489 stay.
            const size_t fitting = leastInLeaf + (size - leastInLeaf) % inOtherPage;
            here = fitting <= longestInLeaf ? fitting : leastInLeaf;
        }
        std::string payload(cell.substr(0, here));
        // Each page starts with the number of the next, and 0 ends the chain. A row cut short in
        // its leaf has no next page, so it throws here as well.
        for (uint64_t next = here < size ? Number(cell, here, 4) : 0; payload.size() < size;) {
            const std::string_view page = next == 0 ? "" : _file.substr((next - 1) * pageSize, pageSize);
            if (page.size() < pageSize) throw std::out_of_range("a row ends too early");
            next = Number(page, 0, 4);
            payload += page.substr(4, size - payload.size());
        }
        return payload;
    }

    const std::string_view _file;
};

class DamagedDatabase {
public:
    explicit DamagedDatabase(const fs::path& file) : _connection(nullptr, sqlite3_close) {
        sqlite3* connection = nullptr;
        sqlite3_open(file.c_str(), &connection);
        _connection.reset(connection);
        // Brings the copied journal into the file itself, because Pages reads that file alone.
        Read("PRAGMA wal_checkpoint(TRUNCATE)", [](auto...) {});
    }

    // False when damage ends it early.
    bool Read(const std::string& sql, const std::function<void(const char* first, const char* second)>& onRow) {
        sqlite3_stmt* statement = nullptr;
        int result = sqlite3_prepare_v2(_connection.get(), sql.c_str(), -1, &statement, nullptr);
        const auto text = [&](int column) {
            const auto* letters = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            return letters ? letters : "";
        };
        // A statement that couldn't be prepared skips the loop and gives false. Rows before the
        // damage have already gone to onRow.
        while (result == SQLITE_OK || result == SQLITE_ROW) {
            result = sqlite3_step(statement);
            if (result == SQLITE_ROW) onRow(text(0), text(1));
        }
        sqlite3_finalize(statement);
        return result == SQLITE_DONE;
    }

private:
    std::unique_ptr<sqlite3, int (*)(sqlite3*)> _connection;
};

// The original stays as it was found.
class Copy {
public:
    explicit Copy(const fs::path& original) : File(original.string() + ".copy") {
        // copy_file throws where the target exists, so the leavings of an earlier attempt go
        // first.
        Remove();
        for (const char* end : {"", "-wal"}) {
            if (fs::exists(original.string() + end)) fs::copy_file(original.string() + end, File.string() + end);
        }
    }
    ~Copy() { Remove(); }

    void TakeFirstPageOf(const fs::path& sound) const {
        const std::string page = ReadWholeFile(sound).value_or("").substr(0, pageSize);
        // Opened for reading as well, the file isn't emptied, and all behind the first page stays.
        std::fstream(File, std::ios::in | std::ios::out | std::ios::binary).write(page.data(), std::ssize(page));
    }

    const fs::path File;

private:
    void Remove() const {
        std::error_code ignored;
        for (const char* end : {"", "-wal", "-shm"}) fs::remove(File.string() + end, ignored);
    }
};

}  // namespace

std::vector<Database::Change> Salvage(const fs::path& damaged, const fs::path& sound) {
    // Declared before the database, so that the connection is closed by the time the copy is
    // removed.
    const Copy copy(damaged);
    const auto hasTables = [&] {
        bool hasAny = false;
        return DamagedDatabase(copy.File).Read("SELECT name FROM sqlite_schema", [&](auto...) { hasAny = true; }) &&
               hasAny;
    };
    // That page holds the schema, which tells where each table begins; it fits because every file
    // has its tables in the same order.
    if (!hasTables()) copy.TakeFirstPageOf(sound);

    std::optional<Rows> leaves;
    std::vector<Database::Change> rows;
    DamagedDatabase database(copy.File);
    for (const std::string_view table : Database::Tables) {
        Rows found;
        const auto keep = [&](const char* id, const char* json) { found.emplace(id, json); };
        if (!database.Read(Format("SELECT id, json FROM {0} NOT INDEXED", table), keep)) {
            if (!leaves) leaves = Pages(ReadWholeFile(copy.File).value_or("")).ReadLeaves();
            // Ordered by id, this can be answered from an index on it, even where the table's own
            // pages are broken.
            database.Read(Format("SELECT id FROM {0} ORDER BY id", table), [&](const std::string& id, auto) {
                const auto leaf = leaves->find(id);
                if (leaf != leaves->end()) found.insert(*leaf);
                if (!found.contains(id)) rows.push_back({table, id, {}});
            });
        }
        for (auto& [id, json] : found) rows.push_back({table, id, std::move(json)});
    }
    return rows;
}

}  // namespace Vantrell::Game::Backend
