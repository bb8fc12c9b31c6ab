// The players of one machine. The first has the folder of the game itself, and each other one has a folder in there.
#pragma once

#include <filesystem>
#include <string>

namespace Vantrell {

std::filesystem::path GetProfileFolder(const std::string& profile);

// A name for somebody new. It is given away once, so two who are invited in a row don't become the same player.
std::string ReserveProfile();

}  // namespace Vantrell
