// What levels and looks cost. The catalogue's file has these tables beside the products.
#pragma once

#include <vector>

#include "foundation/collections/ordered_map.h"
#include "foundation/json/fields.h"

namespace Vantrell::Game {

// For rising from level 1, from level 2 and so on.
struct AvatarUpgradeConfig {
    std::vector<int> CoinCostPerLevel;
    std::vector<int> GemCostPerLevel;
    std::vector<int> AnimalXpRequirementsPerLevel;
    int AnimalExperienceCurrencyType = 0;
    int AnimalExperienceCost = 0;

    static constexpr auto Fields() {
        return FieldList(Field("CoinCostPerLevel", &AvatarUpgradeConfig::CoinCostPerLevel),
                         Field("GemCostPerLevel", &AvatarUpgradeConfig::GemCostPerLevel),
                         Field("AnimalXpRequirementsPerLevel", &AvatarUpgradeConfig::AnimalXpRequirementsPerLevel),
                         Field("AnimalExperienceCurrencyType", &AvatarUpgradeConfig::AnimalExperienceCurrencyType),
                         Field("AnimalExperienceCost", &AvatarUpgradeConfig::AnimalExperienceCost));
    }
};

// By rarity. A rarity that is missing costs what key 1 says, or the highest key when it lies above them.
struct Pricing {
    using PriceTable = OrderedMap<int, int>;
    PriceTable Animal;
    PriceTable MajorAccessory;  // head and chest
    PriceTable MinorAccessory;
    PriceTable Skin;

    static constexpr auto Fields() {
        return FieldList(Field("Animal", &Pricing::Animal), Field("MajorAccessory", &Pricing::MajorAccessory),
                         Field("MinorAccessory", &Pricing::MinorAccessory), Field("Skin", &Pricing::Skin));
    }
};

}  // namespace Vantrell::Game
