// A question to the entry point whose answer a screen shows. It is asked again if it gets lost, so that a short break
// in the connection only delays the answer; and after each login, since the answer may have changed while nobody
// listened. Keep one as a member:
//   _profile.Ask(GetPlayerProfileRequest{playerId});
// The answer comes as any other does, so be ready for a second one: it mustn't move what the player looks at.
#pragma once

#include "foundation/event.h"
#include "model/messages/message.h"

namespace Vantrell::Game {

class Question {
public:
    void Ask(Request request);  // in place of the last one

private:
    Subscription _losses, _logins;
};

}  // namespace Vantrell::Game
