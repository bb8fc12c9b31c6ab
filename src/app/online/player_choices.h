// What players choose for themselves: their settings and icon, which animal races, what it wears and carries, which
// letters are read or thrown away, which news are known. Screens put a choice into the model and hand it over here. One
// that isn't answered, as the connection breaks or the game is killed, isn't lost: the next login brings the server's
// older state, and the choice is then made again.
#pragma once

#include "model/messages/message.h"

namespace Vantrell::Game {

void SendChoice(Request choice);  // of a kind that player_choices.cpp lists

// For a screen that shows each choice as made, but sends only the last one, as it closes: it may never come to that.
void RememberChoice(const Request& choice);
bool IsChoiceUnanswered(const Request& choice);  // or another about the same

void RepeatUnansweredChoices();  // for a login

}  // namespace Vantrell::Game
