/*
 * Turns the store that people write into the files that the game needs. CompleteCatalogue first
 * checks names and animals, and goes on to Complete only when these checks found nothing new, so
 * that the later steps can count on the texts being there. Catalogue then works on its own copy of
 * the store, step by step, since later steps read what earlier ones wrote. An exception on the way
 * becomes a problem of the store file, and no file is returned.
 */
#include "authoring/catalogue.h"

#include <algorithm>

#include "authoring/animal_files.h"
#include "foundation/format.h"
#include "foundation/json/document.h"
#include "foundation/services/data_files.h"
#include "foundation/text/text_files.h"
#include "model/items/item_kinds.h"
#include "model/store/product.h"
#include "simulation/config/config_paths.h"
#include "simulation/player_data/item_terms.h"

namespace Vantrell::Authoring {

namespace {

using Game::ItemKinds;
using Game::Items;
using Json::Node;

// Powerups are bought with sparks. Who has none left pays these for each of them, a little more than it's worth.
constexpr int coinsForASpark = 12;
constexpr int sparksForAGem = 2;

// The loops over the store stop here, so a new table of products has to come before this one, or
// it gets neither titles nor a check of its names.
constexpr std::string_view endOfProducts = "AnimalUpgradeConfig";  // the first table that holds none

// Owns its store but only refers to the texts, which must outlive it. Complete moves the store
// out, so an object serves for one call.
class Catalogue {
public:
    Catalogue(Node store, const Node& texts) : _store(std::move(store)), _texts(texts) {}

    // The titles come first because AddOthers builds its own from those of animals and powerups.
    // New tables are added after the loop, as it walks the same node.
    Node Complete() {
        for (auto& [table, products] : _store.items()) {
            if (table == endOfProducts) break;
            AddTitles(products);
        }
        AddLevelRewards();
        AddIcons("Animals", "AnimalIcons");
        AddIcons("Skins", "SkinIcons");
        AddOthers();
        return std::move(_store);
    }

private:
    // A missing term gives an empty title and no exception.
    std::string Name(int id) const { return _texts.value(NameTermOf(id), ""); }

    void AddTitles(Node& products) {
        for (auto& [id, product] : products.items()) {
            // The title is put in first so that it leads the product where a node keeps the order
            // of its keys. The update may bring an older title along, which is why it's set once
            // more afterwards.
            Node titled{{"Title", Name(std::stoi(id))}};
            titled.update(product);
            titled["Title"] = Name(std::stoi(id));
            product = std::move(titled);
        }
    }

    // All animals have the rewards of the first one, but each has a skin of its own among them.
    void AddLevelRewards() {
        Node& animals = _store.at("Animals");
        const auto first = std::ranges::find_if(animals, [](const Node& one) { return one.contains("LevelRewards"); });
        if (first == animals.end()) return;
        // A copy, since the loop also writes to the animal that it comes from.
        const Node rewards = first->at("LevelRewards");
        for (auto& [animal, product] : animals.items()) {
            Node& ownRewards = product["LevelRewards"] = rewards;
            for (auto& [level, reward] : ownRewards.items()) {
                // The first item decides. If it is a skin, the whole reward is replaced by one
                // piece of the animal's own skin.
                if (ItemKinds::IsSkin(std::stoi(reward.begin().key())))
                    reward = Node{{FindSkinToEarn(_store, animal), 1}};
            }
        }
    }

    // Replaces a table that is already there, so icons of removed owners don't linger. An owner
    // without a rarity throws, which ends as a report on the store.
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
        // Put in before any reference to another table is taken. Where a node keeps its keys in
        // order of insertion, a new one can move the others; Add later finds this table and leaves
        // the store's own keys alone.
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
            // Every animal starts at level 1, so the first cost is that of level 2: three costs
            // make products for the levels 2, 3 and 4.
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
            // A powerup for 25 sparks costs 25 * 12 = 300 coins or 25 / 2 = 12 gems, as the
            // division drops the odd spark.
            AddPurchase(ItemKinds::GetPowerupBuyWithCoinsId(id), powerup.at("Title"), id, sparks * coinsForASpark,
                        Items::Coins);
            AddPurchase(ItemKinds::GetPowerupBuyWithGemsId(id), powerup.at("Title"), id, sparks / sparksForAGem,
                        Items::Gems);
        }
    }
    // Asks the model's Product, so that the catalogue has no second rule for what is sold.
    static bool IsForSale(const Node& product) { return Json::ReadNew<Game::Product>(product).IsForSale(); }
    // Gives back the stored product so that AddPurchase can add to it. A second product with the
    // same id would replace the first.
    Node& Add(int id, const std::string& title, const Node& price, const Node& currency) {
        return _store["Others"][std::to_string(id)] = {{"Title", title}, {"Price", price}, {"Currency", currency}};
    }
    // A currency is an item with a name of its own, so the title comes from the same texts as the
    // product's.
    void AddPurchase(int id, const std::string& title, int item, const Node& price, int currency) {
        Node& purchase = Add(id, Format("{0} for {1}", title, Name(currency)), price, currency);
        purchase["Contents"] = Node{{std::to_string(item), 1}};
        purchase["Purchasable"] = true;
    }

    Node _store;
    const Node& _texts;
};

// The term of item 0 is enough to find the file, as the names of all products are looked up in the
// same one.
std::string ProductTexts(std::string_view language) { return TextFileOf(language, NameTermOf(0)); }

// A text file that can't be read is reported once for its language, not again for each product.
// Tables that this code fills itself are passed over, since nobody has to write their names.
void CheckNames(AuthoredData& data, const Node& store) {
    static constexpr std::string_view completed[] = {"AnimalIcons", "SkinIcons", "Others"};
    for (const std::string& language : ListLanguages()) {
        const std::string file = ProductTexts(language);
        const Node* texts = data.Read(file);
        if (!texts) data.Report(file, "the whole file", "is missing or no JSON");
        for (const auto& [table, products] : store.items()) {
            if (table == endOfProducts) break;
            if (!texts || std::ranges::count(completed, table) > 0) continue;
            for (const auto& [id, product] : products.items()) {
                for (const std::string& term : {NameTermOf(std::stoi(id)), DescriptionTermOf(std::stoi(id))}) {
                    if (!texts->contains(term))
                        data.Report(storeFile, Format("{0}.{1}", table, id),
                                    Format("there is no {0} in {1}", term, file));
                }
            }
        }
    }
}

std::vector<GeneratedFile> Complete(AuthoredData& data, const Node& store) {
    std::vector<GeneratedFile> files;
    Node english;
    for (const std::string& language : ListLanguages()) {
        const std::string file = ProductTexts(language);
        // Read can't give null here: CheckNames has asked for the same files, and a missing one
        // would have kept CompleteCatalogue from getting this far.
        const Node texts = CompleteProductTexts(store, *data.Read(file));
        if (language == "en") english = texts;
        files.push_back({file, LayOutJson(texts)});
    }
    std::ranges::move(CompleteAnimalFiles(data, store, english), std::back_inserter(files));
    files.push_back({std::string(storeFile), LayOutJson(Catalogue(store, english).Complete())});
    // The race reads the seasons, too, but no server may replace its files.
    for (const std::string& season : Current<DataFiles>().List(seasonFolder)) {
        // Swaps the folder and keeps the rest: what follows seasonFolder, such as "/one.json", is
        // put behind the race's path.
        files.push_back({std::string(Qelm::ConfigPaths::BattlePasses) + season.substr(seasonFolder.size()),
                         Current<DataFiles>().Read(season).value_or("")});
    }
    return files;
}

}  // namespace

std::vector<GeneratedFile> CompleteCatalogue(AuthoredData& data) {
    const Node* store = data.Read(storeFile);
    if (!store) return {};
    // Remembers the count because other checks may have reported before. With 3 problems before
    // and still 3 after, the files are made; a fourth stops them.
    const size_t problems = data.Problems.size();
    try {
        CheckNames(data, *store);
        CheckAnimalsAreComplete(data, *store);
        if (data.Problems.size() == problems) return Complete(data, *store);
    } catch (const std::exception& error) {  // a field that isn't there, an id that is no number
        data.Report(storeFile, "the whole file", error.what());
    }
    return {};
}

}  // namespace Vantrell::Authoring
