/*
 * Both functions go through UTF-16, because IsWhitespace judges single units, and back to UTF-8 at
 * the end.
 */
#include "foundation/text/whitespace.h"

#include "foundation/text/unicode.h"

namespace Vantrell::Utils::StringUtils {

std::string Trim(std::string_view text) {
    const std::u16string units = ToUtf16(text);
    std::u16string_view rest = units;
    while (!rest.empty() && IsWhitespace(rest.front())) rest.remove_prefix(1);
    while (!rest.empty() && IsWhitespace(rest.back())) rest.remove_suffix(1);
    return ToUtf8(rest);
}

std::string StripWhitespaceNotInStrings(std::string_view text) {
    std::u16string result;
    bool inString = false, escaped = false;
    for (char16_t unit : ToUtf16(text)) {
        if (inString || !IsWhitespace(unit)) result += unit;
        if (unit == u'"' && !escaped) inString = !inString;
        // Holds for one unit only, and an escaped backslash escapes nothing: in "a\\" the second
        // one clears it, so the last quote ends the string.
        escaped = inString && unit == u'\\' && !escaped;
    }
    if (inString) result += u'"';
    return ToUtf8(result);
}

}  // namespace Vantrell::Utils::StringUtils
