// What an item is, told by its id alone. Each line of the table is a question and the kinds for which the answer is
// yes:
//   if (ItemKinds::IsAccessory(itemId)) ...
//   inventory.GetKeysWhere(ItemKinds::IsLootChest)
// StoreConfiguration has all of them too, beside the questions that need the catalogue.
#pragma once

#include "simulation/player_data/item_ids.h"

namespace Vantrell::Game {

using Qelm::ItemIdIndices;

// Items that the rules name.
struct Items {
    static constexpr int Coins = 101;
    static constexpr int Gems = 102;
    static constexpr int PawTokens = 104;
    static constexpr int Sparks = 105;
    static constexpr int AccountExperience = 201;
    static constexpr int PawTokenDoubler = 202;
    static constexpr int PawTokenDoublerPack = 203;
    static constexpr int NameChange = 204;
    static constexpr int ClanCharter = 205;  // founds a clan
    static constexpr int Trophies = 207;
    static constexpr int AnimalExperienceDoubler = 212;
    static constexpr int AnyAnimalsExperience = 213;  // stands for that of each animal
    static constexpr int ElitesTickets = 214;
    static constexpr int LegendaryTrophies = 216;
    static constexpr int LegendaryMedals = 217;

    // What the reward road opens.
    static constexpr int UnlockDuos = 206;
    static constexpr int UnlockAnimalAbility = 208;
    static constexpr int UnlockSlam = 209;
    static constexpr int UnlockFreeRotation = 210;
    static constexpr int UnlockSpecial = 211;
    static constexpr int UnlockRunnerPass = 215;
    static constexpr int UnlockClans = 218;

    static constexpr int DefaultPlayerIcon = 10002;
    static constexpr int BronzeChest = 13001;
    static constexpr int SilverChest = 13002;
    static constexpr int GoldChest = 13003;
};

// Codes are the first ids of kinds.
template <int... Codes>
struct OfKind {
    constexpr bool operator()(int itemId) const { return ((ItemIdIndices::GetCategoryCode(itemId) == Codes) || ...); }
};
template <int Id>
struct ItemWithId {
    constexpr bool operator()(int itemId) const { return itemId == Id; }
};

// The places where an animal wears something. Animal stands for the animal itself.
enum class AccessoryIndex : int { Invalid = -1, Animal, Head, Eyewear, Chest, Feet, Skin, PodiumEffect, WinAnimation };

struct ItemKinds {
    static constexpr OfKind<100> IsCurrency{};
    static constexpr OfKind<1000> IsAnimal{};
    static constexpr OfKind<2000> IsSkin{};
    static constexpr OfKind<3000> IsHat{};
    static constexpr OfKind<4000> IsEyewear{};
    static constexpr OfKind<5000> IsChest{};
    static constexpr OfKind<6000> IsFeet{};
    static constexpr OfKind<3000, 4000, 5000, 6000> IsAccessory{};
    static constexpr OfKind<7000> IsPowerup{};
    static constexpr OfKind<7000> IsPowerUp{};
    static constexpr OfKind<8000> IsAnimalExperience{};
    static constexpr OfKind<9000> IsCurrencyPack{};
    static constexpr OfKind<11000> IsAnimalIcon{};
    static constexpr OfKind<12000> IsSkinIcon{};
    static constexpr OfKind<13000> IsLootChest{};
    static constexpr OfKind<20000> IsAnimalUpgrade{};
    static constexpr OfKind<30000> IsAnimalCoinPurchaseProduct{};
    static constexpr OfKind<31000> IsAnimalGemPurchaseProduct{};
    static constexpr OfKind<32000> IsPowerupCoinPurchaseProduct{};
    static constexpr OfKind<33000> IsPowerupGemPurchaseProduct{};
    static constexpr OfKind<34000> IsPodiumEffect{};
    static constexpr OfKind<35000> IsBattlePassUpgrade{};
    static constexpr OfKind<36000> IsBattlePassTier{};
    static constexpr OfKind<37000> IsWinAnimation{};

    // Shown on the animal before it is bought.
    static constexpr OfKind<1000, 2000, 3000, 4000, 5000, 6000> IsPreviewable{};
    static constexpr OfKind<1000, 2000, 3000, 4000, 5000, 6000, 34000, 37000> IsLeaderboardCosmeticReward{};
    // Rewards of a season pass that a player can own only once, so that the inventory tells whether they were claimed.
    static constexpr OfKind<1000, 2000, 3000, 4000, 5000, 6000, 7000, 10000, 11000, 12000, 34000, 37000>
        CheckRunnerPassRewardInInventory{};

    static constexpr ItemWithId<Items::PawTokenDoubler> IsPawTokenDoubler{};
    static constexpr ItemWithId<Items::PawTokenDoublerPack> IsPawTokenDoublerPack{};
    static constexpr ItemWithId<Items::UnlockDuos> IsUnlock2v2{};
    static constexpr ItemWithId<Items::UnlockAnimalAbility> IsUnlockAnimalAbility{};
    static constexpr ItemWithId<Items::UnlockSlam> IsUnlockSlamAbility{};
    static constexpr ItemWithId<Items::UnlockFreeRotation> IsUnlockFreeAnimalRotation{};
    static constexpr ItemWithId<Items::UnlockSpecial> IsUnlockSpecial{};
    static constexpr ItemWithId<Items::AnimalExperienceDoubler> IsAnimalExperienceDoubler{};
    static constexpr ItemWithId<Items::UnlockRunnerPass> IsUnlockRunnerPass{};
    static constexpr ItemWithId<Items::UnlockClans> IsUnlockClans{};

    static constexpr bool IsPlayerIcon(int iconId, bool includeAnimalIcons = true, bool includeSkinIcons = true) {
        return OfKind<10000>()(iconId) || (includeAnimalIcons && IsAnimalIcon(iconId)) ||
               (includeSkinIcons && IsSkinIcon(iconId));
    }

    // Ids that follow from others.
    static constexpr int GetAnimalExperienceProductId(int animalId) {
        return ItemIdIndices::GetAnimalExperienceProductId(animalId);
    }
    static constexpr int GetAnimalIdFromAnimalExperienceProduct(int experienceId) { return experienceId - 7000; }
    static constexpr int GetAnimalBuyWithCoinsId(int animalId) { return animalId + 29000; }
    static constexpr int GetAnimalBuyWithGemsId(int animalId) { return animalId + 30000; }
    static constexpr int GetPowerupBuyWithCoinsId(int powerupId) { return powerupId + 25000; }
    static constexpr int GetPowerupBuyWithGemsId(int powerupId) { return powerupId + 26000; }
    static constexpr int GetAnimalUpgradeId(int animalId, int targetLevel) {
        return 10000 + animalId * 10 + targetLevel;
    }
    static constexpr int AnimalIdToIconId(int animalId) { return animalId + 10000; }

    // The kind that is worn there, and the place of an item; what can't be worn is logged and has no place.
    static int GetAccessoryIndexId(AccessoryIndex category);
    static AccessoryIndex GetAccessoryIndex(int productId);
    static bool IsAccessoryIndex(int productId, AccessoryIndex accessoryIndex) {
        return ItemIdIndices::GetCategoryCode(productId) == GetAccessoryIndexId(accessoryIndex);
    }
    static constexpr bool IsMajorAccessory(AccessoryIndex accessory) {
        return accessory == AccessoryIndex::Head || accessory == AccessoryIndex::Chest;
    }
};

}  // namespace Vantrell::Game
