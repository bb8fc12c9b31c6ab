/*
 * Writes a small icon configuration into a test game and checks, quest by quest, which sprite name
 * is picked or that none is.
 */
#include "widgets/sprites/quest_icons.h"

#include <gtest/gtest.h>

#include "support/screens/test_game.h"

namespace Vantrell::Game {

namespace {

TEST(QuestIcons, AQuestShowsItsResourceItsProductOrItsObjective) {
    TestGame game;
    game.Configure("Settings/QuestIcons",
                   R"({"Atlases": ["Icons/Powerups", "Icons/Portraits"], "UseAnimalProfileIcons": true,
        "Types": [{"Type": "Win", "Sprite": "cup"}], "Resources": [{"Resource": "Duos", "Sprite": "two"},
        {"Resource": "Medal", "Sprite": "medal", "DisableResourceIdOverride": true}]})");
    // A listed resource beats the type: Duos gives two, though Win has the cup, while the unlisted
    // Dash falls back to the cup. An id without a picture, like 99, gives nothing, even beside a
    // type.
    const std::pair<std::string, std::optional<std::string>> cases[] = {
        {R"({"type": "Win", "resource": "Duos"})", "two"},
        {R"({"type": "Win", "resource": "Dash"})", "cup"},
        {R"({"resource": "Duos", "resourceId": 1003})", "Icons/Portraits/11003"},
        {R"({"resource": "Medal", "resourceId": 1003})", "medal"},
        {R"({"type": "Win", "resourceId": 99})", {}}};
    for (const auto& [quest, sprite] : cases)
        EXPECT_EQ(QuestIconsConfig::TryGet(ReadJson<Qelm::QuestDefinition>(quest, "test")), sprite) << quest;
}

}  // namespace

}  // namespace Vantrell::Game
