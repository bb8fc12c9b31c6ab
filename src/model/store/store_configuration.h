// The catalogue: every product by its item id. What an id means without the catalogue is in item_kinds.h.
// The static questions ask the current catalogue.
#pragma once

#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "model/store/price_tables.h"
#include "model/store/product.h"
#include "model/store/shop_categories.h"

namespace Vantrell::Game {

class StoreConfiguration : public ConfigFile, public ItemKinds {
public:
    using Products = OrderedMap<int, Product>;

    // Null for an unknown id.
    static const Product* GetProduct(int productId);
    static bool IsHidden(int productId);
    static bool IsProductPreowned(int productId);

    void Init() override;

    Products All;  // in the order of the file's tables below
    Game::AvatarUpgradeConfig AnimalUpgradeConfig;
    Pricing Prices;
    Game::ShopCategoryConfig ShopCategoryConfig;
    int AnimalLevelUnlockAbility = 0;
    int AnimalCoinPrice = 0;
    int AnimalGemPrice = 0;

    static constexpr auto Fields() {
        return FieldList(
            Field("Animals", &StoreConfiguration::_animals), Field("Skins", &StoreConfiguration::_skins),
            Field("Hats", &StoreConfiguration::_hats), Field("Glasses", &StoreConfiguration::_glasses),
            Field("Chests", &StoreConfiguration::_chests), Field("Feet", &StoreConfiguration::_feet),
            Field("PodiumEffects", &StoreConfiguration::_podiumEffects),
            Field("WinAnimations", &StoreConfiguration::_winAnimations),
            Field("Currency", &StoreConfiguration::_currency),
            Field("CurrencyPacks", &StoreConfiguration::_currencyPacks), Field("Icons", &StoreConfiguration::_icons),
            Field("AnimalIcons", &StoreConfiguration::_animalIcons),
            Field("SkinIcons", &StoreConfiguration::_skinIcons), Field("LootChests", &StoreConfiguration::_lootChests),
            Field("Powerups", &StoreConfiguration::_powerups), Field("Others", &StoreConfiguration::_others),
            Field("BattlePasses", &StoreConfiguration::_battlePasses),
            Field("BattlePassTier", &StoreConfiguration::_battlePassTier),
            Field("AnimalUpgradeConfig", &StoreConfiguration::AnimalUpgradeConfig),
            Field("Prices", &StoreConfiguration::Prices),
            Field("ShopCategoryConfig", &StoreConfiguration::ShopCategoryConfig),
            Field("animalLevelUnlockAbility", &StoreConfiguration::AnimalLevelUnlockAbility),
            Field("animalCoinPrice", &StoreConfiguration::AnimalCoinPrice),
            Field("animalGemPrice", &StoreConfiguration::AnimalGemPrice));
    }

private:
    // As the file has them. Init moves them into All.
    Products _animals, _skins, _hats, _glasses, _chests, _feet, _podiumEffects, _winAnimations, _currency,
        _currencyPacks, _icons, _animalIcons, _skinIcons, _lootChests, _powerups, _others, _battlePasses,
        _battlePassTier;
};

}  // namespace Vantrell::Game
