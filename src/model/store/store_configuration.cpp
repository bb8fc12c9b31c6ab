#include "model/store/store_configuration.h"

#include <stdexcept>

namespace Vantrell::Game {

const Product* StoreConfiguration::GetProduct(int productId) {
    const Products& all = Config::Store().All;
    const auto found = all.find(productId);
    return found == all.end() ? nullptr : &found->second;
}

bool StoreConfiguration::IsHidden(int productId) {
    const Product* product = GetProduct(productId);
    return product && product->Hidden;
}

bool StoreConfiguration::IsProductPreowned(int productId) {
    const Product* product = GetProduct(productId);
    return product && product->PreOwned;
}

void StoreConfiguration::Init() {
    const struct {
        Products* products;
        ProductKind kind;
    } tables[] = {{&_animals, ProductKind::Animal},
                  {&_skins, ProductKind::Skin},
                  {&_hats, ProductKind::Hat},
                  {&_glasses, ProductKind::Face},
                  {&_chests, ProductKind::Chest},
                  {&_feet, ProductKind::Feet},
                  {&_podiumEffects, ProductKind::Store},
                  {&_winAnimations, ProductKind::Store},
                  {&_currency, ProductKind::Store},
                  {&_currencyPacks, ProductKind::CurrencyPack},
                  {&_icons, ProductKind::Icon},
                  {&_animalIcons, ProductKind::Icon},
                  {&_skinIcons, ProductKind::Icon},
                  {&_lootChests, ProductKind::LootChest},
                  {&_powerups, ProductKind::Powerup},
                  {&_others, ProductKind::Store},
                  {&_battlePasses, ProductKind::BattlePassUpgrade},
                  {&_battlePassTier, ProductKind::BattlePassTier}};
    for (const auto& [products, kind] : tables) {
        for (auto& [id, product] : *products) {
            product.ProductId = id;
            product.Kind = kind;
            if (!All.emplace(id, std::move(product)).second) {
                throw std::runtime_error("The catalogue has two products " + std::to_string(id));
            }
        }
        products->clear();
    }
}

}  // namespace Vantrell::Game
