/*
 * Tests the store catalogue, which completes the products listed in the configuration with prices,
 * titles and further products derived from animals, and the sorting of drop chances. The results
 * come from loading, so a test that changes the file or the device version has to reload the
 * configuration before it asks again. Bad data is refused during loading with an error that names
 * the problem, while lookups of unknown ids give null, -1 or false.
 */
#include <gmock/gmock.h>

#include "model/store/drop_chances.h"
#include "model/store/store_configuration.h"
#include "support/small_economy.h"

namespace Vantrell::Game {

namespace {

using Catalogue = StoreConfiguration;
using testing::HasSubstr;
using testing::ThrowsMessage;

TEST(Catalogue, CompletesWhatTheFileSays) {
    SmallEconomy model;
    // The last two rows are products made from an animal, one paid in coins and one in gems; their
    // titles join the category and the animal's name.
    const struct {
        int id;
        std::string title;
        ItemCounts costs;
    } cases[] = {{3001, "", {{101, 800}}},
                 {9001, "", {{102, 20}}},
                 {9011, "", {}},
                 {30001, "AnimalsForCoins: Hare", {{101, 3000}}},
                 {31001, "AnimalsForGems: Hare", {{102, 200}}}};
    for (const auto& [id, title, costs] : cases) {
        EXPECT_EQ(Catalogue::GetProductConfigNameEnglish(id), title);
        EXPECT_EQ(Catalogue::GetProduct(id)->Costs, costs) << id;
    }
    // ItemCounts serves here simply as a list of id and price.
    for (const auto& [id, price] : ItemCounts{{6001, 500}, {3002, 400}, {2002, 1500}})
        EXPECT_EQ(Catalogue::GetProduct(id)->Price, price) << id;
    EXPECT_EQ(Catalogue::GetProduct(8001)->Title, "AnimalExperience: Hare");
    EXPECT_TRUE(Catalogue::GetProduct(8002));
    // Neighbouring ids get no product, so derived ones exist only where there is something to
    // sell.
    EXPECT_FALSE(Catalogue::GetProduct(30000) || Catalogue::GetProduct(30002));
    EXPECT_TRUE(Catalogue::IsHidden(3002));

    model.Device.Version = "1.1.0";
    // Whether 3002 is hidden depends on the device version and is settled while loading, so the
    // new version takes effect only after this.
    Config::Reload();
    EXPECT_FALSE(Catalogue::IsHidden(3002));
}

TEST(Catalogue, RefusesWhatCannotBeCompleted) {
    // The cases are one id in two sections, a rarity without a price, a version that is no
    // version, and an animal with the largest int as its id, which leaves no room for ids counted
    // up from it.
    const std::pair<std::string, std::string> cases[] = {
        {R"({"Icons": {"10001": {}}, "SkinIcons": {"10001": {}}})", "two products 10001"},
        {R"({"Skins": {"2001": {"Rarity": 7}}, "Prices": {"Skin": {"1": 5, "3": 9}}})", "none for rarity 7"},
        {R"({"Icons": {"10001": {"Version": "soon"}}})", "Version of product 10001"},
        {R"({"Animals": {"2147483647": {}}})", "id of something else"}};
    FreshModel model;
    for (const auto& [file, error] : cases) {
        model.Configure("Dynamic/storeConfig", file);
        // The function itself is passed, not its result, because the matcher makes the call and
        // catches the exception.
        EXPECT_THAT(Config::Reload, ThrowsMessage<std::runtime_error>(HasSubstr(error)));
    }
}

TEST(Catalogue, KnowsTheLevelsOfAnimals) {
    SmallEconomy model;
    EXPECT_EQ(Catalogue::GetCostToLevelUp(0, Items::Coins), 0);
    EXPECT_EQ(Catalogue::GetCostToLevelUp(1, Items::Coins), 50);
    EXPECT_EQ(Catalogue::GetCostToLevelUp(7, Items::Gems), 9);
    EXPECT_EQ(Catalogue::GetTotalAnimalExperienceRequiredForLevel(3), 30);
    // Ten points reach level 2 and nine do not; 59 is still level 3, and any surplus stays at
    // level 4, the highest.
    for (const auto& [experience, level] : ItemCounts{{0, 1}, {9, 1}, {10, 2}, {59, 3}, {9999, 4}})
        EXPECT_EQ(Catalogue::ProjectAnimalExperienceToLevel(experience), level);
    EXPECT_EQ(Catalogue::TryGetIsLevelUpReward(2001)->Level, 3);
    EXPECT_FALSE(Catalogue::TryGetIsLevelUpReward(2002));
}

TEST(Catalogue, FindsPacksAndTheProductsOfAPass) {
    SmallEconomy model;
    EXPECT_EQ(Catalogue::GetCurrencyPacks(Items::Coins, 0, INT32_MAX).front()->ProductId, 9001);
    EXPECT_EQ(Catalogue::GetCoinPackTier(9002), 2);
    // 9011 is a product but no coin pack, hence -1.
    EXPECT_EQ(Catalogue::GetCoinPackTier(9011), -1);
    EXPECT_EQ(Catalogue::TryGetBattlePassUpgradeProduct(1, true)->ProductId, 35002);
    EXPECT_EQ(Catalogue::TryGetTierProgressProduct(2), nullptr);
    // 2001 is a product but no animal, so the answer is -1 and a line in the log, not an
    // exception.
    EXPECT_EQ(Catalogue::GetAnimalRarity(2001), -1);
    EXPECT_THAT(model.Log.Lines().back(), HasSubstr("Tried to get rarity for a non-existent animal."));
}

TEST(DropChances, SortHoweverManyAreEqual) {
    auto chances = ReadJson<GachaBoxUserFacingDescription>(R"([{"Category": 4, "PickerType": 2, "Likelihood": 30},
        {"Category": 2, "PickerType": 1, "Likelihood": 50}, {"Category": 1, "Likelihood": 12.5}])",
                                                           "test");
    // Forty entries differ only in rarity. Common std::sort implementations keep short runs of
    // equals in order by chance, so it takes this many to show that the order is really kept.
    for (int rarity = 0; rarity < 40; ++rarity)
        chances.push_back({GachaCategoryUserFacingType::Accessory, GachaPoolPickerType::Random, 10, rarity});
    chances.Sort();
    EXPECT_EQ(chances.front().ToString(), "Coins 12.5%");
    // The equal entries fill places 1 to 40 in the order they were added, which puts Gems at 41
    // and Animal last at 42.
    for (int rarity = 0; rarity < 40; ++rarity) EXPECT_EQ(chances[1 + rarity].Rarity, rarity);
    EXPECT_EQ(chances[41].ToString(), "Gems 50%");
    EXPECT_EQ(chances.back().ToString(), "Animal 30%");
}

}  // namespace

}  // namespace Vantrell::Game
