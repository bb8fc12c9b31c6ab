#include "platform/device/saved_preferences.h"

#include <cmath>

#include "foundation/collections/ordered_map.h"
#include "foundation/json/read_json.h"
#include "foundation/json/write_json.h"
#include "foundation/log.h"
#include "foundation/time/clock.h"
#include "foundation/whole_file.h"

namespace Vantrell {

namespace {

struct PreferenceFile {
    OrderedMap<std::string, int> Integers;
    OrderedMap<std::string, float> Floats;
    OrderedMap<std::string, std::string> Texts;

    void Add(const std::string& key, int value) { Integers[key] = value; }
    void Add(const std::string& key, const std::string& value) { Texts[key] = value; }
    void Add(const std::string& key, float value) {
        if (std::isfinite(value)) Floats[key] = value;  // JSON knows no others
    }

    static constexpr auto Fields() {
        return FieldList(Field("integers", &PreferenceFile::Integers), Field("floats", &PreferenceFile::Floats),
                         Field("texts", &PreferenceFile::Texts));
    }
};

}  // namespace

SavedPreferences::SavedPreferences(std::filesystem::path file) : _file(std::move(file)) {
    std::error_code error;
    if (!exists(symlink_status(_file, error))) return;
    try {
        const std::optional<std::string> content = ReadWholeFile(_file);
        if (!content) throw JsonError(_file.string() + " can't be read");
        const auto stored = ReadJson<PreferenceFile>(*content, _file.string());
        _values.insert(stored.Integers.begin(), stored.Integers.end());
        _values.insert(stored.Floats.begin(), stored.Floats.end());
        _values.insert(stored.Texts.begin(), stored.Texts.end());
        _saved = _values;
    } catch (const JsonError& error) {
        _broken = PutAside(_file);
        Core::Log::Loggers::System.Error("The preferences start empty.", error);
    }
}

SavedPreferences::~SavedPreferences() {
    _nextTry = {};
    Save();
}

void SavedPreferences::Save() {
    const TimeSpan now = Current<Clock>().Steady();
    if (_values == _saved || now < _nextTry) return;
    PreferenceFile stored;
    for (const auto& entry : _values) {
        std::visit([&](const auto& value) { stored.Add(entry.first, value); }, entry.second);
    }
    const bool couldSave = std::exchange(_canSave, ReplaceWholeFile(_file, IndentJson(WriteJson(stored))));
    if (_canSave) _saved = _values;
    if (couldSave && !_canSave) OnCannotSave.Raise();
    _nextTry = _canSave ? TimeSpan() : now + TimeSpan::FromSeconds(5);
}

}  // namespace Vantrell
