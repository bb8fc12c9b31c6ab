/*
 * A lock on the open file tells whether its writer lives: the constructor takes it and keeps the
 * descriptor until destruction, and Read only tries whether it is taken.
 */
#include "foundation/living_file.h"

#include <fcntl.h>
#include <sys/file.h>
#include <system_error>
#include <unistd.h>

#include "foundation/whole_file.h"

namespace Vantrell {

// The system ends the lock with the process.
LivingFile::LivingFile(const std::filesystem::path& file, std::string_view content)
    : _file(open(file.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600)) {
    // The lock comes before the emptying, so a second writer waits and leaves the living one's
    // content alone.
    if (_file < 0 || flock(_file, LOCK_EX) != 0 || ftruncate(_file, 0) != 0 ||
        write(_file, content.data(), content.size()) != std::ssize(content)) {
        // Copied first, because close may change errno.
        const std::error_code error(errno, std::generic_category());
        if (_file >= 0) close(_file);
        throw std::system_error(error, file.string());
    }
}

LivingFile::~LivingFile() { close(_file); }

std::optional<std::string> LivingFile::Read(const std::filesystem::path& file) {
    const int probe = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (probe < 0) return {};
    const bool isHeld = flock(probe, LOCK_SH | LOCK_NB) != 0;
    close(probe);
    const std::optional<std::string> content = isHeld ? ReadWholeFile(file) : std::nullopt;
    // Content without its final line break is still being written, so it counts as nothing.
    return content && content->ends_with('\n') ? content : std::nullopt;
}

}  // namespace Vantrell
