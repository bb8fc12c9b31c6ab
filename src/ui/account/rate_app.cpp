/*
 * Puts the question to the player and carries out one of three answers. OnStart shows either the
 * scene's own panel or the common dialogue, and both lead to the same three operations. Agreeing
 * runs a routine that asks the store, while the two refusals go through Decline; each path ends by
 * unloading the scene.
 */
#include "ui/account/rate_app.h"

#include "app/screens/modal_dialogue.h"
#include "app/screens/scene_manager.h"
#include "app/services/analytic_call.h"
#include "model/account/app_state.h"
#include "model/storage.h"
#include "platform/device/mobile_services.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<RateApp> RateApp::Type{
    "RateApp",
    BaseScene::Type,
    Field<&RateApp::_panelOverride>(),
    Operation<&RateApp::ShowNativePrompt>(),
    Operation<&RateApp::NotNow>(),
    Operation<&RateApp::Never>(),
};

void RateApp::Load() { SceneManager::Load(Scene::RateApp); }

void RateApp::OnStart() {
    if (_panelOverride) return _panelOverride->SetActive(true);
    const auto option = [screen = Ref(this)](const char* term, void (RateApp::*answer)()) {
        return ModalDialogue::Option(term, [screen, answer] {
            // The dialogue is a screen of its own and may still be answered when this one is gone,
            // hence the check.
            if (screen) (screen.Get()->*answer)();
        });
    };
    ModalDialogue::Show("RATE_APP/TITLE", "RATE_APP/BODY", option("MISC/YES", &RateApp::ShowNativePrompt),
                        option("MISC/NO", &RateApp::NotNow), option("MISC/NEVER", &RateApp::Never));
}

void RateApp::ShowNativePrompt() {
    // A second press while the store is being asked starts nothing.
    if (!_routine.IsRunning()) _routine = StartRoutine(TryShowRateAppPopup());
}

Routine RateApp::TryShowRateAppPopup() {
    co_await NextFrame();
    try {
        // Without a store, only testers come here.
        if (Current<StoreReview>().IsAvailable()) co_await Result(Current<StoreReview>().Ask());
        // Reached without a store too, but not after an exception: then neither the account's
        // state nor the event is recorded. The unloading below happens in both cases.
        RateAppDone(false);
    } catch (const std::exception& failure) {
        Core::Log::Loggers::System.Error("Error launching review flow for Google Play: {0}", failure.what());
    }
    SceneManager::Unload(Scene::RateApp);
}

void RateApp::Decline(bool neverAgain) {
    // While the store is being asked, the routine records the answer and unloads the scene itself;
    // a refusal now would do both twice.
    if (_routine.IsRunning()) return;
    RateAppDone(neverAgain);
    SceneManager::Unload(Scene::RateApp);
}

void RateApp::RateAppDone(bool neverAgain) {
    Storage::AppState->RateAppDone(neverAgain);
    BaseAnalyticCall::LogEvent("rate_app_shown");
}

}  // namespace Vantrell::Game
