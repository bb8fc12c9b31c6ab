// Texts are UTF-8. Some rules judge them by their UTF-16 units, where a character above U+FFFF is two surrogates and so
// neither a letter nor a digit; they work on the UTF-16 form. What is not valid in one form becomes U+FFFD in the
// other.
#pragma once

#include <string>
#include <string_view>

namespace Vantrell {

std::u16string ToUtf16(std::string_view text);
std::string ToUtf8(std::u16string_view text);

// Other letters stay as they are.
std::string ToUpperAscii(std::string text);
std::string ToLowerAscii(std::string text);

bool IsSurrogate(char16_t unit);
bool IsLetter(char16_t unit);
bool IsDigit(char16_t unit);  // decimal digits of any script
bool IsWhitespace(char16_t unit);

}  // namespace Vantrell
