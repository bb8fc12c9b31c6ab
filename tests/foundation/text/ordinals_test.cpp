/*
 * Checks the English endings of ordinal numbers, and the terms under which their translated
 * suffixes are found.
 */
#include "foundation/text/ordinals.h"

#include <gtest/gtest.h>

#include "foundation/format.h"

namespace Vantrell::Utils {

namespace {

TEST(Ordinals, FollowTheLastTwoDigits) {
    // 11, 12, 13 and 111 take TH despite their last digit, while 21 and 122 follow it. A negative
    // number gets no ending, but its term is still the one with TH.
    const struct {
        int number;
        const char* ordinal;
        const char* suffix;
    } cases[] = {{0, "0th", "TH"},   {1, "1st", "ST"},     {2, "2nd", "ND"},     {3, "3rd", "RD"},
                 {4, "4th", "TH"},   {11, "11th", "TH"},   {12, "12th", "TH"},   {13, "13th", "TH"},
                 {20, "20th", "TH"}, {21, "21st", "ST"},   {101, "101st", "ST"}, {111, "111th", "TH"},
                 {-3, "-3", "TH"},   {112, "112th", "TH"}, {122, "122nd", "ND"}};
    for (const auto& [number, ordinal, suffix] : cases) {
        EXPECT_EQ(OrdinalIndicator::ToOrdinal(number), ordinal);
        EXPECT_EQ(StringUtils::GetSuffixTerm(number), Format("POST_GAME/PLACEMENT_{0}_SUFFIX", suffix)) << number;
    }
}

}  // namespace

}  // namespace Vantrell::Utils
