// The end of a league's cycle takes trophies, once, with the first login after it. So the device remembers the news
// until the player has seen the window that explains it, whatever comes between.
#pragma once

#include "app/online/answer_events.h"

namespace Vantrell::Game {

RankingResetData DescribeRankingReset(const ClampAnimalProgressionResponse& news);
void RememberRankingReset(ClampAnimalProgressionResponse news);
void TellOfRankingReset();       // if there was one: at once on the main menu, else when the player comes there
void CountRankingResetAsSeen();  // until then each login tells of it

}  // namespace Vantrell::Game
