/*
 * Picks the items of a category by their tags, decides from them whether it gets a stall, and
 * reports layouts whose categories lack a template.
 */
#include "ui/shop/shop_layout.h"

#include <algorithm>

namespace Vantrell::Game {

const ObjectType<ShopLayoutController> ShopLayoutController::Type{
    "ShopLayoutController",
    Field<&ShopLayoutController::ShopSections>(),
    Required<&ShopLayoutController::TabTemplate>(),
    CheckedBy<&ShopLayoutController::Check>(),
};

void ShopLayoutController::Check(JsonMistakes& mistakes) const {
    for (const ShopSection& section : ShopSections) {
        for (const ShopCategory& category : section.Categories) {
            // ShopList::CreateViewsHolder dereferences this template, so each category needs one.
            // ItemTemplate may be missing.
            if (!category.CategoryTemplate)
                mistakes.Add("ShopSections", "a category of " + section.Name + " has no CategoryTemplate");
        }
    }
}

ShopData::ItemCollection ShopCategory::GetData(const ShopData& shop) const {
    return shop.GetItems(
        [this](const ShopData::Item& item) { return std::ranges::find(TagList, item.Category) != TagList.end(); });
}

bool ShopCategory::IsShown(const ShopData& shop) const {
    const auto items = GetData(shop).Items;
    // Without items this is false, so an empty category stays hidden even when
    // HideItemsIfNotPurchasable is off.
    return std::ranges::any_of(items,
                               [this](const auto& item) { return !HideItemsIfNotPurchasable || !item->Purchased(); });
}

}  // namespace Vantrell::Game
