/*
 * Picks the name of a card's background, from a bare rarity or from a product id, and shows that
 * sprite of the component's atlas. A rarity out of range leaves the image as it was, whereas a
 * product id always yields a name, with the neutral background as the last resort.
 */
#include "widgets/sprites/rarity_background.h"

#include "model/store/store_configuration.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

namespace {

// Null for a number that is no rarity.
const char* FindRarityBackground(int rarity) {
    // The rarity is the index, so the order matters: 0 gives UIItem_Common, 4 gives
    // UIItem_Legendary, and 5 or -1 gives null.
    constexpr const char* names[] = {"UIItem_Common", "UIItem_Uncommon", "UIItem_Rare", "UIItem_Epic",
                                     "UIItem_Legendary"};
    return rarity >= 0 && rarity < std::ssize(names) ? names[rarity] : nullptr;
}

}  // namespace

const ObjectType<SetSpriteRarityBackground> SetSpriteRarityBackground::Type{
    "SetSpriteRarityBackground",
    Required<&SetSpriteRarityBackground::_image>(),
    Required<&SetSpriteRarityBackground::_backgroundAtlas>(),
    Operation<&SetSpriteRarityBackground::SetBackgroundWithRarity>(),
    Operation<&SetSpriteRarityBackground::SetBackgroundWithProductId>(),
};

void SetSpriteRarityBackground::SetBackgroundWithRarity(int rarity) {
    if (const char* name = FindRarityBackground(rarity)) Show(name);
}

std::string SetSpriteRarityBackground::GetBackgroundSpriteName(int productId) {
    // The kinds are asked before the catalogue, so a loot chest gets UIItem_Rare whatever rarity
    // its product has.
    if (ItemKinds::IsPawTokenDoubler(productId)) return "UIItem_Paw";
    if (productId == Items::Gems) return "UIItem_Gem";
    if (productId == Items::Coins) return "UIItem_Coin";
    if (ItemKinds::IsLootChest(productId)) return "UIItem_Rare";
    if (ItemKinds::IsAnimalExperienceDoubler(productId)) return "UIItem_XP";
    const Product* product = StoreConfiguration::GetProduct(productId);
    const char* name = product ? FindRarityBackground(product->Rarity) : nullptr;
    return name ? name : "UIItem_Neutral";
}

}  // namespace Vantrell::Game
