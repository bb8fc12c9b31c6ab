// Between two logins the game follows answers and news, and so may lose sight of the account. This check signs in once
// more, and expects that the game has known it all.
#pragma once

#include "journeys/journey.h"

namespace Vantrell::Game {

void ExpectALoginToBringNothingNew(Journey& game);

}  // namespace Vantrell::Game
