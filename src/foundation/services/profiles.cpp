/*
 * Places the players' folders side by side in "profiles", and reserves a new name by creating its
 * folder.
 */
#include "foundation/services/profiles.h"

#include "foundation/format.h"
#include "foundation/services/device.h"

namespace Vantrell {

namespace fs = std::filesystem;

fs::path GetProfileFolder(const std::string& profile) {
    constexpr std::string_view others = "profiles";
    // A program that itself runs in "profiles/friend1" puts others beside that folder, not inside
    // it.
    const fs::path own = Current<Device>().PersistentFolder(), parent = own.parent_path();
    return (parent.filename() == others ? parent : own / others) / profile;
}

std::string ReserveProfile() {
    for (int number = 1;; ++number) {
        const std::string name = Format("friend{0}", number);
        std::error_code failure;
        // True only if the folder was created just now; an existing one moves on to the next
        // number. A failure ends the search too, which might otherwise never stop.
        if (fs::create_directories(GetProfileFolder(name), failure) || failure) return name;
    }
}

}  // namespace Vantrell
