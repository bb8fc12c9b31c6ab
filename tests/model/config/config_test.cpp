/*
 * Checks which copy of a configuration file wins and what a failed reload leaves behind. Shipped
 * files are set up through the model and downloaded ones written straight to their write path.
 * They take effect on the next reload, which either replaces the whole configuration or throws and
 * keeps the old one.
 */
#include "model/config/config.h"

#include <fstream>
#include <gmock/gmock.h>

#include "model/config/application_config.h"
#include "model/config/game_configuration.h"
#include "model/store/store_configuration.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

// Creates the folders first, because an ofstream doesn't create them and would fail silently.
void Download(std::string_view filename, std::string_view text) {
    const auto place = Config::GetWritePath(filename);
    std::filesystem::create_directories(place.parent_path());
    std::ofstream(place) << text;
}

TEST(Config, TakesEachFileFromWhereItIsNewest) {
    FreshModel model;
    model.Configure("Static/gameConfig", R"({"MaxAnimalLevel": 10})");
    model.Configure("Dynamic/storeConfig", R"({"Animals": {"1000": {"Title": "shipped"}}})");
    EXPECT_EQ(GameConfiguration::GetMaxLevel(), 10);
    EXPECT_EQ(StoreConfiguration::GetProduct(1000)->Title, "shipped");
    EXPECT_EQ(ApplicationConfig::Instance().GetLocalConfigHash(), "shipped");

    Download("Dynamic/storeConfig", R"({"Animals": {"1000": {"Title": "downloaded"}}})");
    Download("Dynamic/configHash", "new\n");
    Config::Reload();
    // The choice is made file by file: gameConfig has no downloaded copy and keeps its shipped
    // value, while storeConfig changes.
    EXPECT_EQ(GameConfiguration::GetMaxLevel(), 10);
    EXPECT_EQ(StoreConfiguration::GetProduct(1000)->Title, "downloaded");
    EXPECT_EQ(Config::Store().GetLocation(), ConfigFileLocation::Downloaded);
    // The hash is kept as it stands in the file, line break included.
    EXPECT_EQ(ApplicationConfig::Instance().GetLocalConfigHash(), "new\n");
}

TEST(Config, KeepsTheOldFilesWhenNewOnesAreBroken) {
    FreshModel model;
    model.Configure("Static/gameConfig", R"({"MaxAnimalLevel": 10})");
    const auto before = Config::Instance();
    EXPECT_TRUE(Config::ConfigReadComplete);

    const struct {
        std::string text, error;
    } broken[] = {{R"({"Hats": 3})", "downloaded Config/Dynamic/storeConfig.json: Hats"},
                  {R"({"Hats": {"3001": {}}, "Feet": {"3001": {}}})", "two products 3001"}};
    // The first text has the wrong type for a table. The second is well formed but uses the id
    // 3001 in two tables. Both must leave the very same instance in place, with the flag telling
    // that the last read failed.
    for (const auto& [text, error] : broken) {
        Download("Dynamic/storeConfig", text);
        EXPECT_THAT(Config::Reload, ThrowsMessage<std::runtime_error>(HasSubstr(error)));
        EXPECT_EQ(Config::Instance(), before);
        EXPECT_FALSE(Config::ConfigReadComplete);
    }
}

}  // namespace

}  // namespace Vantrell::Game
