// Who may see, buy and carry which powerup. A loadout has one place for each category, and a powerup only fits its own.
// The more powerups a player owns, the more of the others are first revealed and then for sale.
#pragma once

#include <array>
#include <utility>
#include <vector>

#include "simulation/config/powerups/powerup_category.h"

namespace Vantrell::Qelm {
struct PowerupConfig;
}

namespace Vantrell::Game {

using Qelm::PowerupCategory;
using Qelm::PowerupConfig;

const PowerupConfig* FindPowerup(int powerupId);  // null for an empty place, and for an id that the race doesn't know

bool HasPowerup(int powerupId);  // owned or pre-owned; an empty place is neither
bool IsSpecialLocked(int powerupId);
bool CanEditLoadout(int animalId);  // not that of an animal on loan
bool IsNewPowerup(int powerupId);   // it wears a badge

// How many more the player has to own before this one is for sale. What the player has is never locked or hidden.
int CountMissingPowerups(int powerupId);
inline bool HasEnoughPowerupsToPurchase(int powerupId) { return CountMissingPowerups(powerupId) == 0; }
bool HasEnoughPowerupsToReveal(int powerupId);

bool IsPurchasablePowerup(int powerupId);

// What stands between an animal and a powerup.
enum class PowerupStanding {
    Ready,
    ForSale,
    NeedsMorePowerups,
    NeedsSpecialSlot,                 // the player has it
    NeedsSpecialSlotToStartDropping,  // the player doesn't
    ForeignAnimal,
};
PowerupStanding GetPowerupStanding(int animalId, int powerupId);

// Puts it in its place, in the model, if it is Ready.
void TryEquipPowerup(int animalId, int powerupId);

enum class PowerupSource : int { QelmConfig, StoreConfig, Default = StoreConfig };
constexpr auto DeclaredNames(PowerupSource) {
    return std::array{std::pair{PowerupSource::QelmConfig, "QelmConfig"},
                      std::pair{PowerupSource::StoreConfig, "StoreConfig"}};
}

// What every animal starts with comes first, then the others as they come up for sale.
std::vector<const PowerupConfig*> GetPowerupOptions(PowerupCategory category, PowerupSource source);

}  // namespace Vantrell::Game
