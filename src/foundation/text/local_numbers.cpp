/*
 * Rewrites plain numbers and moments with marks and patterns that are looked up as terms, each
 * with an English fallback. LocalPercent sets the result of LocalNumber into a pattern, so a text
 * that isn't a plain number gets there unchanged.
 */
#include "foundation/text/local_numbers.h"

#include <algorithm>

#include "foundation/services/text_lookup.h"
#include "foundation/text/terms.h"

namespace Vantrell {

namespace {

bool IsDecimalDigit(char c) { return c >= '0' && c <= '9'; }

std::string FindTermOr(std::string_view term, std::string_view english) {
    return Current<TextLookup>().Translate(term).value_or(std::string(english));
}

}  // namespace

std::string LocalNumber(std::string_view plain) {
    constexpr size_t mostDigitsWithoutMarks = 4;
    const bool hasSign = plain.starts_with('-') || plain.starts_with('+');
    // hasSign counts as 0 or 1 here and so cuts off just the sign.
    const std::string_view digits = plain.substr(hasSign);
    const size_t point = std::min(digits.find('.'), digits.size());
    const std::string_view whole = digits.substr(0, point),
                           decimals = digits.substr(std::min(point + 1, digits.size()));
    // "-", "12." and "1.2.3" are no numbers, but ".5" is one. "12,345" fails for its comma, so a
    // marked text isn't marked again.
    const bool isNumber = !digits.empty() && std::ranges::all_of(whole, IsDecimalDigit) &&
                          std::ranges::all_of(decimals, IsDecimalDigit) &&
                          (point == digits.size() || !decimals.empty());
    // Three digits behind a point are thousands that somebody has marked already. Nothing here shows so many decimals.
    if (!isNumber || decimals.size() == 3) return std::string(plain);

    std::string text(plain.substr(0, hasSign));
    const std::string mark = whole.size() > mostDigitsWithoutMarks ? FindTermOr("NUMBERS/THOUSANDS_MARK", ",") : "";
    for (size_t i = 0; i < whole.size(); ++i) {
        // The number of digits still to come decides: 1234567 gets marks before the 2 and the 5.
        // Up to four digits the mark is empty and adds nothing.
        if (i > 0 && (whole.size() - i) % 3 == 0) text += mark;
        text += whole[i];
    }
    if (!decimals.empty()) text += FindTermOr("NUMBERS/DECIMAL_MARK", ".") + std::string(decimals);
    return text;
}

std::string LocalPercent(std::string_view plain) {
    return Utils::StringUtils::FillParameter(FindTermOr("NUMBERS/PERCENT", "{[VALUE]}%"), "VALUE", LocalNumber(plain));
}

std::string LocalMoment(const DateTime& moment, MomentForm form) {
    // The form is the index, so the patterns have to keep the order of MomentForm.
    constexpr std::pair<std::string_view, std::string_view> patterns[] = {{"NUMBERS/DATE", "d/M/yyyy"},
                                                                          {"NUMBERS/TIME", "HH:mm"},
                                                                          {"NUMBERS/TIME_AND_DAY", "HH:mm dd/MM"},
                                                                          {"NUMBERS/TIME_AND_DATE", "HH:mm dd/MM/yy"}};
    const auto& [term, english] = patterns[static_cast<size_t>(form)];
    return moment.ToString(FindTermOr(term, english));
}

}  // namespace Vantrell
