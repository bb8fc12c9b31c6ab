// The teams of two with which the player has raced.
#pragma once

namespace Vantrell::Game {

class TeamsState {};

}  // namespace Vantrell::Game
