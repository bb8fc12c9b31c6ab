// One row of the carousel: an animal in its outfit, how far it has come, and how it can be had.
#pragma once

#include "app/online/purchase_guard.h"
#include "foundation/event.h"
#include "platform/objects/component.h"

namespace Vantrell {
class Image;
class LocalizedText;
class Text;
}  // namespace Vantrell

namespace Vantrell::Game {

class AnimalLevel;
class AvatarScrollView;
class LagProgressBar;
class UIAnimal;

class AvatarItem final : public Component {
public:
    static const ObjectType<AvatarItem> Type;

    // Needs no row, so other code can ask it about an animal that isn't on screen.
    static bool IsPurchasableAnimal(int animalId);

    void Refresh(AvatarScrollView& scrollView, int animalId, int itemIndex);
    int AnimalId() const { return _animalId; }

    void Select();
    void ScrollTo();
    void OnClickBuyAnimalWithCoins();
    void OnClickBuyAnimalWithGems();
    void OpenAnimalUpgradeScene();
    // The first click on a row at the side brings it to the middle, and a click on the row in
    // focus opens its details.
    void OnClickAnimal() { _isInFocus ? OpenAnimalUpgradeScene() : ScrollTo(); }

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

    void ShowAnimal();
    void ShowProgress() const;
    void ShowOwnership() const;
    void RefreshNotifications() const;
    void ShowInfo();
    void Buy(int productId);
    bool IsUpgradeAvailable() const;

    // Refs that the scene template fills in. Those that may be null are listed as Field in the
    // Type.
    Ref<UIAnimal> _uiAnimal;
    Ref<LocalizedText> _nameText;
    Ref<Image> _rankIcon;
    Ref<AnimalLevel> _animalLevel;
    Ref<LagProgressBar> _animalExperienceBar, _animalTrophyBar;
    Ref<Transform> _maskContainer;  // which is wider while the row is in focus
    float _defaultBarSize = 100, _expandedBarSize = 250;
    Ref<SceneObject> _statsContainer, _upgradeInfo, _upgradeGlow, _lockedInfo, _spotlight, _tryForFree, _canLevelUp;
    Ref<SceneObject> _newAnimalNotification, _newItemNotification, _offers;
    Ref<Text> _coinPrice, _gemPrice;

    // Null until the first Refresh, which OnFrame and the event callbacks test for.
    Ref<AvatarScrollView> _scrollView;
    // The index counts in the doubled list, so each of an animal's two rows scrolls to itself.
    int _animalId = 1000, _itemIndex = 0;
    // As of the last frame. OnFrame compares against it to notice an arrival.
    bool _isInFocus = false;
    // Filled in OnEnable and cleared in OnDisable, so a row that is switched on again doesn't
    // listen twice.
    std::vector<Subscription> _news;
    PurchaseGuard _purchase;
};

}  // namespace Vantrell::Game
