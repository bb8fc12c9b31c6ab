#include "foundation/whole_file.h"

#include <cstdio>
#include <cstring>
#include <fstream>
#include <unistd.h>

#include "foundation/log.h"

namespace Vantrell {

namespace {

bool WriteToDisk(int file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) content.remove_prefix(written);
    }
    return fsync(file) == 0;
}

}  // namespace

std::optional<std::string> ReadWholeFile(const std::filesystem::path& file) {
    std::error_code error;
    if (!is_regular_file(file, error)) return {};
    std::ifstream stream(file, std::ios::binary);
    std::string content(std::istreambuf_iterator<char>(stream), {});
    if (!stream.is_open() || stream.bad()) return {};
    return content;
}

bool ReplaceWholeFile(const std::filesystem::path& file, std::string_view content) {
    std::string beside = file.string() + ".XXXXXX";
    const int draft = mkstemp(beside.data());
    const bool replaced = draft >= 0 && WriteToDisk(draft, content) && std::rename(beside.c_str(), file.c_str()) == 0;
    if (!replaced) Core::Log::Loggers::System.Error("{0} can't be written: {1}", file.string(), std::strerror(errno));
    if (draft >= 0) close(draft);
    if (draft >= 0 && !replaced) unlink(beside.c_str());
    return replaced;
}

}  // namespace Vantrell
