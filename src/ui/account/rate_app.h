// Asks the player to rate the game in the device's store. The main menu opens it when AppState::ShouldShowRateApp
// allows, and there is a store.
#pragma once

#include "app/screens/base_scene.h"
#include "platform/frame/routine.h"

namespace Vantrell::Game {

class RateApp final : public BaseScene {
public:
    static const ObjectType<RateApp> Type;

    static constexpr int PopupPriority = 760;  // in the main menu's queue

    static void Load();
    void ShowNativePrompt();
    void NotNow() { Decline(false); }
    void Never() { Decline(true); }

    Scene GetScene() const override { return Scene::RateApp; }
    int DrawOrderPriority() const override { return DrawPriority::Overlay; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnStart() override;
    Routine TryShowRateAppPopup();
    void Decline(bool neverAgain);
    static void RateAppDone(bool neverAgain);

    Ref<SceneObject> _panelOverride;  // none: the common dialogue asks
    RoutineHandle _routine;
};

}  // namespace Vantrell::Game
