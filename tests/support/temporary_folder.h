// A folder that exists while this lives.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>
#include <unistd.h>

namespace Vantrell {

class TemporaryFolder {
public:
    TemporaryFolder() = default;
    TemporaryFolder(const TemporaryFolder&) = delete;
    // A server that ends with the test may still be writing.
    ~TemporaryFolder() {
        std::error_code problem;
        for (int tries = 0; tries < 100; ++tries) {
            std::filesystem::remove_all(Path, problem);
            if (!problem) return;
            usleep(20'000);
        }
    }

    const std::filesystem::path Path = [] {
        std::string name = (std::filesystem::temp_directory_path() / "vantrell-XXXXXX").string();
        return std::filesystem::path(mkdtemp(name.data()));
    }();
};

}  // namespace Vantrell
