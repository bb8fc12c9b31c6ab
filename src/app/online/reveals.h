// The one place that decides what the player is shown of what has come. Answers only change the model, and no screen
// opens the reward screen for what an answer brought. Each thing is revealed once, whether its answer comes at once or,
// since the connection broke or the game ended, with the next login (missed_answers.h).
#pragma once

#include <string>
#include <vector>

#include "model/messages/purchases.h"

namespace Vantrell::Game {

// After the answer has changed the model. In a race, a search and the tutorial nobody is disturbed: it comes after
// them.
void Reveal(const Request& request, const Response& answer);
// The same for an answer that got lost: no screen has heard of it, so what one would have counted up is shown, too.
void RevealMissed(const Request& request, const Response& answer);
void RevealWhatWaits();  // in each frame
// The next of those that the reward screen has got. What it closes on before that is revealed again, if need be after
// the next login.
void CountAsSeen();

// Whether it will show what the answer brings, as far as this can be told before that comes. Otherwise a screen of its
// own does, such as a counter to which the coins fly.
bool IsToBeRevealed(const Request& request);

bool CanBringSomething(const Request& request);
Request ReadBringer(const std::string& text);  // of one that can

// For both of them: first what came by itself, then basket by basket.
std::vector<UnpackOperation> ListReveals(const Request& request, const Response& answer);

}  // namespace Vantrell::Game
