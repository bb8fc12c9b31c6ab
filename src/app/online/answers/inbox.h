// The player's inbox as the server tells it, with a login or by itself.
#pragma once

#include <vector>

#include "model/social/direct_messages.h"

namespace Vantrell::Game {

// A message whose popup was all that it was for goes once its reward is claimed, also if that answer never came.
void TakeInbox(const std::vector<DirectMessage>& messages);

}  // namespace Vantrell::Game
