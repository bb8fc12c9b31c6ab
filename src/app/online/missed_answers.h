// Answers that got lost with their connection, of requests that may have brought the player something. The next login
// has it in the model already, and so nobody would hear of it. Its request names them, and a server that keeps its last
// answers tells them again.
#pragma once

#include <optional>
#include <vector>

namespace Vantrell::Game {

struct AuthenticationResponse;

std::optional<std::vector<int>> ListMissedAnswers();  // by their requests' numbers; nothing where there are none
void HearMissedAnswers(const AuthenticationResponse& login);

}  // namespace Vantrell::Game
