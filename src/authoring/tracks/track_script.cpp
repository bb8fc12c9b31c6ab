/*
 * Turns the script of tracks into finished scenes and maps. ReadTracks cuts the text into words
 * and hands them on in order: `map` starts a track and its TrackBuilder, words with a capital
 * walk, the others put objects down, and `end` has the scene written and the map exported from it.
 * A mistake thrown on the way gets its line and word there. GenerateMapFiles then turns the
 * finished tracks into files.
 */
#include "authoring/tracks/track_script.h"

#include <algorithm>
#include <cctype>
#include <optional>
#include <stdexcept>

#include "authoring/tracks/track_builder.h"
#include "engine/fixed_json.h"
#include "foundation/collections/ordered_map.h"
#include "foundation/json/document.h"
#include "foundation/json/write_json.h"
#include "foundation/services/data_files.h"
#include "foundation/services/service.h"
#include "platform/frame/world.h"
#include "platform/scenes/data_reader.h"
#include "race/track/map_info.h"
#include "simulation/config/config_paths.h"

namespace Vantrell::Authoring {

using namespace Qelm;

namespace {

// Such as `F60`, `pad`, or `lift(to=0,4)`.
struct Word {
    // Both views point into the script, so a word is valid only while that text lives. The options
    // are empty for `pad` and for `pad()` alike.
    std::string_view text;
    std::string_view options;
    int line = 0;
};

std::runtime_error Mistake(const Word& word, std::string_view problem) {
    return std::runtime_error(Format("{0}: line {1}: {2}: {3}", tracksFile, word.line, word.text, problem));
}

// `F60 lift(to=0,4)` gives two words: F60 without options, and lift with `to=0,4`. Blanks within
// brackets stay part of the options.
std::vector<Word> SplitIntoWords(std::string_view script) {
    constexpr std::string_view blanks = " \t\r";
    std::vector<Word> words;
    for (int number = 1; !script.empty(); ++number) {
        std::string_view line = script.substr(0, script.find('\n'));
        // The last line may have no line break after it; without the min, one character too many
        // would be removed.
        script.remove_prefix(std::min(line.size() + 1, script.size()));
        // Comments are cut off before brackets are looked for, so a # within brackets leaves them
        // unclosed.
        line = line.substr(0, line.find('#'));
        for (size_t start; (start = line.find_first_not_of(blanks)) != line.npos;) {
            line.remove_prefix(start);
            // A bracket belongs to a word only if it follows directly: `pad (x)` gives `pad` and
            // then a word with an empty text and the options `x`.
            Word word{line.substr(0, line.find_first_of(" \t\r(")), {}, number};
            line.remove_prefix(word.text.size());
            if (line.starts_with('(')) {
                // The first closing bracket on the same line ends the options, so brackets can't
                // be nested.
                const size_t end = line.find(')');
                if (end == line.npos) throw Mistake(word, "the bracket isn't closed");
                word.options = line.substr(1, end - 1);
                line.remove_prefix(end + 1);
            }
            words.push_back(word);
        }
    }
    return words;
}

// An id of 0 counts as missing, which is why 0 can stand in for an absent one.
Track ReadHeader(Options& options) {
    constexpr std::pair<std::string_view, QelmTheme> themes[] = {
        {"forest", QelmTheme::Forest}, {"candy", QelmTheme::Candy}, {"cloudy", QelmTheme::Cloudy}};
    constexpr std::pair<std::string_view, QelmMapCategory> categories[] = {{"flat", QelmMapCategory::Flat},
                                                                           {"vertical", QelmMapCategory::Vertical}};
    Track track;
    MapHeader& header = track.header;
    header.mapId = options.Count("id", 0);
    header.displayName = options.Text("name");
    if (header.mapId == 0 || header.displayName.empty()) throw std::runtime_error("id and name were expected");
    header.theme = options.OneOf("theme", themes);
    header.Category = options.OneOf("category", categories);
    header.mapPool = options.Count("pool", 0);

    // Copied while the underscores are still there: the name Big_Hill is shown as `Big Hill`, and
    // its scene is called `BigHill` unless the options name another.
    std::string sceneName = header.displayName;
    std::erase(sceneName, '_');
    track.scene = {header.mapId, options.Text("scene", sceneName)};
    std::ranges::replace(header.displayName, '_', ' ');
    return track;
}

// The data folder as it will be once that file is written.
class FilesWith final : public DataFiles {
public:
    explicit FilesWith(const GeneratedFile& file) : _file(file) {}

    std::optional<std::string> Read(std::string_view path) override {
        return path == _file.path ? _file.text : _others.Read(path);
    }
    // Listings are passed on unchanged, so the file held here can be read by its path but isn't
    // added to them.
    std::vector<std::string> List(std::string_view folder) override { return _others.List(folder); }
    std::vector<std::string> ListFolders(std::string_view folder) override { return _others.ListFolders(folder); }

private:
    const GeneratedFile& _file;
    // Has to stand before _use: members are initialized in this order, and the service that was
    // current must be fetched before this object takes its place.
    DataFiles& _others = Current<DataFiles>();
    Use<DataFiles> _use{*this};
};

// From the very text that the game will read, so that views and entities get their places from the same floats.
Game::ExportedMap Export(const GeneratedFile& sceneFile) {
    // Has to exist before the reader opens the path, as the scene is not among the other data
    // files yet.
    const FilesWith files(sceneFile);
    DataReader reader(sceneFile.path);
    reader.Open();
    const DataReader::Scene scene = reader.ReadScene();
    // Only the first root is looked at and exported, so the MapInfo must sit on that one.
    SceneObject* root = scene.roots.empty() ? nullptr : scene.roots.front().get();
    const auto* info = root ? root->GetComponent<Game::MapInfo>() : nullptr;
    if (!info) throw std::runtime_error("the template of the track has no MapInfo");
    Game::ExportedMap exported = info->Export(scene.name, {&root, 1});
    if (!exported.Problems.empty()) throw std::runtime_error(exported.Problems.front());
    return exported;
}

// What the race assumes anyway isn't written.
std::string WriteMap(const MapConfig& map) {
    Json::Node document = Json::ParseDocument(WriteJson(map, Omit::Defaults), "a generated map");
    for (const char* list : {"Terrains", "GameplayObjects"}) {
        for (Json::Node& chunk : document[list]) {
            // These lists are dropped where they are empty; one with entries stays. That is done
            // on the parsed document, before it is laid out.
            for (const char* member : {"toTigger", "SlamPercentages", "JumpPercentages"}) {
                if (chunk[member].empty()) chunk.erase(member);
            }
        }
    }
    return LayOutJson(document);
}

std::string WriteList(const auto& recordsById) {
    return LayOutJson(Json::ParseDocument(WriteJson(recordsById, Omit::Absent), "a generated list"));
}

}  // namespace

std::vector<Track> ReadTracks(std::string_view script) {
    // Declared before the builder, so that it is destroyed after it.
    const World world;  // holds the templates
    std::vector<Track> tracks;
    // Holds a value exactly between `map` and `end`; meanwhile the last of the tracks is the one
    // being built.
    std::optional<TrackBuilder> builder;
    const auto read = [&](std::string_view word, Options& options) {
        if (word == "map" && !builder) {
            const Track track = ReadHeader(options);
            // The new track is added only after this test, so it can't be found as its own
            // duplicate.
            if (std::ranges::any_of(tracks,
                                    [&](const Track& other) { return other.header.mapId == track.header.mapId; })) {
                throw std::runtime_error("another map has this id");
            }
            tracks.push_back(track);
            builder.emplace(track.header, track.scene.Filename, options.Text("look"));
        } else if (word == "map" || !builder) {
            throw std::runtime_error("a track stands between map(…) and end");
        } else if (word == "end") {
            GeneratedFile sceneFile{DataPath("scenes", tracks.back().scene.Filename), builder->Finish()};
            Game::ExportedMap exported = Export(sceneFile);
            // What was exported takes the place of what ReadHeader gave, so from here on the ids
            // of later tracks are compared with the exported one.
            tracks.back() = {exported.Header, exported.Scene, std::move(exported.Map), std::move(sceneFile)};
            // `F60` becomes Walk with F and the number 60. The test for an empty word protects
            // front(), and the cast is needed because isupper is undefined for negative
            // characters.
            builder.reset();
        } else if (!word.empty() && std::isupper(static_cast<unsigned char>(word.front()))) {
            builder->Walk(word.front(), ReadNumbers(word.substr(1)));
        } else {
            builder->Place(word, options);
        }
    };

    // The whole script is split first, so an unclosed bracket anywhere is reported before a track
    // is built, and outside the try, which would add the line a second time.
    const std::vector<Word> words = SplitIntoWords(script);
    for (const Word& word : words) {
        try {
            Options options(word.options);
            read(word.text, options);
            // Comes after the word has been carried out, since only then have its options been
            // asked for.
            options.RefuseUnknown();
        } catch (const std::runtime_error& error) {
            throw Mistake(word, error.what());
        }
    }
    // There is a last word here, because only a word can have started the builder.
    if (builder) throw Mistake(words.back(), "the track has no end");
    return tracks;
}

// Two tracks give six files: a scene and a map for each, then the headers and the scene list. A
// script without tracks still gives the two lists.
std::vector<GeneratedFile> GenerateMapFiles() {
    const std::optional<std::string> script = Current<DataFiles>().Read(tracksFile);
    if (!script) throw std::runtime_error(Format("{0}: the file is missing", tracksFile));

    std::vector<GeneratedFile> files;
    OrderedMap<int, MapHeader> headers;
    OrderedMap<int, MapSceneIndex> scenes;
    for (const auto& [header, scene, map, sceneFile] : ReadTracks(*script)) {
        headers[header.mapId] = header;
        scenes[header.mapId] = scene;
        files.push_back(sceneFile);
        files.push_back({ConfigPaths::Map(header.mapId), WriteMap(map)});
    }
    files.push_back({std::string(ConfigPaths::MapHeaders), WriteList(headers)});
    files.push_back({std::string(ConfigPaths::MapScenes), WriteList(scenes)});
    return files;
}

}  // namespace Vantrell::Authoring
