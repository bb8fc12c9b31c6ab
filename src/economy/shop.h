// Buying: from the catalogue at its prices, and the offers that are drawn for each account and day.
#pragma once

#include <string_view>
#include <vector>

#include "economy/chests.h"
#include "model/store/store_offer.h"

namespace Vantrell::Game::Economy {

Haul Buy(Account& account, int productId, int amount, const Rules& rules);

// Draws them at the first call of a day.
std::vector<StoreOffer> TodaysOffers(Account& account, const Rules& rules);
Haul BuyOffer(Account& account, std::string_view offerId, const Rules& rules);

}  // namespace Vantrell::Game::Economy
