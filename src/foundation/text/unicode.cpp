/*
 * Leaves the conversions between UTF-8 and UTF-16 and the questions about single units to ICU,
 * while the two case changes go byte by byte, which is sound in UTF-8 because the bytes of other
 * characters all lie above the ASCII range.
 */
#include "foundation/text/unicode.h"

#include <unicode/uchar.h>
#include <unicode/unistr.h>

namespace Vantrell {

std::u16string ToUtf16(std::string_view text) {
    const icu::UnicodeString units = icu::UnicodeString::fromUTF8(text);
    return {units.getBuffer(), static_cast<size_t>(units.length())};
}

std::string ToUtf8(std::u16string_view text) {
    std::string result;
    // The false says that no zero has to follow the text; ICU reads the caller's units in place.
    icu::UnicodeString(false, text.data(), static_cast<int>(text.size())).toUTF8String(result);
    return result;
}

std::string ToUpperAscii(std::string text) {
    for (char& letter : text) {
        if (letter >= 'a' && letter <= 'z') letter = static_cast<char>(letter - 'a' + 'A');
    }
    return text;
}

std::string ToLowerAscii(std::string text) {
    for (char& letter : text) {
        if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
    }
    return text;
}

bool IsSurrogate(char16_t unit) { return U16_IS_SURROGATE(unit); }
bool IsLetter(char16_t unit) { return u_isalpha(unit); }
bool IsDigit(char16_t unit) { return u_isdigit(unit); }
bool IsWhitespace(char16_t unit) { return u_isUWhiteSpace(unit); }

}  // namespace Vantrell
