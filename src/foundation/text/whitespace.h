// The whitespace around a text, and that in compact JSON.
#pragma once

#include <string>
#include <string_view>

namespace Vantrell::Utils::StringUtils {

std::string Trim(std::string_view text);  // without the whitespace of any script at its two ends

// Makes JSON and the like compact: whitespace stays only between double quotes. A backslash in there keeps the quote
// behind it from ending the string. A last string that is left open is closed.
std::string StripWhitespaceNotInStrings(std::string_view text);

}  // namespace Vantrell::Utils::StringUtils
