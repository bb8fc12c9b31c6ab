/*
 * Builds the row of stalls and the tabs from the layout and the shop's items, and keeps the two in
 * step. ForceRefresh rebuilds both, caches the scroll position that centres each stall, and takes
 * the nearest as target. Each late frame then compares the scroll position with that cache and
 * raises OnTargetChanged when another stall is nearest. Tabs listen to that event, and their
 * Scroll leads back to ScrollTo. Stalls and tabs keep plain pointers into the layout's sections,
 * which must therefore stay in place.
 */
#include "ui/shop/shop_list.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/image.h"
#include "platform/text/localized_text.h"
#include "ui/shop/category_element.h"
#include "ui/shop/shop.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

const ObjectType<ShopList> ShopList::Type{
    "ShopList",
    RecyclingList::Type,
    Required<&ShopList::_shop>(),
    Required<&ShopList::_layoutController>(),
    Required<&ShopList::_navigationTabContainer>(),
    Field<&ShopList::_itemTemplateOverrides>(),
};
const ObjectType<NavigationElement> NavigationElement::Type{
    "NavigationElement",
    Required<&NavigationElement::_button>(),
    Required<&NavigationElement::_caption>(),
    Required<&NavigationElement::_icon>(),
    Field<&NavigationElement::_updateWhenFreeAndAvailableItemsInSection>(),
    Operation<&NavigationElement::Scroll>(),
};

// The stalls

void ShopList::OnStart() {
    ForceRefresh();
    _ready = true;
}

void ShopList::ForceRefresh() {
    // Each step needs the one before: the count of stalls, then their rows, then their positions.
    // The event goes out even if the index is unchanged, because the tabs are new.
    CreateShopSectionsAndTabs();
    ResetItems(static_cast<int>(_stalls.size()));
    CachePositions();
    _target = GetNearestItemIndex(_cachedNormalizedPositions, GetNormalizedPosition());
    OnTargetChanged.Raise();
}

void ShopList::CreateShopSectionsAndTabs() {
    for (SceneObject* tab : _navigationTabContainer->GetChildren()) tab->DestroyNow();
    _stalls.clear();
    for (const ShopSection& section : _layoutController->ShopSections) {
        std::vector<const ShopCategory*> shown;
        for (const ShopCategory& category : section.Categories) {
            if (category.IsShown(_shop->GetShopData())) shown.push_back(&category);
        }
        if (shown.empty()) continue;
        _stalls.insert(_stalls.end(), shown.begin(), shown.end());
        SceneObject* tab = _layoutController->TabTemplate->Clone(_navigationTabContainer);
        tab->GetComponent<NavigationElement>()->Set(*_shop, section, std::move(shown));
    }
}

std::unique_ptr<RowView> ShopList::CreateViewsHolder(int itemIndex) {
    return MakeView(*_stalls[itemIndex]->CategoryTemplate);
}

void ShopList::UpdateViewsHolder(RowView& view) {
    auto* stall = view.Root->GetComponent<CategoryElement>();
    stall->Set(*_shop, *_stalls[view.ItemIndex]);
    stall->FitHeight(GetViewport().GetSize().Y);
}

bool ShopList::IsRecyclable(const RowView& view, int itemIndex) const {
    // A row is reused only for the very category it shows, since another may have a different
    // CategoryTemplate.
    return view.Root->GetComponent<CategoryElement>()->Category == _stalls[itemIndex];
}

SceneObject* ShopList::GetItemTemplateOverride(int productId) const {
    for (const ItemTemplateOverride& entry : _itemTemplateOverrides) {
        // An entry without a template is passed over, so a later one for the same product can
        // still count.
        if (entry.ProductId == productId && entry.ItemTemplate) return entry.ItemTemplate;
    }
    return nullptr;
}

// Scrolling

// The list only knows the width of a stall that it has shown, so it visits each.
void ShopList::CachePositions() {
    const double before = GetNormalizedPosition();
    const int count = GetItemCount();
    for (int i = 0; i < count; ++i) RecyclingList::ScrollTo(i);

    _cachedNormalizedPositions.assign(count, 0);
    // At least 1, so that a row with nothing to scroll doesn't divide by zero.
    const double length = std::max(GetLargestOffset(), 1.0);
    // The first stall keeps 0 and the last gets 1, the ends of the range. Of 4 stalls only 1 and 2
    // are measured, and a lone stall gets 1.
    for (int i = 1; i < count - 1; ++i) _cachedNormalizedPositions[i] = GetOffsetFor(i, 0.5f, 0.5f) / length;
    if (count > 0) _cachedNormalizedPositions.back() = 1;
    _sizeOfCachedPositions = GetViewport().GetSize();
    SetNormalizedPosition(before);
}

void ShopList::OnLateFrame() {
    RecyclingList::OnLateFrame();
    // Stalls are fitted to the viewport's height and centred in it, so the cache holds for one
    // size only.
    if (_sizeOfCachedPositions != GetViewport().GetSize()) CachePositions();
    FollowScrolling();
}

void ShopList::FollowScrolling() {
    const int nearest = GetNearestItemIndex(_cachedNormalizedPositions, GetNormalizedPosition());
    // The new index is stored before the event goes out, so listeners that call GetCurrentTarget
    // see it.
    if (std::exchange(_target, nearest) != nearest) OnTargetChanged.Raise();
}

int ShopList::GetNearestItemIndex(std::span<const double> positions, double position) {
    int nearest = 0;
    for (int i = 1; i < std::ssize(positions); ++i) {
        // With positions 0, 0.5 and 1, a position of 0.75 is 0.25 from the last two, and <= picks
        // index 2. Without positions the result is 0.
        if (std::abs(positions[i] - position) <= std::abs(positions[nearest] - position)) nearest = i;
    }
    return nearest;
}

const ShopCategory* ShopList::GetCurrentTarget() const {
    return _target < std::ssize(_stalls) ? _stalls[_target] : nullptr;
}

void ShopList::ScrollTo(ScrollTarget scrollTarget) {
    const auto stall = std::ranges::find(_stalls, scrollTarget, &ShopCategory::ScrollTarget);
    // None is a category's default, so without this test it would lead to the first stall that has
    // no target.
    if (scrollTarget != ScrollTarget::None && stall != _stalls.end()) ScrollTo(**stall);
}

void ShopList::ScrollTo(const ShopCategory& category) {
    constexpr float seconds = 0.125f;
    // Compares addresses, so a copy of a category is not found.
    const auto stall = std::ranges::find(_stalls, &category);
    if (stall == _stalls.end() || IsGliding()) return;
    SmoothScrollTo(static_cast<int>(stall - _stalls.begin()), seconds, 0.5f, 0.5f,
                   [this, target = category.ScrollTarget] { _shop->ScrollComplete(target); });
}

// A tab

void NavigationElement::Set(Shop& shop, const ShopSection& section, std::vector<const ShopCategory*> categories) {
    GetObject()->Name = section.Name;
    _caption->SetTerm(section.Caption);
    _icon->SetSprite(section.Icon);
    _button->SetAutoToggle(false);

    _scroller = &shop.GetScroller();
    _categories = std::move(categories);
    // Subscriptions and items are only added here, never replaced, so Set is for a newly cloned
    // tab.
    _changes.push_back(_scroller->OnTargetChanged.Subscribe<&NavigationElement::OnScrollCategoryChanged>(this));
    for (const ShopCategory* category : _categories) _items.AddCollection(category->GetData(shop.GetShopData()));
    for (const ShopData::SharedItem& item : _items.Items)
        _changes.push_back(item->OnChangedEvent.Subscribe<&NavigationElement::TellOfFreeItems>(this));
    TellOfFreeItems();
}

// There is a first category, because a section without shown ones gets no tab.
void NavigationElement::Scroll() { _scroller->ScrollTo(*_categories.front()); }

void NavigationElement::OnScrollCategoryChanged() {
    if (std::ranges::find(_categories, _scroller->GetCurrentTarget()) == _categories.end()) return;
    ToggleButtonGroup::Instance().OnToggleButtonSelected(*_button, *GetObject()->GetScene(), _button->GetToggleGroup());
}

void NavigationElement::TellOfFreeItems() {
    // A free item with ChargesLeft 0 no longer counts, one without a limit still does. Videos
    // don't count, as IsFree excludes them.
    _updateWhenFreeAndAvailableItemsInSection.Raise(
        std::ranges::any_of(_items.Items, [](const auto& item) { return item->IsFree() && !item->Purchased(); }));
}

}  // namespace Vantrell::Game
