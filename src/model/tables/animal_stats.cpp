/*
 * Turns a raw figure into the text that players read, by scaling and rounding it and then adding a
 * translated unit if one is wanted and known.
 */
#include "model/tables/animal_stats.h"

#include "foundation/services/text_lookup.h"
#include "foundation/text/value_text.h"
#include "model/display/labels.h"

namespace Vantrell::Game {

using Utils::Attributes::LocalizationTermSelectorAttribute;

std::string StatProperties::Format(float value, bool includeSuffix) const {
    // With the default multiplier of 100 and no decimals, 0.25 is written as 25.
    const std::string number = Utils::Extensions::FormatToDecimalPlaces(value * Multiplier, DecimalPlaces);
    if (!includeSuffix || !LocalizationTermSelectorAttribute::IsValid(SuffixTerm)) return number;
    // A term without a translation costs only the unit: the number is still returned, after a
    // warning.
    if (const auto unit = TryGetSuffixTranslation()) return number + " " + *unit;
    Core::Log::Loggers::System.Warn("Suffix was supplied but the localization term isn't defined! {0}", SuffixTerm);
    return number;
}

std::optional<std::string> StatProperties::TryGetSuffixTranslation() const {
    if (!LocalizationTermSelectorAttribute::IsValid(SuffixTerm)) return {};
    return Current<TextLookup>().Translate(SuffixTerm);
}

}  // namespace Vantrell::Game
