/*
 * Builds the configuration as one set, publishes it and replaces it as a whole. currentSet owns
 * the set, and currentSetForReaders points at the same one so that ordinary reads need no lock.
 * Whatever builds, swaps or drops a set for use does so under creationLock. A trial set goes
 * through the same constructor but is never published.
 */
#include "model/config/config.h"

#include <mutex>

#include "model/config/application_config.h"
#include "model/config/award_configuration.h"
#include "model/config/client_settings_configuration.h"
#include "model/config/config_source.h"
#include "model/config/game_configuration.h"
#include "model/config/quests_configuration.h"
#include "model/season/battle_pass_configuration.h"
#include "model/store/store_configuration.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

using Core::Log::Loggers;

namespace {

// Recursive because Instance holds it while Reload, called through ReloadOrUseShippedFiles, takes
// it again on the same thread. A plain mutex would hang there.
std::recursive_mutex creationLock;
std::shared_ptr<const Config> currentSet;
std::atomic<const Config*> currentSetForReaders = nullptr;
std::optional<Qelm::QelmConfig> raceRules;

template <class File>
std::shared_ptr<File> ReadFile(const ConfigSource& source, std::string_view filename) {
    auto file = std::make_shared<File>(source.Read<File>(filename));
    file->SetLocation(source.Locate(filename));
    return file;
}

}  // namespace

Config::Config(const ConfigSource& source)
    : _awardConfig(ReadFile<AwardConfiguration>(source, "Dynamic/awards")),
      _gameConfig(ReadFile<GameConfiguration>(source, "Static/gameConfig")),
      _questsConfig(ReadFile<QuestsConfiguration>(source, "Static/quests")),
      _storeConfig(ReadFile<StoreConfiguration>(source, "Dynamic/storeConfig")),
      _battlePassConfig(std::make_shared<BattlePassConfiguration>(source)),
      _clientSettingsConfig(ReadFile<ClientSettingsConfiguration>(source, "Dynamic/clientSettings")) {
    ConfigFile* const files[] = {_awardConfig.get(), _gameConfig.get(),       _questsConfig.get(),
                                 _storeConfig.get(), _battlePassConfig.get(), _clientSettingsConfig.get()};
    for (const ConfigFile* file : files) {
        if (!file->IsValid()) return;
    }
    // Two loops, since in a single one the LateInit of the awards would run before the Init of the
    // store file.
    for (ConfigFile* file : files) file->Init();
    for (ConfigFile* file : files) file->LateInit();
}

std::shared_ptr<const Config> Config::Instance() {
    std::lock_guard lock(creationLock);
    if (!currentSet) ReloadOrUseShippedFiles();
    return currentSet;
}

const Config& Config::CurrentSet() {
    // Null before the first read and after Reset. Instance's temporary pointer may go at once,
    // since currentSet still owns the set.
    const Config* set = currentSetForReaders;
    return set ? *set : *Instance();
}

const Qelm::QelmConfig& Config::QelmConfig() {
    std::lock_guard lock(creationLock);
    if (!raceRules) raceRules = Qelm::QelmConfig::QelmConfigFactory::CreateConfig();
    return *raceRules;
}

void Config::Reload() {
    std::lock_guard lock(creationLock);
    ConfigReadComplete = false;
    ApplicationConfig::Instance().LoadLocalConfigHash();
    // The set is complete before either pointer changes, so a throw leaves both as they were and
    // ConfigReadComplete false. Readers are turned to the new set first, because assigning
    // currentSet may destroy the old one.
    const std::shared_ptr<Config> set(new Config(ConfigSource::OfThisDevice()));
    currentSetForReaders = set.get();
    currentSet = set;
    ConfigReadComplete = true;
}

void Config::ReloadOrUseShippedFiles() {
    try {
        Reload();
    } catch (const std::exception& error) {
        Loggers::Config.Error("Config file had errors. Try to use local files instead", error);
        // Takes away all downloaded files, not just the broken one. If the second Reload throws
        // too, the caller gets that error.
        DeleteDownloadedFiles();
        Reload();
    }
}

void Config::DeleteDownloadedFiles() {
    std::error_code error;
    std::filesystem::remove_all(ConfigSource::OfThisDevice().Downloads(), error);
    if (error) Loggers::Config.Warn("ConfigUpdate: Failed to delete downloaded files");
}

void Config::Reset() {
    std::lock_guard lock(creationLock);
    // Cleared before the set is let go, so that the next reader goes through Instance and its
    // lock.
    currentSetForReaders = nullptr;
    currentSet.reset();
    raceRules.reset();
}

void Config::CheckIntegrity(const ConfigSource& source) { const Config trial(source); }

std::optional<std::string> Config::GetText(std::string_view filename) {
    const ConfigSource source = ConfigSource::OfThisDevice();
    return source.GetText(source.Locate(filename), filename);
}

std::filesystem::path Config::GetWritePath(std::string_view filename) {
    return ConfigSource::OfThisDevice().GetWritePath(filename);
}

}  // namespace Vantrell::Game
