/*
 * Opens and closes screens in the world's scene list and keeps a record of them beside it. A load
 * is checked first, then passed to the scene list, then recorded and announced by an event; an
 * unload follows the same path. The overloads that take a scene name as text go straight to the
 * scene list and leave record and events alone.
 */
#include "app/screens/scene_manager.h"

#include <algorithm>

#include "app/screens/base_scene.h"
#include "app/services/kv_analytics.h"
#include "foundation/json/read_json.h"
#include "foundation/log.h"
#include "foundation/services/data_files.h"
#include "foundation/text/numbers.h"
#include "foundation/text/unicode.h"
#include "platform/frame/world_state.h"
#include "platform/scenes/data_reader.h"

namespace Vantrell::Game {

namespace {

struct Record {
    std::vector<Scene> scenes;
};
std::vector<Scene>& LoadedScenes() { return InWorld<Record>().scenes; }

// Compares whole paths, built from the name in lower case. Load needs this test because the
// overload by name returns true whatever comes of it.
bool HasFile(Scene scene) {
    const std::string file = DataPath("scenes", SceneManager::ToSceneName(scene));
    return std::ranges::count(Current<DataFiles>().List("scenes"), file) > 0;
}

// Nothing but the next step ends these, whatever the old screens still ask for in their last frame.
bool BeginsTheGame(Scene scene) { return scene == Scene::SoftRestart || scene == Scene::Loading; }

}  // namespace

bool SceneManager::Load(Scene scene, LoadMode loadMode, bool async) {
    const bool isAdditive = loadMode == LoadMode::Additive;
    // A single load of a screen that is already open passes this line.
    if (scene == Scene::Unknown || (isAdditive && IsSceneLoaded(scene))) return false;
    if (!isAdditive && IsSceneLoaded(Scene::SoftRestart) && !BeginsTheGame(scene)) return false;
    if (!HasFile(scene)) {
        Core::Log::Loggers::Scene.Warn("There is no screen {0}", scene);
        return false;
    }
    Load(ToSceneName(scene), loadMode, async);
    // Has to precede push_back, or the new screen would be wiped with the old ones. For those no
    // OnUnloadedScene is raised here.
    if (!isAdditive) Reset();
    KVAnalytics::LoadScene(ToText(scene));
    BaseAnalyticCall::LogBreadcrumb(Format("Loading scene {0}, {1} at frame {2}", scene,
                                           isAdditive ? "Additive" : "Single", FrameTime::Now().FrameCount));
    // Recorded before the event, so listeners already find the screen with IsSceneLoaded.
    LoadedScenes().push_back(scene);
    OnLoadedScene.Raise(scene);
    return true;
}

bool SceneManager::Load(Scene scene, bool additive, bool async) {
    return Load(scene, additive ? LoadMode::Additive : LoadMode::Single, async);
}

bool SceneManager::Unload(Scene scene) {
    // These two leave the record only when it is cleared as a whole, as by a single load.
    if (scene == Scene::Unknown || BeginsTheGame(scene)) return false;
    if (!IsSceneLoaded(scene) || !Unload(ToSceneName(scene))) return false;
    std::erase(LoadedScenes(), scene);
    OnUnloadedScene.Raise(scene);
    return true;
}

void SceneManager::UnloadAll() {
    // A copy, since each Unload erases from the record during the loop.
    const std::vector<Scene> scenes = GetLoadedScenes();
    for (auto scene = scenes.rbegin(); scene != scenes.rend(); ++scene) Unload(*scene);
}

void SceneManager::UnloadAllExcept(const std::vector<Scene>& exceptions) {
    const std::vector<Scene> scenes = GetLoadedScenes();
    const auto stays = [&](Scene scene) {
        return BeginsTheGame(scene) || scene == Scene::PreGame || std::ranges::count(exceptions, scene) > 0;
    };
    // none_of is also true for an empty record, so the menu opens then as well. If Chat is the one
    // exception and only Shop is open, nothing stays and the menu replaces Shop. Should that load
    // be refused, the loop unloads the screens one by one.
    if (std::ranges::none_of(scenes, stays) && Load(Scene::MainMenu, LoadMode::Single)) return;
    for (const Scene scene : scenes) {
        if (!stays(scene)) Unload(scene);
    }
}

bool SceneManager::Load(std::string_view sceneName, LoadMode loadMode, bool async) {
    SceneList& scenes = Current<World>().Scenes;
    if (async) {
        scenes.LoadInBackground(sceneName, loadMode);
    } else {
        scenes.Load(sceneName, loadMode);
    }
    return true;
}

bool SceneManager::Unload(std::string_view sceneName) { return Current<World>().Scenes.Unload(sceneName); }

bool SceneManager::IsSceneLoaded(Scene scene) { return std::ranges::count(LoadedScenes(), scene) > 0; }
bool SceneManager::IsRacing() { return IsSceneLoaded(Scene::PreGame) || IsSceneLoaded(Scene::InGame); }
std::vector<Scene> SceneManager::GetLoadedScenes() { return LoadedScenes(); }
int SceneManager::GetLoadedScenesCount() { return static_cast<int>(LoadedScenes().size()); }

void SceneManager::MarkSceneAsLoaded(Scene scene) {
    if (!IsSceneLoaded(scene)) LoadedScenes().push_back(scene);
}

void SceneManager::Reset() { LoadedScenes().clear(); }

std::string SceneManager::ToSceneName(Scene scene) { return ToLowerAscii(Format("{0}", scene)); }

std::vector<std::string> SceneManager::GetAllSceneNames() {
    std::vector<std::string> names;
    for (const auto& [scene, name] : DeclaredNames(Scene())) names.emplace_back(name);
    return names;
}

std::optional<Scene> SceneManager::TryGetScene(std::string_view name) {
    const auto number = ParseNumber<uint32_t>(name);
    for (const auto& [scene, declared] : DeclaredNames(Scene())) {
        // A text that parses as a number is compared by number alone: "31" gives ModalDialogue,
        // while "28" lies in a gap and gives nothing.
        if (number ? *number == static_cast<uint32_t>(scene) : Json::EqualInAnyCase(name, declared)) return scene;
    }
    return {};
}

BaseScene* SceneManager::TryGetScene(Scene scene) {
    if (scene == Scene::Unknown) {
        Core::Log::Loggers::Scene.Error("Tried to get unknown scene!");
        return nullptr;
    }
    // Asks the live screens and not the record, so a screen that is on record but not created yet
    // gives null.
    return BaseScene::TryGetScene([scene](const BaseScene& screen) { return screen.GetScene() == scene; });
}

}  // namespace Vantrell::Game
