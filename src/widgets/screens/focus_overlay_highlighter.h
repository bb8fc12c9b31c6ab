// Marks what the focus overlay can point at. While the overlay shows one of its categories, the object lies above it.
//   {"component": "FocusOverlayHighlighter", "_myCategories": ["PlayButton"]}
#pragma once

#include <vector>

#include "app/screens/focus_overlay.h"

namespace Vantrell::Game {

constexpr auto DeclaredNames(FocusOverlayCategory) {
    using enum FocusOverlayCategory;
    return std::array{std::pair{None, "None"},
                      std::pair{PawTokenChest, "PawTokenChest"},
                      std::pair{PawTokenChestFinger, "PawTokenChestFinger"},
                      std::pair{PlayButton, "PlayButton"},
                      std::pair{PawTokenJuice, "PawTokenJuice"},
                      std::pair{AnimalUpgradePath, "AnimalUpgradePath"}};
}

class FocusOverlayHighlighter final : public Component {
public:
    static const ObjectType<FocusOverlayHighlighter> Type;

    static bool CategoryPartOf(FocusOverlayCategory category, FocusOverlayCategory categories) {
        return (static_cast<int>(category) & static_cast<int>(categories)) != 0;
    }
    // For paw tokens that fly while the overlay is up.
    static FocusOverlayHighlighter* AddParticleHighlighter(const Component& particles);

    void Refresh(FocusOverlayCategory toFocus, bool allowInput);
    void Remove();

private:
    void OnEnable() override;
    void OnStart() override;
    void OnDisable() override;
    void Lift(int sortingOrder);

    bool _autoAddSortingCanvas = true;
    bool _autoAddHideOverlayOnClickButton = true;  // a click on its first button closes the overlay
    std::vector<FocusOverlayCategory> _myCategories;
    int _addedSorting = 0;
    Ref<CanvasGroup> _canvasGroup;  // is seen only while it is pointed at

    Ref<Canvas> _overrideCanvas;  // the one that it has added
    Ref<CanvasGroup> _shutOff;    // lets touches pass while the player may only look
    Subscription _click, _shows, _hides;
};

}  // namespace Vantrell::Game
