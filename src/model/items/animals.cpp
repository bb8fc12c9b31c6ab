#include "model/items/animals.h"

namespace Vantrell::Game {

Qelm::AnimalState Animals::Get(int animalId) const {
    if (const auto known = AnimalStates().find(animalId); known != AnimalStates().end()) return known->second;
    Qelm::AnimalState state;
    state.id = animalId;
    return state;
}

}  // namespace Vantrell::Game
