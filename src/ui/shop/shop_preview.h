// The window in which something that costs is looked at and paid for: clothes and skins on the player's own animal, a
// basket with what it holds, anything else as the shopkeeper praises it. What can be worn can then be put on.
// It can't be closed while its purchase waits for an answer.
#pragma once

#include "app/online/purchase_guard.h"
#include "platform/objects/component.h"
#include "simulation/player_data/animal_state.h"
#include "ui/shop/shop_data.h"

namespace Vantrell {
class Image;
class LocalizedText;
}  // namespace Vantrell

namespace Vantrell::Game {

class PopupWindow;
class QelmButton;
class UIAnimal;
struct Product;

class ShopPreview final : public Component {
public:
    static const ObjectType<ShopPreview> Type;

    void Show(ShopData::SharedItem item);
    void Hide();
    void HideForNewOffers();  // and says so if the shown one is over

    void OnButton();  // buys, offers a top-off, or puts on what was bought
    void ShowLootTableInfo();

private:
    void OnEnable() override;
    void OnDisable() override { _changes.clear(); }

    void SetProduct(const Product& product);
    void ShowStage(const SceneObject& shown);
    void ShowShopkeeper(const std::string& term);
    void ShowWearer(Qelm::AnimalState wearer, int productId);
    void SetPreviewableAccessory(int accessoryId);
    void SetPreviewableSkin(int skinId);
    void SetPreviewableChest(const Product& chest);
    void SetStaticItem();
    void RefreshButton();

    void Purchase();
    void OnPurchaseEnded(PurchaseOutcome outcome);
    void Equip();

    Ref<PopupWindow> _window;
    Ref<LocalizedText> _title, _skinTitle, _chestText, _salesTalk;
    Ref<SceneObject> _informationSkinContainer, _chestItemHolder, _nonPreviewAbleContent, _checkMark;
    Ref<UIAnimal> _uiAnimal;
    Ref<Image> _chestPicture;
    Ref<SceneObject> _itemHolder, _cardTemplate;
    Ref<QelmButton> _purchaseButton;
    Ref<LocalizedText> _buttonText;
    Ref<Image> _currencyIcon;

    ShopData::SharedItem _item;
    bool _isBought = false;
    PurchaseGuard _purchase;
    std::vector<Subscription> _changes;
};

}  // namespace Vantrell::Game
