// How a loadout follows what its player owns. Client and server both go by these rules, and so stay in step without a
// message.
#pragma once

#include "model/items/item_counts.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

struct Product;

// An animal whose place for a new powerup is empty takes it along.
void FillEmptyPlace(Qelm::PowerupLoadout& loadout, const Product& powerup);
// A place that is empty, or holds what the player doesn't own, gets the default of its category.
void ResetPowerupsNotOwned(Qelm::PowerupLoadout& loadout, const ItemCounts& inventory);

bool OwnsPowerup(int powerupId, const ItemCounts& inventory);
// Where a category has none: the lowest that the player has had, else 0.
int GetDefaultPowerup(Qelm::PowerupCategory category, const ItemCounts& inventory);

}  // namespace Vantrell::Game
