/*
 * Works out each answer about a powerup from its store product, its race configuration and what
 * the player's storage holds, and keeps no state between calls. The counts of missing powerups
 * feed the reveal and purchase checks, which together with ownership, the special slot and the
 * right to edit the animal make up one PowerupStanding. Equipping goes by that standing and then
 * writes to the stored animal. The option list applies none of these checks: it filters by
 * category and source, and sorts.
 */
#include "ui/loadout/loadout_rules.h"

#include <algorithm>
#include <tuple>

#include "model/account/player_account.h"
#include "model/items/animals.h"
#include "model/items/inventory.h"
#include "model/storage.h"
#include "model/store/store_configuration.h"
#include "simulation/config/powerups/powerup_config.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Game {

namespace {

const Product* FindPowerupProduct(int powerupId) {
    return StoreConfiguration::GetProduct(powerupId, ProductKind::Powerup);
}

// Those that are used up count as well.
int CountMissing(int powerupId, int Product::*required) {
    const Product* product = FindPowerupProduct(powerupId);
    // Without a product nothing counts as missing, so callers that need one must check for it
    // themselves. With 5 required and 3 owned the result is 2; with 7 owned, max turns -2 into 0.
    if (!product || HasPowerup(powerupId)) return 0;
    const auto owned = static_cast<int>(Storage::Inventory->GetKeysWhere(ItemKinds::IsPowerup).size());
    return std::max(product->*required - owned, 0);
}

auto PlaceAmongOptions(const PowerupConfig* powerup) {
    const bool isDefault = std::ranges::count(Qelm::AnimalState().powerupLoadout, powerup->Id) > 0;
    const Product* product = FindPowerupProduct(powerup->Id);
    // Tuples compare from the left and false sorts before true, so a fresh animal's powerups lead.
    // The id breaks ties and keeps the order stable: (false, 0, 9) comes before (true, 0, 4), and
    // that before (true, 3, 2).
    return std::tuple(!isDefault, product ? product->RequiredPowerupOwnedUnlockCount : 0, powerup->Id);
}

}  // namespace

const PowerupConfig* FindPowerup(int powerupId) { return Config::QelmConfig().TryGetPowerup(powerupId); }

bool HasPowerup(int powerupId) { return powerupId != 0 && Animals::OwnsPowerup(powerupId); }

bool IsSpecialLocked(int powerupId) {
    const PowerupConfig* powerup = FindPowerup(powerupId);
    return powerup && powerup->Category == PowerupCategory::Special && !Storage::Account->HasUnlockedSpecial;
}

bool CanEditLoadout(int animalId) {
    return Storage::Animals->CanUseAnimal(animalId, /*includeFreeRotationAnimals=*/false);
}

bool IsNewPowerup(int powerupId) {
    return ItemKinds::IsPowerup(powerupId) && !StoreConfiguration::IsProductPreowned(powerupId) &&
           Storage::Inventory->GetPendingItemNotifications().Contains(NotificationStatus{powerupId});
}

int CountMissingPowerups(int powerupId) { return CountMissing(powerupId, &Product::RequiredPowerupOwnedUnlockCount); }

bool HasEnoughPowerupsToReveal(int powerupId) {
    return CountMissing(powerupId, &Product::RequiredPowerupOwnedRevealCount) == 0;
}

bool IsPurchasablePowerup(int powerupId) {
    const Product* product = FindPowerupProduct(powerupId);
    return product && product->Purchasable;
}

PowerupStanding GetPowerupStanding(int animalId, int powerupId) {
    using enum PowerupStanding;
    const bool isUsable = CanEditLoadout(animalId), has = HasPowerup(powerupId);
    // The special lock is tested first, so it also wins for an animal the player can't edit, even
    // if the powerup is owned.
    if (IsSpecialLocked(powerupId)) return isUsable && has ? NeedsSpecialSlot : NeedsSpecialSlotToStartDropping;
    if (!isUsable) return ForeignAnimal;
    if (has) return Ready;
    // The product is tested separately because a powerup without one has 0 missing and would
    // otherwise be ForSale.
    return FindPowerupProduct(powerupId) && HasEnoughPowerupsToPurchase(powerupId) ? ForSale : NeedsMorePowerups;
}

void TryEquipPowerup(int animalId, int powerupId) {
    const PowerupConfig* powerup = FindPowerup(powerupId);
    if (!powerup || powerup->Category == PowerupCategory::None) return;
    if (GetPowerupStanding(animalId, powerupId) != PowerupStanding::Ready) return;
    Storage::Animals->Get(animalId).powerupLoadout.SetSelectedPowerupForCategory(powerup->Category, powerupId);
}

std::vector<const PowerupConfig*> GetPowerupOptions(PowerupCategory category, PowerupSource source) {
    std::vector<const PowerupConfig*> options;
    for (const auto& [id, configured] : Config::QelmConfig().GetPowerups()) {
        const PowerupConfig* powerup = FindPowerup(id);
        const Product* product = FindPowerupProduct(id);
        const bool isInStore = product && product->Category == category && !product->Hidden;
        // QelmConfig as source also lets through powerups that are hidden in the store or have no
        // product.
        if (powerup->Category == category && (isInStore || source == PowerupSource::QelmConfig))
            options.push_back(powerup);
    }
    std::ranges::sort(options, {}, PlaceAmongOptions);
    return options;
}

}  // namespace Vantrell::Game
