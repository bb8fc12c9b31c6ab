// For the events of the engine itself: a listener that fails is logged, and ends neither the frame nor the game.
#pragma once

#include <type_traits>

#include "foundation/event.h"
#include "foundation/log.h"

namespace Vantrell {

template <class... Parameters>
void RaiseSafely(const Event<Parameters...>& event, std::type_identity_t<Parameters>... parameters) {
    try {
        event.Raise(parameters...);
    } catch (const std::exception& exception) {
        Core::Log::Loggers::Engine.Error("A listener failed", exception);
    }
}

}  // namespace Vantrell
