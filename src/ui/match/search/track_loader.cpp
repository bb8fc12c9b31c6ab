/*
 * Loads a track's scene in the background and holds back its activation until the menu is ready to
 * give way. LoadMap looks up the scene's file, puts a loader on a new object and creates the
 * race's screen. The loader's routine then waits frame by frame, and destroys its object when the
 * load is over. If the object is destroyed earlier, OnDestroy unloads the scene instead.
 */
#include "ui/match/search/track_loader.h"

#include <algorithm>

#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "foundation/log.h"
#include "model/config/config.h"
#include "model/match/game_session_data.h"
#include "model/storage.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "race/actors/actor_factory.h"
#include "race/hud/in_game.h"
#include "simulation/config/qelm_config.h"
#include "ui/match/lobby/party_renderer.h"
#include "ui/menu/main_menu.h"

namespace Vantrell::Game {

namespace {

// Without a menu, a lobby or a match there is nobody to wait for, so the answer is false and the
// track is not held up.
bool AreRivalsStillComing() {
    const auto* menu = BaseScene::TryGetScene<MainMenu>();
    const auto* lobby = menu ? menu->GetPartyCharacterRendererManager() : nullptr;
    return lobby && Storage::GameSessionData->GetMatch() && !lobby->AllAnimalsPoppedIn();
}

}  // namespace

const ObjectType<TrackLoader> TrackLoader::Type{"TrackLoader"};

void TrackLoader::LoadMap(int mapId) {
    const auto& tracks = Config::QelmConfig().GetMapSceneIndices();
    const auto track = std::ranges::find(tracks, mapId, &Qelm::MapSceneIndex::MapId);
    // Returning here also skips InGame::Create, so an unknown map leaves no race screen behind.
    if (track == tracks.end()) return Core::Log::Loggers::Game.Error("Map not found: {0}", mapId);

    auto* loader = SceneObject::Create("Track loader")->AddComponent<TrackLoader>();
    // Must be set before the routine starts, which reads it for the log and the load.
    loader->_filename = track->Filename;
    loader->StartRoutine(loader->LoadScene());
    InGame::Create();
}

Routine TrackLoader::LoadScene() {
    const auto frame = [] { return FrameTime::Now().FrameCount; };
    BaseAnalyticCall::LogBreadcrumb(Format("Loading map scene {0}, {1} at frame {2}", _filename, "Additive", frame()));
    co_await NextFrame();

    SceneList& scenes = Current<World>().Scenes;
    _load = scenes.LoadInBackground(_filename, LoadMode::Additive, SceneList::Activation::Held);
    for (float left = LeastSeconds; !_load.IsDone(); left -= FrameTime::Now().Step) {
        // The two seconds are a minimum: once they are used up, the other two conditions are asked
        // again each frame until both hold.
        if (left <= 0 && LoadingAssets::Instance() && !AreRivalsStillComing()) _load.AllowActivation();
        co_await NextFrame();
    }
    BaseAnalyticCall::LogBreadcrumb(Format("Loading map scene {0}, done at frame {1}", _filename, frame()));

    // Without the race's screen the search's own time limit counts again, and ends the wait.
    if (!scenes.Find(_filename)) SceneManager::Unload(Scene::InGame);
    GetObject()->Destroy();
}

// After a finished load the routine's own Destroy also ends up here, and the check keeps the new
// track from being unloaded.
void TrackLoader::OnDestroy() {
    if (!_load.IsDone()) SceneManager::Unload(_filename);
}

}  // namespace Vantrell::Game
