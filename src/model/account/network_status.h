// What the last race taught about the player's connection.
#pragma once

#include "model/preference.h"

namespace Vantrell::Game {

struct NetworkStatus {
    // Milliseconds that the game server had added to the round trip. The next connection starts with half of them.
    Preference<int> LastGameAddedRTT{"added_rtt"};
};

}  // namespace Vantrell::Game
