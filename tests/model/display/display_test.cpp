/*
 * Checks the texts and figures that screens show: upgrade attributes, player names, terms for
 * states, and the geometry of a race. The upgrade tests build attributes from JSON and compare the
 * localization terms and parameters that come out. The other tests call plain functions with edge
 * values such as colours out of range, a missing quest or the largest int.
 */
#include <gmock/gmock.h>

#include "foundation/text/value_text.h"
#include "model/display/labels.h"
#include "model/display/player_names.h"
#include "model/display/quest_state.h"
#include "model/display/race_geometry.h"
#include "model/display/upgrade_attribute_texts.h"
#include "simulation/config/avatar_config.h"
#include "support/fresh_model.h"

namespace Vantrell::Game {

namespace {

using namespace Utils;
using namespace Utils::Extensions;

// Gives the attributes a known top speed of 20 and a short list of texts. A term without a text
// comes back as itself, which is why the expected values contain keys.
class UpgradeTexts : public testing::Test, public FreshModel {
protected:
    UpgradeTexts() {
        Configure("Settings/AnimalStatGlobals",
                  R"({"RawValues": {"Multiplier": 1, "DecimalPlaces": 1, "SuffixTerm": "unit"}})");
        Texts.Texts = {{"unit", "m"}, {"CUSTOMIZE/SPEEDUNITS", "m/s"}, {"TIME/SECOND_SHORT", "{[AMOUNT]}s"}};
        avatar.RunBehavior.MaxSpeed = NOX::FixedMath::Create(20);
    }
    static Qelm::UpgradeAttribute Attribute(std::string_view display, std::string_view value) {
        // The value goes into the JSON unquoted, so a case can pass a number, a quoted string or
        // null. The doubled braces are the formatter's way to write a single one.
        return ReadJson<Qelm::UpgradeAttribute>(
            Vantrell::Format(R"({{"Display": "{0}", "Value": {1}, "Strength": 5, "PrefixTerm": "<"}})", display, value),
            "test");
    }
    Qelm::AvatarConfig avatar;
};

TEST_F(UpgradeTexts, NameAFigureByItsKind) {
    const struct {
        std::string display, value, text;
    } cases[] = {{"Percentage", "0.125", "CUSTOMIZE/ATT_PERCENT <|12.00|"},
                 {"RelativePercentage", "0.8", "CUSTOMIZE/ATT_PERCENT <|-20|"},
                 {"RelativePercentage", "0.999", "CUSTOMIZE/ATT_PERCENT <|0|"},
                 {"RawValue", R"("2.5")", "CUSTOMIZE/ATT_PREFIX_SUFFIX 2.5|m|"},
                 {"RawPercentageOfTopSpeed", "0.5", "CUSTOMIZE/ATT_PREFIX_SUFFIX 10.0|m|"},
                 {"Seconds", "45", "TIME/SECOND_SHORT 1.5"},
                 {"Strength", "null", "CUSTOMIZE/STAT_VERYSTRONG "},
                 {"None", R"("fast")", "CUSTOMIZE/ATT_SPEED_UNITS <|0.00|m/s|"}};
    for (const auto& [display, value, text] : cases) {
        const auto data = UpgradeAttributeUtils::GetAttributeLocalizationData(avatar, Attribute(display, value));
        // Joins the values of the parameters in their order and leaves out their names.
        EXPECT_EQ(data.Term + " " + ToSv(data.Parameters, "|", [](const auto& parameter) { return parameter.second; }),
                  text);
    }
}

TEST_F(UpgradeTexts, TellWhatALevelAdds) {
    const struct {
        std::string display, current, upgraded;
        std::optional<std::string> text;
        bool isBetter;
    } cases[] = {{"Percentage", "0.2", "0.3", "+" + FormatNumber(0.5, "P1"), true},
                 {"Percentage", "0", "0.25", "+" + FormatNumber(0.25, "P1"), true},
                 {"Percentage", "0", "null", {}, false},
                 {"RawValue", "2", "2", {}, false},
                 {"RawValue", "2", "1", "+-1.0", false},
                 {"Seconds", "30", "105", "+2s", true},
                 {"RawPercentageOfTopSpeed", "0.502", "0.5035", "+0.1", true},
                 {"Strength", "1", "2", "", false},
                 {"None", "1", "1", "0.00", false}};
    for (const auto& [display, current, upgraded, text, isBetter] : cases) {
        const auto difference = UpgradeAttributeUtils::GetUpgradeDifference(avatar, Attribute(display, current),
                                                                            Attribute(display, upgraded));
        EXPECT_EQ(difference.Text, text) << display;
        EXPECT_EQ(difference.HasUpgrade, isBetter) << display;
    }
}

TEST(PlayerNames, WrapTheCodeAndTheNameInTags) {
    EXPECT_EQ(FormatAsUsername("Pip", 42), "Pip#42");
    // A code passed as text keeps its leading zeros.
    EXPECT_EQ(FormatAsUsername("Pip", "007", "Thin"), "Pip<material=\"Thin\">#007</material>");
    // Colour channels are limited to 0 through 1 before they become hex digits, so 2 gives FF and
    // -1 gives 00. The material applies to the code and not to the name.
    EXPECT_EQ(FormatAsUsername("Pip", 42, Color{2, 0.5f, -1, 1}, Color::Clear, "Thin"),
              "<color=#FF8000FF>Pip</color><color=#00000000><material=\"Thin\">#42</material></color>");
}

TEST(Labels, HaveATermForEveryState) {
    EXPECT_EQ(ToLocalizationTerm(Qelm::GameMode::Elites), "GAME_MODE/COMPETITIVE");
    EXPECT_EQ(ToLocalizationTerm(Qelm::GameMode::CustomGame), "GAME_MODE/CUSTOM");
    EXPECT_EQ(ToLocalizationTerm(PlayerOnlineState::Shop), "SOCIAL/STATE_UNKNOWN");
    EXPECT_FALSE(Attributes::TextStyleAttribute::IsValid(" ") || Attributes::TextStyleAttribute::IsValid("< None >"));
    // There is no quest in either case, so the last number decides: 2 is below the 3 in the braces
    // and 3 reaches it.
    EXPECT_EQ(DetermineQuestState(nullptr, {false, 3, 0}, 2), QuestState::Unrevealed);
    EXPECT_EQ(DetermineQuestState(nullptr, {false, 3, 0}, 3), QuestState::Locked);
}

TEST(RaceGeometry, ADragBecomesAnAimThatIsRoundedDown) {
    // A step is 5 degrees wide. The drag (1, 0.17) lies at about 9.6 degrees and gives 1, and
    // straight up gives 90 / 5 = 18. No drag gives 0. A hair below the positive x axis the angle
    // rounds to a full 360 as a float, so 72 can occur beside 0 to 71.
    const std::pair<Vector2, int> cases[] = {{{0, 0}, 0},   {{1, 0.17f}, 1}, {{0, 1}, 18},
                                             {{-1, 0}, 36}, {{0, -1}, 54},   {{1, -0.0000001f}, 72}};
    for (const auto& [direction, aim] : cases) EXPECT_EQ(ToAimDirection(direction), aim);
    // Compared with a tolerance, because sine and cosine in floating point don't give an exact 0.
    EXPECT_NEAR((ToAimDirection(18) - Vector2(0, 1)).Length(), 0, 1e-6);
}

TEST(RaceGeometry, PowersOfTwoStayWithinAnInt) {
    LogCapture log;
    log.Allow({"negative number"});
    // The result is the smallest power of two not below the number, and a power is its own result.
    // For the largest int that would be 2^31, which doesn't fit, so it stops at 2^30. A negative
    // number gives 0 and a line in the log.
    const std::pair<int, int> cases[] = {{-3, 0}, {0, 1}, {5, 8}, {64, 64}, {INT32_MAX, 1 << 30}};
    for (const auto& [number, power] : cases) EXPECT_EQ(MathUtil::GetMinPowerOf2(number), power);
}

}  // namespace

}  // namespace Vantrell::Game
