// As much of HTTP as the secure channel needs: one POST of a known length for each connection, answered with 200.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "standin/backend/listener.h"

namespace Vantrell::Game::Backend {

Listener::Reader ReadOnePost(std::function<std::string(std::string_view body)> answer);

}  // namespace Vantrell::Game::Backend
