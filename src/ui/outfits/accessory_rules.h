// What the outfit grid lists for a slot, how a cell looks, and what a tap on it does. A slot's first entry stands for
// wearing nothing: its id is minus the slot's category, or the animal's own id among skins.
#pragma once

#include <vector>

#include "model/items/item_kinds.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

constexpr auto DeclaredNames(AccessoryIndex) {
    using enum AccessoryIndex;
    return std::array{std::pair{Invalid, "Invalid"},
                      std::pair{Animal, "Animal"},
                      std::pair{Head, "Head"},
                      std::pair{Eyewear, "Eyewear"},
                      std::pair{Chest, "Chest"},
                      std::pair{Feet, "Feet"},
                      std::pair{Skin, "Skin"},
                      std::pair{PodiumEffect, "PodiumEffect"},
                      std::pair{WinAnimation, "WinAnimation"}};
}

// These show only when a race is won.
constexpr bool IsVictorySlot(AccessoryIndex slot) {
    return slot == AccessoryIndex::PodiumEffect || slot == AccessoryIndex::WinAnimation;
}

struct AccessoryModel {
    int ProductId = 0;
    int Rarity = -1;
};

// An animal's skins are always all listed. Of other things, the details screen lists only what the player owns.
std::vector<AccessoryModel> GetAccessoryEntries(AccessoryIndex slot, int animalId);
bool IsAnythingMissing(AccessoryIndex slot, int animalId);  // that the player could still get

// What is tried on without being owned is selected, while the saved item of its slot stays equipped.
struct AccessoryMarks {
    bool Equipped = false, Selected = false, Locked = false;
    bool operator==(const AccessoryMarks&) const = default;
};
AccessoryMarks GetAccessoryMarks(int productId, const Qelm::AnimalState& working, const Qelm::AnimalState& saved);

// Puts it on, or takes it off if it is worn already.
void ToggleAccessory(Qelm::AnimalState& working, int productId);

}  // namespace Vantrell::Game
