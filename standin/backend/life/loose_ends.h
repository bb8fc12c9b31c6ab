// What still points to records that are gone, because an account was erased or a row was put aside, and what has
// forgotten one that has come back. Other code takes for granted that friends, members and mates exist and know it.
#pragma once

#include "standin/backend/state/world.h"

namespace Vantrell::Game::Backend {

void TieLooseEnds(World& world);
void EraseAccounts(World& world, const std::vector<std::string>& ids);  // without a trace

}  // namespace Vantrell::Game::Backend
