// What something of the catalogue costs at this moment, and the request that buys it at just that price.
#pragma once

#include <optional>

#include "model/messages/message.h"
#include "model/store/store.h"

namespace Vantrell::Game {

Store::Offer FindSaleOf(const Product& product);  // the offer that has it for less; null when there is none

struct Quote {
    static std::optional<Quote> For(int productId, int amount = 1);  // nothing for an unknown product

    bool IsOnSale() const { return Price < PriceBeforeSale; }

    int Currency = 0;
    int Price = 0;
    int PriceBeforeSale = 0;
    Request Purchase;
};

}  // namespace Vantrell::Game
