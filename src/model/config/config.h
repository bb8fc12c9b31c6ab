// The game's configuration: what things cost, what levels need, what a season gives. Ask for a file each time, since a
// reload replaces all of them at once; who needs them for longer keeps the Instance.
//   Config::Awards().MaxAccountLevel
// Each file ships with the game. A copy that was downloaded wins, file by file.
#pragma once

#include <atomic>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "model/config/config_file.h"

namespace Vantrell::Qelm {
struct QelmConfig;
}

namespace Vantrell::Game {

class AwardConfiguration;
class BattlePassConfiguration;
class ClientSettingsConfiguration;
class ConfigDownload;
class ConfigSource;
class GameConfiguration;
class QuestsConfiguration;
class StoreConfiguration;

class Config {
public:
    // The first use reads the files. What is wrong with the shipped ones is thrown.
    static const AwardConfiguration& Awards() { return *CurrentSet()._awardConfig; }
    static const GameConfiguration& Game() { return *CurrentSet()._gameConfig; }
    static const QuestsConfiguration& Quests() { return *CurrentSet()._questsConfig; }
    static const StoreConfiguration& Store() { return *CurrentSet()._storeConfig; }
    static const BattlePassConfiguration& BattlePassConfig() { return *CurrentSet()._battlePassConfig; }
    static const ClientSettingsConfiguration& ClientSettings() { return *CurrentSet()._clientSettingsConfig; }
    static std::shared_ptr<const Config> Instance();

    // The rules of a race ship with the game alone, so they are read at their first use and outlast every reload.
    static const Qelm::QelmConfig& QelmConfig();

    static void Reload();                   // when it throws, the set before stays
    static void ReloadOrUseShippedFiles();  // downloaded files that are broken are logged and deleted
    static void Reset();                    // the next use reads the files again

    static inline std::atomic<bool> ConfigReadComplete = false;  // false while files are read, and after a failure

    // Files are named by folder and name, such as "Dynamic/storeConfig".
    static std::optional<std::string> GetText(std::string_view filename);
    static std::filesystem::path GetWritePath(std::string_view filename);  // of the downloaded copy

    static ConfigDownload DownloadConfigZip(std::string configHash, std::function<void(float)> onDownloadUpdate,
                                            std::function<void()> onSuccess, std::function<void()> onFailure);
    static void CheckIntegrity(const ConfigSource& source);  // throws what a reload from there would
    static void DeleteDownloadedFiles();

private:
    explicit Config(const ConfigSource& source);
    static const Config& CurrentSet();

    std::shared_ptr<AwardConfiguration> _awardConfig;
    std::shared_ptr<GameConfiguration> _gameConfig;
    std::shared_ptr<QuestsConfiguration> _questsConfig;
    std::shared_ptr<StoreConfiguration> _storeConfig;
    std::shared_ptr<BattlePassConfiguration> _battlePassConfig;
    std::shared_ptr<ClientSettingsConfiguration> _clientSettingsConfig;
};

}  // namespace Vantrell::Game
