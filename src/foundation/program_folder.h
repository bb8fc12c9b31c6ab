// Where the running program lies, and the files that it comes with.
#pragma once

#include <filesystem>

namespace Vantrell {

std::filesystem::path GetProgramFolder();

// From here on relative paths begin at the project's folder: the program's own, or the next one above it that has the
// game's files. Where there is none, or VANTRELL_DATA names other files, nothing changes. So read paths that a person
// has given before, with std::filesystem::absolute.
void GoToProjectFolder();

}  // namespace Vantrell
