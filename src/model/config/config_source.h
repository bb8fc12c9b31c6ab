// Where the files of a configuration come from. Each ships with the game; a downloaded copy wins, file by file.
// Files are named by folder and name, such as "Dynamic/storeConfig".
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/json/read_json.h"
#include "model/config/config_file.h"

namespace Vantrell::Game {

class ConfigSource {
public:
    explicit ConfigSource(std::filesystem::path downloads) : _downloads(std::move(downloads)) {}
    static ConfigSource OfThisDevice();

    const std::filesystem::path& Downloads() const { return _downloads; }  // holds the folder Dynamic
    std::filesystem::path GetWritePath(std::string_view filename) const;   // of the downloaded copy

    ConfigFileLocation Locate(std::string_view filename) const;
    std::vector<std::string> List(std::string_view folder) const;  // the shipped files first
    std::string Describe(std::string_view filename) const;         // for messages

    // Nothing for a shipped file that is missing; throws for a downloaded one that can't be read.
    std::optional<std::string> GetText(ConfigFileLocation location, std::string_view filename) const;

    // Throws for a missing or broken file.
    template <class Record>
    Record Read(std::string_view filename) const {
        const auto text = GetText(Locate(filename), filename);
        if (!text) throw std::runtime_error("The game lacks its file " + Describe(filename));
        return ReadJson<Record>(*text, Describe(filename));
    }

private:
    std::filesystem::path _downloads;
};

}  // namespace Vantrell::Game
