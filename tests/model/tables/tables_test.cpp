/*
 * Checks the lookup tables behind scenes, floating texts, powerup categories and stats, first with
 * no data files, when they must still give usable answers, and then with the shipped ones. The
 * last two tests need no files: they build a stat format and an upgrade table on the spot and
 * compare the figures.
 */
#include <gmock/gmock.h>

#include "model/tables/animal_stats.h"
#include "model/tables/badge_templates.h"
#include "model/tables/powerup_categorization.h"
#include "model/tables/scene_animation.h"
#include "model/tables/stat_table.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

using Qelm::PowerupCategory;
using testing::HasSubstr;

TEST(Tables, AnswerNeutrallyWithoutTheirFiles) {
    FreshModel model;
    EXPECT_EQ(SceneAnimationConfig::GetIdleAnimationTimer(), (SceneAnimationConfig::Timer{15, 40}));
    EXPECT_FALSE(SceneAnimationConfig::TryGetAnimatorMap(1000));
    EXPECT_EQ(FloatingTextPrefabConfig::TryGetPrefab(5), "");
    EXPECT_EQ(PowerupCategorization::GetPowerupCategoryInfo(PowerupCategory::Trap).CategoryIcon, "");
    EXPECT_THAT(model.Log.Lines().back(), HasSubstr("Couldn't find a powerup categorization object to use."));
}

TEST(Tables, ShipWithAllThatTheScreensAskFor) {
    FreshModel model;
    const Use<DataFiles> shipped(DataFiles::Default());
    // Walks every declared category, so one added to the enum without an entry in the shipped data
    // fails here under its own name.
    for (const auto& [category, name] : DeclaredNames(PowerupCategory())) {
        EXPECT_TRUE(PowerupCategorization::GetPowerupCategoryInfo(category).ShowCategory()) << name;
    }
    EXPECT_EQ(PowerupCategorization::GetPowerupCategoryInfo(PowerupCategory::BlueShell).LocalizationTerm(),
              "POWERUPS/CATEGORY_BLUESHELL");
    EXPECT_FALSE(PowerupCategorization::GetAbilityInfo().ShowCategory());
    EXPECT_EQ(FloatingTextPrefabConfig::TryGetPrefab(0), "");
    EXPECT_THAT(FloatingTextPrefabConfig::TryGetPrefab(-5), HasSubstr("Loss"));
    EXPECT_THAT(NotificationPrefabs::Instance().Get(NotificationColor::Green, NotificationType::New),
                HasSubstr("GreenNew"));
    EXPECT_TRUE(SceneAnimationConfig::TryGetAnimatorMap(1000));
}

TEST(Tables, AFigureHasItsUnitWhereThereIsOne) {
    FreshModel model;
    model.Texts.Texts = {{"unit", "m"}};
    const std::pair<std::string, std::string> cases[] = {{"<none>", "12.3"}, {"unit", "12.3 m"}, {"lost", "12.3"}};
    for (const auto& [term, text] : cases) EXPECT_EQ((StatProperties{100, 1, "", term}).Format(0.1234f, true), text);
    EXPECT_THAT(model.Log.Lines(), testing::ElementsAre(HasSubstr("isn't defined! lost")));
}

TEST(Tables, EachLevelAddsAShareOfTheBase) {
    using NOX::FixedMath::Create;
    const auto table = ReadJson<UpgradeTable>(R"({"Values": [25, 50, 12.5]})", "test");
    // The percentages are of the base, not of the running total: 100 + 25 = 125, + 50 = 175, +
    // 12.5 = 187.5, cut to 187 for integers. Levels past the last value repeat it, up to ten
    // entries. Fixed point keeps the half.
    EXPECT_THAT(table.Apply_Accumulative(100), testing::ElementsAre(125, 175, 187, 187, 187, 187, 187, 187, 187, 187));
    EXPECT_EQ(table.Apply_Accumulative_Fixed(Create(100))[2], Create(187.5));
    EXPECT_EQ(table.Apply_Accumulative(NOX::Vector2D(8, -8))[1], NOX::Vector2D(14, -14));
}

}  // namespace

}  // namespace Vantrell::Game
