// A question to the entry point whose answer a screen waits for. If it gets lost it is asked again, so that a short
// break in the connection only delays the answer. Keep one as a member:
//   _profile.Ask(GetPlayerProfileRequest{playerId});
// The answer comes as any other does.
#pragma once

#include "foundation/event.h"
#include "model/messages/message.h"

namespace Vantrell::Game {

class Question {
public:
    void Ask(Request request);  // in place of the last one

private:
    Subscription _losses;
};

}  // namespace Vantrell::Game
