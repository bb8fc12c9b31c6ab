/*
 * Fills the powerup places of a loadout from an inventory. ResetPowerupsNotOwned goes through the
 * categories, keeps a choice that OwnsPowerup accepts and otherwise takes the one from
 * GetDefaultPowerup.
 */
#include "model/items/loadout.h"

#include "model/store/store_configuration.h"

namespace Vantrell::Game {

void FillEmptyPlace(Qelm::PowerupLoadout& loadout, const Product& powerup) {
    const auto place = static_cast<size_t>(powerup.Category);
    // A place that is already taken keeps its powerup.
    if (place < loadout.size() && loadout[place] == 0) loadout[place] = powerup.ProductId;
}

void ResetPowerupsNotOwned(Qelm::PowerupLoadout& loadout, const ItemCounts& inventory) {
    for (size_t place = 0; place < Qelm::AnimalState::PowerupIdRanges.size(); ++place) {
        const auto category = static_cast<Qelm::PowerupCategory>(place);
        const int chosen = loadout.GetSelectedPowerupForCategory(category);
        // OwnsPowerup says yes to 0, so the empty place has to be told apart first or it would
        // never get a default.
        if (chosen != 0 && OwnsPowerup(chosen, inventory)) continue;
        loadout.SetSelectedPowerupForCategory(category, GetDefaultPowerup(category, inventory));
    }
}

bool OwnsPowerup(int powerupId, const ItemCounts& inventory) {
    // Used-up items keep an entry with 0, so being listed isn't enough.
    return powerupId == 0 || StoreConfiguration::IsProductPreowned(powerupId) ||
           (inventory.contains(powerupId) && inventory.at(powerupId) > 0);
}

int GetDefaultPowerup(Qelm::PowerupCategory category, const ItemCounts& inventory) {
    const auto place = static_cast<size_t>(category);
    if (place >= Qelm::AnimalState::PowerupIdRanges.size()) return 0;
    const Qelm::AnimalState::PowerupIdRange& range = Qelm::AnimalState::PowerupIdRanges[place];
    if (range.defaultValue != 0) return range.defaultValue;
    int lowest = 0;
    for (const auto& [id, count] : inventory) {
        // The map isn't sorted by id, so every entry is compared; a lowest of 0 means none found
        // yet.
        if (id >= range.min && id <= range.max && (lowest == 0 || id < lowest)) lowest = id;
    }
    return lowest;
}

}  // namespace Vantrell::Game
