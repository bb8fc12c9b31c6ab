// Requests that may bring the player something, until the player has been shown what they brought. When an answer gets
// lost with its connection, or the game ends too early, the next login has it in the model already, and so nobody would
// hear of it. The device remembers these requests, each login names them, and a server that keeps its last answers
// tells them again.
#pragma once

#include <optional>
#include <vector>

#include "model/messages/message.h"

namespace Vantrell::Game {

struct AuthenticationResponse;

void AwaitReveal(const Request& sent);
void EndReveal(int requestNumber);  // it was shown, or there is nothing to show

// A login names them by their requests' numbers, and then hears of these. Nothing where there are none.
std::optional<std::vector<int>> AskForMissedAnswers();
void HearMissedAnswers(const AuthenticationResponse& login);

}  // namespace Vantrell::Game
