/*
 * Checks that the names of assets and templates in plain data files lead to something.
 * CheckNamedAssets reads the table of places, lets CheckPlace visit the fields of each and try
 * every name that isn't empty, and gathers all names it met. Only then can it tell which entries
 * of stillMissing are named nowhere. Nothing is returned: the findings go to ReportDataMistake,
 * under the table's own file or the file that holds the name.
 */
#include "platform/scenes/named_assets.h"

#include <algorithm>
#include <set>

#include "foundation/format.h"
#include "foundation/json/search.h"
#include "foundation/services/data_files.h"
#include "platform/scenes/data_check.h"
#include "platform/scenes/data_reader.h"
#include "platform/scenes/references.h"

namespace Vantrell {

namespace {

constexpr std::string_view namedAssetsFile = "named_assets.json";

struct NamedAssets {
    struct Place {
        std::string file, fields, kind;
        static constexpr auto Fields() {
            return FieldList(Field<&Place::file>(), Field<&Place::fields>(), Field<&Place::kind>());
        }
    };
    std::vector<Place> places;
    std::vector<std::string> stillMissing;
    static constexpr auto Fields() {
        return FieldList(Field<&NamedAssets::places>(), Field<&NamedAssets::stillMissing>());
    }
};

// Null when it is missing, or no JSON, which is told elsewhere.
Json::Node ReadDocumentOrNull(std::string_view path) try {
    return Json::ParseDocument(Current<DataFiles>().Read(path).value_or("null"), path);
} catch (const JsonError&) {
    return {};
}

// Asks for the file alone, in any case of letters, whether or not its content can be made into an
// object.
bool HasFileNamed(std::string_view name) {
    return std::ranges::any_of(
        ListFilesBelow(""), [&](const std::string& path) { return Json::EqualInAnyCase(NameOfDataFile(path), name); });
}

// An unknown kind never resolves. "Template" is no class of asset, so it is handled before the
// types are searched.
bool Resolves(const std::string& kind, const std::string& name) {
    if (kind == "Template") return FindTemplate(name) != nullptr;
    const AnyObjectType* type = AnyObjectType::Find(kind);
    const Asset* asset = type ? FindAnyAsset(name, type) : nullptr;
    return asset && asset->GetType().IsOrDerivesFrom(*type);
}

// Returns the names that stand there.
std::set<std::string> CheckPlace(const NamedAssets::Place& place, const std::vector<std::string>& stillMissing) {
    const bool isKindKnown = place.kind == "Template" || AnyObjectType::Find(place.kind);
    std::set<std::string> names;
    Json::VisitFields(
        ReadDocumentOrNull(place.file), place.fields, [&](const std::string& field, const std::string& name) {
            // Empty names are kept too: they prove that the field exists, which the check for an
            // empty set below relies on.
            names.insert(name);
            if (name.empty()) return;
            // A name that doesn't resolve stays unreported while it is listed, unless its kind is
            // unknown and a file of that name exists already.
            const bool isListed = std::ranges::count(stillMissing, name) > 0;
            if (Resolves(place.kind, name)) {
                if (isListed)
                    ReportDataMistake(namedAssetsFile, "stillMissing", name + " exists by now; take it off the list");
            } else if (!isKindKnown && HasFileNamed(name)) {  // the class that was to come has got another name
                ReportDataMistake(namedAssetsFile, "places",
                                  Format("{0} has a file, but there is no class {1}", name, place.kind));
            } else if (!isListed) {
                ReportDataMistake(place.file, field,
                                  Format("there is no {0} {1}{2}", place.kind, name, HintAtFile(name)));
            }
        });
    if (names.empty()) ReportDataMistake(namedAssetsFile, "places", Format("{0} has no {1}", place.file, place.fields));
    return names;
}

}  // namespace

void CheckNamedAssets() {
    NamedAssets table;
    JsonMistakes mistakes;
    // Without a readable table both lists stay empty, and nothing further is checked.
    if (const Json::Node written = ReadDocumentOrNull(namedAssetsFile); !written.is_null()) {
        mistakes.ReadWithin("", [&] { Json::Read(written, table); });
    }
    for (const auto& [field, problem] : mistakes.Found) ReportDataMistake(namedAssetsFile, field, problem);

    std::set<std::string> named;
    // One set for all places, since a listed name needs to stand in only one of them.
    for (const NamedAssets::Place& place : table.places) named.merge(CheckPlace(place, table.stillMissing));
    for (const std::string& name : table.stillMissing) {
        if (!named.contains(name))
            ReportDataMistake(namedAssetsFile, "stillMissing", name + " is named nowhere; take it off the list");
    }
}

}  // namespace Vantrell
