/*
 * Builds the catalogue of products and answers questions about it. Init moves the loaded tables
 * into the one map All, generates the products that follow from the animals, and sets up the
 * costs. The static methods read the result through Config::Store(), so they need a finished Init.
 * For an unknown id they give null, false or a fallback such as -1 or an empty name. The product
 * pointers they hand out point into All.
 */
#include "model/store/store_configuration.h"

#include <algorithm>
#include <stdexcept>

#include "foundation/log.h"
#include "foundation/within_int.h"
#include "model/config/game_configuration.h"

namespace Vantrell::Game {

namespace {

// The flag is a pointer to a member, so one lookup serves Hidden, PreOwned and Purchasable. An
// unknown product has none of them.
bool HasFlag(int productId, bool Product::*flag) {
    const Product* product = StoreConfiguration::GetProduct(productId);
    return product && product->*flag;
}

// A product of another kind counts as non-existent too, since the lookup checks the kind.
const Product* GetOrWarn(int productId, ProductKind kind, std::string_view asked, std::string_view kindName) {
    const Product* product = StoreConfiguration::GetProduct(productId, kind);
    if (!product) Core::Log::Loggers::System.Warn("Tried to get {0} for a non-existent {1}.", asked, kindName);
    return product;
}

int RarityOf(int productId, ProductKind kind, std::string_view kindName) {
    const Product* product = GetOrWarn(productId, kind, "rarity", kindName);
    return product ? product->Rarity : -1;
}

StoreConfiguration::ProductList Where(ProductKind kind, auto&& isWanted) {
    auto products = StoreConfiguration::GetProducts(kind);
    std::erase_if(products, [&](const Product* product) { return !isWanted(*product); });
    return products;
}

const Product* First(const StoreConfiguration::ProductList& products) {
    return products.empty() ? nullptr : products.front();
}

// The file has only their titles and prices. Bought as it has them, they would cost no experience and raise no level.
void CompleteLevelProducts(StoreConfiguration& store, const Product& animal) {
    const AvatarUpgradeConfig& tables = store.AnimalUpgradeConfig;
    // The table starts with the cost of leaving level 1, so it reaches one level further than it
    // has entries: 9 entries make the levels 2 to 10.
    for (int level = 2; level <= std::ssize(tables.CoinCostPerLevel) + 1; ++level) {
        const auto listed = store.All.find(ItemKinds::GetAnimalUpgradeId(animal.ProductId, level));
        if (listed == store.All.end()) continue;
        Product& upgrade = listed->second;
        upgrade.Kind = ProductKind::AnimalUpgrade;
        upgrade.AnimalId = animal.ProductId;
        upgrade.TargetLevel = level;
        upgrade.Purchasable = true;
        // Costs are looked up by the level being left: the upgrade to level 5 costs what the
        // tables say for level 4. It takes both coins and this animal's own experience.
        upgrade.Costs = {
            {Items::Coins, tables.GetCostToLevelUp(level - 1, Items::Coins)},
            {ItemKinds::GetAnimalExperienceProductId(animal.ProductId), tables.GetAnimalExperienceForLevel(level - 1)}};
        // Without a reward for this level, the contents stay as they were loaded.
        if (animal.LevelRewards.contains(level)) upgrade.Contents = animal.LevelRewards.at(level);
    }
}

}  // namespace

// The order matters. The tables come first, as the later steps search All. Costs and hiding come
// last, so that the generated products and the completed upgrades get them too. The catch covers
// the whole method and adds the name of the file to the error.
void StoreConfiguration::Init() try {
    MoveTablesIntoAll();
    for (auto& [id, product] : All) {
        if (product.Is(ProductKind::Accessory)) product.Price = Prices.GetPrice(product);
    }
    GenerateAnimalExperienceProducts();
    GenerateAnimalPurchaseProducts();
    for (const Product* animal : ProductsOf(ProductKind::Animal)) CompleteLevelProducts(*this, *animal);
    for (auto& [id, product] : All) {
        product.SetupCosts();
        product.SetToHiddenIfMinVersionNotMet();
    }
} catch (const std::runtime_error& error) {
    throw std::runtime_error(Format("Config/Dynamic/storeConfig.json: {0}", error));
}

void StoreConfiguration::MoveTablesIntoAll() {
    const struct {
        Products* products;
        ProductKind kind;
    } tables[] = {{&_animals, ProductKind::Animal},
                  {&_skins, ProductKind::Skin},
                  {&_hats, ProductKind::Hat},
                  {&_glasses, ProductKind::Face},
                  {&_chests, ProductKind::Chest},
                  {&_feet, ProductKind::Feet},
                  {&_podiumEffects, ProductKind::Store},
                  {&_winAnimations, ProductKind::Store},
                  {&_currency, ProductKind::Store},
                  {&_currencyPacks, ProductKind::CurrencyPack},
                  {&_icons, ProductKind::Icon},
                  {&_animalIcons, ProductKind::Icon},
                  {&_skinIcons, ProductKind::Icon},
                  {&_lootChests, ProductKind::LootChest},
                  {&_powerups, ProductKind::Powerup},
                  {&_others, ProductKind::Store},
                  {&_battlePasses, ProductKind::BattlePassUpgrade},
                  {&_battlePassTier, ProductKind::BattlePassTier}};
    for (const auto& [products, kind] : tables) {
        for (auto& [id, product] : *products) {
            product.ProductId = id;
            // Paw tokens lie among the currencies but need their own kind, because Product::Apply
            // turns that kind into progress on the season pass.
            product.Kind = products == &_currency && id == Items::PawTokens ? ProductKind::Pawtoken : kind;
            // Ids have to be unique across all the tables, not just within one; a second product
            // with the same id stops the loading.
            if (!All.emplace(id, std::move(product)).second) {
                throw std::runtime_error("The catalogue has two products " + std::to_string(id));
            }
        }
        products->clear();
    }
}

// The new product's id is computed from the animal's. The animals are read through pointers into
// All while products are added to it, so All has to be a map that keeps its elements in place.
void StoreConfiguration::GenerateAnimalExperienceProducts() {
    for (const Product* animal : ProductsOf(ProductKind::Animal)) {
        if (!IsAnimal(animal->ProductId))
            throw std::runtime_error(
                Format("The catalogue's animal {0} has the id of something else", animal->ProductId));
        Product experience;
        experience.Kind = ProductKind::AnimalExperience;
        experience.ProductId = GetAnimalExperienceProductId(animal->ProductId);
        experience.Title = "AnimalExperience: " + animal->Title;
        experience.Price = AnimalUpgradeConfig.AnimalExperienceCost;
        All[experience.ProductId] = experience;
    }
}

void StoreConfiguration::GenerateAnimalPurchaseProducts() {
    for (const Product* animal : ProductsOf(ProductKind::Animal)) {
        // Animals that aren't for sale get neither a product for coins nor one for gems.
        if (!animal->IsForSale()) continue;
        const int id = animal->ProductId, forCoins = GetAnimalBuyWithCoinsId(id), forGems = GetAnimalBuyWithGemsId(id);
        All[forCoins] = AnimalBuyWithCoinsOrGemsProduct(id, forCoins, AnimalCoinPrice, Items::Coins,
                                                        "AnimalsForCoins: " + animal->Title);
        All[forGems] = AnimalBuyWithCoinsOrGemsProduct(id, forGems, AnimalGemPrice, Items::Gems,
                                                       "AnimalsForGems: " + animal->Title);
    }
}

StoreConfiguration::ProductList StoreConfiguration::ProductsOf(ProductKind kind) const {
    ProductList products;
    for (const auto& [id, product] : All) {
        if (product.Is(kind)) products.push_back(&product);
    }
    return products;
}

const Product* StoreConfiguration::GetProduct(int productId) {
    const Products& all = Config::Store().All;
    const auto found = all.find(productId);
    return found == all.end() ? nullptr : &found->second;
}

const Product* StoreConfiguration::GetProduct(int productId, ProductKind kind) {
    const Product* product = GetProduct(productId);
    return product && product->Is(kind) ? product : nullptr;
}

StoreConfiguration::ProductList StoreConfiguration::GetProducts(ProductKind kind) {
    return Config::Store().ProductsOf(kind);
}

bool StoreConfiguration::IsHidden(int productId) { return HasFlag(productId, &Product::Hidden); }

bool StoreConfiguration::IsProductPreowned(int productId) { return HasFlag(productId, &Product::PreOwned); }

bool StoreConfiguration::IsPurchasable(int productId) { return HasFlag(productId, &Product::Purchasable); }

// The first content decides: a pack that has coins only behind something else isn't a coin pack.
bool StoreConfiguration::IsCoinPack(int productId) {
    const Product* product = GetProduct(productId);
    return IsCurrencyPack(productId) && product && product->FirstContentId() == Items::Coins;
}

// The id and the catalogue both have to say powerup before the category counts.
// EquipFirstSpecialPowerup picks from the inventory with this.
bool StoreConfiguration::IsSpecialPowerup(int productId) {
    const Product* powerup = GetProduct(productId, ProductKind::Powerup);
    return IsPowerup(productId) && powerup && powerup->Category == Qelm::PowerupCategory::Special;
}

std::string StoreConfiguration::GetProductConfigNameEnglish(int productId) {
    const Product* product = GetProduct(productId);
    return product ? product->Title : std::to_string(productId);
}

int StoreConfiguration::GetAnimalIdFromSkinProduct(int skinId) {
    const Product* skin = GetProduct(skinId, ProductKind::Skin);
    return skin ? skin->AnimalId : 0;
}

int StoreConfiguration::GetNumberOfNonHiddenAnimals() {
    return static_cast<int>(Where(ProductKind::Animal, [](const Product& animal) { return !animal.Hidden; }).size());
}

std::string StoreConfiguration::GetAnimalName(int animalId) {
    const Product* animal = GetOrWarn(animalId, ProductKind::Animal, "name", "animal");
    return animal ? animal->Title : "";
}

int StoreConfiguration::GetAnimalRarity(int animalId) { return RarityOf(animalId, ProductKind::Animal, "animal"); }

int StoreConfiguration::GetSkinRarity(int skinId) { return RarityOf(skinId, ProductKind::Skin, "Skin"); }

int StoreConfiguration::GetAccessoryRarity(int productId) {
    return RarityOf(productId, ProductKind::Accessory, "accessory");
}

int StoreConfiguration::GetCostToLevelUp(int currentLevel, int currencyId) {
    return Config::Store().AnimalUpgradeConfig.GetCostToLevelUp(currentLevel, currencyId);
}

int StoreConfiguration::GetAnimalExperienceRequiredToLevel(int level) {
    return Config::Store().AnimalUpgradeConfig.GetAnimalExperienceForLevel(level);
}

// Adds up the levels that have to be left before this one. If levels 1, 2 and 3 need 10, 20 and
// 30, level 4 gives 60 and level 1 gives 0. The sum has 64 bits and the loop ends once it reaches
// INT32_MAX, so large tables don't overflow it.
int StoreConfiguration::GetTotalAnimalExperienceRequiredForLevel(int level) {
    int64_t total = 0;
    for (int left = 1; left < level && total < INT32_MAX; ++left) total += GetAnimalExperienceRequiredToLevel(left);
    return WithinInt(total);
}

// Takes experience counted from the start, the reverse of the sum above. With 10 and 20 needed for
// levels 1 and 2, 9 gives level 1, 29 gives level 2, and 30 leaves level 2 behind. When no level
// stops it, the answer is the highest one.
int StoreConfiguration::ProjectAnimalExperienceToLevel(int animalExperience) {
    int64_t needed = 0;
    for (int level = 1; level < GameConfiguration::GetMaxLevel(); ++level) {
        needed += GetAnimalExperienceRequiredToLevel(level);
        if (animalExperience < needed) return level;
    }
    return GameConfiguration::GetMaxLevel();
}

// Here the experience is compared with what the current level alone needs, not with a total from
// level 1. Coins aren't looked at, and the animal's id makes no difference.
bool StoreConfiguration::CanLevelUpAnimal(int, int animalLevel, int animalExperience) {
    return !GameConfiguration::AnimalIsMaxLevel(animalLevel) &&
           animalExperience >= GetAnimalExperienceRequiredToLevel(animalLevel);
}

// An empty reward counts as none, so a caller who gets a pointer has at least one item.
const ItemCounts* StoreConfiguration::TryGetRewardAtLevel(int animalId, int level) {
    const Product* animal = GetProduct(animalId, ProductKind::Animal);
    if (!animal || !animal->LevelRewards.contains(level)) return nullptr;
    const ItemCounts& reward = animal->LevelRewards.at(level);
    return reward.empty() ? nullptr : &reward;
}

// Searches animal by animal, each from level 1 up, and stops at the first reward that has the
// product. If two animals give it, the earlier one wins, even at a higher level.
std::optional<StoreConfiguration::AnimalAtLevel> StoreConfiguration::TryGetIsLevelUpReward(int productId) {
    for (const Product* animal : GetProducts(ProductKind::Animal)) {
        for (int level = 1; level <= GameConfiguration::GetMaxLevel(); ++level) {
            const ItemCounts* reward = TryGetRewardAtLevel(animal->ProductId, level);
            if (reward && reward->contains(productId)) return AnimalAtLevel{animal->ProductId, level};
        }
    }
    return {};
}

// Upgrades with and without tiers are separate products, and includeTiers picks between them. An
// upgrade with no pass of its own matches the active pass, through GetBattlePassId.
const Product* StoreConfiguration::TryGetBattlePassUpgradeProduct(int battlePassId, bool includeTiers) {
    return First(Where(ProductKind::BattlePassUpgrade, [&](const Product& upgrade) {
        return upgrade.GetBattlePassId() == battlePassId && (upgrade.IncludedTiers > 0) == includeTiers;
    }));
}

const Product* StoreConfiguration::TryGetTierProgressProduct(int battlePassId) {
    return First(Where(ProductKind::BattlePassTier,
                       [&](const Product& tier) { return tier.GetBattlePassId() == battlePassId; }));
}

StoreConfiguration::ProductList StoreConfiguration::GetAllAvailableIcons() {
    return Where(ProductKind::Icon, [](const Product& icon) { return !icon.Hidden; });
}

// Both ends of the id range count. Packs of the same price keep the order of the catalogue.
StoreConfiguration::ProductList StoreConfiguration::GetCurrencyPacks(int containsCurrency, int fromProductId,
                                                                     int toProductId) {
    ProductList packs = Where(ProductKind::CurrencyPack, [&](const Product& pack) {
        return pack.ProductId >= fromProductId && pack.ProductId <= toProductId &&
               pack.Contents.contains(containsCurrency);
    });
    std::stable_sort(packs.begin(), packs.end(),
                     [](const Product* a, const Product* b) { return a->Price < b->Price; });
    return packs;
}

// The tier is the distance between ids, with the pack of the fewest coins as tier 1: if that has
// the id 500, 502 is tier 3. This needs the ids of coin packs to rise by one with size. Anything
// that isn't a coin pack gives -1.
int StoreConfiguration::GetCoinPackTier(int coinPackProductId) {
    const ProductList packs =
        Where(ProductKind::CurrencyPack, [](const Product& pack) { return IsCoinPack(pack.ProductId); });
    if (!IsCoinPack(coinPackProductId) || packs.empty()) return -1;
    const Product* smallest = *std::min_element(packs.begin(), packs.end(), [](const Product* a, const Product* b) {
        return a->Contents.at(Items::Coins) < b->Contents.at(Items::Coins);
    });
    return coinPackProductId - smallest->ProductId + 1;
}

}  // namespace Vantrell::Game
