/*
 * Applies each reward through its product's own effect and reports it to the analytics if it is
 * one of the counted currencies.
 */
#include "model/store/reward_map.h"

#include "model/hooks.h"
#include "model/items/inventory.h"
#include "model/items/item_kinds.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"

namespace Vantrell::Game {

void ApplyRewardMap(const ItemCounts& rewardMap, std::string_view sourceItem, std::string_view sourceCategory) {
    for (const auto& [id, quantity] : rewardMap) {
        const Product* product = StoreConfiguration::GetProduct(id);
        if (!product) continue;
        product->Apply(quantity);
        LogCurrencyEarn(id, quantity, sourceCategory, sourceItem);
    }
    // After the loop, so that it sees all the new items and runs once.
    Storage::Inventory->Icons.RefreshItemRequiredIcons();
}

std::string_view GetCountedCurrencyName(int itemId) {
    // These are the names that the analytics get: Sparks go out as cubes.
    constexpr std::pair<int, std::string_view> currencies[] = {
        {Items::Coins, "coins"}, {Items::Gems, "gems"}, {Items::PawTokens, "pawtoken"}, {Items::Sparks, "cubes"}};
    for (const auto& [id, name] : currencies) {
        if (id == itemId) return name;
    }
    return {};
}

void LogCurrencyEarn(int itemId, int amount, std::string_view sourceCategory, std::string_view sourceItem) {
    const std::string_view currency = GetCountedCurrencyName(itemId);
    // An empty name marks an item that isn't a counted currency.
    if (!currency.empty()) Current<Hooks>().LogCurrencyEarn(currency, amount, sourceCategory, sourceItem);
}

}  // namespace Vantrell::Game
