// The only place where the simulation reads files.
#include "engine/fixed_json.h"
#include "foundation/json/read_json.h"
#include "foundation/log.h"
#include "foundation/services/data_files.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/config_paths.h"
#include "simulation/config/effects/status_effect_config.h"
#include "simulation/config/map_config.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/progression/battle_pass_config.h"
#include "simulation/config/progression/progression_tables.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Qelm {

namespace {

// Turns an absent file into a JsonError, so that loading stops here instead of parsing nothing.
std::string ReadText(DataFiles& files, std::string_view path) {
    std::optional<std::string> text = files.Read(path);
    if (!text) throw JsonError(Format("{0}: the file is missing", path));
    return std::move(*text);
}

template <class Record>
Record Read(DataFiles& files, std::string_view path) {
    Record record = ReadJson<Record>(ReadText(files, path), path);
    // The check runs on the whole parsed record, so it can weigh one field against another. An
    // empty string means no fault; types without FindFault skip this at compile time.
    if constexpr (requires { record.FindFault(); }) {
        if (const std::string fault = record.FindFault(); !fault.empty())
            throw JsonError(Format("{0}: {1}", path, fault));
    }
    return record;
}

template <class Record>
OrderedMap<int, Record> ReadById(DataFiles& files, std::string_view path) {
    return Read<OrderedMap<int, Record>>(files, path);
}

// Each season pass has a file of its own, so unlike the tables keyed by id, two of them can claim
// the same id.
BattlePassConfig ReadBattlePasses(DataFiles& files) {
    BattlePassConfig config;
    for (const std::string& path : files.List(ConfigPaths::BattlePasses)) {
        auto pass = Read<BattlePassConfig::BattlePass>(files, path);
        pass.Init();
        // Copied first, because the pass is moved away in the next call and the error message
        // still needs its id.
        const int id = pass.id;
        // emplace leaves an existing entry alone and reports false, which makes a duplicate an
        // error rather than a silent replacement.
        if (!config.BattlePasses.emplace(id, std::move(pass)).second) {
            throw JsonError(Format("{0}: id: another season pass has the id {1}", path, id));
        }
    }
    return config;
}

CatchUpConfig ReadCatchUp(DataFiles& files) {
    auto config = Read<CatchUpConfig>(files, ConfigPaths::CatchUp);
    // One empty list is enough for the warning, but loading goes on with the table as it is.
    if (config.Leader.empty() || config.BehindLeader.empty()) {
        Core::Log::Loggers::Config.Warn(
            "{0}: without thresholds in Leader or BehindLeader, nothing changes for those runners",
            ConfigPaths::CatchUp);
    }
    return config;
}

}  // namespace

// Builds the result in a local, so a JsonError from one of the reads leaves the caller without a
// half-filled configuration.
QelmConfig QelmConfig::QelmConfigFactory::CreateConfig(DataFiles& files) {
    QelmConfig config;
    for (auto& [id, header] : ReadById<MapHeader>(files, ConfigPaths::MapHeaders)) {
        // The key in the file decides the id, whatever the header itself says; GetMapHeader
        // searches by this field.
        header.mapId = id;
        // The map is read before its header is listed, so each header in Maps has a map that
        // GetMap can return.
        config.SetMap(id, Read<MapConfig>(files, ConfigPaths::Map(id)));
        config.Maps.push_back(std::move(header));
    }
    for (auto& [id, index] : ReadById<MapSceneIndex>(files, ConfigPaths::MapScenes)) {
        config._mapSceneIndices.push_back(std::move(index));
    }
    for (auto& [id, avatar] : ReadById<AvatarConfig>(files, ConfigPaths::Avatars))
        config.SetAvatar(id, std::move(avatar));
    // ReadPowerups takes the text itself, hence the direct call of ReadText.
    for (auto& [id, powerup] : ReadPowerups(ReadText(files, ConfigPaths::Powerups), ConfigPaths::Powerups)) {
        config.SetPowerup(id, std::move(powerup));
    }
    // Qelm:: is needed from here on, since QelmConfig has members with the same names as these
    // types and they hide the types in this scope.
    config.EffectsConfig = Read<Qelm::EffectsConfig>(files, ConfigPaths::Effects);
    config.RaceConfig = Read<Qelm::RaceConfig>(files, ConfigPaths::Race);
    config.GameConfig = std::make_shared<Qelm::GameConfig>(Read<Qelm::GameConfig>(files, ConfigPaths::Game));
    config.StoreConfig = std::make_shared<Qelm::StoreConfig>(Read<Qelm::StoreConfig>(files, ConfigPaths::Store));
    config.AwardConfig = std::make_shared<Qelm::AwardConfig>(Read<Qelm::AwardConfig>(files, ConfigPaths::Awards));
    config.BattlePassConfig = std::make_shared<Qelm::BattlePassConfig>(ReadBattlePasses(files));
    for (auto& [id, effect] : ReadById<StatusEffectConfig>(files, ConfigPaths::StatusEffects)) {
        config.SetStatusEffect(id, std::move(effect));
    }
    config.CatchUpConfig = ReadCatchUp(files);
    config.DropTableConfig = Read<Qelm::DropTableConfig>(files, ConfigPaths::DropTables);
    return config;
}

QelmConfig QelmConfig::QelmConfigFactory::CreateConfig() { return CreateConfig(Current<DataFiles>()); }

}  // namespace Vantrell::Qelm
