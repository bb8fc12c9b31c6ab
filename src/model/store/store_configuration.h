// The catalogue: every product by its item id. What an id means without the catalogue is in item_kinds.h.
// The static questions ask the current catalogue; products that they give are good until the configuration is reloaded.
#pragma once

#include <optional>
#include <vector>

#include "model/config/config.h"
#include "model/items/item_kinds.h"
#include "model/store/price_tables.h"
#include "model/store/product.h"
#include "model/store/shop_categories.h"

namespace Vantrell::Game {

class StoreConfiguration : public ConfigFile, public ItemKinds {
public:
    using Products = OrderedMap<int, Product>;
    using ProductList = std::vector<const Product*>;  // in the catalogue's order

    // Null for an unknown id, or one of another kind.
    static const Product* GetProduct(int productId);
    static const Product* GetProduct(int productId, ProductKind kind);
    static ProductList GetProducts(ProductKind kind);

    // False for an unknown id.
    static bool IsHidden(int productId);
    static bool IsProductPreowned(int productId);
    static bool IsPurchasable(int productId);
    static bool IsCoinPack(int productId);
    static bool IsSpecialPowerup(int productId);

    static std::string GetProductConfigNameEnglish(int productId);  // the id itself for an unknown one
    static int GetAnimalIdFromSkinProduct(int skinId);              // 0 for an unknown one
    static int GetNumberOfNonHiddenAnimals();

    // These warn of an unknown id, and give nothing or -1.
    static std::string GetAnimalName(int animalId);
    static int GetAnimalRarity(int animalId);
    static int GetSkinRarity(int skinId);
    static int GetAccessoryRarity(int productId);

    // The levels of animals.
    static int GetCostToLevelUp(int currentLevel, int currencyId);
    static int GetAnimalExperienceRequiredToLevel(int level);  // to leave it
    static int GetTotalAnimalExperienceRequiredForLevel(int level);
    static int ProjectAnimalExperienceToLevel(int animalExperience);  // how far all of it takes a new animal
    static bool CanLevelUpAnimal(int animalId, int animalLevel, int animalExperience);
    static const ItemCounts* TryGetRewardAtLevel(int animalId, int level);
    struct AnimalAtLevel {
        int AnimalId;
        int Level;
    };
    static std::optional<AnimalAtLevel> TryGetIsLevelUpReward(int productId);  // the first that gives it

    static const Product* TryGetBattlePassUpgradeProduct(int battlePassId, bool includeTiers);
    static const Product* TryGetTierProgressProduct(int battlePassId);

    static bool IconExists(int iconId) { return GetProduct(iconId, ProductKind::Icon); }
    static ProductList GetAllAvailableIcons();

    static ProductList GetCurrencyPacks(int containsCurrency, int fromProductId, int toProductId);  // cheapest first
    static int GetCoinPackTier(int coinPackProductId);  // 1 is the smallest; -1 for another product

    void Init() override;  // throws for an id that stands twice, a missing price or a version that is none

    Products All;  // in the order of the file's tables below, then those that Init adds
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
            Field<&StoreConfiguration::AnimalUpgradeConfig>(), Field<&StoreConfiguration::Prices>(),
            Field<&StoreConfiguration::ShopCategoryConfig>(),
            Field("animalLevelUnlockAbility", &StoreConfiguration::AnimalLevelUnlockAbility),
            Field("animalCoinPrice", &StoreConfiguration::AnimalCoinPrice),
            Field("animalGemPrice", &StoreConfiguration::AnimalGemPrice));
    }

private:
    void MoveTablesIntoAll();
    void GenerateAnimalExperienceProducts();
    void GenerateAnimalPurchaseProducts();
    ProductList ProductsOf(ProductKind kind) const;

    // As the file has them, until Init.
    Products _animals, _skins, _hats, _glasses, _chests, _feet, _podiumEffects, _winAnimations, _currency,
        _currencyPacks, _icons, _animalIcons, _skinIcons, _lootChests, _powerups, _others, _battlePasses,
        _battlePassTier;
};

}  // namespace Vantrell::Game
