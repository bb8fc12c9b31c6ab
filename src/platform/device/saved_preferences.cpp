/*
 * Loads the preferences once and then writes them from a thread of its own whenever Save finds
 * them changed. Save turns the values into text on the calling thread and leaves it in _next;
 * Write takes it from there and leaves its result in _outcome, which HearOutcome picks up at the
 * next Save. The mutex guards just this exchange, while _values and _saved belong to the calling
 * thread.
 */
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
        // An infinite or undefined number is left out, so the other preferences can still be
        // saved.
        if (std::isfinite(value)) Floats[key] = value;  // JSON knows no others
    }

    static constexpr auto Fields() {
        return FieldList(Field("integers", &PreferenceFile::Integers), Field("floats", &PreferenceFile::Floats),
                         Field("texts", &PreferenceFile::Texts));
    }
};

}  // namespace

SavedPreferences::SavedPreferences(std::filesystem::path file) : _file(std::move(file)), _saved(_values) {
    std::error_code error;
    // No file is the usual first start and no error. The link itself is looked at, so one that
    // leads nowhere still counts as a file, fails to be read and is put aside.
    if (!exists(symlink_status(_file, error))) return;
    try {
        const std::optional<std::string> content = ReadWholeFile(_file);
        if (!content) throw JsonError(_file.string() + " can't be read");
        const auto stored = ReadJson<PreferenceFile>(*content, _file.string());
        // insert keeps what is there, so if a key stands in several groups, the integer wins over
        // the float and the float over the text.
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
    if (_writing.valid()) _writing.wait();
    HearOutcome();
    // This comes after HearOutcome, which may just have set a delay. Without it the last Save
    // could be skipped and the changes lost.
    _nextTry = {};
    SaveAndWait();
}

void SavedPreferences::Save() {
    HearOutcome();
    if (_values == _saved || Current<Clock>().Steady() < _nextTry) return;
    PreferenceFile stored;
    for (const auto& entry : _values) {
        std::visit([&](const auto& value) { stored.Add(entry.first, value); }, entry.second);
    }
    // This is noted before the disk has it, so that the next Save is cheap. HearOutcome takes it
    // back if the writing fails.
    _saved = _values;
    std::lock_guard lock(_mutex);
    _next = IndentJson(WriteJson(stored));
    // A thread that is still writing will find _next by itself, so a second one is started only
    // when none is.
    if (!std::exchange(_isWriting, true)) _writing = std::async(std::launch::async, [this] { Write(); });
}

void SavedPreferences::SaveAndWait() {
    Save();
    if (_writing.valid()) _writing.wait();
}

void SavedPreferences::Write() {
    std::unique_lock lock(_mutex);
    bool canSave = true;
    // Each round takes the newest text: if B and C arrive while A is being written, C follows and
    // B is never written. _isWriting falls under the same lock that found _next empty, so no text
    // is left behind between the two.
    while (const auto content = std::exchange(_next, {})) {
        lock.unlock();
        canSave = ReplaceWholeFile(_file, *content);
        lock.lock();
    }
    _outcome = canSave;
    _isWriting = false;
}

void SavedPreferences::HearOutcome() {
    std::unique_lock lock(_mutex);
    const auto outcome = std::exchange(_outcome, {});
    lock.unlock();
    if (!outcome) return;
    const bool couldSave = std::exchange(_canSave, *outcome);
    if (_canSave) return;
    // With nothing noted as saved, the next Save after the delay writes again even if no value has
    // changed.
    _saved.reset();
    _nextTry = Current<Clock>().Steady() + TimeSpan::FromSeconds(5);
    if (couldSave) OnCannotSave.Raise();
}

}  // namespace Vantrell
