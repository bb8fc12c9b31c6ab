/*
 * Finds the running screen behind a scene name for views that want its data, and logs each way
 * this can fail. A view looks up its own scene's name at the start, and switches itself off when
 * no router turns up.
 */
#include "widgets/lists/data_router.h"

#include "app/screens/scene_manager.h"
#include "foundation/log.h"

namespace Vantrell::Game {

using Core::Log::Loggers;

BaseScene* AnyDataRouterView::FindScreen(std::string_view sceneName) {
    const std::optional<Scene> scene = SceneManager::TryGetScene(sceneName);
    if (!scene) {
        Loggers::Scene.Error("Could not find scene enum for {0}", sceneName);
        return nullptr;
    }
    // Two lookups, logged apart: the name may be unknown, or known with no screen running.
    BaseScene* screen = SceneManager::TryGetScene(*scene);
    if (!screen) Loggers::Scene.Error("Could not find running scene script for {0}", *scene);
    return screen;
}

void AnyDataRouterView::ReportScreenWithoutRouter(const BaseScene& screen) {
    Loggers::Scene.Error("Running scene script {0} does not have Clan Details router", screen.GetScene());
}

std::string AnyDataRouterView::GetSceneName() const {
    const LoadedScene* scene = GetObject()->GetScene();
    return scene ? scene->GetName() : std::string();
}

void AnyDataRouterView::GiveUp() {
    Loggers::Scene.Error("Could not find data router for {0} in scene {1}", GetObject()->Name, GetSceneName());
    SetEnabled(false);
}

}  // namespace Vantrell::Game
