// Places and other ordinal numbers: 1st, 2nd, 3rd, 4th.
#pragma once

#include <string>
#include <string_view>

namespace Vantrell::Utils {

namespace StringUtils {
// The term of the suffix behind a place.
std::string_view GetSuffixTerm(int placement);
}  // namespace StringUtils

namespace OrdinalIndicator {
// In English. A negative number stays without a suffix.
std::string ToOrdinal(int number);
}  // namespace OrdinalIndicator

}  // namespace Vantrell::Utils
