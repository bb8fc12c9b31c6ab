// All records of one kind, in memory. A record can be changed only through Edit, so the table knows what to save, and
// can put it back as it was saved. Rows that can't be read are left out, and listed.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "foundation/json/read_json.h"
#include "foundation/json/skip_unknown_names.h"
#include "foundation/json/write_json.h"
#include "standin/backend/state/database.h"

namespace Vantrell::Game::Backend {

template <class Record>
class Table {
public:
    Table(Database& database, std::string_view name);

    struct BrokenRow {
        std::string Id, Json, Problem;
    };
    std::vector<BrokenRow> Unreadable;
    const std::string_view Name;                                    // in the database
    bool TakeBack(const std::string& id, const std::string& json);  // of what an older program couldn't read

    const std::map<std::string, Record>& All() const { return _records; }
    const Record& At(const std::string& id) const { return _records.at(id); }
    const Record* Find(const std::string& id) const {
        const auto found = _records.find(id);
        return found == _records.end() ? nullptr : &found->second;
    }

    // The reference is good for this transaction.
    Record& Edit(const std::string& id) { return _records.at(*_touched.insert(id).first); }
    Record& EditOrAdd(const std::string& id) { return _records[*_touched.insert(id).first]; }
    void Erase(const std::string& id) { _records.erase(*_touched.insert(id).first); }

    void ListAll(std::vector<Database::Change>& rows) const;  // as they were saved

    // A transaction ends with these two, or with the third.
    void ListChanges(std::vector<Database::Change>& changes) const;
    void MarkAsSaved(const std::vector<Database::Change>& changes);
    void Undo();

private:
    std::optional<std::string> TryRead(const std::string& id, const std::string& json);  // gives what is wrong with it

    std::map<std::string, std::string> _saved;  // the JSON in the database
    std::map<std::string, Record> _records;
    std::set<std::string> _touched;
};

// What follows isn't inline: world.cpp compiles it once for all (see the end of world.h).

template <class Record>
Table<Record>::Table(Database& database, std::string_view name) : Name(name), _saved(database.Load(name)) {
    std::erase_if(_saved, [&](const auto& row) {
        const std::optional<std::string> problem = TryRead(row.first, row.second);
        if (problem) Unreadable.push_back({row.first, row.second, *problem});
        return problem.has_value();
    });
}

template <class Record>
bool Table<Record>::TakeBack(const std::string& id, const std::string& json) {
    if (_records.contains(id) || TryRead(id, json)) return false;
    _saved[id] = json;
    return true;
}

template <class Record>
void Table<Record>::ListAll(std::vector<Database::Change>& rows) const {
    for (const auto& [id, json] : _saved) rows.push_back({Name, id, json});
}

template <class Record>
void Table<Record>::ListChanges(std::vector<Database::Change>& changes) const {
    for (const std::string& id : _touched) {
        const Record* record = Find(id);
        auto json = record ? std::optional(WriteJson(*record, Omit::Absent)) : std::nullopt;
        const auto saved = _saved.find(id);
        if (saved == _saved.end() || saved->second != json) changes.push_back({Name, id, std::move(json)});
    }
}

template <class Record>
void Table<Record>::MarkAsSaved(const std::vector<Database::Change>& changes) {
    for (const Database::Change& change : changes) {
        if (change.Table != Name) continue;
        if (change.Json) {
            _saved[change.Id] = *change.Json;
        } else {
            _saved.erase(change.Id);
        }
    }
    _touched.clear();
}

template <class Record>
void Table<Record>::Undo() {
    for (const std::string& id : _touched) {
        if (const auto saved = _saved.find(id); saved != _saved.end()) {
            TryRead(id, saved->second);
        } else {
            _records.erase(id);
        }
    }
    _touched.clear();
}

template <class Record>
std::optional<std::string> Table<Record>::TryRead(const std::string& id, const std::string& json) {
    const SkipUnknownNames whatANewerProgramHasAdded;  // costs only itself
    try {
        _records[id] = ReadJson<Record>(json, Format("{0} {1}", Name, id));
        return {};
    } catch (const JsonError& error) {
        return error.what();
    }
}

}  // namespace Vantrell::Game::Backend
