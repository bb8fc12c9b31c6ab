// What the answers that give or take something have in common.
#pragma once

#include <string_view>
#include <vector>

#include "model/messages/purchases.h"

namespace Vantrell::Game {

void LogUnpacked(std::string_view heading, const std::vector<UnpackOperation>& unpacked);

// Only currencies are counted.
void LogCurrencySpend(int currencyId, int amount, std::string_view sourceCategory, std::string_view sourceItem);

}  // namespace Vantrell::Game
