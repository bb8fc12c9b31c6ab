// Records of which the game has exactly one, written by a person: Config/Settings/NAME.json. They are read on first use
// and keep what the program changes in them until it ends.
//   struct LoggerConfig : AuthoredRecord<LoggerConfig> {
//       static constexpr std::string_view Path = "LoggerConfig";
//       ...
//   };
//   LoggerConfig::Instance()
// Without its file, a record is as constructed.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>

#include "foundation/json/read_json.h"
#include "foundation/log.h"
#include "foundation/services/data_files.h"
#include "foundation/services/service.h"

namespace Vantrell::Game {

class AuthoredRecords {
public:
    template <class Record>
    Record& Get() {
        std::shared_ptr<void>& record = _records[typeid(Record)];
        if (!record) record = Read<Record>();
        return *static_cast<Record*>(record.get());
    }

    static AuthoredRecords& Default();

private:
    template <class Record>
    static std::shared_ptr<Record> Read() {
        const std::string path = Record::File();
        const auto text = Current<DataFiles>().Read(path);
        if (text) return std::make_shared<Record>(ReadJson<Record>(*text, path));
        Core::Log::Loggers::System.Error("There is no file {0}", path);
        return std::make_shared<Record>();
    }

    std::map<std::type_index, std::shared_ptr<void>> _records;
};

inline AuthoredRecords& AuthoredRecords::Default() {
    static AuthoredRecords records;
    return records;
}

template <class Record>
struct AuthoredRecord {
    static std::string File() { return "Config/Settings/" + std::string(Record::Path) + ".json"; }
    static Record& Instance() { return Current<AuthoredRecords>().Get<Record>(); }
};

}  // namespace Vantrell::Game
