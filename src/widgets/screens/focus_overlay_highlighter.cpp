/*
 * Lifts an object above the focus overlay while the overlay shows one of its categories. While
 * enabled, it listens for the overlay's showing and hiding: Refresh reveals and lifts the object,
 * and Remove takes back the added canvas, the block on touches and the alpha.
 */
#include "widgets/screens/focus_overlay_highlighter.h"

#include <algorithm>

#include "app/screens/scene_manager.h"
#include "platform/objects/hierarchy.h"
#include "platform/objects/object_fields.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

const ObjectType<FocusOverlayHighlighter> FocusOverlayHighlighter::Type{
    "FocusOverlayHighlighter",
    Field<&FocusOverlayHighlighter::_autoAddSortingCanvas>(),
    Field<&FocusOverlayHighlighter::_autoAddHideOverlayOnClickButton>(),
    Field<&FocusOverlayHighlighter::_myCategories>(),
    Field<&FocusOverlayHighlighter::_addedSorting>(),
    Field<&FocusOverlayHighlighter::_canvasGroup>(),
};

FocusOverlayHighlighter* FocusOverlayHighlighter::AddParticleHighlighter(const Component& particles) {
    auto* highlighter = particles.GetObject()->AddComponent<FocusOverlayHighlighter>();
    highlighter->_autoAddHideOverlayOnClickButton = false;
    highlighter->_myCategories = {FocusOverlayCategory::PawTokenJuice};
    // Lies 51 above the overlay's own order, and so over highlighters with the default of 0, which
    // lie 1 above it.
    highlighter->_addedSorting = 50;
    return highlighter;
}

void FocusOverlayHighlighter::OnEnable() {
    _shows = FocusOverlay::OnShowFocusOverlay.Subscribe<&FocusOverlayHighlighter::Refresh>(this);
    _hides = FocusOverlay::OnHideFocusOverlay.Subscribe<&FocusOverlayHighlighter::Remove>(this);
}

void FocusOverlayHighlighter::OnStart() {
    auto* button = _autoAddHideOverlayOnClickButton ? GetObject()->GetComponentInChildren<QelmButton>() : nullptr;
    // Made at the start and not in OnEnable, so OnDisable leaves it in place.
    if (button) _click = button->OnPointerUpCallback.Subscribe(&FocusOverlay::Unload);
    // An overlay that is already up has raised its event before this could hear it, so its present
    // state is applied here.
    if (SceneManager::IsSceneLoaded(Scene::FocusOverlay) && BaseScene::IsOpen<FocusOverlay>()) {
        Refresh(FocusOverlay::GetCategoriesFocused(), FocusOverlay::AllowInput());
    }
}

void FocusOverlayHighlighter::OnDisable() {
    _shows.End();
    _hides.End();
}

void FocusOverlayHighlighter::Refresh(FocusOverlayCategory toFocus, bool allowInput) {
    // One shared bit is enough: an own value of 4 matches 6, but not 3.
    const auto isMeant = [=](FocusOverlayCategory own) { return CategoryPartOf(own, toFocus); };
    if (std::ranges::none_of(_myCategories, isMeant)) return;
    if (_canvasGroup) _canvasGroup->SetAlpha(1);

    const FocusOverlay* overlay = BaseScene::TryGetScene<FocusOverlay>();
    if (!_autoAddSortingCanvas || !overlay) return;
    Lift(overlay->GetCanvasSortingOrder() + _addedSorting + 1);
    // The group is added only when touches must be blocked. If a later call allows them, the next
    // line opens the same group again.
    if (!allowInput) _shutOff = Utils::Extensions::GetOrAddComponent<CanvasGroup>(*GetObject());
    if (_shutOff) _shutOff->SetTakesTouches(allowInput);
}

void FocusOverlayHighlighter::Lift(int sortingOrder) {
    Canvas* canvas = GetComponent<Canvas>();
    // Only a canvas added here is remembered, since Remove destroys what _overrideCanvas holds. A
    // second Refresh finds that canvas and just sets its order.
    if (!canvas) canvas = _overrideCanvas = GetObject()->AddComponent<Canvas>();
    canvas->SetOverridesSorting(true);
    canvas->SetSortingOrder(sortingOrder);
}

void FocusOverlayHighlighter::Remove() {
    if (_overrideCanvas) _overrideCanvas->DestroyNow();
    // Emptied as it is read, so a Remove without a block leaves touches alone. The group itself
    // stays on the object for the next time.
    if (const Ref<CanvasGroup> group = std::exchange(_shutOff, nullptr)) group->SetTakesTouches(true);
    if (_canvasGroup) _canvasGroup->SetAlpha(0);
}

}  // namespace Vantrell::Game
