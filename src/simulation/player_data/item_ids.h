// Everything that a player can own has one number, and the number alone tells what kind of thing it is: its kind's
// first id plus a number within the kind. Servers, stored files and authored data share these numbers.
#pragma once

#include <array>
#include <string_view>

namespace Vantrell::Qelm {

struct IdRange {
    int Min;
    int Max;
    constexpr bool Contains(int id) const { return id >= Min && id <= Max; }
};

// The first id of each kind.
struct ItemIdIndices {
    static constexpr int Currencies = 100;
    static constexpr int Animals = 1000;
    static constexpr int Skins = 2000;
    static constexpr int Hats = 3000;
    static constexpr int Eyewear = 4000;
    static constexpr int Chests = 5000;
    static constexpr int Feet = 6000;
    static constexpr int Powerups = 7000;
    static constexpr int AnimalExperience = 8000;
    static constexpr int PlayerIcons = 10000;
    static constexpr int PlayerAnimalIcons = 11000;
    static constexpr int PlayerSkinIcons = 12000;
    static constexpr int LootChests = 13000;
    static constexpr int AnimalUpgrades = 20000;
    static constexpr int AnimalBuyWithCoins = 30000;
    static constexpr int AnimalBuyWithGems = 31000;
    static constexpr int PowerupBuyWithCoins = 32000;
    static constexpr int PowerupBuyWithGems = 33000;
    static constexpr int PodiumEffect = 34000;
    static constexpr int BattlePasses = 35000;
    static constexpr int BattlePassTier = 36000;
    static constexpr int WinAnimations = 37000;

    // The first id of the product's kind. Below 1000 a kind has a hundred ids, above a thousand.
    static constexpr int GetCategoryCode(int productId) {
        const int size = productId < 1000 ? 100 : 1000;
        return productId / size * size;
    }
    static constexpr int GetAnimalExperienceProductId(int animalId) { return animalId + AnimalExperience - Animals; }
    static std::string_view ToCategoryName(int productId);
};

// The places of an animal's outfit.
struct OutfitIndex {
    static constexpr int Skin = 0;
    static constexpr int Head = 1;
    static constexpr int Eyewear = 2;
    static constexpr int Chest = 3;
    static constexpr int Feet = 4;
    static constexpr int PodiumEffect = 5;
    static constexpr int WinAnimation = 6;
    static constexpr int OutfitIndexCount = 7;

    // What may be worn there.
    static constexpr std::array<IdRange, OutfitIndexCount> OutfitIndexToIdRange = {
        {{2000, 2999}, {3000, 3999}, {4000, 4999}, {5000, 5999}, {6000, 6999}, {34000, 34999}, {37000, 37999}}};
};

}  // namespace Vantrell::Qelm
