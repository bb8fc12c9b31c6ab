// The player's animals, and which of them is selected.
#pragma once

namespace Vantrell::Game {

class Animals {};

}  // namespace Vantrell::Game
