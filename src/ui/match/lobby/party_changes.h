// For what depends on who is in the party and on the chosen mode.
#pragma once

#include <functional>
#include <vector>

#include "foundation/event.h"

namespace Vantrell::Game {

// Calls after each change of either, and when the main menu comes back from a search.
[[nodiscard]] std::vector<Subscription> FollowPartyAndMode(const std::function<void()>& onChange);

}  // namespace Vantrell::Game
