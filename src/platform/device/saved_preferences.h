// Preferences in a file. It is replaced whole or not at all, so neither a kill nor a full disk loses what was saved
// before.
#pragma once

#include <filesystem>

#include "foundation/event.h"
#include "foundation/services/preferences.h"
#include "foundation/time/date_time.h"

namespace Vantrell {

class SavedPreferences final : public MemoryPreferences {
public:
    // A file that can't be read or understood is put aside, and the preferences start empty.
    explicit SavedPreferences(std::filesystem::path file);
    ~SavedPreferences() override;

    // Cheap while nothing has changed. After a failure, which is logged, it tries again a few seconds later.
    void Save() override;

    Event<> OnCannotSave;  // once, until one succeeds again

    const std::filesystem::path& GetBrokenFile() const { return _broken; }  // that was put aside, if any

private:
    std::filesystem::path _file;
    decltype(_values) _saved;
    std::filesystem::path _broken;
    TimeSpan _nextTry;  // while it can't save
    bool _canSave = true;
};

}  // namespace Vantrell
