// What an animal wears, by the places that the wardrobe knows, and the animal as the members of a party see it.
#pragma once

#include "model/items/item_kinds.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Qelm::Network::PartyServer {
class AnimalState;
}

namespace Vantrell::Utils::Extensions {

// A place that there isn't holds 0 and takes nothing.
int GetAccessory(const Qelm::AnimalState& state, Game::AccessoryIndex accessory);
void SetAccessory(Qelm::AnimalState& state, Game::AccessoryIndex accessory, int value);
void SetAccessory(Qelm::AnimalState& state, int productId);  // an accessory or a skin, at its place
void ClearOutfit(Qelm::AnimalState& state);

bool HasSameOutfit(const Qelm::AnimalState& state, const Qelm::AnimalState& other);  // and the same powerups at hand
bool RequireMeshRebuild(const Qelm::AnimalState& state, const Qelm::AnimalState* other);  // false for none

// Neither carries the swappable powerup or the loadout: the party server doesn't expect them.
Qelm::Network::PartyServer::AnimalState ToProtoState(const Qelm::AnimalState& state);
Qelm::AnimalState FromProtoState(const Qelm::Network::PartyServer::AnimalState& state);

}  // namespace Vantrell::Utils::Extensions
