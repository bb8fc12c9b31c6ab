/*
 * Answers questions about the machine through POSIX calls and environment variables. The
 * identifier lies in the file "device" in the persistent folder; the first request reads it, or
 * makes and writes it, and later ones take it from memory.
 */
#include "foundation/services/device.h"

#include <cstdlib>
#include <fstream>
#include <pwd.h>
#include <random>
#include <unistd.h>

#include "foundation/format.h"
#include "foundation/whole_file.h"

namespace Vantrell {

namespace {

namespace fs = std::filesystem;

// The first of these that is set wins: VANTRELL_HOME just as it is, XDG_DATA_HOME, HOME, and at
// last the home folder in the user database.
fs::path UserFolder() {
    const auto named = [](const char* variable) {
        const char* value = std::getenv(variable);
        // An unset variable and an empty one both become an empty path, so both lead on to the
        // next choice.
        return fs::path(value ? value : "");
    };
    if (const fs::path own = named("VANTRELL_HOME"); !own.empty()) return own;
    if (const fs::path data = named("XDG_DATA_HOME"); !data.empty()) return data / "vantrell";
    fs::path home = named("HOME");
    if (const passwd* user = home.empty() ? getpwuid(getuid()) : nullptr) home = user->pw_dir;
    return home / ".local/share/vantrell";
}

class ThisMachine : public Device {
public:
    std::string UniqueIdentifier() override {
        if (_identifier.empty()) _identifier = ReadOrMakeIdentifier();
        return _identifier;
    }
    int SystemMemoryInMegabytes() override {
        // Widened to 64 bits before the multiplication, as the bytes exceed 32 bits. 4194304 pages
        // of 4096 bytes, shifted by 20, are 16384 megabytes.
        return static_cast<int>(int64_t{sysconf(_SC_PHYS_PAGES)} * sysconf(_SC_PAGESIZE) >> 20);
    }
    std::string AppVersion() override { return VANTRELL_VERSION; }
    fs::path PersistentFolder() override {
        const fs::path folder = UserFolder();
        std::error_code ignored;  // who writes there will notice, and can tell the player
        fs::create_directories(folder, ignored);
        return folder;
    }

private:
    std::string ReadOrMakeIdentifier() {
        const fs::path place = PersistentFolder() / "device";
        std::string identifier;
        // Extraction also fails on an empty file, and then a new identifier is made.
        if (std::ifstream(place) >> identifier) return identifier;
        std::random_device random;
        for (int i = 0; i < 4; ++i) identifier += Format("{0:X8}", uint32_t{random()});
        ReplaceWholeFile(place, identifier);
        return identifier;
    }

    std::string _identifier;
};

}  // namespace

Device& Device::Default() {
    static ThisMachine machine;
    return machine;
}

}  // namespace Vantrell
