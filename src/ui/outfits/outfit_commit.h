// How a choice about an animal's looks becomes true: the model takes it at once, then the entry point hears of it, and
// the party where it concerns the selected animal. Nothing waits for an answer; a refusal puts the model right.
#pragma once

#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

enum class OutfitRequest {
    OutfitOnly,    // SetAnimalOutfitRequest
    WithPowerups,  // SetOutfitRequest, which also carries the powerup selection and the swappable powerup
};

// Owned, pre-owned, nothing at all (an id below 1), or an animal's own fur, which comes with it also on loan.
bool OwnsLook(int itemId);

// What was only tried on gives way to what the animal wore before.
void ReplaceNotOwnedAccessoriesWithStart(Qelm::AnimalState& currentState, const Qelm::AnimalState& startState);

// For a screen that closes: the above, and SendOutfit if something is still different. Whether the animal may be
// dressed at all is for the screen to say.
void CommitOutfit(Qelm::AnimalState& workingCopy, const Qelm::AnimalState& saved, OutfitRequest request);

void SendOutfit(const Qelm::AnimalState& state, OutfitRequest request);

// Puts something that the player has just got on the selected animal, and takes its badge off. An animal, or the skin
// of another one, selects that animal first. False, and nothing happens, when the player doesn't have that animal.
bool EquipProduct(int productId, OutfitRequest request);

void ShowAnimalToParty(const Qelm::AnimalState& state);  // if it is the selected one

// Tells the entry point and the party of the animal that the model has selected.
void SendSelectedAnimal();

}  // namespace Vantrell::Game
