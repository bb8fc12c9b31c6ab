// The secure channel: one web request for each message, without any queue or order. What travels here holds secrets,
// so neither the message nor its answer is ever logged.
#pragma once

#include <chrono>
#include <functional>
#include <string>

#include "foundation/services/http.h"

namespace Vantrell::Game::VantHttpSocket {

// One of the two functions runs later, on the main thread; onFailure may be empty. A time-out of 0 is the platform's.
void Post(Http& web, std::string urlToPost, std::string json, std::function<void(const std::string& text)> onSuccess,
          std::function<void()> onFailure, std::chrono::seconds timeout);

}  // namespace Vantrell::Game::VantHttpSocket
