/*
 * Finds the running executable's folder through /proc and climbs from there to the nearest folder
 * with data/scenes, which becomes the working directory.
 */
#include "foundation/program_folder.h"

#include <cstdlib>

namespace Vantrell {

namespace fs = std::filesystem;

fs::path GetProgramFolder() { return fs::read_symlink("/proc/self/exe").parent_path(); }

void GoToProjectFolder() {
    // Made absolute first, since a relative value would point elsewhere once the working directory
    // changes below.
    if (const char* home = std::getenv("VANTRELL_HOME")) setenv("VANTRELL_HOME", fs::absolute(home).c_str(), true);
    if (std::getenv("VANTRELL_DATA")) return;
    for (fs::path folder = GetProgramFolder(); folder.has_relative_path(); folder = folder.parent_path()) {
        if (fs::exists(folder / "data/scenes")) return fs::current_path(folder);
    }
}

}  // namespace Vantrell
