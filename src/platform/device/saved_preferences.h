// Preferences in a file. It is replaced whole or not at all, so neither a kill nor a full disk loses what was saved
// before.
#pragma once

#include <filesystem>

#include "foundation/services/preferences.h"

namespace Vantrell {

class SavedPreferences final : public MemoryPreferences {
public:
    // A file that can't be understood is put aside with the ending ".broken", and the preferences start empty.
    explicit SavedPreferences(std::filesystem::path file);
    ~SavedPreferences() override { Save(); }

    void Save() override;  // a failure is logged, and the next Save tries again

private:
    std::filesystem::path _file;
    decltype(_values) _saved;
};

}  // namespace Vantrell
