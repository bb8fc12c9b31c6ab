/*
 * Steps through the items of one unpack operation, a card at a time. Show starts the routine
 * ShowItems, which holds its own copy of the list; Continue only sets a flag, and the routine then
 * asks the shown view whether the player may leave. Hiding the stage's own object is the last
 * step, and the one that Finished looks for.
 */
#include "ui/rewards/product_view.h"

#include "app/audio/ui_sounds.h"
#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<RewardView> RewardView::Type{"RewardView"};

const ObjectType<ProductView> ProductView::Type{
    "ProductView",
    RewardView::Type,
    Field<&ProductView::_views>(),
    Required<&ProductView::_remainder>(),
    Required<&ProductView::_remainderText>(),
};

bool ProductView::Show(const ItemRewardData& data) {
    if (data.Items.empty()) return false;
    _remainder->SetActive(data.Items.size() > 1);
    GetObject()->SetActive(true);
    StartRoutine(ShowItems(data.Items));
    return true;
}

Routine ProductView::ShowItems(std::vector<ItemRewardData::Item> items) {
    const int total = static_cast<int>(items.size());
    for (int index = 0; index < total; ++index) {
        _remainderText->SetText(std::to_string(total - index - 1));
        OnItemIndexChangedEvent.Raise(index, total);

        const Ref<ItemReward::ViewBase> view = SelectContainer(_views, items[index].ProductId);
        const Product* product = StoreConfiguration::GetProduct(items[index].ProductId);
        if (!view || !product || !view->Set(*product, items[index].Quantity, /*summary=*/false, /*muteSound=*/false))
            continue;
        _shown = view;
        PlayUiSound("Whoosh");
        do {
            // Cleared before each wait, so a tap from before the card showed doesn't count. After
            // a refused tap, such as one that only finished the intro, another is needed.
            _continue = false;
            co_await Until([this] { return _continue; });
        } while (!view->Continue());
        view->OnComplete();
        view->GetObject()->SetActive(false);
    }
    GetObject()->SetActive(false);
}

}  // namespace Vantrell::Game
