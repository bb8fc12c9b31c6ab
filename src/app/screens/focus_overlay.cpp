/*
 * Turns the tutorial's wish to highlight something into events for the marked elements, and loads
 * or unloads the dimming screen with them. Load leaves its arguments in the world's Focus, where
 * OnStart finds them once the screen runs, announces them and starts the timer. Unload raises the
 * hide event whether or not the screen was used.
 */
#include "app/screens/focus_overlay.h"

#include "app/screens/scene_manager.h"
#include "foundation/log.h"
#include "platform/frame/routine.h"
#include "platform/frame/world_state.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// Unload doesn't reset this, so the getters tell what was last asked for, not whether it still
// shows.
struct Focus {
    FocusOverlayCategory categories = FocusOverlayCategory::None;
    std::optional<float> autoHideIn;  // seconds
    bool allowInput = false;
};

Routine UnloadAfter(float seconds) {
    co_await Seconds(seconds);
    FocusOverlay::Unload();
}

}  // namespace

const ObjectType<FocusOverlay> FocusOverlay::Type{"FocusOverlay", BaseScene::Type};

void FocusOverlay::Load(FocusOverlayCategory categories, std::optional<float> autoHideIn, bool allowInput) {
    if (categories == FocusOverlayCategory::None) {
        return Core::Log::Loggers::System.Error("Tried to highlight nothing, would lock the game, returning..");
    }
    Focus& focus = InWorld<Focus>();
    focus.categories = categories;
    focus.allowInput = allowInput;
    // Only the finger by itself matches; PawTokenChestFinger | PlayButton is 6 and takes the
    // screen. The event is raised here because no OnStart will follow to do it.
    if (categories == FocusOverlayCategory::PawTokenChestFinger)
        return OnShowFocusOverlay.Raise(categories, allowInput);
    focus.autoHideIn = autoHideIn;
    SceneManager::Load(Scene::FocusOverlay);
}

void FocusOverlay::Unload() {
    SceneManager::Unload(Scene::FocusOverlay);
    OnHideFocusOverlay.Raise();
}

FocusOverlayCategory FocusOverlay::GetCategoriesFocused() { return InWorld<Focus>().categories; }
bool FocusOverlay::AllowInput() { return InWorld<Focus>().allowInput; }

void FocusOverlay::OnStart() {
    const Focus& focus = InWorld<Focus>();
    OnShowFocusOverlay.Raise(focus.categories, focus.allowInput);
    // Without a time, the overlay stays until somebody calls Unload.
    if (focus.autoHideIn) StartRoutine(UnloadAfter(*focus.autoHideIn));
}

}  // namespace Vantrell::Game
