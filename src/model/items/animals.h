// The player's animals, and which of them is selected. The device remembers both, so that menus can show the animal
// before the server answers.
#pragma once

#include "foundation/collections/ordered_map.h"
#include "model/preference.h"
#include "simulation/player_data/animal_state.h"

namespace Vantrell::Game {

class Animals {
public:
    using States = OrderedMap<int, Qelm::AnimalState>;  // by animal

    const States& AnimalStates() const { return _animalStates; }
    int AnimalId() const { return _animalId; }

    bool HasAnimalState(int animalId) const { return AnimalStates().contains(animalId); }
    // That of an animal that the player doesn't have is a new one.
    Qelm::AnimalState Get(int animalId) const;
    Qelm::AnimalState GetCurrent() const { return Get(AnimalId()); }

private:
    Preference<States> _animalStates{"AnimalStates"};
    Preference<int> _animalId{"AnimalId", 1000};
};

}  // namespace Vantrell::Game
