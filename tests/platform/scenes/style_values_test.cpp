/*
 * Checks that names such as "$nook" in JSON give way to values from a style file, both in bare
 * JSON and in a scene.
 */
#include "platform/scenes/style_values.h"

#include <gtest/gtest.h>

#include "platform/canvas/shape.h"
#include "support/screens/test_stage.h"

namespace Vantrell {

namespace {

// hedge needs other names filled in first, while hen and egg name each other and so never reach a
// value.
constexpr auto guide = R"({"moss": "#102030", "nook": 12, "hedge": {"width": "$nook", "color": "$moss/50"},
                           "hen": "$egg", "egg": "$hen"})";

TEST(StyleValues, StandInForTheirNames) {
    TestStage stage;
    stage.Files["style/test.json"] = guide;
    // Null means that the JSON stays as it is. "$moss/50" adds an alpha of 50%: half of 255 is
    // about 128, hex 80.
    const std::pair<const char*, const char*> cases[] = {
        {R"(["$moss", "$nook"])", R"(["#102030", 12])"},
        {R"("$hedge")", R"({"width":12,"color":"#10203080"})"},
        {R"(["$4.99", "$", "$nook/50", "$moss/x", "a \"$nook"])", nullptr},
        {R"("$hen")", nullptr},
    };
    for (const auto& [json, filled] : cases) EXPECT_EQ(FillInStyle(json), filled ? filled : json);
}

TEST(StyleValues, FillInWhatASceneNames) {
    TestStage stage;
    stage.Files["style/test.json"] = guide;
    stage.Files["scenes/test.json"] =
        R"({"objects": [{"id": "box", "look": {"component": "Shape", "_border": "$hedge"}}]})";
    stage.Open("Test");
    EXPECT_EQ(FindComponent<Shape>()->GetBorder().Width, 12);
}

}  // namespace

}  // namespace Vantrell
