#pragma once

#include <string>
#include <string_view>

namespace Vantrell::Utils::StringUtils {

// Makes JSON and the like compact: whitespace stays only between double quotes. A backslash in there keeps the quote
// behind it from ending the string. A last string that is left open is closed.
std::string StripWhitespaceNotInStrings(std::string_view text);

}  // namespace Vantrell::Utils::StringUtils
