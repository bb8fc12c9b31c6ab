// What a player may choose: the animal, what it wears and carries, and the icon.
#pragma once

#include <vector>

#include "economy/account.h"
#include "economy/rules.h"

namespace Vantrell::Game::Economy {

bool CanUseAnimal(const Account& account, int animalId, const Rules& rules);  // the own ones, and those on loan
bool CanWear(const Account& account, int animalId, const std::vector<int>& outfit);
bool CanBeRaced(const Qelm::PowerupLoadout& loadout);  // by whoever owns it all
bool CanCarry(const Account& account, const Qelm::PowerupLoadout& loadout);
bool CanShowIcon(const Account& account, int iconId);

// Gives the week's animals a state, without which a client can't select them, and takes back last week's. Those that
// have won trophies keep their state.
void RenewLoans(Account& account, const Rules& rules);

}  // namespace Vantrell::Game::Economy
