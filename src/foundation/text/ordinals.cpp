/*
 * Picks the ending of an ordinal number by its last digit, except that 11, 12 and 13 of each
 * hundred take th: once as a term to translate, once as finished English text.
 */
#include "foundation/text/ordinals.h"

#include "foundation/format.h"

namespace Vantrell::Utils {

std::string_view StringUtils::GetSuffixTerm(int placement) {
    const int lastTwo = placement % 100;
    // 111 leaves 11 and so th, 121 leaves 21 and so st.
    switch (lastTwo >= 11 && lastTwo <= 20 ? 0 : lastTwo % 10) {
        case 1:
            return "POST_GAME/PLACEMENT_ST_SUFFIX";
        case 2:
            return "POST_GAME/PLACEMENT_ND_SUFFIX";
        case 3:
            return "POST_GAME/PLACEMENT_RD_SUFFIX";
        default:
            return "POST_GAME/PLACEMENT_TH_SUFFIX";
    }
}

std::string OrdinalIndicator::ToOrdinal(int number) {
    if (number < 0) return ToText(number);
    // The tens digit: 112 / 10 is 11, which ends in 1.
    const bool isTeen = number / 10 % 10 == 1;
    switch (isTeen ? 0 : number % 10) {
        case 1:
            return Format("{0}st", number);
        case 2:
            return Format("{0}nd", number);
        case 3:
            return Format("{0}rd", number);
        default:
            return Format("{0}th", number);
    }
}

}  // namespace Vantrell::Utils
