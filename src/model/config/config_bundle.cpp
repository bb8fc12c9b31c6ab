/*
 * Packs configuration files into a zip archive named by their hash, and installs such an archive
 * on the device. Packing happens in memory alone. Installing writes the archive to a download
 * folder, unpacks it there within limits on names, count and size, and builds a trial Config from
 * the result. Only then are the files renamed into the folder from which Config::Reload reads. A
 * throw before that renaming leaves the live files untouched.
 */
#include "model/config/config_bundle.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <fstream>
#include <openssl/sha.h>
#include <span>
#include <zip.h>

#include "foundation/format.h"
#include "foundation/services/device.h"
#include "foundation/text/base64.h"
#include "model/config/config.h"
#include "model/config/config_source.h"

namespace Vantrell::Game {

namespace fs = std::filesystem;

namespace {

// A hundred times what the game needs. A small archive can unpack to more than the disk holds.
constexpr size_t mostBytes = 16 << 20;
// Entries for folders count as well, since Unpack checks the number before it skips them.
constexpr zip_int64_t mostEntries = 1000;

using Archive = std::unique_ptr<zip_t, decltype(&zip_discard)>;
using Entry = std::unique_ptr<zip_file_t, decltype(&zip_fclose)>;

void WriteFile(const fs::path& path, std::string_view content) {
    fs::create_directories(path.parent_path());
    std::ofstream file(path, std::ios::binary);
    file.write(content.data(), static_cast<std::streamsize>(content.size()));
    // Closing writes out what is still buffered, so a full disk may show only here. The stream
    // keeps an earlier failure, which lets the one check below cover opening, writing and closing.
    file.close();
    if (!file) throw std::runtime_error(Format("{0} can't be written", path.filename().string()));
}

bool LeavesItsFolder(std::string_view name) {
    const fs::path path(name);
    // A backslash is refused everywhere, because only some platforms take it for a separator.
    // Whole parts are compared with "..", so "a..b.json" passes and "BattlePass/../x.json"
    // doesn't.
    return path.has_root_path() || name.find('\\') != name.npos ||
           std::find(path.begin(), path.end(), "..") != path.end();
}

// What an entry says about its own size may be a lie. Reading to its end also checks its sum.
std::string ReadEntry(zip_t* archive, zip_int64_t index, size_t most) {
    const Entry entry(zip_fopen_index(archive, index, 0), zip_fclose);
    if (!entry) throw std::runtime_error(Format("The bundle is broken: {0}", zip_strerror(archive)));
    std::string content;
    char piece[16384];
    while (const zip_int64_t length = zip_fread(entry.get(), piece, sizeof piece)) {
        // Must come before the append, where a negative length would turn into a huge size. A
        // length of 0 is the end of the entry and ends the loop.
        if (length < 0) throw std::runtime_error(Format("The bundle is broken: {0}", zip_file_strerror(entry.get())));
        content.append(piece, length);
        // Asked after each piece, so an entry gets at most 16384 bytes past the limit before it is
        // given up.
        if (content.size() > most) throw std::runtime_error("The bundle is too large");
    }
    return content;
}

// Makes plain files and folders only, so that no link can lead a later entry elsewhere.
void Unpack(const fs::path& file, const fs::path& folder) {
    const Archive archive(zip_open(file.c_str(), ZIP_RDONLY, nullptr), zip_discard);
    if (!archive) throw std::runtime_error("The bundle is no zip archive, or not all of one");
    const zip_int64_t count = zip_get_num_entries(archive.get(), 0);
    if (count < 1 || count > mostEntries) throw std::runtime_error(Format("The bundle has {0} entries", count));

    fs::create_directories(folder);
    // One budget for all entries together: after a file of 6 MiB, 10 of the 16 MiB are left for
    // the rest. ReadEntry throws beyond what it is given, so the subtraction below can't wrap
    // around.
    size_t bytesLeft = mostBytes;
    for (zip_int64_t index = 0; index < count; ++index) {
        const char* name = zip_get_name(archive.get(), index, 0);
        if (!name || LeavesItsFolder(name))
            throw std::runtime_error(Format("The bundle's entry {0} leaves its folder", name));
        // A name such as "BattlePass/" stands for a folder. WriteFile makes the folders that files
        // need, so nothing is lost by skipping it.
        if (!fs::path(name).has_filename()) continue;
        const std::string content = ReadEntry(archive.get(), index, bytesLeft);
        bytesLeft -= content.size();
        WriteFile(folder / name, content);
    }
}

// Each of the two steps is whole or not at all. Between them the shipped files count, with their own hash.
void Replace(const fs::path& live, const fs::path& checked, const fs::path& aside) {
    fs::create_directories(live.parent_path());
    // A folder can't be renamed onto one that holds files, so the live one moves aside first. At
    // the first installation there is none, and only the second rename runs.
    if (fs::exists(live)) fs::rename(live, aside);
    fs::rename(checked, live);
}

void Check(bool isDone) {
    if (!isDone) throw std::runtime_error("The configuration can't be packed");
}

// In letters that can stand in an address.
std::string HashOf(const std::map<std::string, std::string>& files) {
    std::string all;
    // The map is sorted, so the order in which files were added doesn't matter. The zero bytes
    // mark where name and content end: without them "ab" with "c" would hash like "a" with "bc".
    for (const auto& [name, content] : files) all += name + '\0' + content + '\0';
    std::array<uint8_t, SHA256_DIGEST_LENGTH> sum;
    SHA256(reinterpret_cast<const uint8_t*>(all.data()), all.size(), sum.data());
    // 12 bytes make exactly 16 letters of Base64, so no "=" is added at the end.
    std::string hash = ToBase64(std::span(sum).first(12));
    std::ranges::replace(hash, '/', '-');
    std::ranges::replace(hash, '+', '_');
    return hash;
}

std::string Pack(const std::map<std::string, std::string>& files) {
    const std::unique_ptr<zip_source_t, decltype(&zip_source_free)> memory(
        zip_source_buffer_create(nullptr, 0, 0, nullptr), zip_source_free);
    Check(memory != nullptr);
    zip_source_keep(memory.get());  // the archive lets go of it once
    Archive archive(zip_open_from_source(memory.get(), ZIP_TRUNCATE, nullptr), zip_discard);
    Check(archive != nullptr);
    for (const auto& [name, content] : files) {
        // The source only refers to the content and doesn't copy it. The files must therefore stay
        // unchanged until zip_close has written them.
        zip_source_t* source = zip_source_buffer(archive.get(), content.data(), content.size(), 0);
        Check(source && zip_file_add(archive.get(), name.c_str(), source, ZIP_FL_ENC_UTF_8) >= 0);
    }
    Check(zip_close(archive.get()) == 0);
    // A successful zip_close has already freed the archive, so the deleter must not discard it
    // again. After a failed one, the throw above leaves that to the deleter.
    static_cast<void>(archive.release());

    Check(zip_source_open(memory.get()) == 0);
    // The position at the end is the size of the finished archive. Reading then starts over from
    // the front.
    zip_source_seek(memory.get(), 0, SEEK_END);
    std::string bytes(zip_source_tell(memory.get()), '\0');
    zip_source_seek(memory.get(), 0, SEEK_SET);
    Check(zip_source_read(memory.get(), bytes.data(), bytes.size()) == std::ssize(bytes));
    zip_source_close(memory.get());
    return bytes;
}

}  // namespace

ConfigBundle PackConfigBundle(std::map<std::string, std::string> files) {
    // Taken before configHash.json joins the files, since a hash can't cover the file that holds
    // it.
    std::string hash = HashOf(files);
    files["configHash.json"] = hash;
    return {std::move(hash), Pack(files)};
}

bool IsSafeConfigHash(std::string_view configHash) {
    const auto isAllowed = [](unsigned char letter) {
        // The test for 128 comes first because isalnum depends on the locale for higher values.
        return (letter < 128 && std::isalnum(letter)) ||
               std::string_view("-_.=+").find(letter) != std::string_view::npos;
    };
    return !configHash.empty() && configHash.front() != '.' &&
           std::all_of(configHash.begin(), configHash.end(), isAllowed);
}

void InstallConfigBundle(std::string_view configHash, std::string_view archive) {
    if (!IsSafeConfigHash(configHash)) throw std::invalid_argument("The bundle's hash can't name a file");
    const fs::path downloads = Current<Device>().PersistentFolder() / "Downloads";
    const fs::path file = downloads / (std::string(configHash) + ".zip");
    const ConfigSource trial(downloads / "Unpacked");

    // Also clears what an interrupted installation left behind. Otherwise its files would mix with
    // the new ones, and an old "Replaced" folder could block the rename in Replace.
    fs::remove_all(downloads);
    WriteFile(file, archive);
    // Unpacked under "Dynamic" so that the trial finds names like "Dynamic/awards". For a file the
    // bundle lacks, the trial reads the shipped one.
    Unpack(file, trial.Downloads() / "Dynamic");
    Config::CheckIntegrity(trial);
    Replace(ConfigSource::OfThisDevice().Downloads() / "Dynamic", trial.Downloads() / "Dynamic",
            trial.Downloads() / "Replaced");

    std::error_code leftForTheNextDownload;
    // The new files are live by now, so a failure to clean up must not make the installation count
    // as failed.
    fs::remove_all(trial.Downloads(), leftForTheNextDownload);
}

}  // namespace Vantrell::Game
