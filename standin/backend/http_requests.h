// As much of HTTP as games need: one request for each connection, either a POST of a known length, answered with JSON,
// or a GET of a file.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "standin/common/listener.h"

namespace Vantrell::Game::Backend {

struct HttpAnswers {
    std::function<std::string(std::string_view body)> Post;
    std::function<const std::string*(std::string_view path)> Get;  // null for a file that isn't there
};

StandIn::Listener::Protocol OneRequest(HttpAnswers answers);

}  // namespace Vantrell::Game::Backend
