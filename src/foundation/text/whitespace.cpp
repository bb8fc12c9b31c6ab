#include "foundation/text/whitespace.h"

#include "foundation/text/unicode.h"

namespace Vantrell::Utils::StringUtils {

std::string StripWhitespaceNotInStrings(std::string_view text) {
    std::u16string result;
    bool inString = false, escaped = false;
    for (char16_t unit : ToUtf16(text)) {
        if (inString || !IsWhitespace(unit)) result += unit;
        if (unit == u'"' && !escaped) inString = !inString;
        escaped = inString && unit == u'\\' && !escaped;
    }
    if (inString) result += u'"';
    return ToUtf8(result);
}

}  // namespace Vantrell::Utils::StringUtils
