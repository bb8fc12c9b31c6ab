#include "simulation/player_data/item_ids.h"

#include <utility>

namespace Vantrell::Qelm {

std::string_view ItemIdIndices::ToCategoryName(int productId) {
    static constexpr std::pair<int, std::string_view> names[] = {
        {Currencies, "Currencies"},
        {Animals, "Animals"},
        {Skins, "Skins"},
        {Hats, "Hats"},
        {Eyewear, "Eyewear"},
        {Chests, "Chests"},
        {Feet, "Feet"},
        {Powerups, "Powerups"},
        {AnimalExperience, "AnimalExperience"},
        {LootChests, "LootChests"},
        {AnimalUpgrades, "AnimalUpgrades"},
        {PodiumEffect, "PodiumEffect"},
        {BattlePasses, "BattlePasses"},
        {BattlePassTier, "BattlePassTier"},
        {WinAnimations, "WinAnimations"},
    };
    for (const auto& [code, name] : names) {
        if (code == GetCategoryCode(productId)) return name;
    }
    return "Misc";
}

}  // namespace Vantrell::Qelm
