// A small file that speaks for a process, and says nothing any more once that is gone, however it ended.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Vantrell {

class LivingFile {
public:
    // The content ends with a line break. Throws std::system_error.
    LivingFile(const std::filesystem::path& file, std::string_view content);
    ~LivingFile();
    LivingFile(const LivingFile&) = delete;
    LivingFile& operator=(const LivingFile&) = delete;

    static std::optional<std::string> Read(const std::filesystem::path& file);  // nothing unless its writer lives

private:
    const int _file;
};

}  // namespace Vantrell
