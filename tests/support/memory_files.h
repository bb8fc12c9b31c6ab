// Data files that are only in memory; they replace the real ones while it lives.
#pragma once

#include <filesystem>
#include <map>
#include <set>

#include "foundation/services/data_files.h"

namespace Vantrell {

// Serves reads and listings from one flat map of path to content. Folders have no entries of their
// own: they exist only as parts of the paths, so a folder without files can't be listed.
class MemoryFiles : public DataFiles {
public:
    explicit MemoryFiles(std::map<std::string, std::string, std::less<>> files = {}) : Files(std::move(files)) {}

    std::optional<std::string> Read(std::string_view path) override {
        const auto file = Files.find(path);
        return file == Files.end() ? std::nullopt : std::optional(file->second);
    }
    std::vector<std::string> List(std::string_view folder) override {
        std::vector<std::string> paths;
        for (const auto& [path, content] : Files) {
            // Only direct children count: "a/b/c.json" is in "a/b" and not in "a".
            if (std::filesystem::path(path).parent_path() == folder) paths.push_back(path);
        }
        return paths;
    }
    std::vector<std::string> ListFolders(std::string_view folder) override {
        std::set<std::string> paths;
        for (const auto& [path, content] : Files) {
            // Climbs from the file's folder upwards. With "Config/Static/quests.json" and the
            // folder "Config", "Config/Static" is found; the set keeps it single however many
            // files it holds.
            for (auto inner = std::filesystem::path(path).parent_path(); !inner.empty(); inner = inner.parent_path()) {
                if (inner.parent_path() == folder) paths.insert(inner.generic_string());
            }
        }
        return {paths.begin(), paths.end()};
    }

    std::map<std::string, std::string, std::less<>> Files;  // by path

private:
    Use<DataFiles> _use{*this};
};

}  // namespace Vantrell
