// The only way in which screens are opened and closed, and the program's own record of those that are open.
// The record and its events change at once; the scenes themselves come and go before the next frame.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/screens/scene.h"
#include "foundation/event.h"
#include "platform/scenes/scene_list.h"

namespace Vantrell::Game {

class BaseScene;

class SceneManager {
public:
    // False, and nothing happens, for a screen that doesn't exist and for an additive load of one that is open.
    static bool Load(Scene scene, LoadMode loadMode = LoadMode::Additive, bool async = false);
    static bool Load(Scene scene, bool additive, bool async);
    // False when it isn't open, or when the world has no such scene; then it stays on record.
    static bool Unload(Scene scene);
    static void UnloadAll();  // the newest first
    // The oldest first. Where none of these is open, the main menu takes the place of all. A search for rivals stays,
    // too: the menu waits for its end.
    static void UnloadAllExcept(const std::vector<Scene>& exceptions);

    // For scenes that are no screens, such as tracks. The record knows nothing of them.
    static bool Load(std::string_view sceneName, LoadMode loadMode, bool async);
    static bool Unload(std::string_view sceneName);

    // The record alone.
    static bool IsSceneLoaded(Scene scene);
    static bool IsRacing();                       // or looking for rivals
    static std::vector<Scene> GetLoadedScenes();  // the oldest first
    static int GetLoadedScenesCount();
    static void MarkSceneAsLoaded(Scene scene);
    static void Reset();

    static std::string ToSceneName(Scene scene);
    static std::vector<std::string> GetAllSceneNames();
    // By its name in any letter case, or by its number.
    static std::optional<Scene> TryGetScene(std::string_view name);
    // The oldest live screen that reports this as its own; null when there is none.
    static BaseScene* TryGetScene(Scene scene);

    static inline Event<Scene> OnLoadedScene;
    static inline Event<Scene> OnUnloadedScene;
};

}  // namespace Vantrell::Game
