// Gives the player what a server has granted, whatever for: a race, a purchase, a tier of the season pass.
// Item and category tell the analytics where it came from.
#pragma once

#include <string_view>

#include "model/items/item_counts.h"

namespace Vantrell::Game {

// Passes over what the catalogue doesn't have.
void ApplyRewardMap(const ItemCounts& rewardMap, std::string_view sourceItem, std::string_view sourceCategory);

// Only currencies are counted; other items have no name.
std::string_view GetCountedCurrencyName(int itemId);
void LogCurrencyEarn(int itemId, int amount, std::string_view sourceCategory, std::string_view sourceItem);

}  // namespace Vantrell::Game
