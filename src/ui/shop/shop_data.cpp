/*
 * Builds the list of items the shop sells and answers questions about it. Load starts with the
 * offers, or with a fixed selection while the shop scene is not loaded, then adds the configured
 * shelves and last the pass upgrade. The item makers all end in the GenerateItem that takes a
 * product and a cost, and then add what their source knows. Collections hold shared items, so a
 * copied or filtered collection still points to the same objects, and a change to one is seen
 * through all of them until Load makes new ones.
 */
#include "ui/shop/shop_data.h"

#include <algorithm>
#include <climits>

#include "app/screens/scene_manager.h"
#include "model/account/player_account.h"
#include "model/config/config.h"
#include "model/items/inventory.h"
#include "model/remote_config.h"
#include "model/season/battle_pass_state.h"
#include "model/storage.h"
#include "model/store/store.h"
#include "model/store/store_configuration.h"
#include "ui/buying/quote.h"

namespace Vantrell::Game {

namespace {

ShopData::Item::Entry CostOf(const Product& product) {
    // The first entry of Costs wins over the plain currency and price, which count only when Costs
    // is missing or empty.
    if (!product.Costs || product.Costs->empty()) return {product.Currency, product.Price};
    const auto [currency, price] = *product.Costs->begin();
    return {currency, price};
}

ShopData::ItemCollection GenerateOffers() {
    ShopData::ItemCollection offers;
    for (const Store::Offer& offer : Storage::Store->Offers) {
        if (offer->ToShowInShop()) offers.Items.push_back(ShopData::GenerateItem(*offer));
    }
    return offers;
}

ShopData::ItemCollection GenerateSamples() {
    const std::pair<const char*, std::vector<int>> shelves[] = {
        {"daily", {3000}},
        {"accessories", {3002, 4005, 5004, 6004, 3004, 4000, 5001, 6000, 5002, 4003}},
        {"skins", {2007, 2008, 2015, 2003}},
    };
    ShopData::ItemCollection samples;
    for (const auto& [category, ids] : shelves) {
        for (const int id : ids) {
            const Product* product = StoreConfiguration::GetProduct(id);
            if (!product) continue;
            // Something already in the inventory gets 0 charges, all else can be had once. The
            // maximum stays empty, so cards show no count of charges.
            const int charges = Storage::Inventory->HasItem(id) ? 0 : 1;
            samples.Items.push_back(ShopData::GenerateItem({id, 1}, CostOf(*product), charges, {}));
            samples.Items.back()->Category = category;
        }
    }
    return samples;
}

// After the last powerup they only buy what the day offers for them, such as an animal's experience.
bool AreSparksOfUse(const ShopData::ItemCollection& offers) {
    const auto costsSparks = [](const auto& item) { return item->DiscountedCost.Id == Items::Sparks; };
    return !Store::HasEveryPowerup() || std::ranges::any_of(offers.Items, costsSparks);
}

}  // namespace

bool ShopData::Item::AlreadyOwned() const {
    // Only kinds that can be previewed count as owned. Other things may lie in the inventory and
    // still be bought again.
    return ItemKinds::IsPreviewable(Product.Id) && Storage::Inventory->HasItem(Product.Id);
}

void ShopData::ItemCollection::AddCollection(const ItemCollection& more) {
    Items.insert(Items.end(), more.Items.begin(), more.Items.end());
}

// Each category comes once and in alphabetical order, not in shop order: skins, daily, skins gives
// daily, skins.
std::set<std::string> ShopData::ItemCollection::CategoriesPresent() const {
    std::set<std::string> categories;
    for (const SharedItem& item : Items) categories.insert(item->Category);
    return categories;
}

ShopData& ShopData::Load() {
    Offers = SceneManager::IsSceneLoaded(Scene::Shop) ? GenerateOffers() : GenerateSamples();
    // Asked before the shelves join the list, so that only the items loaded above decide whether
    // sparks are still worth selling.
    const bool sellsSparks = AreSparksOfUse(Offers);
    for (const auto& [tag, shelf] : Config::Store().ShopCategoryConfig.Categories.Static) {
        if (tag != "sparks" || sellsSparks) Offers.AddCollection(GenerateStaticCategory(tag, tag));
    }
    Offers.AddCollection(GenerateRunnerPassOffer());
    return *this;
}

ShopData::ItemCollection ShopData::GetItems(const std::function<bool(const Item&)>& predicate) const {
    // Filters a copy of the list, so the stock keeps its items, but the items themselves are
    // shared with it.
    ItemCollection fitting = Offers;
    std::erase_if(fitting.Items, [&](const SharedItem& item) { return !predicate(*item); });
    return fitting;
}

// Finds the running sale of a shelf product and gives the stocked item of that offer in its place.
// Offers come back unchanged, and so does a product without a sale or one whose sale is not in the
// stock. A caller can therefore use the result without a null check.
ShopData::SharedItem ShopData::AtTodaysPrice(const SharedItem& listed) const {
    const Product* product = listed->IsOffer ? nullptr : StoreConfiguration::GetProduct(listed->Product.Id);
    const Store::Offer sale = product ? FindSaleOf(*product) : nullptr;
    const auto item = std::ranges::find_if(Offers.Items, [&](const auto& one) { return sale && one->Id == sale->Id; });
    return item == Offers.Items.end() ? listed : *item;
}

ShopData::SharedItem ShopData::GenerateItem(const StoreOffer& offer) {
    // What is sold is the first content of the offer's product, not that product itself, so
    // Contents must not be empty. The cost comes from the offer's product, while OriginalCost
    // comes from the content's own listing. With 70 against a listed 100 in the same currency, the
    // card shows a reduction of 30 percent.
    const auto [id, quantity] = *offer.Product->Contents.begin();
    SharedItem item = GenerateItem({id, quantity}, CostOf(*offer.Product), offer.ChargesLeft, offer.ChargesMax);
    item->IsOffer = true;
    item->IsAd = offer.BehindAd;
    item->Id = offer.Id;
    item->Category = offer.Category;
    item->Slot = offer.Slot;
    item->ValidToMillis = offer.ValidTo;
    return item;
}

ShopData::SharedItem ShopData::GenerateItem(Item::Entry product, Item::Entry cost, std::optional<int> chargesLeft,
                                            std::optional<int> chargesMax) {
    auto item = std::make_shared<Item>();
    item->Product = product;
    item->DiscountedCost = cost;
    item->ChargesLeft = chargesLeft;
    item->ChargesMax = chargesMax;
    // Looked up by the product sold, so a product missing from the configuration simply has no
    // usual price to compare with.
    if (const Product* listed = StoreConfiguration::GetProduct(product.Id)) item->OriginalCost = listed->Costs;
    return item;
}

ShopData::ItemCollection ShopData::GenerateStaticCategory(const std::string& staticConfigTag,
                                                          const std::string& category) {
    const auto* config = Config::Store().ShopCategoryConfig.TryGetStaticCategoryConfig(staticConfigTag);
    if (!config) return {};
    ItemCollection shelf;
    for (const int id : config->Products) {
        const Product* product = StoreConfiguration::GetProduct(id);
        if (!product || product->Hidden || !product->Purchasable) continue;
        const int quantity = product->Contents.empty() ? 1 : product->Contents.begin()->second;
        // The reference is to the shared item and not to the vector's slot, so it would hold even
        // if the vector grew. INT_MAX charges mean that a shelf product does not run out in
        // practice.
        Item& item =
            *shelf.Items.emplace_back(GenerateItem({id, quantity}, {product->Currency, product->Price}, INT_MAX, {}));
        item.Category = category;
        // Numbered after the item was added, so slots start at 1, and skipped products leave no
        // gap: if the second of three is hidden, the others get 1 and 2.
        item.Slot = category + std::to_string(shelf.Items.size());
    }
    return shelf;
}

ShopData::ItemCollection ShopData::GenerateRunnerPassOffer() {
    if (!QelmRemoteConfig::ShowRunnerPassInShop() || !Storage::Account->HasUnlockedRunnerPass) return {};
    const auto pass = Storage::BattlePass->TryGetActiveBattlePass();
    // Without an active pass there is nothing to upgrade, and with premium it is already bought.
    // Either way the collection is empty, which Load can add without harm.
    if (!pass || pass->Progression.HasPremium()) return {};
    const Product* upgrade = StoreConfiguration::TryGetBattlePassUpgradeProduct(pass->Config.id, false);
    if (!upgrade) return {};
    // One charge of one, since it can be bought once. Shop::SuccessCallback sets it to 0 when the
    // pass has become premium.
    const SharedItem item = GenerateItem({upgrade->ProductId, 1}, {upgrade->Currency, upgrade->Price}, 1, 1);
    item->Category = "runnerPass";
    return {{item}};
}

}  // namespace Vantrell::Game
