// Preferences in a file. It is replaced whole or not at all, so neither a kill nor a full disk loses what was saved
// before. Another thread writes it, so that no frame waits for the disk.
#pragma once

#include <filesystem>
#include <future>
#include <mutex>
#include <optional>

#include "foundation/event.h"
#include "foundation/services/preferences.h"
#include "foundation/time/date_time.h"

namespace Vantrell {

class SavedPreferences final : public MemoryPreferences {
public:
    // A file that can't be read or understood is put aside, and the preferences start empty.
    explicit SavedPreferences(std::filesystem::path file);
    ~SavedPreferences() override;

    // Cheap while nothing has changed. What comes while the disk is busy follows at once, and of that only the newest.
    // After a failure, which is logged, it tries again a few seconds later.
    void Save() override;
    void SaveAndWait() override;

    Event<> OnCannotSave;  // by the next Save; once, until one succeeds again

    const std::filesystem::path& GetBrokenFile() const { return _broken; }  // that was put aside, if any

private:
    void Write();
    void HearOutcome();

    const std::filesystem::path _file;
    std::optional<decltype(_values)> _saved;  // or on its way; nothing after a failure
    std::filesystem::path _broken;
    TimeSpan _nextTry;  // after a failure
    bool _canSave = true;

    std::mutex _mutex;  // of these three
    std::optional<std::string> _next;
    std::optional<bool> _outcome;  // of the last writing, if Save hasn't heard of it
    bool _isWriting = false;
    std::future<void> _writing;
};

}  // namespace Vantrell
