// What players and clans may be called, and what they may write.
#pragma once

#include <string>
#include <string_view>

#include "standin/backend/state/world.h"

namespace Vantrell::Game::Backend {

bool IsValidUsername(const std::string& name);
bool HasForbiddenWord(const World& world, const std::string& name);

void GiveName(const World& world, Player& player, const std::string& name);  // the code stays, unless a namesake has it

// For what others get to read: without tags and control characters, and cut to a length in letters.
std::string CleanLine(std::string_view text, size_t longest = 200);

}  // namespace Vantrell::Game::Backend
