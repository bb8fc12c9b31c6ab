// What the shop has to sell, as one list: the server's offers, the fixed shelves of the catalogue, and the season pass.
// A shop builds it once. Its items change in place, and tell the cards that show them.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "foundation/event.h"
#include "model/items/item_counts.h"

namespace Vantrell::Game {

struct StoreOffer;

class ShopData {
public:
    struct Item {
        struct Entry {
            int Id = 0, Amount = 0;
        };

        bool Purchased() const { return ChargesLeft && *ChargesLeft < 1; }
        bool AlreadyOwned() const;  // of what can be owned only once
        bool IsFree() const { return !IsAd && DiscountedCost.Amount == 0; }
        void FlagRefresh() { OnChangedEvent.Raise(); }

        Entry Product;
        Entry DiscountedCost;                    // what the player pays
        std::optional<ItemCounts> OriginalCost;  // the catalogue's
        bool IsAd = false;                       // is had for watching a video
        bool IsOffer = false;                    // is bought by its Id, not by its product
        std::optional<int> ChargesLeft, ChargesMax;
        std::string Id, Category, Slot;
        int64_t ValidToMillis = 0;  // 0 for no end
        Event<> OnChangedEvent;
    };
    using SharedItem = std::shared_ptr<Item>;

    struct ItemCollection {
        void AddCollection(const ItemCollection& more);
        std::set<std::string> CategoriesPresent() const;

        std::vector<SharedItem> Items;  // in the order of the cards
    };

    ShopData& Load();  // without an open shop, samples stand in for the offers

    const ItemCollection& GetItems() const { return Offers; }
    ItemCollection GetItems(const std::function<bool(const Item&)>& predicate) const;
    SharedItem AtTodaysPrice(const SharedItem& listed) const;  // the offer that has the same for less, or itself

    static SharedItem GenerateItem(const StoreOffer& offer);
    static SharedItem GenerateItem(Item::Entry product, Item::Entry cost, std::optional<int> chargesLeft,
                                   std::optional<int> chargesMax);
    static ItemCollection GenerateStaticCategory(const std::string& staticConfigTag, const std::string& category);
    static ItemCollection GenerateRunnerPassOffer();

    ItemCollection Offers;
};

}  // namespace Vantrell::Game
