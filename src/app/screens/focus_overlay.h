// The screen that dims everything but what the tutorial wants the player to see. It only tells which categories are
// meant; the marked elements follow its events and lift themselves above it.
#pragma once

#include <optional>

#include "app/screens/base_scene.h"
#include "foundation/event.h"

namespace Vantrell::Game {

enum class FocusOverlayCategory : int {
    None = 0,
    PawTokenChest = 1,
    PawTokenChestFinger = 2,
    PlayButton = 4,
    PawTokenJuice = 8,
    AnimalUpgradePath = 16,
};
constexpr FocusOverlayCategory operator|(FocusOverlayCategory a, FocusOverlayCategory b) {
    return static_cast<FocusOverlayCategory>(static_cast<int>(a) | static_cast<int>(b));
}

class FocusOverlay final : public BaseScene {
public:
    static const ObjectType<FocusOverlay> Type;

    // The finger alone is shown without the screen, and doesn't hide by itself.
    static void Load(FocusOverlayCategory categories, std::optional<float> autoHideIn, bool allowInput);
    static void Unload();
    static FocusOverlayCategory GetCategoriesFocused();
    static bool AllowInput();

    static inline Event<FocusOverlayCategory, bool> OnShowFocusOverlay;  // and whether they take input
    static inline Event<> OnHideFocusOverlay;

    Scene GetScene() const override { return Scene::FocusOverlay; }
    int DrawOrderPriority() const override { return DrawPriority::FocusOverlay; }
    bool FullScreenBlocker() const override { return false; }

private:
    void OnStart() override;
};

}  // namespace Vantrell::Game
