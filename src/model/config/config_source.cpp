/*
 * Finds each configuration file in one of two places: as a downloaded copy below _downloads, or
 * among the shipped files that DataFiles reads. Locate decides by whether the copy exists, and
 * reading and describing a file follow its answer. Nothing is remembered between calls, so a copy
 * that appears or goes counts from the next call on.
 */
#include "model/config/config_source.h"

#include <set>

#include "foundation/collections/lists.h"
#include "foundation/services/data_files.h"
#include "foundation/services/device.h"
#include "foundation/whole_file.h"

namespace Vantrell::Game {

namespace fs = std::filesystem;

namespace {

// "Dynamic/awards" becomes "Config/Dynamic/awards.json".
std::string ShippedPath(std::string_view filename) { return "Config/" + std::string(filename) + ".json"; }

}  // namespace

ConfigSource ConfigSource::OfThisDevice() { return ConfigSource(Current<Device>().PersistentFolder() / "Config"); }

fs::path ConfigSource::GetWritePath(std::string_view filename) const {
    return _downloads / (std::string(filename) + ".json");
}

ConfigFileLocation ConfigSource::Locate(std::string_view filename) const {
    std::error_code error;
    // With the error code, a path that can't be examined counts as not downloaded instead of
    // throwing.
    return fs::is_regular_file(GetWritePath(filename), error) ? ConfigFileLocation::Downloaded
                                                              : ConfigFileLocation::Local;
}

std::vector<std::string> ConfigSource::List(std::string_view folder) const {
    std::vector<std::string> filenames;
    const auto add = [&](const fs::path& file) {
        const std::string filename = std::string(folder) + "/" + file.stem().string();
        // A file that is both shipped and downloaded is listed once, at its shipped place.
        if (file.extension() == ".json" && !Utils::Extensions::Contains(filenames, filename))
            filenames.push_back(filename);
    };
    for (const std::string& file : Current<DataFiles>().List("Config/" + std::string(folder))) add(file);

    std::error_code noFolder;
    // If the folder can't be opened, the iterator equals the end and adds nothing.
    const fs::directory_iterator downloaded(_downloads / folder, noFolder);
    // The set sorts the paths, since a directory is read in no particular order.
    for (const fs::path& file : std::set<fs::path>(begin(downloaded), end(downloaded))) add(file);
    return filenames;
}

std::string ConfigSource::Describe(std::string_view filename) const {
    return (Locate(filename) == ConfigFileLocation::Downloaded ? "downloaded " : "") + ShippedPath(filename);
}

std::optional<std::string> ConfigSource::GetText(ConfigFileLocation location, std::string_view filename) const {
    if (location == ConfigFileLocation::Local) return Current<DataFiles>().Read(ShippedPath(filename));
    std::optional<std::string> text = ReadWholeFile(GetWritePath(filename));
    // During a reload this throw is what makes ReloadOrUseShippedFiles delete the downloads and
    // try again.
    if (!text) throw std::runtime_error("The downloaded " + ShippedPath(filename) + " can't be read");
    return text;
}

}  // namespace Vantrell::Game
