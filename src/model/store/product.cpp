/*
 * Answers what kind a product is, completes catalogue entries once they are read, and builds
 * products in code. The two purchases by coins or gems share one helper, which fills Price and
 * Currency and leaves Costs unset. An animal upgrade gets its Costs directly instead.
 */
#include "model/store/product.h"

#include <stdexcept>

#include "foundation/semantic_version_string.h"
#include "foundation/services/device.h"
#include "model/items/item_kinds.h"

namespace Vantrell::Game {

namespace {

// productId is the offer's own id, itemId what the buyer receives, one piece of it.
Product Purchase(ProductKind kind, int itemId, int productId, int price, int currency, std::string title) {
    Product product;
    product.Kind = kind;
    product.ProductId = productId;
    product.Title = std::move(title);
    product.Price = price;
    product.Currency = currency;
    product.Contents = {{itemId, 1}};
    product.Purchasable = true;
    return product;
}

}  // namespace

bool Product::Is(ProductKind kind) const {
    using enum ProductKind;
    if (kind == Store) return Kind != StoreOffer;
    // The group is spelled out, so a product whose own Kind were Accessory would not match.
    if (kind == Accessory) return Kind == Hat || Kind == Face || Kind == Chest || Kind == Feet || Kind == Skin;
    return Kind == kind;
}

void Product::SetupCosts() {
    // Costs that were given stand, even empty ones, so a second call changes nothing. A price of
    // 50 in currency 2 becomes {2: 50}; a price of 0 becomes an empty list rather than an entry of
    // 0.
    if (!Costs) Costs = Price == 0 ? ItemCounts() : ItemCounts{{Currency, Price}};
}

void Product::SetToHiddenIfMinVersionNotMet() {
    if (!Version) return;
    const auto lowest = Util::SemanticVersionString::TryRead(*Version);
    if (!lowest) throw std::runtime_error(Format("The Version of product {0} is none: {1}", ProductId, *Version));
    // The lowest version itself still shows the product. The comparison is by number, not by text:
    // 1.9.0 is below 1.10.0. Hidden is only ever set here, so what the catalogue hides stays
    // hidden.
    if (Util::SemanticVersionString(Current<Device>().AppVersion()) < *lowest) Hidden = true;
}

std::string_view Product::GetLocalizedRarityTerm(int rarity) {
    constexpr std::string_view terms[] = {"ITEM_REWARD/COMMON", "ITEM_REWARD/UNCOMMON", "ITEM_REWARD/RARE",
                                          "ITEM_REWARD/EPIC", "ITEM_REWARD/LEGENDARY"};
    // Anything outside 1 to 4 gets the common term, including the -1 of a product without a
    // rarity.
    return terms[rarity > 0 && rarity < std::ssize(terms) ? rarity : 0];
}

Product AnimalBuyWithCoinsOrGemsProduct(int animalId, int productId, int price, int currency, std::string title) {
    return Purchase(ProductKind::AnimalBuyWithCoinsOrGems, animalId, productId, price, currency, std::move(title));
}

Product PowerupBuyWithCoinsOrGemsProduct(int productId, int price, int currency, std::string title, int powerupId) {
    // The powerup's id comes last in this signature but second in the helper; both are int, so the
    // compiler wouldn't notice a swap.
    return Purchase(ProductKind::PowerupBuyWithCoinsOrGems, powerupId, productId, price, currency, std::move(title));
}

AnimalUpgradeProduct::AnimalUpgradeProduct(int animalId, int targetLevel, ItemCounts costs) {
    Kind = ProductKind::AnimalUpgrade;
    ProductId = ItemKinds::GetAnimalUpgradeId(animalId, targetLevel);
    AnimalId = animalId;
    TargetLevel = targetLevel;
    // Price and Currency stay 0. As Costs is set, even if empty, SetupCosts would leave it alone.
    Costs = std::move(costs);
}

}  // namespace Vantrell::Game
