/*
 * Gathers the mistakes in the data files as lines of text. Each JSON file is first checked for
 * what holds in all of them; then the files of the named folders go through their usual readers,
 * which complain through ReportDataMistake. All complaints meet in Tell, which adds them to the
 * Findings of the world while a check runs and otherwise writes them to the log.
 */
#include "platform/scenes/data_check.h"

#include <algorithm>
#include <set>

#include "foundation/json/search.h"
#include "foundation/log.h"
#include "foundation/services/data_files.h"
#include "platform/animation/animation_controller.h"
#include "platform/art/sprite.h"
#include "platform/frame/world_state.h"
#include "platform/scenes/data_reader.h"
#include "platform/scenes/named_assets.h"
#include "platform/scenes/style_values.h"
#include "platform/text/translation_check.h"

namespace Vantrell {

namespace {

// The state of one check. Besides the lines it remembers which files are faulty, so that those who
// include them needn't complain about what only follows from that.
struct Findings {
    bool areCollected = false;
    std::vector<std::string> lines;
    std::set<std::string, std::less<>> faultyFiles;
};

// The folders whose files go by a name, which is looked for in lower case.
struct NamedFolder {
    std::string_view name;
    void (*read)(const std::string& name) = nullptr;  // where all files are of one kind
    std::string_view ending = ".json";
};
// Where no reader is given, as for shaders, only the letters of the file names are checked.
constexpr NamedFolder namedFolders[] = {
    {"shaders"},
    {"sounds"},
    {"sprites"},
    {"animations", [](const std::string& name) { FindAsset<AnimationController>(name); }, ".anim"},
    {"assets", [](const std::string& name) { FindAnyAsset(name, nullptr); }},
    {"templates", [](const std::string& name) { FindTemplate(name); }},
    {"scenes",
     [](const std::string& name) {
         DataReader reader(DataPath("scenes", name));
         if (reader.Open()) reader.ReadScene();
     }},
};

void CheckFolder(const NamedFolder& folder) {
    for (const std::string& path : ListFilesBelow(folder.name)) {
        if (path.ends_with(".md")) continue;
        // DataPath turns ASCII capitals into small letters before a file is looked up, so a file
        // named with capitals may not be found. It is told once and not read.
        if (std::ranges::any_of(path, [](char letter) { return letter >= 'A' && letter <= 'Z'; })) {
            ReportDataMistake(path, "", "the name of the file must be in lower case");
        } else if (folder.read && !path.ends_with(folder.ending)) {
            ReportDataMistake(path, "", Format("the name of the file must end with {0}", folder.ending));
        } else if (folder.read) {
            // What the reader returns is dropped; it is called for the mistakes that it reports on
            // the way.
            folder.read(NameOfDataFile(path));
        }
    }
}

// What holds for every JSON file, whoever reads it.
void CheckJson(const std::string& path) try {
    // A file that can't be read counts as empty text and is passed over here.
    const std::string json = Current<DataFiles>().Read(path).value_or("");
    if (json.find('{') == json.npos) return;  // a bare hash, for one, is no JSON in spite of its file's name
    for (const std::string& key : Json::FindDoubleKeys(Json::ParseDocument(json, path))) {
        ReportDataMistake(path, key, "stands here twice");
    }
    if (!path.starts_with("style/")) return;
    JsonMistakes mistakes;
    // Files below style/ are searched as a whole. In scenes, templates and assets DataReader looks
    // for unknown style values field by field, where it can name the object.
    FindUnknownStyleValues(Json::ParseDocument(FillInStyle(json), path), mistakes);
    for (const auto& [field, problem] : mistakes.Found) ReportDataMistake(path, field, problem);
} catch (const JsonError& error) {
    ReportDataMistake(path, error);
}

// A broken text is told once. Its readers see it with the values of the style put in, and so count other columns.
bool IsToldAlready(std::string_view path, std::string_view line) {
    const std::string broken = Format("{0}: parse error", path);
    return std::ranges::any_of(InWorld<Findings>().lines, [&](const std::string& told) {
        return told == line || (told.starts_with(broken) && line.starts_with(broken));
    });
}

void Tell(std::string_view path, const std::string& line) {
    if (!IsCheckingData()) return Core::Log::Loggers::Scene.Error("{0}", line);
    // The file is marked even if the line is a repetition and isn't added.
    InWorld<Findings>().faultyFiles.emplace(path);
    if (!IsToldAlready(path, line)) InWorld<Findings>().lines.push_back(line);
}

}  // namespace

std::vector<std::string> FindDataMistakes() {
    static const std::vector<std::string> ofTypes = AnyObjectType::FindMistakes();
    // This must come before anything is read: until areCollected is set, Tell writes to the log.
    // It also drops what an earlier check left, and begins with the mistakes of the types, which
    // are looked for only once.
    InWorld<Findings>() = {.areCollected = true, .lines = ofTypes};
    for (const std::string& path : ListFilesBelow("")) {
        if (path.ends_with(".json")) CheckJson(path);
    }
    // The path of the file is the part before the first colon.
    for (const std::string& line : FindSpriteMistakes()) Tell(line.substr(0, line.find(':')), line);
    for (const NamedFolder& folder : namedFolders) CheckFolder(folder);
    CheckNamedAssets();
    CheckTranslations();
    // Putting in empty findings also ends the check, so IsCheckingData is false again afterwards.
    return std::exchange(InWorld<Findings>(), {}).lines;
}

bool IsCheckingData() { return InWorld<Findings>().areCollected; }

void ReportDataMistake(std::string_view path, std::string_view place, std::string_view problem) {
    Tell(path, Format(place.empty() ? "{0}: {2}" : "{0}: {1}: {2}", path, place, problem));
}

void ReportDataMistake(std::string_view path, const JsonError& errorThatNamesIt) {
    Tell(path, errorThatNamesIt.what());
}

bool PassOnMistakes(const std::string& included, const std::string& including) {
    // Marking the including file carries the fault along a chain: if c is faulty and b includes
    // it, b is marked, and then a, which includes b. Without a running check the set stays empty
    // and the answer is false.
    auto& faulty = InWorld<Findings>().faultyFiles;
    if (!faulty.contains(included)) return false;
    faulty.insert(including);
    return true;
}

}  // namespace Vantrell
