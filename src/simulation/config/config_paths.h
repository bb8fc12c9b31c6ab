// Where the files of a QelmConfig lie below the data folder.
#pragma once

#include <string>
#include <string_view>

namespace Vantrell::Qelm::ConfigPaths {

// Gives the place of each part of a configuration as a path relative to the data folder, the store
// and the awards under Config/Dynamic and the rest under Config/Static.
inline constexpr std::string_view MapHeaders = "Config/Static/maps.json";
inline constexpr std::string_view MapScenes = "Config/Static/mapSceneIndex.json";
inline constexpr std::string_view Maps = "Config/Static/Maps";  // a folder
inline constexpr std::string_view Avatars = "Config/Static/avatars.json";
inline constexpr std::string_view Powerups = "Config/Static/powerups.json";
inline constexpr std::string_view StatusEffects = "Config/Static/statusEffects.json";
inline constexpr std::string_view Effects = "Config/Static/effects.json";
inline constexpr std::string_view Race = "Config/Static/race.json";
inline constexpr std::string_view CatchUp = "Config/Static/catchUpConfig.json";
inline constexpr std::string_view DropTables = "Config/Static/powerupDropTables.json";
inline constexpr std::string_view Game = "Config/Static/gameConfig.json";
inline constexpr std::string_view Store = "Config/Dynamic/storeConfig.json";
inline constexpr std::string_view Awards = "Config/Dynamic/awards.json";
inline constexpr std::string_view BattlePasses = "Config/Static/BattlePass";  // a folder

// The id is written without padding, so map 7 lies at Config/Static/Maps/7.json. Maps becomes a
// std::string first because + doesn't join a string_view with a literal.
inline std::string Map(int mapId) { return std::string(Maps) + "/" + std::to_string(mapId) + ".json"; }

}  // namespace Vantrell::Qelm::ConfigPaths
