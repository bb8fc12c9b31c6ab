#include "model/config/config.h"

#include <fstream>
#include <iterator>
#include <mutex>
#include <stdexcept>

#include "foundation/data_files.h"
#include "foundation/device.h"
#include "foundation/json/read_json.h"
#include "model/config/application_config.h"
#include "model/config/award_configuration.h"
#include "model/config/client_settings_configuration.h"
#include "model/config/game_configuration.h"
#include "model/config/quests_configuration.h"
#include "model/season/battle_pass_configuration.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

namespace {

std::mutex creationLock;
std::shared_ptr<const Config> currentSet;
std::atomic<const Config*> currentSetForReaders = nullptr;

std::string PathOf(std::string_view filename) { return "Config/" + std::string(filename) + ".json"; }

ConfigFileLocation Locate(std::string_view filename) {
    std::error_code error;
    const bool isDownloaded = std::filesystem::is_regular_file(Config::GetWritePath(filename), error);
    return isDownloaded ? ConfigFileLocation::Downloaded : ConfigFileLocation::Local;
}

template <class File>
std::shared_ptr<File> ReadFile(std::string_view filename) {
    const ConfigFileLocation location = Locate(filename);
    const auto text = Config::GetText(location, filename);
    if (!text) throw std::runtime_error("The game lacks its file " + PathOf(filename));
    const bool isDownloaded = location == ConfigFileLocation::Downloaded;
    auto file = std::make_shared<File>(ReadJson<File>(*text, (isDownloaded ? "downloaded " : "") + PathOf(filename)));
    file->SetLocation(location);
    return file;
}

}  // namespace

Config::Config()
    : _awardConfig(ReadFile<AwardConfiguration>("Dynamic/awards")),
      _gameConfig(ReadFile<GameConfiguration>("Static/gameConfig")),
      _questsConfig(ReadFile<QuestsConfiguration>("Static/quests")),
      _storeConfig(ReadFile<StoreConfiguration>("Dynamic/storeConfig")),
      _battlePassConfig(std::make_shared<BattlePassConfiguration>()),
      _clientSettingsConfig(ReadFile<ClientSettingsConfiguration>("Dynamic/clientSettings")) {
    ConfigFile* const files[] = {_awardConfig.get(), _gameConfig.get(),       _questsConfig.get(),
                                 _storeConfig.get(), _battlePassConfig.get(), _clientSettingsConfig.get()};
    for (const ConfigFile* file : files) {
        if (!file->IsValid()) return;
    }
    for (ConfigFile* file : files) file->Init();
    for (ConfigFile* file : files) file->LateInit();
}

std::shared_ptr<const Config> Config::Instance() {
    CurrentSet();
    std::lock_guard lock(creationLock);
    return currentSet;
}

const Config& Config::CurrentSet() {
    if (!currentSetForReaders) Reload();
    return *currentSetForReaders;
}

void Config::Reload() {
    std::lock_guard lock(creationLock);
    ConfigReadComplete = false;
    ApplicationConfig::Instance().LoadLocalConfigHash();
    const std::shared_ptr<const Config> set(new Config());
    currentSetForReaders = set.get();
    currentSet = set;
    ConfigReadComplete = true;
}

void Config::Reset() {
    std::lock_guard lock(creationLock);
    currentSetForReaders = nullptr;
    currentSet.reset();
}

std::optional<std::string> Config::GetText(std::string_view filename) { return GetText(Locate(filename), filename); }

std::optional<std::string> Config::GetText(ConfigFileLocation location, std::string_view filename) {
    if (location == ConfigFileLocation::Local) return Current<DataFiles>().Read(PathOf(filename));
    std::ifstream file(GetWritePath(filename), std::ios::binary);
    std::string text(std::istreambuf_iterator<char>(file), {});
    if (!file.is_open() || file.bad())
        throw std::runtime_error("The downloaded " + PathOf(filename) + " can't be read");
    return text;
}

std::filesystem::path Config::GetWritePath(std::string_view filename) {
    return Current<Device>().PersistentFolder() / PathOf(filename);
}

}  // namespace Vantrell::Game
