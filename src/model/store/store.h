// The offers that the server makes this player.
#pragma once

#include <memory>

#include "foundation/event.h"

namespace Vantrell::Game {

struct StoreOffer;

class Store {
public:
    static inline Event<std::shared_ptr<StoreOffer>> OnOfferUpdate;  // was bought
};

}  // namespace Vantrell::Game
