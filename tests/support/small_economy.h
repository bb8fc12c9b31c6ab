// A new player in a small game: three animals of four levels, a few things to wear, four powerups, three ranks, and a
// season pass that is open at the test clock's time. Its tiers need 0, 100 and 250; the last one repeats for 50, 50,
// and then for 80 each.
#pragma once

#include "foundation/text/value_text.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {

// Takes a plain FreshPlayer, so a test can have this configuration without the recording that
// SmallEconomy adds. Ids tie the three texts together, so an id that changes has to change
// wherever another entry names it.
inline void ConfigureSmallEconomy(FreshPlayer& player) {
    // Special powerups ask for level 3 where level 4 is the highest, so a test can stand on either
    // side of the requirement. Rank 1 asks for no trophies; 79 are enough for rank 2 but one short
    // of rank 3.
    player.Configure("Static/gameConfig", R"({
        "MaxAnimalLevel": 4, "MaxProgressionPerAnimalAfterReset": 100,
        "AnimalLevelRequirementForSpecialPowerups": 3, "AutoEquipFirstSpecialPowerup": true,
        "Ranks": [{"Id": 1}, {"Id": 2, "TrophiesRequired": 30}, {"Id": 3, "Name": "elite", "TrophiesRequired": 80}],
        "trophies": {"quickplay": {"300": [8, 4, -4, -10], "100": [10, 5, -3, -8], "20": [9, 2]}},
        "medals": {"2v2": {"100": [5, -5]}}, "elitesPoints": {"elites": [9, 5, 2, 0]}})");
    // Animal 1001 gives skin 2001 at level 3, and that skin names 1001 as its AnimalId, while skin
    // 2002 names no animal. BattlePassId 1 is the season configured below; items 35009 and 36009
    // belong to a pass 9, for which no season is configured here.
    player.Configure("Dynamic/storeConfig", R"({
        "Animals": {"1000": {"Title": "Fox", "PreOwned": true},
                    "1001": {"Title": "Hare", "LevelRewards": {"3": {"2001": 1}}},
                    "1002": {"ExcludeFromOffers": true}},
        "Skins": {"2001": {"AnimalId": 1001, "Rarity": 2}, "2002": {"Rarity": 3}},
        "Hats": {"3001": {"Rarity": 2, "Price": 1, "Currency": 101}, "3002": {"Version": "1.1.0"}},
        "Feet": {"6001": {"Rarity": 2}},
        "Currency": {"101": {}, "102": {}, "104": {}},
        "CurrencyPacks": {"9002": {"Contents": {"101": 700}, "Price": 50, "Currency": 102},
                          "9001": {"Contents": {"101": 250}, "Price": 20, "Currency": 102},
                          "9011": {"Contents": {"102": 5}}},
        "Icons": {"10002": {"PreOwned": true}, "10003": {}, "10004": {"Hidden": true}},
        "AnimalIcons": {"11001": {"ItemReq": 1001}},
        "LootChests": {"13001": {}},
        "Powerups": {"7001": {"Category": 0, "PreOwned": true}, "7101": {"Category": 1}, "7102": {"Category": 1},
                     "7500": {"Category": 5}},
        "Others": {"8001": {"Title": "replaced"}},
        "BattlePasses": {"35001": {"BattlePassId": 1}, "35002": {"BattlePassId": 1, "IncludedTiers": 1},
                         "35009": {"BattlePassId": 9, "IncludedTiers": 1}},
        "BattlePassTier": {"36001": {"BattlePassId": 1}, "36009": {"BattlePassId": 9}},
        "AnimalUpgradeConfig": {"CoinCostPerLevel": [50, 90], "GemCostPerLevel": [5, 9],
                                "AnimalXpRequirementsPerLevel": [10, 20, 30], "AnimalExperienceCost": 3},
        "Prices": {"MajorAccessory": {"1": 400, "2": 800}, "MinorAccessory": {"1": 200, "2": 500},
                   "Skin": {"1": 900, "2": 1500}},
        "ShopCategoryConfig": {"Categories": {"Offers": {"accessories": {"TypesToShow": ["Accessories", "both"]},
                                                         "dailyDeals": {"TypesToShow": ["dailyDeals", "both"]}}}},
        "animalCoinPrice": 3000, "animalGemPrice": 200})");
    // The test clock starts 16.5 days into this season, so a test that advances it by more than
    // 14.5 days has left the season. Counted on from the 250 of tier 3, the repeats fall at 300
    // and 350, then at 430 and 510.
    player.Configure("Dynamic/BattlePass/spring", R"({
        "id": 1, "startTime": "2024-05-01T00:00:00Z", "endTime": "2024-06-01T00:00:00Z",
        "QuestPickers": [{"day": 0}, {"day": 2}],
        "track": {"1": {"requiredProgress": 0, "freeRewards": {"101": 100}, "premiumRewards": {"1001": 1}},
                  "2": {"requiredProgress": 100, "freeRewards": {"3001": 1}, "premiumRewards": {"101": 5}},
                  "3": {"requiredProgress": 250, "premiumRewards": {"102": 2}, "repeatingTier": {
                      "progressRequirements": [{"numberOfTiers": 2, "progressionRequired": 50},
                                               {"numberOfTiers": 1, "progressionRequired": 80}]}}}})");
}

// Both hooks hold a pointer to this object, so they must not be called once it is gone.
class SmallEconomy : public FreshModel {
public:
    SmallEconomy() {
        // Comes before the hooks are set, so Counted starts empty whatever configuring may log.
        ConfigureSmallEconomy(*this);
        // Makes one entry per event: the name, then a space and key=value for each parameter, in
        // the order in which the parameters are iterated. A test that compares whole entries
        // depends on that order.
        Hooks.LogEvent = [this](std::string_view name, const AnalyticsParameters& parameters) {
            Counted.emplace_back(name);
            for (const auto& [key, value] : parameters) {
                Counted.back() += " " + key + "=" + std::visit(Utils::Extensions::OwnText(), value);
            }
        };
        // Doesn't drop repeats: two calls with one name leave two entries, which look like those
        // of events without parameters.
        Hooks.LogEventOnce = [this](std::string_view name) { Counted.emplace_back(name); };
    }

    // Both hooks append here in the order of their calls, and nothing in this class clears it.
    std::vector<std::string> Counted;  // events for analytics, such as "level_up level=3"
};

}  // namespace Vantrell::Game
