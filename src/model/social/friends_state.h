// The player's friends, and who wants to become one.
#pragma once

namespace Vantrell::Game {

class FriendsState {};

}  // namespace Vantrell::Game
