#include "authoring/catalogue.h"

#include "authoring/generated_files.h"
#include "foundation/format.h"
#include "foundation/json/document.h"
#include "model/items/item_kinds.h"
#include "model/store/product.h"
#include "simulation/player_data/item_terms.h"

namespace Vantrell::Authoring {

namespace {

using Game::ItemKinds;
using Game::Items;
using Json::Node;

// Powerups are bought with sparks. Who has none left pays these for each of them, a little more than it's worth.
constexpr int coinsForASpark = 12;
constexpr int sparksForAGem = 2;

class Catalogue {
public:
    Catalogue(Node store, Node texts) : _store(std::move(store)), _texts(std::move(texts)) {}

    Node Complete() {
        for (auto& [table, products] : _store.items()) {
            if (table == "AnimalUpgradeConfig") break;  // the tables of products end here
            AddTitles(products);
        }
        AddLevelRewards();
        AddIcons("Animals", "AnimalIcons");
        AddIcons("Skins", "SkinIcons");
        AddOthers();
        return std::move(_store);
    }

private:
    std::string Name(int id) const { return _texts.value(NameTermOf(id), ""); }

    void AddTitles(Node& products) {
        for (auto& [id, product] : products.items()) {
            Node titled{{"Title", Name(std::stoi(id))}};
            titled.update(product);
            titled["Title"] = Name(std::stoi(id));
            product = std::move(titled);
        }
    }

    // All animals have the rewards of the first one, but each has a skin of its own among them.
    void AddLevelRewards() {
        Node& animals = _store.at("Animals");
        if (animals.empty()) return;
        const Node rewards = animals.front().at("LevelRewards");
        for (auto& [animal, product] : animals.items()) {
            Node& ownRewards = product["LevelRewards"] = rewards;
            for (auto& [level, reward] : ownRewards.items()) {
                if (ItemKinds::IsSkin(std::stoi(reward.begin().key()))) reward = Node{{SkinEarnedBy(animal), 1}};
            }
        }
    }
    std::string SkinEarnedBy(const std::string& animal) const {
        for (const auto& [id, skin] : _store.at("Skins").items()) {
            if (skin.at("AnimalId") == std::stoi(animal) && !skin.value("Purchasable", false)) return id;
        }
        throw JsonError(Format("Animal {0} has no skin to earn", animal));
    }

    void AddIcons(const char* owners, const char* icons) {
        Node& table = _store[icons] = Node::object();
        for (const auto& [owner, product] : _store.at(owners).items()) {
            const int id = ItemKinds::AnimalIdToIconId(std::stoi(owner));
            Node icon{{"Title", Name(id)}, {"Rarity", product.at("Rarity")}, {"ItemReq", std::stoi(owner)}};
            if (product.value("PreOwned", false)) icon["PreOwned"] = true;
            table[std::to_string(id)] = std::move(icon);
        }
    }

    void AddOthers() {
        _store["Others"] = Node::object();
        const Node& upgrades = _store.at("AnimalUpgradeConfig");
        for (const auto& [key, animal] : _store.at("Animals").items()) {
            const int id = std::stoi(key);
            const std::string title = animal.at("Title");
            Add(ItemKinds::GetAnimalExperienceProductId(id), title + " Experience", upgrades.at("AnimalExperienceCost"),
                upgrades.at("AnimalExperienceCurrencyType"));
            if (IsForSale(animal)) {
                AddPurchase(ItemKinds::GetAnimalBuyWithCoinsId(id), title, id, _store.at("animalCoinPrice"),
                            Items::Coins);
                AddPurchase(ItemKinds::GetAnimalBuyWithGemsId(id), title, id, _store.at("animalGemPrice"), Items::Gems);
            }
            int level = 1;
            for (const Node& cost : upgrades.at("CoinCostPerLevel")) {
                ++level;
                Add(ItemKinds::GetAnimalUpgradeId(id, level), Format("{0}, Level {1}", title, level), cost,
                    Items::Coins);
            }
        }
        for (const auto& [key, powerup] : _store.at("Powerups").items()) {
            if (!IsForSale(powerup)) continue;
            const int id = std::stoi(key), sparks = powerup.at("Price");
            AddPurchase(ItemKinds::GetPowerupBuyWithCoinsId(id), powerup.at("Title"), id, sparks * coinsForASpark,
                        Items::Coins);
            AddPurchase(ItemKinds::GetPowerupBuyWithGemsId(id), powerup.at("Title"), id, sparks / sparksForAGem,
                        Items::Gems);
        }
    }
    static bool IsForSale(const Node& product) { return Json::ReadNew<Game::Product>(product).IsForSale(); }
    Node& Add(int id, const std::string& title, const Node& price, const Node& currency) {
        return _store["Others"][std::to_string(id)] = {{"Title", title}, {"Price", price}, {"Currency", currency}};
    }
    void AddPurchase(int id, const std::string& title, int item, const Node& price, int currency) {
        Node& purchase = Add(id, Format("{0} for {1}", title, Name(currency)), price, currency);
        purchase["Contents"] = Node{{std::to_string(item), 1}};
        purchase["Purchasable"] = true;
    }

    Node _store;
    const Node _texts;
};

}  // namespace

std::string CompleteCatalogue(std::string_view store, std::string_view texts) {
    static constexpr std::string_view storeFile = "Config/Dynamic/storeConfig.json";
    Catalogue catalogue(Json::ParseDocument(store, storeFile), Json::ParseDocument(texts, "texts/en/products.json"));
    try {
        return LayOutJson(catalogue.Complete());
    } catch (const std::exception& error) {  // a field that isn't there, an id that is no number
        throw JsonError(Format("{0}: {1}", storeFile, error));
    }
}

}  // namespace Vantrell::Authoring
