/*
 * Serves the game's files from a folder on disk. Reading and listing both go through PlaceOf,
 * which puts a name below the data folder or refuses it; a refused name gives no content or an
 * empty list. ListFilesBelow asks the current DataFiles service, which need not be the DataFolder
 * defined here.
 */
#include "foundation/services/data_files.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "foundation/log.h"
#include "foundation/whole_file.h"

namespace Vantrell {

namespace {

namespace fs = std::filesystem;

// Some names come from configuration files and servers, so none may lead out of the folder.
std::optional<fs::path> PlaceOf(std::string_view name) {
    // Normalized before the test, so that a ".." which leads out stands in front: "a/../../b"
    // becomes "../b" and is refused, while "a/../b" becomes "b" and passes.
    const fs::path path = fs::path(name).lexically_normal();
    if (path.is_absolute() || (!path.empty() && *path.begin() == "..")) {
        Core::Log::Loggers::System.Warn("This path leads out of the data folder: {0}", name);
        return {};
    }
    const char* folder = std::getenv("VANTRELL_DATA");
    return fs::path(folder ? folder : "data") / path;
}

class DataFolder : public DataFiles {
public:
    std::optional<std::string> Read(std::string_view path) override {
        const auto place = PlaceOf(path);
        return place ? ReadWholeFile(*place) : std::nullopt;
    }

    std::vector<std::string> List(std::string_view folder) override {
        return Inside(folder, [](const fs::directory_entry& entry, std::error_code& error) {
            return entry.is_regular_file(error);
        });
    }
    std::vector<std::string> ListFolders(std::string_view folder) override {
        return Inside(
            folder, [](const fs::directory_entry& entry, std::error_code& error) { return entry.is_directory(error); });
    }

private:
    static std::vector<std::string> Inside(std::string_view folder, auto isWanted) {
        std::error_code error;
        std::vector<std::string> paths;
        const auto place = PlaceOf(folder);
        if (!place) return paths;
        // With the error argument, a folder that can't be opened gives an empty list and no
        // exception.
        for (const fs::directory_entry& entry : fs::directory_iterator(*place, error)) {
            // The caller's folder stays in front, so each result can go straight back into Read or
            // List.
            if (isWanted(entry, error)) paths.push_back((folder / entry.path().filename()).generic_string());
        }
        // A directory_iterator promises no order.
        std::sort(paths.begin(), paths.end());
        return paths;
    }
};

}  // namespace

DataFiles& DataFiles::Default() {
    static DataFolder folder;
    return folder;
}

// Depth first: a folder's own files come before those of its inner folders, so the list as a whole
// isn't sorted. "b.json" comes before "a/c.json".
std::vector<std::string> ListFilesBelow(std::string_view folder) {
    std::vector<std::string> paths = Current<DataFiles>().List(folder);
    for (const std::string& inner : Current<DataFiles>().ListFolders(folder)) {
        for (std::string& path : ListFilesBelow(inner)) paths.push_back(std::move(path));
    }
    return paths;
}

}  // namespace Vantrell
