// What the player reads of a deed among friends, in a party or in a clan. No button says anything by itself: the answer
// speaks, or the loss of it, whichever screen has asked. One row of a table for each deed, and one for each refusal.
#pragma once

#include "model/messages/message.h"

namespace Vantrell::Game {

bool IsSocialDeed(const Request& request);  // one that a player has asked for, and waits to hear of

// Before the screens hear of the answer. What a refused deed had changed ahead of it is taken back.
void TellOutcome(const Request& request, const Response& response);
void TellLoss(const Request& request);  // after the next login, where that one shows whether it was done

}  // namespace Vantrell::Game
