// The server's configuration comes as a zip archive of the files of the folder Dynamic. Nothing in it is trusted: it is
// unpacked beside the files in use, tried out there, and only then takes their place. However that ends, even with the
// program's own end, the device has the old files, the new ones, or the shipped ones alone.
#pragma once

#include <map>
#include <string>
#include <string_view>

namespace Vantrell::Game {

// The files are named as in the folder Dynamic, such as "BattlePass/spring.json". Others get another hash, which goes
// with them.
struct ConfigBundle {
    std::string Hash, Archive;
};
ConfigBundle PackConfigBundle(std::map<std::string, std::string> files);

// A hash names a file and an address, so it has only letters, digits and "-_.=+", and doesn't begin with a dot.
bool IsSafeConfigHash(std::string_view configHash);

// The files count from the next Config::Reload on. Throws what is wrong with the archive or the disk.
void InstallConfigBundle(std::string_view configHash, std::string_view archive);

}  // namespace Vantrell::Game
