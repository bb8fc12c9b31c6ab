// What one unpack operation has to show, in the order in which the server named it, and of which kind each item is.
#pragma once

#include <array>
#include <utility>
#include <vector>

#include "model/items/item_counts.h"

namespace Vantrell::Game {

struct Product;

struct ItemRewardData {
    struct Item {
        int ProductId = 0;
        int Quantity = 0;
        bool operator==(const Item&) const = default;
    };

    ItemRewardData() = default;
    // Leaves out quantities below 1. A box of doublers becomes the doublers in it.
    ItemRewardData(int containerId, const ItemCounts& rewardMap);

    int ContainerId = 0;  // the product that was opened, if any
    std::vector<Item> Items;
};

// Each kind may have a view of its own (RewardViews in item_view.h).
enum class RewardKind : int {
    None,
    Accessories,  // also podium effects, win animations and player icons
    Animals,      // and skins
    Coins,
    Gems,
    PawTokens,
    PowerPoints,
    PawTokenDoubler,
    AnimalExperienceDoubler,
    AnimalExperience,
    Unlocks,
    Powerups,
};
constexpr auto DeclaredNames(RewardKind) {
    using enum RewardKind;
    return std::array{std::pair{None, "None"},
                      std::pair{Accessories, "Accessories"},
                      std::pair{Animals, "Animals"},
                      std::pair{Coins, "Coins"},
                      std::pair{Gems, "Gems"},
                      std::pair{PawTokens, "PawTokens"},
                      std::pair{PowerPoints, "PowerPoints"},
                      std::pair{PawTokenDoubler, "PawTokenDoubler"},
                      std::pair{AnimalExperienceDoubler, "AnimalExperienceDoubler"},
                      std::pair{AnimalExperience, "AnimalExperience"},
                      std::pair{Unlocks, "Unlocks"},
                      std::pair{Powerups, "Powerups"}};
}

RewardKind GetRewardKind(int productId);

int GetShownRarity(const Product& product);  // an animal's experience is as rare as the animal

}  // namespace Vantrell::Game
