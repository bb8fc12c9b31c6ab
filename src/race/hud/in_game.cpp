#include "race/hud/in_game.h"

#include <algorithm>

#include "app/screens/scene_manager.h"
#include "foundation/log.h"
#include "model/config/config.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

const ObjectType<InGame> InGame::Type{"InGame", BaseScene::Type};

void InGame::Create() { SceneManager::Load(Scene::InGame, LoadMode::Additive, true); }

void InGame::LoadLocalRace(int mapId) {
    const auto& tracks = Config::QelmConfig().GetMapSceneIndices();
    const auto track = std::ranges::find(tracks, mapId, &Qelm::MapSceneIndex::MapId);
    if (track == tracks.end()) return Core::Log::Loggers::Game.Error("Map not found: {0}", mapId);
    Storage::ClearGameSessionData();
    SceneManager::Load(Scene::InGame, LoadMode::Single);
    SceneManager::Load(track->Filename, LoadMode::Additive, false);
}

}  // namespace Vantrell::Game
