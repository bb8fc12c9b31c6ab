// What levels and looks cost. The catalogue's file has these tables beside the products.
#pragma once

#include <vector>

#include "foundation/collections/ordered_map.h"
#include "foundation/json/fields.h"
#include "model/store/product.h"

namespace Vantrell::Game {

// For rising from level 1, from level 2 and so on. A level beyond a table has its last entry; an empty table asks for
// nothing.
struct AvatarUpgradeConfig {
    int GetCostToLevelUp(int currentLevel, int currencyId) const;  // in gems for any currency but coins
    int GetAnimalExperienceForLevel(int level) const;
    std::pair<int, int> GetAnimalExperienceCost() const { return {AnimalExperienceCurrencyType, AnimalExperienceCost}; }

    std::vector<int> CoinCostPerLevel;
    std::vector<int> GemCostPerLevel;
    std::vector<int> AnimalXpRequirementsPerLevel;
    int AnimalExperienceCurrencyType = 0;
    int AnimalExperienceCost = 0;

    static constexpr auto Fields() {
        return FieldList(Field<&AvatarUpgradeConfig::CoinCostPerLevel>(),
                         Field<&AvatarUpgradeConfig::GemCostPerLevel>(),
                         Field<&AvatarUpgradeConfig::AnimalXpRequirementsPerLevel>(),
                         Field<&AvatarUpgradeConfig::AnimalExperienceCurrencyType>(),
                         Field<&AvatarUpgradeConfig::AnimalExperienceCost>());
    }
};

// By rarity. A rarity that is missing costs what key 1 says, or the highest key when it lies above them.
struct Pricing {
    using PriceTable = OrderedMap<int, int>;

    // Throw where the table has no price, or the product is neither an animal nor something to wear.
    static int RarityToPrice(const PriceTable& priceTable, int rarity);
    static int RarityToPrice(const PriceTable& priceTable, Rarity rarity) {
        return RarityToPrice(priceTable, static_cast<int>(rarity) + 1);
    }
    int GetPrice(const Product& product) const;
    int GetPrice(int productId) const;

    PriceTable Animal;
    PriceTable MajorAccessory;  // head and chest
    PriceTable MinorAccessory;
    PriceTable Skin;

    static constexpr auto Fields() {
        return FieldList(Field<&Pricing::Animal>(), Field<&Pricing::MajorAccessory>(),
                         Field<&Pricing::MinorAccessory>(), Field<&Pricing::Skin>());
    }
};

}  // namespace Vantrell::Game
