/*
 * Turns item counts into the list that the reward views show, and sorts products into the kinds by
 * which views are chosen. The constructor keeps the order of the map, except that a pack's content
 * may join an earlier line. GetRewardKind tries single ids first and then groups, and the first
 * match decides.
 */
#include "ui/rewards/reward_data.h"

#include <algorithm>

#include "foundation/log.h"
#include "model/items/item_kinds.h"
#include "model/store/store_configuration.h"
#include "ui/rewards/unlocks.h"

namespace Vantrell::Game {

ItemRewardData::ItemRewardData(int containerId, const ItemCounts& rewardMap) : ContainerId(containerId) {
    for (const auto& [productId, quantity] : rewardMap) {
        if (quantity < 1) {
            Core::Log::Loggers::Scene.Warn("Tried to show an item in the Item Reward with a quantity of zero.");
            continue;
        }
        const Product* pack =
            ItemKinds::IsPawTokenDoublerPack(productId) ? StoreConfiguration::GetProduct(productId) : nullptr;
        // A pack that the store doesn't know, or that lists nothing, is shown as itself instead of
        // vanishing.
        if (!pack || pack->Contents.empty()) {
            Items.push_back({productId, quantity});
            continue;
        }
        const auto [contentId, count] = *pack->Contents.begin();
        // Joins the content to a line already made: 200 doublers listed earlier and a pack of 1000
        // give one line of 1200.
        const auto earlier = std::ranges::find(Items, contentId, &Item::ProductId);
        if (earlier == Items.end()) {
            Items.push_back({contentId, count});
        } else {
            earlier->Quantity += count;
        }
    }
}

RewardKind GetRewardKind(int productId) {
    using enum RewardKind;
    constexpr std::pair<int, RewardKind> singleItems[] = {
        {Items::Coins, Coins},
        {Items::Gems, Gems},
        {Items::PawTokens, PawTokens},
        {Items::Sparks, PowerPoints},
        {Items::PawTokenDoubler, PawTokenDoubler},
        {Items::AnimalExperienceDoubler, AnimalExperienceDoubler},
    };
    for (const auto& [id, kind] : singleItems) {
        if (id == productId) return kind;
    }
    if (ItemKinds::IsAccessory(productId) || ItemKinds::IsWinAnimation(productId) ||
        ItemKinds::IsPodiumEffect(productId) || ItemKinds::IsPlayerIcon(productId)) {
        return Accessories;
    }
    if (ItemKinds::IsAnimal(productId) || ItemKinds::IsSkin(productId)) return Animals;
    if (ItemKinds::IsAnimalExperience(productId)) return AnimalExperience;
    // Before the powerups, so a product that is both counts as an unlock.
    if (FindUnlock(productId)) return Unlocks;
    return ItemKinds::IsPowerup(productId) ? Powerups : None;
}

int GetShownRarity(const Product& product) {
    if (!ItemKinds::IsAnimalExperience(product.ProductId)) return product.Rarity;
    const Product* animal =
        StoreConfiguration::GetProduct(ItemKinds::GetAnimalIdFromAnimalExperienceProduct(product.ProductId));
    // An animal missing from the store leaves the experience with its own rarity.
    return animal ? animal->Rarity : product.Rarity;
}

}  // namespace Vantrell::Game
