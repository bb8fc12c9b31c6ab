// Tracks are written as a walk along their ground, from left to right, with objects put down on the way.
// data/Config/Authored/tracks.md describes the language; this reads it and builds a scene of each track, from
// which the map that the race loads is exported.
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
    GeneratedFile sceneFile;
};

// Throws std::runtime_error, which names the line.
std::vector<Track> ReadTracks(std::string_view script);

// A scene and a map for each track of the script that comes with the game. The two lists of maps come last: no
// configuration loads while they name a map that is missing.
std::vector<GeneratedFile> GenerateMapFiles();

}  // namespace Vantrell::Authoring
