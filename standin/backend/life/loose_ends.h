// What still points to records that are gone, because an account was erased or a row was put aside. Other code takes
// for granted that friends, members and mates exist.
#pragma once

#include "standin/backend/state/world.h"

namespace Vantrell::Game::Backend {

void TieLooseEnds(World& world);

}  // namespace Vantrell::Game::Backend
