// The match that is being set up, raced or shown. Each match has its own.
#pragma once

#include "foundation/event.h"

namespace Vantrell::Game {

class GameSessionData {
public:
    static inline Event<> OnMatchSetEvent;
};

}  // namespace Vantrell::Game
