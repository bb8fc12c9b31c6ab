// One entry of the catalogue: something that a player can own, buy or be given. Products of all kinds share this
// record; a kind's own fields are at the end, and the others leave them as they are.
#pragma once

#include <optional>
#include <string>

#include "foundation/json/fields.h"
#include "model/config/ab_variant.h"
#include "model/items/item_counts.h"
#include "simulation/config/powerups/powerup_category.h"

namespace Vantrell::Game {

enum class ProductKind {
    Store,      // as a question: everything of the catalogue
    Accessory,  // only a question: the next five
    Hat,
    Face,
    Chest,
    Feet,
    Skin,
    Animal,
    Icon,
    Powerup,
    LootChest,
    CurrencyPack,
    Pawtoken,
    BattlePassTier,
    BattlePassUpgrade,
    AnimalExperience,
    AnimalBuyWithCoinsOrGems,
    PowerupBuyWithCoinsOrGems,
    AnimalUpgrade,
    StoreOffer
};

enum class Rarity : int { Common, Uncommon, Rare, Epic, Legendary };
enum class ProductBanner : int { None, Popular, BestValue };

struct Product {
    void Apply(int quantity) const;  // gives it to the player

    bool Is(ProductKind kind) const;
    bool IsForSale() const { return !Hidden && !PreOwned && !ExcludeFromOffers; }
    bool HasItemRequirement() const { return ItemReq > 0; }
    std::optional<int> FirstContentId() const {
        return Contents.empty() ? std::nullopt : std::optional(Contents.begin()->first);
    }
    static std::string_view GetLocalizedRarityTerm(int rarity);
    int GetBattlePassId() const;  // that it sells

    // For the catalogue, once it is read.
    void SetupCosts();
    void SetToHiddenIfMinVersionNotMet();

    ProductKind Kind = ProductKind::Store;  // that of the table it stands in
    int ProductId = 0;                      // its key there

    int Price = 0;
    int Currency = 0;
    bool Hidden = false;
    bool PreOwned = false;               // every player has it, without an entry in the inventory
    std::optional<std::string> Version;  // the lowest that shows it
    int Rarity = -1;
    std::string Title;  // in English
    ItemCounts Contents;
    std::optional<ItemCounts> Costs;  // where they aren't just Price in Currency
    bool Consumable = false;
    bool Purchasable = false;
    bool ExcludeFromOffers = false;
    std::optional<Game::ABVariant> ABVariant;
    float PerceivedValueGain = 0;
    ProductBanner Banner = ProductBanner::None;
    int Icon = 0;
    std::optional<int> RunnerPassID;

    int AnimalId = 0;                          // skin, animal upgrade
    OrderedMap<int, ItemCounts> LevelRewards;  // animal: by level
    int ItemReq = 0;                           // icon: who has that item has the icon too
    bool IncludedInChests = false;             // powerup, with the next three
    Qelm::PowerupCategory Category = Qelm::PowerupCategory::None;
    int RequiredPowerupOwnedUnlockCount = 0;
    int RequiredPowerupOwnedRevealCount = 0;
    std::string ChestType = "bronze";  // loot chest
    int BattlePassId = 0;              // season-pass tier and upgrade; 0: of whichever season is in force
    int IncludedTiers = 0;             // season-pass upgrade
    int TargetLevel = 0;               // animal upgrade

    static constexpr auto Fields() {
        return FieldList(Field<&Product::ProductId>(), Field<&Product::Price>(), Field<&Product::Currency>(),
                         Field<&Product::Hidden>(), Field<&Product::PreOwned>(), Field<&Product::Version>(),
                         Field<&Product::Rarity>(), Field<&Product::Title>(), Field<&Product::Contents>(),
                         Field<&Product::Costs>(), Field<&Product::Consumable>(), Field<&Product::Purchasable>(),
                         Field<&Product::ExcludeFromOffers>(), Field<&Product::ABVariant>(),
                         Field<&Product::PerceivedValueGain>(), Field<&Product::Banner>(), Field<&Product::Icon>(),
                         Field<&Product::RunnerPassID>(), Field<&Product::AnimalId>(), Field<&Product::LevelRewards>(),
                         Field<&Product::ItemReq>(), Field<&Product::IncludedInChests>(), Field<&Product::Category>(),
                         Field<&Product::RequiredPowerupOwnedUnlockCount>(),
                         Field<&Product::RequiredPowerupOwnedRevealCount>(), Field<&Product::ChestType>(),
                         Field<&Product::BattlePassId>(), Field<&Product::IncludedTiers>());
    }
};

Product AnimalBuyWithCoinsOrGemsProduct(int animalId, int productId, int price, int currency, std::string title);
Product PowerupBuyWithCoinsOrGemsProduct(int productId, int price, int currency, std::string title, int powerupId);

struct AnimalUpgradeProduct : Product {
    AnimalUpgradeProduct(int animalId, int targetLevel, ItemCounts costs);

    // With all that a level brings about: the first special powerup, the party's view of it, the introduction's steps.
    static void ApplyAnimalLevel(int animalId, int targetLevel);
};

}  // namespace Vantrell::Game
