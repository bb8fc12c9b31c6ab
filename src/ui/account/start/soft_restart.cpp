/*
 * Ends the running session in a fixed order: open dialogues go first, then the stored model and
 * the server module, and last the loading scene is opened.
 */
#include "ui/account/start/soft_restart.h"

#include "app/online/social_server_module.h"
#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "foundation/log.h"
#include "model/storage.h"
#include "platform/objects/object_fields.h"
#include "ui/account/start/loading.h"

namespace Vantrell::Game {

const ObjectType<SoftRestart> SoftRestart::Type{
    "SoftRestart",
    BaseScene::Type,
    Field<&SoftRestart::_framesToDelayBy>(),
};

void SoftRestart::Load() { SceneManager::Load(Scene::SoftRestart, LoadMode::Single); }

void SoftRestart::OnStart() {
    ModalDialogue::ForceHide();  // what still waited to be said belongs to what ends here
    StartRoutine(Restart());
}

Routine SoftRestart::Restart() {
    Core::Log::Loggers::Scene.Info("Performing a soft restart.");
    // Five frames by default; zero skips the wait.
    for (int frame = 0; frame < _framesToDelayBy; ++frame) co_await NextFrame();
    BaseAnalyticCall::LogBreadcrumb("softrestart");
    // Cleared before Loading is loaded, whose OnCreate reads the username from the storage.
    Storage::Clear();
    SocialServerModule::Restart();
    co_await NextFrame();
    Loading::Load(false);
}

}  // namespace Vantrell::Game
