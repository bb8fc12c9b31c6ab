// The player's inbox.
#pragma once

namespace Vantrell::Game {

class DirectMessages {};

}  // namespace Vantrell::Game
