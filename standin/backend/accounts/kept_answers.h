// The last answers that brought a player something. One that gets lost with its connection is told again by the next
// login, since nobody would see what came otherwise. By then the account in that login has it.
#pragma once

#include "standin/backend/state/records.h"

namespace Vantrell::Game::Backend {

bool IsWorthKeeping(const Response& answer);
void KeepAnswer(Player& player, const Response& answer);
// Those to the requests with these numbers, of the device that signs in. Its others have been heard, and are forgotten.
std::vector<RawJson> RepeatAnswers(Player& player, const std::vector<int>& numbers);

}  // namespace Vantrell::Game::Backend
