// What the answers that give or take something have in common.
#pragma once

#include <string_view>
#include <vector>

#include "model/messages/purchases.h"

namespace Vantrell::Game {

// Opens the reward screen. The container is the chest or offer that the rewards came in, or 0.
void ShowRewards(int containerId, const ItemCounts& rewards);
// One container after the other, where the server has opened several.
void ShowUnpacked(const std::vector<UnpackOperation>& unpacked, int containerId, const ItemCounts& rewards);
// The same for that screen: of a single one, all that came with it counts, too.
std::vector<UnpackOperation> GetReveals(const std::vector<UnpackOperation>& unpacked, int containerId,
                                        const ItemCounts& rewards);
void LogUnpacked(std::string_view heading, const std::vector<UnpackOperation>& unpacked);

// Only currencies are counted.
void LogCurrencySpend(int currencyId, int amount, std::string_view sourceCategory, std::string_view sourceItem);

}  // namespace Vantrell::Game
