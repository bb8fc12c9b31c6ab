// Tracks are written as a walk along their ground, from left to right, with objects put down on the way.
// data/Config/Authored/tracks.md describes the language; this reads it, and writes the files that the race loads.
#pragma once

#include <string_view>
#include <vector>

#include "authoring/generated_files.h"
#include "simulation/config/map_config.h"
#include "simulation/config/map_header.h"

namespace Vantrell::Authoring {

inline constexpr std::string_view tracksFile = "Config/Authored/tracks.txt";

struct Track {
    Qelm::MapHeader header;
    Qelm::MapSceneIndex scene;
    Qelm::MapConfig map;
};

// Throws std::runtime_error, which names the line.
std::vector<Track> ReadTracks(std::string_view script);

// The two lists of maps and a file for each map, from the script that comes with the game.
std::vector<GeneratedFile> GenerateMapFiles();

}  // namespace Vantrell::Authoring
