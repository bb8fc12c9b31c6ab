/*
 * Fills placeholders and writes numbers without asking the locale. FormatWith cuts the format into
 * plain text and placeholders; Filled reads index, width and specifier of one and asks its
 * argument for the text, which for numbers comes back here through FormatNumber. Numbers with a
 * layout are first written out in exact digits and then rounded and grouped as text in LaidOut, so
 * no binary arithmetic can disturb the result. The parsing helpers take what they have read off
 * the front of a view, so their order is the grammar.
 */
#include "foundation/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "foundation/text/unicode.h"

namespace Vantrell {

namespace {

template <class Number, class... Options>
std::string Written(Number number, Options... options) {
    char text[1400];  // the longest double has 309 digits before the point and 1074 behind it
    return std::string(text, std::to_chars(std::begin(text), std::end(text), number, options...).ptr);
}

// Reads a decimal number from the front of the text and takes it off.
int TakeNumber(std::string_view& text) {
    constexpr int limit = 1000;  // far beyond any text that is shown
    int number = 0;
    // Stops at the first character that isn't a digit, so "5:F2" gives 5 and leaves ":F2". A minus
    // is read, a plus or a space is not, and an empty text is an error.
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || number < -limit || number > limit)
        throw FormatError("a number in a format can't be read");
    text.remove_prefix(end - text.data());
    return number;
}

// The number of digits that a specifier such as "F2" asks for.
int DigitCount(std::string_view specifier, int otherwise) {
    // Drops the letter, so the specifier must not be empty. "F" then gives the default, "F2" gives
    // 2, and "F2x" throws because something is left over.
    specifier.remove_prefix(1);
    if (specifier.empty()) return otherwise;
    const int count = TakeNumber(specifier);
    if (count < 0 || !specifier.empty()) throw FormatError("a number can't be written like that");
    return count;
}

// How a number is laid out in decimal digits.
struct Layout {
    int whole = 1;   // at least so many digits before the point
    int places = 0;  // at least so many behind it
    // Follows places unless it is set, so "F2" has exactly two digits behind the point; a pattern
    // sets it apart.
    int mostPlaces = places;
    bool thousands = false;
    bool percent = false;
};

// In a pattern such as "#,0.0#" a 0 is always a digit, a # only where the number needs one.
Layout ReadPattern(std::string_view pattern) {
    const size_t point = std::min(pattern.find('.'), pattern.size());
    const std::string_view whole = pattern.substr(0, point);
    const std::string_view places = pattern.substr(std::min(point + 1, pattern.size()));
    if (whole.find_first_not_of("0#,") != whole.npos || places.find_first_not_of("0#") != places.npos) {
        throw FormatError("a number can't be written like that");
    }
    // Counts from the first 0 on: "#,0.0#" needs one digit before the point and one behind it, and
    // allows two there. A # after that 0 counts as a digit too, and "#" alone needs none, so zero
    // becomes an empty text.
    const std::string_view always = whole.substr(std::min(whole.find('0'), whole.size()));
    return {.whole = static_cast<int>(always.size() - std::ranges::count(always, ',')),
            .places = static_cast<int>(places.rfind('0') + 1),
            .mostPlaces = static_cast<int>(places.size()),
            .thousands = whole.find(',') != whole.npos};
}

Layout ReadLayout(std::string_view specifier) {
    switch (specifier.front()) {
        case 'F':
            return {.places = DigitCount(specifier, 2)};
        case 'N':
            return {.places = DigitCount(specifier, 2), .thousands = true};
        case 'P':
            return {.places = DigitCount(specifier, 2), .thousands = true, .percent = true};
        default:
            // Other letters end up here as well and are refused as patterns, among them D and X
            // for real numbers.
            return ReadPattern(specifier);
    }
}

// Takes the number with all its digits, such as "-12.5".
std::string LaidOut(std::string_view number, const Layout& layout) {
    const bool negative = number.starts_with('-');
    std::string digits = "0";  // takes a carry
    digits += number.substr(negative);
    size_t point = std::min(digits.find('.'), digits.size());
    digits.erase(point, 1);
    if (layout.percent) {
        // Moves the point instead of multiplying, which keeps the digits exact: 0.125 with "P1"
        // becomes 12.5%. The two zeros make sure that there are digits to move over.
        digits += "00";
        point += 2;
    }

    // From here on digits has no point; the first point characters are the whole part, the rest
    // the places.
    const size_t end = point + layout.mostPlaces;
    const bool roundUp = end < digits.size() && digits[end] >= '5';
    digits.resize(end, '0');
    if (roundUp) {
        size_t last = end - 1;
        // The leading 0 stops this loop at the latest. 9.99 with one place is "0999", is cut to
        // "099" and carries to "100", which reads 10.0.
        for (; digits[last] == '9'; --last) digits[last] = '0';
        ++digits[last];
    }

    std::string whole = digits.substr(0, point);
    // Removes the extra 0 as well. If all are zeros nothing remains, and the next line puts back
    // as many as the layout demands.
    whole.erase(0, whole.find_first_not_of('0'));
    if (whole.size() < static_cast<size_t>(layout.whole)) whole.insert(0, layout.whole - whole.size(), '0');
    if (layout.thousands) {
        // Goes from right to left, so that an inserted comma doesn't shift the places still to
        // come: 1234567 becomes 1234,567 and then 1,234,567.
        for (size_t i = whole.size(); i > 3;) whole.insert(i -= 3, 1, ',');
    }
    std::string places = digits.substr(point);
    // Can only shorten, since there are already mostPlaces digits: "50" becomes "5" under "0.0#"
    // but stays under "F2".
    places.resize(std::max<size_t>(places.find_last_not_of('0') + 1, layout.places));

    // Asked after rounding, so that -0.001 with "F2" gives 0.00 without a minus.
    const bool isZero = digits.find_first_not_of('0') == digits.npos;
    std::string text = negative && !isZero ? "-" : "";
    text += whole;
    if (!places.empty()) text += '.';
    text += places;
    if (layout.percent) text += '%';
    return text;
}

template <std::integral Number>
std::string WholeNumber(Number number, std::string_view specifier) {
    if (specifier.empty()) return Written(number);
    // At least one digit, or "D0" would show zero as an empty text.
    if (specifier.starts_with('D')) return LaidOut(Written(number), {.whole = std::max(1, DigitCount(specifier, 1))});
    if (!specifier.starts_with('X')) return LaidOut(Written(number), ReadLayout(specifier));

    std::string digits = Written(static_cast<uint64_t>(number), 16);
    for (char& c : digits) c = c >= 'a' ? c - 'a' + 'A' : c;
    const size_t count = DigitCount(specifier, 1);
    // The min keeps the unsigned difference from wrapping when there are more digits than asked
    // for.
    return std::string(count - std::min(count, digits.size()), '0') + digits;
}

template <std::floating_point Number>
std::string RealNumber(Number number, std::string_view specifier) {
    // These come before the specifier is looked at, because LaidOut can work with digits only.
    if (std::isnan(number)) return "NaN";
    if (std::isinf(number)) return number > 0 ? "Infinity" : "-Infinity";
    // With 1074 places a double is written exactly, so LaidOut alone rounds. 0.125 with "F2" gives
    // 0.13, where to_chars with two places would round to the even 0.12.
    if (!specifier.empty()) return LaidOut(Written(number, std::chars_format::fixed, 1074), ReadLayout(specifier));

    const Number size = std::abs(number);
    // The limits are turned into the number's own type; otherwise the float nearest to 1e-5 would
    // lie just below the double and be written with an exponent.
    const bool inPlainDigits = size == 0 || (size >= Number(1e-5) && size < Number(1e15));
    return Written(number, inPlainDigits ? std::chars_format::fixed : std::chars_format::scientific);
}

// The text of the placeholder whose inside this is, such as "0,5:F2".
std::string Filled(std::string_view inside, std::span<const FormatArgument> arguments) {
    const int index = TakeNumber(inside);
    if (index < 0 || index >= std::ssize(arguments)) throw FormatError("a placeholder has no value");

    int width = 0;
    if (inside.starts_with(',')) {
        inside.remove_prefix(1);
        width = TakeNumber(inside);
    }
    if (!inside.empty() && inside.front() != ':') throw FormatError("a placeholder can't be read");
    if (!inside.empty()) inside.remove_prefix(1);

    std::string text = arguments[index].Text(inside);
    // Zero or less when the text fills the width already; it is never cut.
    const int missing = std::abs(width) - static_cast<int>(ToUtf16(text).size());
    if (missing > 0) text.insert(width > 0 ? 0 : text.size(), missing, ' ');
    return text;
}

}  // namespace

std::string FormatNumber(int64_t number, std::string_view specifier) { return WholeNumber(number, specifier); }
std::string FormatNumber(uint64_t number, std::string_view specifier) { return WholeNumber(number, specifier); }
std::string FormatNumber(double number, std::string_view specifier) { return RealNumber(number, specifier); }
// Not passed on as a double, whose shortest text would show 0.1f as 0.10000000149011612.
std::string FormatNumber(float number, std::string_view specifier) { return RealNumber(number, specifier); }

std::string FormatWith(std::string_view format, std::span<const FormatArgument> arguments) {
    std::string result;
    while (!format.empty()) {
        const char c = format.front();
        if (c != '{' && c != '}') {
            const size_t length = std::min(format.find_first_of("{}"), format.size());
            result += format.substr(0, length);
            format.remove_prefix(length);
        } else if (format.size() > 1 && format[1] == c) {
            result += c;
            format.remove_prefix(2);
        } else {
            // The nearest brace must be a closing one. Filled text goes straight to the result and
            // isn't searched, so braces in a value do no harm.
            const size_t close = format.find_first_of("{}", 1);
            if (c == '}' || close == format.npos || format[close] == '{') throw FormatError("a brace stands alone");
            result += Filled(format.substr(1, close - 1), arguments);
            format.remove_prefix(close + 1);
        }
    }
    return result;
}

}  // namespace Vantrell
