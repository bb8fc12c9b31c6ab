// The things of the chosen slot, as cells that dress the animal at a tap. Podium effects and win animations are played
// by the preview animal while one of their two slots is chosen.
#pragma once

#include <functional>

#include "platform/lists/row_models.h"
#include "platform/scenes/vant_event.h"
#include "ui/outfits/accessory_rules.h"
#include "widgets/lists/highlight_element.h"

namespace Vantrell {
class Image;
class LocalizedText;
}  // namespace Vantrell

namespace Vantrell::Game {

class AccessoryCatalog;
class AnimalEditor;
class ProductPicture;
class UIAnimal;

class AccessoryItemElement final : public Component {
public:
    static const ObjectType<AccessoryItemElement> Type;

    void Refresh(const AccessoryModel& entry, AccessoryMarks marks, std::function<void(int)> onClick);
    void SetMarks(AccessoryMarks marks);  // the highlight moves with its animation
    void OnClick();

private:
    void ShowInfoBubbleIfLocked();

    Ref<ProductPicture> _icon;
    Ref<Image> _rarityBg;
    Ref<LocalizedText> _localize;
    Ref<SceneObject> _equipped, _lockedElements, _notification, _emptyIconOverride;
    HighlightElement _highlight;
    Ref<SceneObject> _lockedBubble;  // a template; none: the shared one
    Ref<Core::Utils::Events::VantEvent> _selectedAccessoryEvent;

    int _productId = -1;
    std::function<void(int)> _onClick;
};

class AccessoryGrid final : public RecyclingList {
public:
    static const ObjectType<AccessoryGrid> Type;

private:
    void OnCreate() override;
    void OnEnable() override { PlayPreviewEffects(); }
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override { _changes.clear(); }
    std::unique_ptr<RowView> CreateViewsHolder(int) override { return MakeView(*_cell); }
    void UpdateViewsHolder(RowView& view) override;

    void OnTabChanged(AccessoryIndex slot);
    void ShowEntries(AccessoryIndex slot);
    void OnOutfitChanged();
    void TryOn(int productId);
    AccessoryMarks MarksOf(int itemIndex) const;

    void PlayPreviewEffects();
    void TryPlayPodiumVfx(int podiumEffectId);
    void TryPlayWinAnimation(int winAnimationId);
    void StopPreviewEffects();

    Ref<SceneObject> _cell;
    std::vector<AccessoryIndex> _accessoriesToShow;  // for any other slot the grid hides
    Ref<UIAnimal> _previewAnimal;
    Ref<SceneObject> _emptyHint;  // tells where more can be had
    int _hintUpTo = 1;            // entries

    Ref<AccessoryCatalog> _catalog;
    Ref<AnimalEditor> _scene;
    RowModels<AccessoryModel> _entries{*this};
    int _lastPlayedPodiumVfx = 0, _lastPlayedWinAnimation = 0;
    std::vector<Subscription> _changes;
};

}  // namespace Vantrell::Game
