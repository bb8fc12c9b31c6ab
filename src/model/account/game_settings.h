// What the player races: the chosen mode, and the region whose servers answer fastest.
#pragma once

namespace Vantrell::Game {

class GameSettings {};

}  // namespace Vantrell::Game
