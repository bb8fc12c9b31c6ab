// How a tester bends the next match.
#pragma once

#include "model/preference.h"

namespace Vantrell::Game {

struct DevSettings {
    Preference<bool> SkipMatchmakingWait{"DEV_SKIP_MATCHMAKING_WAIT"};
    Preference<bool> IgnoreElitesPlayWindow{"DEV_IGNORE_ELITES_PLAY_WINDOW"};
    Preference<bool> IgnoreElitesTickets{"DEV_IGNORE_ELITES_TICKETS"};
    Preference<bool> MapOverride{"DEV_MAP_OVERRIDE"};
    Preference<bool> ServerOverride{"DEV_SERVER_OVERRIDE"};
    Preference<int> ServerId{"DEV_SERVER_ID"};  // 0 is no server: the race is played offline
    Preference<int> MapId{"DEV_MAP_ID", 1};
};

}  // namespace Vantrell::Game
