// A copy of the game's data in memory, in which a test can make mistakes.
#pragma once

#include <fstream>
#include <stdexcept>

#include "support/memory_files.h"

namespace Vantrell {

class ShippedFiles : public MemoryFiles {
public:
    ShippedFiles() : MemoryFiles(Sound()) {}

    // The first place where a file has this text.
    void Change(const std::string& path, const std::string& written, const std::string& changed) {
        std::string& text = Files.at(path);
        const size_t place = text.find(written);
        if (place == text.npos) throw std::invalid_argument(path + " lacks " + written);
        text.replace(place, written.size(), changed);
    }

private:
    static const decltype(Files)& Sound() {
        static const auto files = [] {
            decltype(Files) files;
            for (const auto& entry : std::filesystem::recursive_directory_iterator("data")) {
                if (!entry.is_regular_file()) continue;
                std::ifstream file(entry.path(), std::ios::binary);
                files[entry.path().lexically_relative("data")].assign(std::istreambuf_iterator<char>(file), {});
            }
            return files;
        }();
        return files;
    }
};

}  // namespace Vantrell
