// The files that come with the game, named by their path below its data folder, such as "Config/Static/avatars.json".
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/services/service.h"

namespace Vantrell {

class DataFiles {
public:
    virtual ~DataFiles() = default;

    // The whole content; nothing when there is no such file.
    virtual std::optional<std::string> Read(std::string_view path) = 0;

    // The paths of the files right inside a folder, in the order of their names.
    virtual std::vector<std::string> List(std::string_view folder) = 0;

    // The paths of the folders right inside a folder, in the order of their names.
    virtual std::vector<std::string> ListFolders(std::string_view folder) = 0;

    // The folder "data" where the program was started, or the one that VANTRELL_DATA names.
    static DataFiles& Default();
};

// The paths of all files in a folder and in the folders below it.
std::vector<std::string> ListFilesBelow(std::string_view folder);

}  // namespace Vantrell
