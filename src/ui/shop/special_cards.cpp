// For templates: the cards that show more than a plain one.
#include "model/config/config.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "ui/buying/cost_currency.h"
#include "ui/shop/item_element.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

// An animal has two prices, whatever its offer says: it is bought on its own screen.
class ItemElementAnimal final : public ItemElement {
public:
    static const ObjectType<ItemElementAnimal> Type;

    using ItemElement::Refresh;
    void Refresh(Shop* shop, ShopData::SharedItem item) override {
        ItemElement::Refresh(shop, std::move(item));
        // No card of the shop turns its price red: the window that it opens tells what is missing.
        _costs->ManualSetCosts(Config::Store().AnimalCoinPrice, true, Items::Coins, Config::Store().AnimalGemPrice,
                               true, Items::Gems);
    }

private:
    Ref<CostCurrencyPair> _costs;
};

// Tells how many doublers the box holds, and how many the player still has.
class ItemElementPawTokenDoubler final : public ItemElement {
public:
    static const ObjectType<ItemElementPawTokenDoubler> Type;

    void SetProduct(const Product& product) override {
        if (!product.Contents.empty()) _tokenQuantity->SetParameter("AMOUNT", product.Contents.begin()->second);
        ItemElement::SetProduct(product);
    }

private:
    void OnEnable() override {
        const auto show = [this](int count) { _remainder->SetParameter("AMOUNT", count); };
        _doublers = Storage::Inventory->GetTrackedItem(Items::PawTokenDoubler).OnChangedEvent.Subscribe(show);
        show(Storage::Inventory->GetItemCount(Items::PawTokenDoubler));
    }
    void OnDisable() override { _doublers.End(); }

    Ref<LocalizedText> _tokenQuantity, _remainder;
    Subscription _doublers;
};

// A tap turns it over, and its story is on the back.
class ItemElementPreview final : public ItemElement {
public:
    static const ObjectType<ItemElementPreview> Type;

    using ItemElement::Refresh;
    void Refresh() override {
        SetItemView();
        ItemElement::Refresh();
    }

    void SetItemView() { ShowFace(true); }
    void SetDescriptionView() { ShowFace(false); }

    void ToggleView() {
        using namespace Utils::Extensions;
        if (IsAnyPlaying(*_sequencerManager)) return;
        if (auto* turn = TryGetSequencerWithTag(*_sequencerManager, _isItemView ? "ToDescription" : "ToItem"))
            turn->Play();
    }

private:
    void ShowFace(bool isItemView) {
        _isItemView = isItemView;
        for (SceneObject* part : _itemView) part->SetActive(isItemView);
        for (SceneObject* part : _descriptionView) part->SetActive(!isItemView);
    }

    std::vector<Ref<SceneObject>> _descriptionView, _itemView;
    Ref<Core::SequencerManager> _sequencerManager;
    bool _isItemView = true;
};

const ObjectType<ItemElementAnimal> ItemElementAnimal::Type{
    "ItemElementAnimal",
    ItemElement::Type,
    Required<&ItemElementAnimal::_costs>(),
};
const ObjectType<ItemElementPawTokenDoubler> ItemElementPawTokenDoubler::Type{
    "ItemElementPawTokenDoubler",
    ItemElement::Type,
    Required<&ItemElementPawTokenDoubler::_tokenQuantity>(),
    Required<&ItemElementPawTokenDoubler::_remainder>(),
};
const ObjectType<ItemElementPreview> ItemElementPreview::Type{
    "ItemElementPreview",
    ItemElement::Type,
    Field<&ItemElementPreview::_descriptionView>(),
    Field<&ItemElementPreview::_itemView>(),
    Required<&ItemElementPreview::_sequencerManager>(),
    Operation<&ItemElementPreview::SetItemView>(),
    Operation<&ItemElementPreview::SetDescriptionView>(),
    Operation<&ItemElementPreview::ToggleView>(),
};

}  // namespace Vantrell::Game
