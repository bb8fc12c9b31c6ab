/*
 * Shows one item of the shop in a window and takes it from the first look through payment to being
 * put on. Show keeps the item, picks one of three stages by the kind of product, adds the item's
 * card and sets the button. RefreshButton derives the button anew from _item, _isBought and the
 * pending purchase, whenever a balance changes or a purchase starts or ends. OnButton leads to
 * Purchase, and to Equip once _isBought is set. A second, small component draws an animal into an
 * image when it starts.
 */
#include "ui/shop/shop_preview.h"

#include "app/services/kv_analytics.h"
#include "avatars/presenter/ui_animal.h"
#include "avatars/render/mesh_to_image.h"
#include "foundation/log.h"
#include "model/config/config.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/items/outfit.h"
#include "model/storage.h"
#include "model/store/coming_gifts.h"
#include "model/store/store.h"
#include "model/store/store_configuration.h"
#include "platform/art/sprite.h"
#include "platform/canvas/image.h"
#include "platform/objects/object_fields.h"
#include "platform/text/languages.h"
#include "platform/text/localized_text.h"
#include "simulation/player_data/item_terms.h"
#include "ui/buying/cost_currency.h"
#include "ui/buying/currency_top_off.h"
#include "ui/outfits/outfit_commit.h"
#include "ui/rewards/drop_table_info.h"
#include "ui/rewards/reward_data.h"
#include "ui/shop/item_element.h"
#include "ui/shop/shop.h"
#include "widgets/button/qelm_button.h"
#include "widgets/popups/float_message.h"
#include "widgets/popups/popup_window.h"
#include "widgets/sprites/sprite_mapper.h"

namespace Vantrell::Game {

namespace {

void LogPreview(const Product& product) {
    const int id = product.ProductId;
    if (ItemKinds::IsAccessory(id)) KVAnalytics::ClickedPreviewableItem("clothing", product.Rarity, id, product.Price);
    if (ItemKinds::IsSkin(id)) KVAnalytics::ClickedPreviewableItem("skins", product.Rarity, id, product.Price);
    if (StoreConfiguration::IsCoinPack(id)) KVAnalytics::ViewCoins(StoreConfiguration::GetCoinPackTier(id));
}

// Of those that a chest may hold.
bool OwnsEveryAccessory() {
    // Looks for an accessory that is for sale, not owned and not among the coming gifts, and is
    // true if there is none. So one that is still to come as a gift doesn't stand in the way. The
    // prospects are fetched once for the whole search.
    return std::ranges::none_of(Config::Store().All, [prospects = Prospects::OfThePlayer()](const auto& entry) {
        const auto& [id, product] = entry;
        return ItemKinds::IsAccessory(id) && product.IsForSale() && !Storage::Inventory->HasItem(id) &&
               !FindComingGift(id, prospects);
    });
}

const char* GetChestTerm(int chestId) {
    // Owning everything comes first, so it hides the texts of the gold and silver chests too.
    return OwnsEveryAccessory()            ? "SHOP/CHESTS_INFO_NOTHING_TO_WEAR"
           : chestId == Items::GoldChest   ? "SHOP/CHESTS_INFO_GOLD"
           : chestId == Items::SilverChest ? "SHOP/CHESTS_INFO_SILVER"
                                           : "SHOP/CHESTS_INFO";
}

}  // namespace

// For scene files: the shopkeeper, drawn into the image beside it whenever that appears.
class ShopCharacterRenderer final : public Component {
public:
    static const ObjectType<ShopCharacterRenderer> Type;

    void Set(const Qelm::AnimalState& animalState, TextureImage& image, std::function<void()> onComplete = {}) {
        _renderHelper->SetCharacter(animalState, *_meshToImage, image, std::move(onComplete));
    }

private:
    void OnStart() override { Set(_animalState, *_image); }

    Ref<AnimalRenderHelperAsync> _renderHelper;
    Ref<MeshToImage> _meshToImage;
    Ref<TextureImage> _image;
    Qelm::AnimalState _animalState;
};

const ObjectType<ShopCharacterRenderer> ShopCharacterRenderer::Type{
    "ShopCharacterRenderer",
    Required<&ShopCharacterRenderer::_renderHelper>(),
    Required<&ShopCharacterRenderer::_meshToImage>(),
    Required<&ShopCharacterRenderer::_image>(),
    Field<&ShopCharacterRenderer::_animalState>(),
};
const ObjectType<ShopPreview> ShopPreview::Type{
    "ShopPreview",
    Required<&ShopPreview::_window>(),
    Required<&ShopPreview::_title>(),
    Required<&ShopPreview::_skinTitle>(),
    Required<&ShopPreview::_chestText>(),
    Required<&ShopPreview::_salesTalk>(),
    Required<&ShopPreview::_informationSkinContainer>(),
    Required<&ShopPreview::_chestItemHolder>(),
    Required<&ShopPreview::_nonPreviewAbleContent>(),
    Required<&ShopPreview::_checkMark>(),
    Required<&ShopPreview::_uiAnimal>(),
    Required<&ShopPreview::_chestPicture>(),
    Required<&ShopPreview::_itemHolder>(),
    Required<&ShopPreview::_cardTemplate>(),
    Required<&ShopPreview::_purchaseButton>(),
    Required<&ShopPreview::_buttonText>(),
    Required<&ShopPreview::_currencyIcon>(),
    Operation<&ShopPreview::Hide>(),
    Operation<&ShopPreview::OnButton>(),
    Operation<&ShopPreview::ShowLootTableInfo>(),
};

void ShopPreview::OnEnable() {
    // A change of either balance can turn a price affordable or not. The subscriptions last until
    // OnDisable clears _changes.
    for (const int currency : {Items::Coins, Items::Gems}) {
        _changes.push_back(
            Storage::Inventory->GetTrackedItem(currency).OnChangedEvent.Subscribe([this](int) { RefreshButton(); }));
    }
    // One pack may not have been enough.
    _changes.push_back(CurrencyTopOff::OnCurrencyTopOffPurchaseCompleted.Subscribe([this] {
        RefreshButton();
        // If the funds are still short, the top-off is offered again. The purchase itself doesn't
        // follow by itself: the player presses the button once more.
        if (_item && !_isBought) EnsureFunds(_item->DiscountedCost.Id, _item->DiscountedCost.Amount);
    }));
}

// What it shows

void ShopPreview::Show(ShopData::SharedItem item) {
    const Product* product = StoreConfiguration::GetProduct(item->Product.Id);
    // An unknown product leaves the window and the item shown before as they were.
    if (!product) return;
    _item = std::move(item);
    _isBought = false;
    _window->Open();
    SetProduct(*product);
    SetStaticItem();
    RefreshButton();
    LogPreview(*product);
}

void ShopPreview::Hide() {
    if (_purchase.IsPending() || !_window->IsOpen()) return;
    CurrencyTopOff::ForceHideAll();
    _window->Close();
}

void ShopPreview::HideForNewOffers() {
    // Worked out before Hide, which closes the window. The message needs an unbought offer whose
    // Id the store no longer has, but Hide follows in any case, even if the offer still runs.
    const bool showsOffer = _window->IsOpen() && _item && _item->IsOffer && !_isBought && !_purchase.IsPending();
    if (showsOffer && !Storage::Store->TryGetOffer(_item->Id)) FloatMessageScene::Load("SHOP/OFFER_ENDED");
    Hide();
}

void ShopPreview::SetProduct(const Product& product) {
    const int id = product.ProductId;
    const std::string name = NameTermOf(id);
    _title->SetTerm(IsKnownTerm(name) ? name : "");
    // Without a known term the title comes from the product itself.
    if (!IsKnownTerm(name)) _title->SetText(product.Title);
    _title->SetMaterial(QelmSpriteMapper::Instance().GetRarityFontMaterial(GetShownRarity(product)));

    if (ItemKinds::IsAccessory(id)) return SetPreviewableAccessory(id);
    if (ItemKinds::IsSkin(id)) return SetPreviewableSkin(id);
    if (ItemKinds::IsLootChest(id)) return SetPreviewableChest(product);
    ShowShopkeeper(name + "_DESC");
}

void ShopPreview::ShowStage(const SceneObject& shown) {
    // The stage has to be one of these three, or all of them go dark.
    for (SceneObject* stage : {_informationSkinContainer, _chestItemHolder, _nonPreviewAbleContent})
        stage->SetActive(stage == &shown);
}

void ShopPreview::ShowShopkeeper(const std::string& term) {
    ShowStage(*_nonPreviewAbleContent);
    _salesTalk->SetTerm(term);
}

void ShopPreview::ShowWearer(Qelm::AnimalState wearer, int productId) {
    ShowStage(*_informationSkinContainer);
    _skinTitle->GetObject()->SetActive(ItemKinds::IsSkin(productId));
    _skinTitle->SetParameter("ANIMAL", NameTermOf(wearer.id));
    // The wearer was passed by value, so the product is put on a copy. Skins go this way too, not
    // only accessories.
    Utils::Extensions::SetAccessory(wearer, productId);
    _uiAnimal->Show(wearer);
}

// The animal keeps its outfit here, while SetPreviewableSkin clears it first.
void ShopPreview::SetPreviewableAccessory(int accessoryId) { ShowWearer(Storage::Animals->GetCurrent(), accessoryId); }

void ShopPreview::SetPreviewableSkin(int skinId) {
    const int animalId = StoreConfiguration::GetAnimalIdFromSkinProduct(skinId);
    // An id of 0 means that no animal belongs to the skin, so there is nobody to wear it.
    if (animalId == 0) {
        Core::Log::Loggers::Shop.Warn("Did not find any animalId related to skinId: {0}", skinId);
        return ShowShopkeeper(DescriptionTermOf(skinId));
    }
    // One on loan has a state, but isn't the player's.
    if (!Storage::Animals->CanUseAnimal(animalId, /*includeFreeRotationAnimals=*/false)) {
        Core::Log::Loggers::Shop.Warn("You do not own animal with id: {0}", animalId);
        _salesTalk->SetParameter("ANIMAL", NameTermOf(animalId));
        return ShowShopkeeper("SHOP/SKIN_NEEDS_ANIMAL");
    }
    Qelm::AnimalState wearer = Storage::Animals->Get(animalId);
    // Undressed, so that the skin is seen without the player's clothes.
    Utils::Extensions::ClearOutfit(wearer);
    ShowWearer(std::move(wearer), skinId);
}

void ShopPreview::SetPreviewableChest(const Product& chest) {
    ShowStage(*_chestItemHolder);
    // A chest with ProductId 12 gets the picture Icons/Items/12_Open.
    _chestPicture->SetSprite(FindAsset<Sprite>(Format("Icons/Items/{0}_Open", chest.ProductId)));
    _chestText->SetTerm(GetChestTerm(chest.ProductId));
}

void ShopPreview::SetStaticItem() {
    // The old card goes first, so the holder has just the one of _item.
    for (SceneObject* card : _itemHolder->GetChildren()) card->DestroyNow();
    _cardTemplate->Clone(_itemHolder)->GetComponent<ItemElement>()->Refresh(nullptr, _item);
}

void ShopPreview::RefreshButton() {
    // A balance may change while the window has not shown anything yet.
    if (!_item) return;
    const auto [currency, price] = _item->DiscountedCost;
    // A price of 250 shows as "250" until the item is bought, then the button offers to equip it.
    // At price 0 it offers the video if IsAd is set, and otherwise says that the item is free.
    const bool showsPrice = !_isBought && price > 0;
    _buttonText->SetTerm(showsPrice ? "" : _isBought ? "CUSTOMIZE/EQUIP" : _item->IsAd ? "SHOP/WATCH_AD" : "SHOP/FREE");
    if (showsPrice) _buttonText->SetText(std::to_string(price));
    // While a purchase is pending the price isn't marked as too high, even if the balance has
    // already dropped.
    const bool isShort = showsPrice && !_purchase.IsPending() && !CanAfford(currency, price);
    ShowAffordable(*_buttonText, !isShort);
    _currencyIcon->GetObject()->SetActive(showsPrice);
    _currencyIcon->SetSprite(QelmSpriteMapper::Instance().GetProductIcon(currency));
    _purchaseButton->SetIsInteractable(!_purchase.IsPending());
    _checkMark->SetActive(_isBought);
}

// What its buttons do

void ShopPreview::OnButton() { _isBought ? Equip() : Purchase(); }

void ShopPreview::ShowLootTableInfo() { DropTableInfo::Load(_item->Product.Id); }

void ShopPreview::Purchase() {
    // The pending test comes first, so a second press neither buys twice nor opens a top-off. When
    // funds are short, nothing is bought on this press.
    if (_purchase.IsPending() || !EnsureFunds(_item->DiscountedCost.Id, _item->DiscountedCost.Amount)) return;
    Shop::Purchase(*_item, _purchase, [this](PurchaseOutcome outcome) { OnPurchaseEnded(outcome); });
    // Reads the state afresh, so the button is right whether the purchase still waits or has
    // already ended.
    RefreshButton();
}

void ShopPreview::OnPurchaseEnded(PurchaseOutcome outcome) {
    const int id = _item->Product.Id;
    const bool hasWearer =
        !ItemKinds::IsSkin(id) || Storage::Animals->CanRaceWith(StoreConfiguration::GetAnimalIdFromSkinProduct(id));
    // True only if the bought thing can be put on at once. A skin whose animal the player can't
    // race with leaves it false, and the window closes. After a failed purchase it is false too,
    // but the window stays open with its price.
    _isBought = outcome == PurchaseOutcome::Bought && ItemKinds::IsPreviewable(id) && hasWearer;
    RefreshButton();
    // Hide does nothing while _purchase is pending, so the guard has to be released before this
    // callback runs.
    if (outcome == PurchaseOutcome::Bought && !_isBought) Hide();
}

void ShopPreview::Equip() {
    // If it can't be put on, the window stays open and the button can be pressed again.
    if (!EquipProduct(_item->Product.Id, OutfitRequest::WithPowerups)) return;
    const std::string name = NameTermOf(_item->Product.Id);
    if (IsKnownTerm(name)) FloatMessageScene::Load("CUSTOMIZE/EQUIPPED", {{"ITEM", name}});
    Hide();
}

}  // namespace Vantrell::Game
