// A folder that exists while this lives.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

namespace Vantrell {

class TemporaryFolder {
public:
    TemporaryFolder() = default;
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder() { std::filesystem::remove_all(Path); }

    const std::filesystem::path Path = [] {
        std::string name = (std::filesystem::temp_directory_path() / "vantrell-XXXXXX").string();
        return std::filesystem::path(mkdtemp(name.data()));
    }();
};

}  // namespace Vantrell
