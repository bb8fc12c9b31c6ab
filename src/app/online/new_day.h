// What each day brings anew, and what may end with it: loans, a league, a season. The login tells it all. When midnight
// comes while the game runs, the next day's offers, gems and quests are asked for at once, whatever screens are open,
// and the rest by another login as soon as nothing lies over the main menu.
#pragma once

#include <vector>

#include "model/store/store.h"

namespace Vantrell::Game {

void ReplaceOffers(std::vector<Store::Offer> offers);  // by those that any screen has asked for
void AskForNewDay();                                   // once a frame, which costs nothing until the offers have ended

}  // namespace Vantrell::Game
