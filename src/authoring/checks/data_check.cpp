#include "authoring/checks/data_check.h"

#include "foundation/format.h"
#include "foundation/json/document.h"
#include "foundation/services/data_files.h"

namespace Vantrell::Authoring {

namespace {

constexpr DataCheck checks[] = {CheckConfiguration, CheckPowerups,   CheckRaceData, CheckNetwork,
                                CheckTables,        CheckReferences, CheckTexts};

// Of two entries with the same key the game would keep only one.
void ReportDoubleKeys(AuthoredData& data, std::string_view file, const Json::Node& node, const std::string& path) {
    std::map<std::string, int> uses;
    size_t index = 0;
    for (const auto& [key, value] : node.items()) {
        const std::string name = node.is_array() ? std::to_string(index++) : key;
        const std::string field = path.empty() ? name : path + "." + name;
        if (++uses[name] == 2) data.Report(file, field, "stands here twice");
        if (value.is_structured()) ReportDoubleKeys(data, file, value, field);
    }
}

}  // namespace

const Json::Node* AuthoredData::Read(std::string_view path) {
    auto file = _files.find(path);
    if (file == _files.end()) {
        file = _files.emplace(path, nullptr).first;
        if (const auto text = Current<DataFiles>().Read(path)) {
            try {
                file->second = std::make_shared<Json::Node>(Json::ParseDocument(*text, path));
                ReportDoubleKeys(*this, path, *file->second, "");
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
    return std::move(data.Problems);
}

}  // namespace Vantrell::Authoring
