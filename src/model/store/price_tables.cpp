/*
 * Looks up prices in the configured tables. Costs by level go through AtLevel, which holds to the
 * table's ends, and prices by rarity through RarityToPrice, which falls back to another key before
 * it throws. GetPrice only chooses the table by the product's kind.
 */
#include "model/store/price_tables.h"

#include <algorithm>
#include <stdexcept>

#include "model/store/store_configuration.h"

namespace Vantrell::Game {

namespace {

int AtLevel(const std::vector<int>& table, int level) {
    // With the table 10, 20, 30, level 2 costs 20 and level 9 costs 30. Levels below 1 are caught
    // first, as a negative one would turn huge as a size_t.
    return level < 1 || table.empty() ? 0 : table[std::min<size_t>(level, table.size()) - 1];
}

}  // namespace

int AvatarUpgradeConfig::GetCostToLevelUp(int currentLevel, int currencyId) const {
    return AtLevel(currencyId == Items::Coins ? CoinCostPerLevel : GemCostPerLevel, currentLevel);
}

int AvatarUpgradeConfig::GetAnimalExperienceForLevel(int level) const {
    return AtLevel(AnimalXpRequirementsPerLevel, level);
}

int Pricing::RarityToPrice(const PriceTable& priceTable, int rarity) {
    if (priceTable.contains(rarity)) return priceTable.at(rarity);
    const int count = static_cast<int>(priceTable.size());
    // The size serves as the highest key, which holds while the keys run from 1 without a gap.
    // With four prices, rarity 6 takes key 4, and rarity 0 or -1 takes key 1.
    const int fallback = rarity > count ? count : 1;
    if (priceTable.contains(fallback)) return priceTable.at(fallback);
    throw std::runtime_error(Format("Prices: there is none for rarity {0}, nor for {1}", rarity, fallback));
}

int Pricing::GetPrice(const Product& product) const {
    if (product.Kind == ProductKind::Animal) return RarityToPrice(Animal, product.Rarity);
    // Skins have to be asked for before accessories: Is(Accessory) is true for them too, and they
    // would get an accessory's price.
    if (product.Kind == ProductKind::Skin) return RarityToPrice(Skin, product.Rarity);
    if (!product.Is(ProductKind::Accessory))
        throw std::invalid_argument("Tried to get config price for invalid product id.");
    const bool isMajor = ItemKinds::IsMajorAccessory(ItemKinds::GetAccessoryIndex(product.ProductId));
    return RarityToPrice(isMajor ? MajorAccessory : MinorAccessory, product.Rarity);
}

int Pricing::GetPrice(int productId) const {
    const Product* product = StoreConfiguration::GetProduct(productId);
    // An unknown id becomes an empty product of kind Store, which ends in the invalid_argument
    // above.
    return GetPrice(product ? *product : Product());
}

}  // namespace Vantrell::Game
