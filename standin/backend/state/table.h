// All records of one kind, in memory. A record can be changed only through Edit, so the table knows what to save, and
// can put it back as it was saved.
// Of a row that a newer program has written, the record holds as much as this one understands, so that friends, clans
// and teams stay as they are. The row itself is never written, and waits for a program that can read it.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "foundation/json/read_json.h"
#include "foundation/json/skip_unknown_names.h"
#include "foundation/json/write_json.h"
#include "foundation/log.h"
#include "standin/backend/state/database.h"

namespace Vantrell::Game::Backend {

template <class Record>
class Table {
public:
    Table(Database& database, std::string_view name);

    const std::string_view Name;  // in the database
    bool IsUnreadable(const std::string& id) const { return _unreadable.contains(id); }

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
    Record& Replace(const std::string& id);  // also an unreadable one, by an empty record

    void ListAll(std::vector<Database::Change>& rows) const;  // as they were saved

    // A transaction ends with these two, or with the third.
    bool IsBeingChanged() const { return !_touched.empty(); }
    void ListChanges(std::vector<Database::Change>& changes) const;
    void MarkAsSaved(const std::vector<Database::Change>& changes);
    void Undo();

private:
    void ReadRow(const std::string& id, const std::string& json);
    void TryReadPart(const std::string& id, const std::string& json);

    Database::Rows _saved;  // as they are in the database
    std::map<std::string, Record> _records;
    std::map<std::string, std::string> _unreadable;  // what is wrong, by id
    std::set<std::string> _touched;
};

// What follows isn't inline: world.cpp compiles it once for all (see the end of world.h).

template <class Record>
Table<Record>::Table(Database& database, std::string_view name) : Name(name), _saved(database.Load(name)) {
    for (const auto& [id, json] : _saved) {
        ReadRow(id, *json);
        if (_records.contains(id)) continue;
        if (const SharedText older = database.TakeFromCopy(name, id)) {
            ReadRow(id, *older);
            _touched.insert(id);  // so that the next transaction saves it
        }
    }
    if (_unreadable.empty()) return;
    Core::Log::Loggers::System.Warn("{0} rows of {1} can't be read, and stay as they are. The first: {2}",
                                    _unreadable.size(), name, _unreadable.begin()->second);
}

template <class Record>
Record& Table<Record>::Replace(const std::string& id) {
    _unreadable.erase(id);
    return EditOrAdd(id) = {};
}

template <class Record>
void Table<Record>::ListAll(std::vector<Database::Change>& rows) const {
    for (const auto& [id, json] : _saved) rows.push_back({Name, id, json});
}

template <class Record>
void Table<Record>::ListChanges(std::vector<Database::Change>& changes) const {
    for (const std::string& id : _touched) {
        if (IsUnreadable(id)) continue;
        const Record* record = Find(id);
        const auto saved = _saved.find(id);
        const std::string json = record ? WriteJson(*record, Omit::Absent) : "";
        const bool isSaved = saved == _saved.end() ? !record : record && *saved->second == json;
        if (!isSaved) changes.push_back({Name, id, record ? SharedText(json) : SharedText()});
    }
}

template <class Record>
void Table<Record>::MarkAsSaved(const std::vector<Database::Change>& changes) {
    for (const Database::Change& change : changes) {
        if (change.Table != Name) continue;
        if (change.Json) {
            _saved[change.Id] = change.Json;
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
            ReadRow(id, *saved->second);
        } else {
            _records.erase(id);
        }
    }
    _touched.clear();
}

template <class Record>
void Table<Record>::ReadRow(const std::string& id, const std::string& json) {
    const SkipUnknownNames whatANewerProgramHasAdded;  // costs only itself
    try {
        _records[id] = ReadJson<Record>(json, Format("{0} {1}", Name, id));
        _unreadable.erase(id);
    } catch (const JsonError& error) {
        _unreadable[id] = error.what();
        TryReadPart(id, json);
    }
}

template <class Record>
void Table<Record>::TryReadPart(const std::string& id, const std::string& json) try {
    if (_records.contains(id)) return;  // as it was completed at the start
    const JsonMistakes passedOver;
    _records[id] = ReadJson<Record>(json, "");
} catch (const JsonError&) {
    return;  // not even its form makes sense
}

}  // namespace Vantrell::Game::Backend
