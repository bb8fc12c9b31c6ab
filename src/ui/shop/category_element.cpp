/*
 * Fills a shop stall with cards and decides what a tap on one of them does. Set binds the stall to
 * the shop and a category, and RefreshContent then makes or reuses a card for each item. Each card
 * gets a click action that leads back to OnProductClicked, where JudgeShopTap picks the outcome.
 * Set has to run before the other methods that read the shop or the items, as it provides both.
 */
#include "ui/shop/category_element.h"

#include "foundation/time/clock.h"
#include "model/config/award_configuration.h"
#include "model/config/config.h"
#include "model/store/store_configuration.h"
#include "platform/layout/layout.h"
#include "platform/objects/object_fields.h"
#include "platform/text/localized_text.h"
#include "ui/buying/video_offers.h"
#include "ui/menu/onboarding/onboarding_prompter.h"
#include "ui/shop/item_element.h"
#include "ui/shop/shop.h"
#include "ui/shop/shop_list.h"
#include "ui/shop/shop_preview.h"
#include "widgets/labels/time_labels.h"
#include "widgets/screens/screen_arguments.h"

namespace Vantrell::Game {

// The order matters: what is owned or sold is ruled out first, so a video offer that is used up
// starts no video. An item that costs nothing now, but whose product has a price in the
// configuration, goes to the preview instead of being claimed at once. So does a product that the
// configuration lacks.
ShopTap JudgeShopTap(const ShopData::Item& item) {
    const int id = item.Product.Id;
    if (item.AlreadyOwned() || item.Purchased() || ItemKinds::IsBattlePassUpgrade(id)) return ShopTap::Nothing;
    if (ItemKinds::IsAnimal(id)) return ShopTap::ShowAnimal;
    if (item.IsAd) return ShopTap::WatchVideo;
    const Product* product = StoreConfiguration::GetProduct(id);
    const bool hasNoPrice = product && product->Price == 0 && (!product->Costs || product->Costs->empty());
    return hasNoPrice && item.IsFree() ? ShopTap::Claim : ShopTap::Preview;
}

const ObjectType<CategoryElement> CategoryElement::Type{
    "CategoryElement",
    Required<&CategoryElement::_stall>(),
    Required<&CategoryElement::_title>(),
    Required<&CategoryElement::_awning>(),
    Field<&CategoryElement::_timer>(),
    Required<&CategoryElement::_container>(),
    Required<&CategoryElement::_itemElementTemplate>(),
    Field<&CategoryElement::_onboardingSharedHand>(),
    Field<&CategoryElement::_allowTemplateFallback>(),
    Field<&CategoryElement::_completedTargetedScroll>(),
    Operation<&CategoryElement::OnSpecialClicked>(),
};

void CategoryElement::Set(Shop& shop, const ShopCategory& category) {
    _scene = &shop;
    Category = &category;
    Data = category.GetData(shop.GetShopData());
    // Many categories may have no scroll target, so None is ruled out before the comparison, or a
    // scroll to nowhere would count as an arrival here.
    _scrolls = shop.OnScrollComplete.Subscribe([this](ShopScrollTarget target) {
        if (IsWorking() && target != ShopScrollTarget::None && target == Category->ScrollTarget)
            _completedTargetedScroll.Raise();
    });
    _title->SetTerm(category.Title);
    _awning->SetColor(category.Color);
    // This has to come before RefreshContent, which clones the template. Cards that exist already
    // keep the look they were cloned with.
    if (category.ItemTemplate) _itemElementTemplate = category.ItemTemplate;
    RefreshContent();
}

void CategoryElement::RefreshContent() {
    const auto& items = Data.Items;
    if (items.empty()) return;
    // Only the missing cards are made: with 2 cards and 5 items, it clones for items 2, 3 and 4.
    // Surplus cards are hidden below, not destroyed, so a later refresh can use them again.
    for (size_t i = _container->GetChildCount(); i < items.size(); ++i)
        GetItemTemplate(items[i]->Product.Id).Clone(_container);

    for (int i = 0; i < _container->GetChildCount(); ++i) {
        SceneObject& child = *_container->GetChild(i);
        child.SetActive(i < std::ssize(items));
        auto* card = child.GetComponent<ItemElement>();
        if (!child.IsActiveSelf() || !card) continue;
        const ShopData::SharedItem item = _scene->GetShopData().AtTodaysPrice(items[i]);
        // Items are compared by address. A card that shows this very object follows its changes by
        // itself, while a reloaded shop has new objects and so fills its cards anew.
        if (card->IsItem(*item)) continue;
        child.Name = items[i]->Slot.empty() ? items[i]->Category : items[i]->Slot;
        card->Refresh(_scene, item);
        // Set after Refresh, which clears the click action. The action holds a share of the item,
        // so the item lives as long as the card can be tapped.
        card->SetClickAction([this, card, item] { OnProductClicked(*card, item); });
    }

    if (_onboardingSharedHand) {
        // The hand goes under the first card and not directly into the container, where it would
        // be counted as a card.
        _onboardingSharedHand->SetParent(_container->GetChild(0), KeepPlace::InParent);
        _onboardingSharedHand->GetTransform().SetAnchoredPosition({0, 0});
    }
    if (_timer) _timer->SetSecondsRemaining(SecondsLeftOf(*items.front()));
}

SceneObject& CategoryElement::GetItemTemplate(int productId) const {
    SceneObject* own = _allowTemplateFallback ? _scene->GetScroller().GetItemTemplateOverride(productId) : nullptr;
    return own ? *own : *_itemElementTemplate;
}

void CategoryElement::FitHeight(float height) {
    constexpr float authoredHeight = 700;
    const float scale = height / authoredHeight;
    // The width is read right below, so the layout must already reflect the cards just added or
    // hidden. At a height of 350 the scale is 0.5, and a row 1200 wide makes the stall 600 wide.
    RebuildLayoutNow(*_container);
    const float width = _container->GetTransform().GetSize().X;
    _stall->SetSize({width, authoredHeight});
    _stall->SetLocalScale({scale, scale, 1});
    GetTransform().SetSize({width * scale, height});
}

void CategoryElement::OnSpecialClicked() {
    if (auto* card = _container->GetComponentInChildren<ItemElement>()) card->OnClick();
}

void CategoryElement::OnProductClicked(ItemElement& itemElement, const ShopData::SharedItem& item) {
    // Judged at the tap and not when the card was filled, since the item may have been sold in
    // between.
    switch (JudgeShopTap(*item)) {
        case ShopTap::Nothing:
            return;
        case ShopTap::ShowAnimal:
            OpenScreen(AnimalDetailsArguments{.AnimalInFocus = item->Product.Id});
            return;
        case ShopTap::WatchVideo:
            return ShowVideoFor(itemElement, GetVideoTypeOfOffer(item->Category, item->Slot), item->Product.Id,
                                item->Product.Amount);
        case ShopTap::Claim:
            OnboardingPrompter::OnPurchaseOffer();
            return itemElement.Claim();
        case ShopTap::Preview:
            OnboardingPrompter::OnPurchaseOffer();
            return _scene->GetPreview().Show(item);
    }
}

}  // namespace Vantrell::Game
