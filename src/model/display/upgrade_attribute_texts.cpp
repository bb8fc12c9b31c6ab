/*
 * Turns an attribute of a powerup into a term with its parameters, and the step between two of its
 * levels into a short text. Both ways read the number from the attribute's own text and then
 * choose the unit by its display type: a share, a plain figure, frames or a grade. Plain figures
 * take their format from the animal stats, so that they look the same in both. Top speed comes
 * from the avatar that is passed in, so the same attribute can read differently for another
 * avatar.
 */
#include "model/display/upgrade_attribute_texts.h"

#include <cmath>

#include "foundation/text/local_numbers.h"
#include "foundation/text/numbers.h"
#include "foundation/text/terms.h"
#include "foundation/text/unicode.h"
#include "foundation/text/value_text.h"
#include "model/tables/animal_stats.h"
#include "simulation/config/avatar_config.h"
#include "simulation/config/qelm_config.h"

namespace Vantrell::Utils {

using Extensions::FormatToDecimalPlaces;
using Qelm::UpgradeAttribute;
using Display = UpgradeAttribute::DisplayType;

namespace {

constexpr float framesPerSecond = Qelm::QelmConfig::FramesPerSecond;

const Game::StatProperties& RawValues() { return Game::GlobalAnimalStatConfig::Instance().RawValues; }

float TopSpeedOf(const Qelm::AvatarConfig& avatar) { return NOX::FixedMath::ToFloat(avatar.RunBehavior.MaxSpeed); }

// A text that isn't a number counts as 0 and isn't reported.
float ReadNumber(std::string_view text) { return ParseNumber<float>(text).value_or(0); }

// Halves go to the even number. Adding 0 takes the sign from a zero.
float WholePercent(float share) { return std::nearbyint(share * 100) + 0.0f; }

}  // namespace

UpgradeAttributeUtils::LocalizationData UpgradeAttributeUtils::GetAttributeLocalizationData(
    const Qelm::AvatarConfig& avatar, const UpgradeAttribute& attribute) {
    const float value = ReadNumber(attribute.Value.ToString());
    // The share is rounded to whole percents before it is formatted, so 0.256 becomes 26 whatever
    // number of decimal places is asked for.
    const auto percent = [&](float share, int decimalPlaces) {
        const std::string number = FormatToDecimalPlaces(WholePercent(share), decimalPlaces);
        return LocalizationData{
            "CUSTOMIZE/ATT_PERCENT",
            {{"PREFIX", attribute.PrefixTerm}, {"VALUE", number}, {"SUFFIX", attribute.SuffixTerm}}};
    };
    // Decimal places and suffix come from the animal stats; the attribute's own prefix and suffix
    // aren't used here.
    const auto raw = [](float amount) {
        const std::string number = FormatToDecimalPlaces(amount, RawValues().DecimalPlaces);
        return LocalizationData{
            "CUSTOMIZE/ATT_PREFIX_SUFFIX",
            {{"VALUE", number}, {"SUFFIX", RawValues().TryGetSuffixTranslation().value_or("")}, {"PREFIX", ""}}};
    };
    // The grade's name in capitals completes the term, so renaming a grade also changes which term
    // is looked up.
    const auto grade = [](auto of) { return LocalizationData{"CUSTOMIZE/STAT_" + ToUpperAscii(ToText(of)), {}}; };

    switch (attribute.Display) {
        case Display::Percentage:
            return percent(value, 2);
        case Display::RelativePercentage:
            // The value is a factor here: 1.25 means a quarter more and is shown as 25.
            return percent(value - 1, 0);
        case Display::RawValue:
            return raw(value);
        case Display::RawPercentageOfTopSpeed:
            // The value is a share of the avatar's top speed: 0.5 at a top speed of 12 gives 6.
            return raw(value * TopSpeedOf(avatar));
        case Display::Seconds:
            // The value counts frames, so three times the frame rate is shown as 3 seconds.
            return {"TIME/SECOND_SHORT", {{"AMOUNT", FormatToDecimalPlaces(value / framesPerSecond, 1)}}};
        case Display::Strength:
            return grade(attribute.Strength);
        case Display::Length:
            return grade(attribute.Length);
        default:
            return {"CUSTOMIZE/ATT_SPEED_UNITS",
                    {{"PREFIX", attribute.PrefixTerm},
                     {"SPEED", FormatToDecimalPlaces(value, 2)},
                     {"UNITS", Extensions::TryApplyTranslation("CUSTOMIZE/SPEEDUNITS")},
                     {"SUFFIX", attribute.SuffixTerm}}};
    }
}

// The display type of the current level decides how both are read, so the two have to be levels of
// the same attribute.
UpgradeAttributeUtils::Difference UpgradeAttributeUtils::GetUpgradeDifference(const Qelm::AvatarConfig& avatar,
                                                                              const UpgradeAttribute& currentLevel,
                                                                              const UpgradeAttribute& upgradeLevel) {
    const float current = ReadNumber(currentLevel.Value.ToString()),
                upgraded = ReadNumber(upgradeLevel.Value.ToString());
    const float gain = upgraded - current;
    // A difference of exactly 0 gives no text at all, which tells the reader that the figure stays
    // as it is.
    const auto plus = [](float difference, const std::string& text) {
        return difference == 0 ? Difference() : Difference{"+" + LocalNumber(text), difference > 0};
    };

    switch (currentLevel.Display) {
        case Display::Percentage: {
            // The gain is relative to the current level: from 0.2 to 0.25 is 25 percent, not 5.
            // From 0 to 0.3 the gain itself is taken, which gives 30 and avoids dividing by zero.
            const float share = current == 0 ? gain : gain / current;  // there is no share of nothing
            return plus(share, LocalPercent(FormatNumber(share * 100, "F1")));
        }
        case Display::RawValue:
            return plus(gain, RawValues().Format(gain, false));
        case Display::Seconds:
            return plus(gain, StringUtils::GetTranslatedTerm(
                                  "TIME/SECOND_SHORT", "AMOUNT",
                                  ToText(std::abs(TimeSpan::FromSeconds(gain / framesPerSecond).Seconds()))));
        case Display::RawPercentageOfTopSpeed: {
            // Between the figures as they are shown, so that the player's own sum comes out right.
            const auto shown = [&](float share) {
                // Formats the figure and reads it back. If the format shows no decimals, 2.4 and
                // 3.6 become 2 and 4, and the difference is 2 instead of 1.2. The format has to
                // stay one that ReadNumber understands, or the figure counts as 0.
                return ReadNumber(RawValues().Format(share * TopSpeedOf(avatar), false));
            };
            const float difference = shown(upgraded) - shown(current);
            return plus(difference, RawValues().Format(difference, false));
        }
        case Display::Strength:
        case Display::Length:
            // Grades are words and have no difference to work out. The empty text is not the same
            // as the absent one that stands for an unchanged figure.
            return {"", false};
        default:
            // This doesn't go through plus: a gain of 0 still gives a text, and no plus sign is
            // put before it.
            return {LocalNumber(FormatToDecimalPlaces(gain, 2)), gain > 0};
    }
}

}  // namespace Vantrell::Utils
