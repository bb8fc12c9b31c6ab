// The end of a league's cycle takes trophies, once, with the first login after it. The server tells of it with each
// login until the player has seen the window that explains it, whatever comes between.
#pragma once

#include "app/online/answer_events.h"

namespace Vantrell::Game {

void TellOfRankingReset(const ClampAnimalProgressionResponse& news);  // on the main menu
void CountRankingResetAsSeen();                                       // the one that was told last

}  // namespace Vantrell::Game
