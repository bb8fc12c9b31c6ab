// League, rating, paw tokens and what the last race brought.
#pragma once

namespace Vantrell::Game {

class Progression {};

}  // namespace Vantrell::Game
