// What the player decides about animals: which one races, what it wears and carries. Screens put a choice into the
// model and hand it over here. One that isn't answered, as the connection breaks or the game is killed, isn't lost: the
// next login brings the server's older state, and the choice is then made again.
#pragma once

#include "model/messages/message.h"

namespace Vantrell::Game {

// A SelectAnimalRequest, SetOutfitRequest, SetAnimalOutfitRequest or SetAnimalPowerupsRequest.
void SendAnimalChoice(Request choice);

void RepeatUnansweredAnimalChoices();  // for a login

}  // namespace Vantrell::Game
