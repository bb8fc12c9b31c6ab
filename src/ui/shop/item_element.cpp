/*
 * Fills a card from its item, keeps it up to date while the item changes, and sends the purchase
 * when told to claim. A filling Refresh first empties the card, then takes the item, subscribes to
 * its changes and sets the parts: product first, then video, price and sold state, where later
 * steps may overwrite earlier ones. OnItemChanged ends each filling and runs again whenever the
 * item reports a change. Claim sends through _purchase, and OnClick and OnNetworkSuccessEvent read
 * the same guard to tell whether this card's own purchase is under way.
 */
#include "ui/shop/item_element.h"

#include <cmath>

#include "app/online/social_server.h"
#include "avatars/players/bars/level_badges.h"
#include "avatars/players/rewards/pass_preview.h"
#include "avatars/render/product_picture.h"
#include "foundation/text/local_numbers.h"
#include "foundation/time/clock.h"
#include "model/items/animals.h"
#include "model/messages/purchases.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/canvas/canvas_group.h"
#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "simulation/player_data/item_terms.h"
#include "ui/buying/video_offers.h"
#include "ui/shop/shop.h"
#include "widgets/bars/lag_progress_bar.h"
#include "widgets/labels/time_labels.h"
#include "widgets/sprites/rarity_background.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

// These give whether the card has that part and it is now shown, so that filling it can follow in the same line.
bool ShowPart(SceneObject* part, bool isShown) {
    if (part) part->SetActive(isShown);
    return part && isShown;
}
bool ShowPart(Component* part, bool isShown) { return ShowPart(part ? part->GetObject() : nullptr, isShown); }
// Switches the parent, so that a frame or backing around the part goes with it. The part's own
// active flag is left as it is.
bool ShowHolderOf(Component* part, bool isShown) {
    return ShowPart(part ? part->GetObject()->GetParent() : nullptr, isShown);
}

// True only with at least one content, so callers may read the first one without another check.
bool IsPack(const Product& product) {
    return !product.Contents.empty() &&
           (ItemKinds::IsCurrencyPack(product.ProductId) || ItemKinds::IsPawTokenDoublerPack(product.ProductId));
}

}  // namespace

int64_t SecondsLeftOf(const ShopData::Item& item) {
    // Whole seconds, rounded down: 90,500 ms left give 90. A time in the past would be negative
    // and is raised to 0.
    return std::max<int64_t>(0, (item.ValidToMillis - UnixNow()) / 1000);
}

const ObjectType<ItemElement> ItemElement::Type{
    "ItemElement",
    Field<&ItemElement::_background>(),
    Field<&ItemElement::_icon>(),
    Field<&ItemElement::_currency>(),
    Field<&ItemElement::_title>(),
    Field<&ItemElement::_description>(),
    Field<&ItemElement::_purchaseText>(),
    Field<&ItemElement::_popularBanner>(),
    Field<&ItemElement::_quantity>(),
    Field<&ItemElement::_offerValueGainText>(),
    Field<&ItemElement::_animalName>(),
    Field<&ItemElement::_discountedPrice>(),
    Field<&ItemElement::_originalPrice>(),
    Field<&ItemElement::_chargesLeft>(),
    Field<&ItemElement::_offerPercent>(),
    Field<&ItemElement::_priceTag>(),
    Field<&ItemElement::_adIcon>(),
    Field<&ItemElement::_adBanner>(),
    Field<&ItemElement::_freeBanner>(),
    Field<&ItemElement::_offerValueGain>(),
    Field<&ItemElement::_notificationSpawner>(),
    Field<&ItemElement::_adsEnableSpinningWheel>(),
    Field<&ItemElement::_animalProgressBar>(),
    Field<&ItemElement::_animalLevel>(),
    Field<&ItemElement::_timer>(),
    Field<&ItemElement::_claimedEffect>(),
    Field<&ItemElement::_showQuantityWhenOne>(),
    Field<&ItemElement::_showNeutralBackground>(),
    Field<&ItemElement::_updateWhenClaimableForFree>(),
    Field<&ItemElement::_updateWhenPurchasableWithAd>(),
    Field<&ItemElement::_updateWhenDepleted>(),
    Operation<&ItemElement::OnClick>(),
};

// Filling it

void ItemElement::Refresh() {
    for (Component* part : std::initializer_list<Component*>{_discountedPrice, _originalPrice, _currency, _icon,
                                                             _purchaseText, _quantity, _description, _title}) {
        ShowPart(part, false);
    }
    ShowPart(_freeBanner, false);
    ShowPart(_notificationSpawner, false);
    ShowHolderOf(_animalProgressBar, false);
    if (_claimedEffect) _claimedEffect->SetAlpha(1);
    // The subscriptions end before the item is let go, because their handlers use _item without a
    // null check.
    _itemChanges.End();
    _answers.End();
    _item = nullptr;
    _clickAction = nullptr;
}

void ItemElement::Refresh(Shop* shop, ShopData::SharedItem item) {
    // Clears what the last item left behind, also its click action, so whoever fills a card must
    // set the action afterwards.
    Refresh();
    _item = std::move(item);
    _itemChanges = _item->OnChangedEvent.Subscribe<&ItemElement::OnItemChanged>(this);
    if (shop) _answers = SocialServer::OnNetworkSuccessEvent.Subscribe<&ItemElement::OnNetworkSuccessEvent>(this);

    const auto [productId, quantity] = _item->Product;
    if (const Product* product = StoreConfiguration::GetProduct(productId)) SetProduct(*product);
    // An offer shows the amount it sells. Currency packs are left out, as SetProduct has already
    // shown the amount found in their contents.
    if (_item->IsOffer && !ItemKinds::IsCurrencyPack(productId)) SetQuantity(quantity);
    if (ShowHolderOf(_timer, true)) _timer->SetSecondsRemaining(SecondsLeftOf(*_item));
    SetAd();
    SetPrice();
    // Has to come last: for a sold item it hides price, banner and video parts that the steps
    // above have just shown.
    OnItemChanged();
}

// Can run on a card without an item: the steps that look at _item check it first, and the rest
// read the product alone.
void ItemElement::SetProduct(const Product& product) {
    if (ShowPart(_title, true)) _title->SetTerm(NameTermOf(product.ProductId));
    SetDescription(product);
    SetChargesLeft();
    SetPicture(product);
    SetRarity(product);
    SetPerceivedValueGain(product);
    SetBanner(product);
    if (IsPack(product)) SetQuantity(product.Contents.begin()->second);
}

void ItemElement::SetDescription(const Product& product) {
    if (!ShowPart(_description, true)) return;
    const int id = product.ProductId;
    _description->SetTerm(DescriptionTermOf(id));
    // For a pack this is only a first value: the branch below replaces it with the amount of its
    // first content.
    if (_item) _description->SetParameter("AMOUNT", _item->Product.Amount);
    if (ItemKinds::IsAnimalExperience(id)) {
        _description->SetParameter("ANIMAL", NameTermOf(ItemKinds::GetAnimalIdFromAnimalExperienceProduct(id)));
    } else if (IsPack(product)) {
        _description->SetParameter("CURRENCY", NameTermOf(product.Contents.begin()->first));
        _description->SetParameter("AMOUNT", product.Contents.begin()->second);
    } else if (ItemKinds::IsPawTokenDoubler(id)) {
        _description->SetParameter("CURRENCY", NameTermOf(Items::PawTokens));
    }
}

int ItemElement::IconOverride(int iconId) {
    return iconId == Items::Coins ? PassPreview::IconOverride(iconId) : iconId;
}

void ItemElement::SetPicture(const Product& product) {
    // A product whose Icon is below 1 has no picture set apart for it, so its own id picks the
    // picture.
    if (ShowPart(_icon, true)) _icon->Show(IconOverride(product.Icon >= 1 ? product.Icon : product.ProductId));
}

void ItemElement::SetRarity(const Product& product) {
    if (!_background) return;
    // A background with its own picker chooses by product id, and a pack then takes the look of
    // its first content. Without a picker the product's Rarity picks the sprite, and a negative
    // one hides the background unless neutral backgrounds are wanted.
    if (auto* picker = _background->GetComponent<SetSpriteRarityBackground>()) {
        const bool looksLikeContents = IsPack(product);
        return picker->SetBackgroundWithProductId(looksLikeContents ? *product.FirstContentId() : product.ProductId);
    }
    _background->SetSprite(QelmSpriteMapper::Instance().GetItemRarityBackground(product.Rarity));
    ShowPart(_background, _showNeutralBackground || product.Rarity >= 0);
}

void ItemElement::SetPerceivedValueGain(const Product& product) {
    const float gain = product.PerceivedValueGain;
    // The gain is a factor, turned here into the matching price cut: 2 gives 100 - 50 = 50
    // percent, and 4 gives 75. A gain of 1 or less gives no positive percentage, so no reduction
    // is shown. SetPrice may replace this figure later with one from real prices.
    ShowReduction(gain > 0 ? static_cast<int>(100 - 100 / gain) : 0);
    ShowPart(_offerValueGain, gain > 0);
    if (!_offerValueGainText || gain <= 0) return;
    // Rounded to tenths and put together from whole numbers: 2.5 becomes 25 and reads 2.5, 1.96
    // becomes 20 and reads 2.0, while an exact 3 reads just 3.
    const long tenths = std::lround(gain * 10);
    _offerValueGainText->SetParameter(
        "AMOUNT", gain == std::trunc(gain) ? Format("{0}", tenths / 10) : Format("{0}.{1}", tenths / 10, tenths % 10));
}

void ItemElement::ShowReduction(int percent) {
    // Takes the cut as a positive number and shows it negated, so 30 is written as minus 30
    // percent.
    if (ShowHolderOf(_offerPercent, percent > 0)) _offerPercent->SetText(LocalPercent(-percent));
}

void ItemElement::SetBanner(const Product& product) {
    if (!ShowHolderOf(_popularBanner, product.Banner != ProductBanner::None)) return;
    _popularBanner->SetTerm(product.Banner == ProductBanner::Popular ? "SHOP/LABEL_POPULAR" : "SHOP/LABEL_BEST_VALUE");
}

void ItemElement::SetQuantity(int quantity) {
    if (ShowPart(_quantity, quantity > 1 || _showQuantityWhenOne)) _quantity->SetParameter("AMOUNT", quantity);
}

void ItemElement::SetChargesLeft() {
    // Shown only where there is more than one charge to count, as in 2/3. An item without a
    // maximum fails the comparison and shows nothing.
    if (ShowPart(_chargesLeft, _item && _item->ChargesLeft && _item->ChargesMax > 1))
        _chargesLeft->SetText(Format("{0}/{1}", *_item->ChargesLeft, *_item->ChargesMax));
}

void ItemElement::SetAd() {
    ShowPart(_adBanner, _item->IsAd);
    ShowPart(_adIcon, _item->IsAd);
    // A sold video offer must no longer invite to a video, so the event is not raised and the
    // waiting sign is switched off.
    const bool offersVideo = _item->IsAd && !_item->Purchased();
    if (offersVideo) _updateWhenPurchasableWithAd.Raise();
    if (_adsEnableSpinningWheel) _adsEnableSpinningWheel->SetEnabled(offersVideo);
}

void ItemElement::SetPrice() {
    const auto [currency, price] = _item->DiscountedCost;
    ShowPart(_priceTag, price > 0);
    if (ShowPart(_discountedPrice, price > 0)) _discountedPrice->SetText(std::to_string(price));
    if (ShowPart(_currency, price > 0)) _currency->SetSprite(QelmSpriteMapper::Instance().GetProductIcon(currency));
    if (_item->IsFree()) _updateWhenClaimableForFree.Raise();
    ShowPart(_notificationSpawner, currency == 0 && !_item->IsAd);

    if (!_item->OriginalCost || _item->OriginalCost->empty()) return;
    const auto [usualCurrency, usualPrice] = *_item->OriginalCost->begin();
    // Prices are compared only within one currency, and only a higher usual price is struck
    // against the new one. This also keeps the division below away from zero, as long as prices
    // are not negative.
    if (!ShowPart(_originalPrice, usualCurrency == currency && usualPrice > price)) return;
    _originalPrice->SetText(std::to_string(usualPrice));
    // Whole-number division: 70 instead of 100 gives 30, and 2 instead of 3 gives 100 - 66 = 34.
    // It overwrites the reduction that SetPerceivedValueGain worked out.
    ShowReduction(100 - 100 * price / usualPrice);
}

void ItemElement::SetAnimalExperience(int gain) {
    const int animalId = ItemKinds::GetAnimalIdFromAnimalExperienceProduct(_item->Product.Id);
    if (ShowHolderOf(_animalProgressBar, true)) {
        const int has = Storage::Animals->GetAnimalExperienceCount(animalId);
        const int needs = StoreConfiguration::GetAnimalExperienceRequiredToLevel(Storage::Animals->GetLevel(animalId));
        // The bar gets the share after the purchase and the share now: with 30 of 50 and a gain of
        // 10, that is 40 of 50 and 30 of 50. A sold item passes a gain of 0, so both are equal.
        _animalProgressBar->Initialize(0, needs, has, ShareOfRange(has + gain, 0, needs), ShareOfRange(has, 0, needs));
    }
    if (_animalLevel) _animalLevel->SetManualAnimalId(animalId);
    if (_animalName) _animalName->SetParameter("ANIMAL", NameTermOf(animalId));
    // Replaces the background that SetProduct chose for the experience product with that of the
    // animal it is for.
    if (const Product* animal = StoreConfiguration::GetProduct(animalId)) SetRarity(*animal);
}

// Runs again at each change of an item that is gone, so listeners of _updateWhenDepleted must bear
// repeats. The parts hidden here come back only with a full Refresh.
void ItemElement::SetPurchased() {
    _updateWhenDepleted.Raise();
    for (Component* part : std::initializer_list<Component*>{_originalPrice, _currency, _discountedPrice})
        ShowPart(part, false);
    for (SceneObject* part : {_priceTag, _adBanner, _freeBanner, _notificationSpawner}) ShowPart(part, false);
    ShowHolderOf(_offerPercent, false);
    if (_adsEnableSpinningWheel) _adsEnableSpinningWheel->SetEnabled(false);
    if (ShowPart(_purchaseText, true)) {
        // The price is asked first, so something free reads as claimed even if it is also owned.
        // Sold out is left for things that cost something and are not owned, such as used-up
        // offers.
        _purchaseText->SetTerm(_item->DiscountedCost.Amount == 0 ? "SHOP/CLAIMED"
                               : _item->AlreadyOwned()           ? "SHOP/PURCHASED"
                                                                 : "SHOP/SOLD_OUT");
    }
    if (_claimedEffect) _claimedEffect->SetAlpha(0.5f);
}

void ItemElement::OnItemChanged() {
    const bool isGone = _item->AlreadyOwned() || _item->Purchased();
    if (isGone) SetPurchased();
    if (ItemKinds::IsAnimalExperience(_item->Product.Id)) SetAnimalExperience(isGone ? 0 : _item->Product.Amount);
    SetChargesLeft();
}

// Buying

void ItemElement::OnClick() {
    const EnableIfAdsAvailable* sign = _adsEnableSpinningWheel;
    // While the sign's target is showing, no video can be started, so the tap is dropped. A
    // pending purchase drops it too, which keeps a double tap from buying twice.
    const bool waitsForVideo = sign && sign->IsEnabled() && sign->IsTargetActive();
    if (_clickAction && !waitsForVideo && !_purchase.IsPending()) _clickAction();
}

void ItemElement::Claim() {
    if (_item) Shop::Purchase(*_item, _purchase);
}

// For a card that the video outlasts. Else it claims by itself, and tells how that ended.
std::optional<Request> ItemElement::CreateBackendRequest() {
    // Only an offer can be named in this request, by its id. Other items give none.
    if (!_item || !_item->IsOffer) return {};
    return PurchaseStoreOfferRequest{_item->Id};
}

// New offers may have come during the video, and put something that costs on this card.
void ItemElement::OnRewardedVideo(VideoType) {
    if (_item && _item->IsAd) Claim();
}

void ItemElement::OnNetworkSuccessEvent(const Request* request, const Response&) {
    // Answers to other requests arrive here as well, so the type and the offer id are matched
    // first. _item is set whenever this runs, as emptying the card ends the subscription before
    // dropping the item.
    const auto* asked = request ? request->As<PurchaseStoreOfferRequest>() : nullptr;
    if (!asked || asked->OfferId != _item->Id || !IsWorking()) return;
    const bool hasOtherSource = _item->IsAd && !_purchase.IsPending();  // the button whose video it was shows it
    if (!hasOtherSource) ShowPlainGain(*GetObject(), *request, _item->Product.Id, _item->Product.Amount);
}

}  // namespace Vantrell::Game
