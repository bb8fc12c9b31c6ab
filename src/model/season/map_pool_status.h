// The maps in rotation for each game mode.
#pragma once

namespace Vantrell::Game {

class MapPoolStatus {};

}  // namespace Vantrell::Game
