/*
 * Replaces a file by writing a draft in the same folder, forcing it to the disk and renaming it
 * over the old file, so that a reader finds either the old content or the new. A lock on the
 * folder keeps writers that come through ReplaceWholeFile apart, in other processes too. Reading,
 * removing and putting aside take no lock.
 */
#include "foundation/whole_file.h"

#include <array>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <sys/file.h>
#include <sys/stat.h>
#include <tuple>
#include <unistd.h>

#include "foundation/log.h"

namespace Vantrell {

namespace {

bool WriteToDisk(int file, std::string_view content) {
    while (!content.empty()) {
        const ssize_t written = write(file, content.data(), content.size());
        // An interrupted write is tried again, and after a short one the loop goes on with the
        // rest.
        if (written < 0 && errno != EINTR) return false;
        if (written > 0) content.remove_prefix(written);
    }
    // Has to succeed before the renaming, or a power cut could leave the new name on content that
    // never reached the disk.
    return fsync(file) == 0;
}

class OpenFile {
public:
    OpenFile(const std::filesystem::path& path, int flags) : Number(open(path.c_str(), flags | O_CLOEXEC, 0600)) {}
    // A copy would close the same number twice.
    OpenFile(const OpenFile&) = delete;
    ~OpenFile() {
        if (Number >= 0) close(Number);
    }

    const int Number;
};

std::filesystem::path FolderOf(const std::filesystem::path& file) {
    return file.has_parent_path() ? file.parent_path() : ".";
}

// Always the same, so that one which a crash left behind goes with the next writing or removal.
std::string DraftOf(const std::filesystem::path& file) { return file.string() + ".draft"; }

// Where the system allows it, the draft gets its name only once it is written, which takes nearly all of the time.
bool WriteDraft(const std::filesystem::path& file, std::string_view content) {
    const std::string draft = DraftOf(file);
    // A draft left behind would make both linkat and O_EXCL below fail.
    unlink(draft.c_str());
#ifdef O_TMPFILE
    // Without a name the file vanishes by itself when the writing fails or the process ends.
    if (const OpenFile nameless(FolderOf(file), O_TMPFILE | O_WRONLY); nameless.Number >= 0) {
        if (!WriteToDisk(nameless.Number, content)) return false;
        const std::string own = "/proc/self/fd/" + std::to_string(nameless.Number);
        // The path in /proc is a link; the flag makes the new name lead to the file behind it. If
        // this fails, the draft is written again under its name.
        if (linkat(AT_FDCWD, own.c_str(), AT_FDCWD, draft.c_str(), AT_SYMLINK_FOLLOW) == 0) return true;
    }
#endif
    const OpenFile named(draft, O_CREAT | O_EXCL | O_WRONLY);
    return named.Number >= 0 && WriteToDisk(named.Number, content);
}

}  // namespace

std::optional<std::string> ReadWholeFile(const std::filesystem::path& file) {
    std::error_code error;
    if (!is_regular_file(file, error)) return {};
    std::ifstream stream(file, std::ios::binary);
    std::string content;
    // The last part is usually short, which already counts as a failed read; hence the test of
    // gcount and not of the stream. 100,000 bytes come as 65,536 and 34,464.
    for (std::array<char, 1 << 16> part; stream.read(part.data(), part.size()), stream.gcount() > 0;) {
        content.append(part.data(), stream.gcount());
    }
    if (!stream.is_open() || stream.bad()) return {};
    return content;
}

bool ReplaceWholeFile(const std::filesystem::path& file, std::string_view content) {
    // Stays open to the end of the function, and closing it releases the lock.
    const OpenFile folder(FolderOf(file), O_RDONLY);
    flock(folder.Number, LOCK_EX);  // two writers would share the draft
    if (WriteDraft(file, content) && std::rename(DraftOf(file).c_str(), file.c_str()) == 0) {
        GiveToOwnerOfFolder(file);
        return true;
    }
    Core::Log::Loggers::System.Error("{0} can't be written: {1}", file.string(), std::strerror(errno));
    unlink(DraftOf(file).c_str());
    return false;
}

void RemoveWholeFile(const std::filesystem::path& file) {
    unlink(DraftOf(file).c_str());
    unlink(file.c_str());
}

void GiveToOwnerOfFolder(const std::filesystem::path& file) {
    struct stat folder {};
    if (stat(FolderOf(file).c_str(), &folder) != 0) return;
    std::ignore = lchown(file.c_str(), folder.st_uid, folder.st_gid);  // what a link leads to stays whose it is
}

std::filesystem::path PutAside(const std::filesystem::path& file) {
    std::error_code error;
    std::filesystem::path aside = file.string() + ".broken";
    // Asks about the link itself, so a link that leads nowhere also counts as a name in use. The
    // names tried are ".broken", ".broken2", ".broken3" and so on.
    for (int number = 2; exists(symlink_status(aside, error)); ++number) {
        aside = file.string() + ".broken" + std::to_string(number);
    }
    rename(file, aside, error);
    return error ? std::filesystem::path() : aside;
}

}  // namespace Vantrell
