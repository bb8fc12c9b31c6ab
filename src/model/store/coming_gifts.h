// What the reward road or the season pass gives soon isn't sold, so that nobody pays for it on the evening before.
// Whoever owns such a thing already gets its price instead. Client and server ask here.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "model/items/item_counts.h"
#include "model/season/battle_pass.h"

namespace Vantrell::Game {

// How far somebody has come.
struct Prospects {
    static Prospects OfThePlayer();

    int Level = 1;
    std::vector<std::string> ClaimedRoadSteps;
    const BattlePass* Pass = nullptr;  // null where none is open
    int PassProgress = 0;
    bool IsPremium = false;
};

struct ComingGift {
    int RoadLevel = 0;  // that brings it, or else the tier
    int PassTier = 0;
};
std::optional<ComingGift> FindComingGift(int itemId, const Prospects& prospects);

// Empty for what is never for sale, and so can't have been paid for.
ItemCounts PriceOfGift(int itemId);

// Whether the player finds such a reward of the season pass claimed, because it is there already. Not if it was bought:
// then its price comes instead, once.
bool HasWonForGood(int itemId);

}  // namespace Vantrell::Game
