// The card of something that can be bought, in a stall, in the preview and in the top-off. All its parts are optional,
// so one class serves every template. It follows its item, pays for it after a video, and sends bought money flying.
#pragma once

#include "app/online/purchase_guard.h"
#include "app/services/videos/ad_interface.h"
#include "platform/objects/authored_event.h"
#include "platform/objects/component.h"
#include "ui/shop/shop_data.h"

namespace Vantrell {
class CanvasGroup;
class Image;
class LocalizedText;
class Text;
}  // namespace Vantrell

namespace Vantrell::Game {

class AnimalLevel;
class EnableIfAdsAvailable;
class LagProgressBar;
class LocalizationTimeManager;
class ProductPicture;
class Shop;
struct Product;

int64_t SecondsLeftOf(const ShopData::Item& item);  // 0 after its end, and without one

class ItemElement : public Component, public IAdCallbackObject {
public:
    static const ObjectType<ItemElement> Type;

    virtual void Refresh();  // empties it
    // A card outside the stalls gets no shop.
    virtual void Refresh(Shop* shop, ShopData::SharedItem item);
    virtual void SetProduct(const Product& product);  // what needs no item
    bool IsItem(const ShopData::Item& item) const { return _item.get() == &item; }

    void SetClickAction(std::function<void()> action) { _clickAction = std::move(action); }
    void OnClick();
    void Claim();  // buys its item without asking

    static int IconOverride(int iconId);

    std::optional<Request> CreateBackendRequest() override;
    void OnRewardedVideo(VideoType) override;
    void OnVideoClosed(VideoType) override {}

private:
    void SetDescription(const Product& product);
    void SetPicture(const Product& product);
    void SetRarity(const Product& product);
    void SetPerceivedValueGain(const Product& product);
    void ShowReduction(int percent);  // 0 for none
    void SetBanner(const Product& product);
    void SetQuantity(int quantity);
    void SetChargesLeft();
    void SetAd();
    void SetPrice();
    void SetAnimalExperience(int gain);
    void SetPurchased();
    void OnItemChanged();
    void OnNetworkSuccessEvent(const Request* request, const Response& response);

    Ref<Image> _background, _currency;
    Ref<ProductPicture> _icon;
    Ref<LocalizedText> _title, _description, _purchaseText, _popularBanner;
    Ref<LocalizedText> _quantity, _offerValueGainText, _animalName;
    Ref<Text> _discountedPrice, _originalPrice, _chargesLeft, _offerPercent;
    Ref<SceneObject> _priceTag;  // shown while there is something to pay
    Ref<SceneObject> _adIcon, _adBanner, _freeBanner, _offerValueGain, _notificationSpawner;
    Ref<EnableIfAdsAvailable> _adsEnableSpinningWheel;  // shows its target while no video is ready
    Ref<LagProgressBar> _animalProgressBar;             // its parent is shown with it, as the timer's and the banner's
    Ref<AnimalLevel> _animalLevel;
    Ref<LocalizationTimeManager> _timer;
    Ref<CanvasGroup> _claimedEffect;
    bool _showQuantityWhenOne = false, _showNeutralBackground = true;
    AuthoredEvent<> _updateWhenClaimableForFree, _updateWhenPurchasableWithAd, _updateWhenDepleted;

    ShopData::SharedItem _item;
    std::function<void()> _clickAction;
    PurchaseGuard _purchase;
    Subscription _itemChanges, _answers;
};

}  // namespace Vantrell::Game
