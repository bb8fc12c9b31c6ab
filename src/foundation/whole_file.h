// Small files that are read and replaced in one piece.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Vantrell {

// Nothing when it is missing, no plain file or unreadable.
std::optional<std::string> ReadWholeFile(const std::filesystem::path& file);

// Afterwards only the folder's owner can read it. When it fails, the old content stays, and the log says why.
bool ReplaceWholeFile(const std::filesystem::path& file, std::string_view content);

// For a new file: else one start as root would lock the player out.
void GiveToOwnerOfFolder(const std::filesystem::path& file);

// Also what a crash may have left of an attempt to replace it.
void RemoveWholeFile(const std::filesystem::path& file);

// Of a file that can't be understood: it gets the ending ".broken", and a number where that name is in use. Gives the
// new name, or nothing when it has to stay where it is.
std::filesystem::path PutAside(const std::filesystem::path& file);

}  // namespace Vantrell
