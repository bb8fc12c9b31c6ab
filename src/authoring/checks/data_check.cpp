/*
 * Runs all checks in turn on one AuthoredData, which parses each file once and gathers the
 * problems. At the end, repeated lines are dropped and the first of each stays in its place, so a
 * check may report the same thing many times.
 */
#include "authoring/checks/data_check.h"

#include <set>

#include "foundation/format.h"
#include "foundation/json/document.h"
#include "foundation/json/search.h"
#include "foundation/services/data_files.h"

namespace Vantrell::Authoring {

namespace {

// The last two need data in which the others found nothing.
constexpr DataCheck checks[] = {CheckConfiguration, CheckPowerups, CheckRaceData,    CheckNetwork,  CheckTables,
                                CheckReferences,    CheckTexts,    CheckSlowRunners, CheckHighJumps};

}  // namespace

// The empty entry goes in before the file is read, so a missing or broken one isn't tried or
// reported again. A broken file is reported here, but a missing one isn't: that is up to the
// caller. The result belongs to this object.
const Json::Node* AuthoredData::Read(std::string_view path) {
    auto file = _files.find(path);
    if (file == _files.end()) {
        file = _files.emplace(path, nullptr).first;
        if (const auto text = Current<DataFiles>().Read(path)) {
            try {
                file->second = std::make_shared<Json::Node>(Json::ParseDocument(*text, path));
                for (const std::string& key : Json::FindDoubleKeys(*file->second))
                    Report(path, key, "stands here twice");
            } catch (const JsonError& error) {
                Problems.push_back(error.what());
            }
        }
    }
    return file->second.get();
}

void AuthoredData::Report(std::string_view path, std::string_view field, std::string_view problem) {
    Problems.push_back(Format("{0}: {1}: {2}", path, field, problem));
}

std::vector<std::string> CheckData() {
    AuthoredData data;
    for (const DataCheck check : checks) check(data);
    std::set<std::string> told;
    std::erase_if(data.Problems, [&](const std::string& problem) { return !told.insert(problem).second; });
    return std::move(data.Problems);
}

}  // namespace Vantrell::Authoring
