// Tells what is wrong with the files that people author below data/: the file, the field and the reason.
// What only has to exist elsewhere is a line of the table in references.cpp. Any other rule is a DataCheck in the table
// in data_check.cpp.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/json/read_json.h"

namespace Vantrell::Authoring {

// Files that several checks speak of.
constexpr std::string_view storeFile = "Config/Dynamic/storeConfig.json";
constexpr std::string_view awardsFile = "Config/Dynamic/awards.json";
constexpr std::string_view gameFile = "Config/Static/gameConfig.json";
constexpr std::string_view seasonFolder = "Config/Dynamic/BattlePass";
constexpr std::string_view runnerMovesFile = "templates/race/runnermoves.json";

class AuthoredData {
public:
    // A file as it is written, or null when it is missing or no JSON.
    const Json::Node* Read(std::string_view path);

    void Report(std::string_view path, std::string_view field, std::string_view problem);

    std::vector<std::string> Problems;

private:
    std::map<std::string, std::shared_ptr<const Json::Node>, std::less<>> _files;
};

using DataCheck = void (*)(AuthoredData& data);

// All problems; none when the data is sound.
std::vector<std::string> CheckData();

void CheckReferences(AuthoredData& data);
void CheckPowerups(AuthoredData& data);
void CheckRaceData(AuthoredData& data);
void CheckTables(AuthoredData& data);
void CheckTexts(AuthoredData& data);
void CheckConfiguration(AuthoredData& data);
void CheckNetwork(AuthoredData& data);
void CheckSlowRunners(AuthoredData& data);
void CheckHighJumps(AuthoredData& data);

}  // namespace Vantrell::Authoring
