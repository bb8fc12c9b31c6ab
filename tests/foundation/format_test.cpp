/*
 * Fixes the texts that numbers and placeholders turn into. The first tests cover single numbers
 * with standard and custom specifiers, exact halves, and the shortest form without a specifier.
 * The last two cover whole formats: how arguments are placed and padded, and which formats are
 * refused with `FormatError`.
 */
#include "foundation/format.h"

#include <cmath>
#include <gtest/gtest.h>
#include <optional>

namespace Vantrell {

namespace {

TEST(FormatNumber, FollowsTheSpecifier) {
    // P multiplies by 100 before rounding, so 12.3456 becomes 1,235%. Rounding can add a digit
    // (99.96 to 100.0) or leave nothing but zeros, and then the minus sign goes too (-0.004 to
    // 0.00). `#` leaves a place empty where `0` writes a zero.
    const struct {
        double number;
        const char* specifier;
        const char* text;
    } cases[] = {
        {1234567.891, "F2", "1234567.89"},
        {1234567.891, "N", "1,234,567.89"},
        {-999.5, "N0", "-1,000"},
        {0.1234, "P1", "12.3%"},
        {12.3456, "P0", "1,235%"},
        {3, "F0", "3"},
        {0.5, "0.00", "0.50"},
        {0.5, "#.#", ".5"},
        {0, "#.#", ""},
        {7, "000", "007"},
        {0.126, "#,0.0#", "0.13"},
        {1234.5, "#,0.0#", "1,234.5"},
        {99.96, "0.0", "100.0"},
        {-0.004, "F2", "0.00"},
        {1e22, "F0", "10000000000000000000000"},
        {5e-324, "F3", "0.000"},
    };
    for (const auto& [number, specifier, text] : cases) {
        EXPECT_EQ(FormatNumber(number, specifier), text) << number << " as " << specifier;
    }
    EXPECT_EQ(ToText(-5, "D3"), "-005");
    // The smallest value has no positive counterpart in 64 bits, so plain negation would overflow.
    EXPECT_EQ(ToText(INT64_MIN, "N0"), "-9,223,372,036,854,775,808");
    EXPECT_EQ(ToText(uint8_t{10}, "X2"), "0A");
    // Negative numbers show the bits of their own type, here 32 of them.
    EXPECT_EQ(ToText(-1, "X"), "FFFFFFFF");
}

TEST(FormatNumber, RoundsExactHalvesAwayFromZero) {
    EXPECT_EQ(FormatNumber(2.5, "F0"), "3");
    EXPECT_EQ(FormatNumber(-2.5, "F0"), "-3");
    // 2.25 is exact in binary and so a true half.
    EXPECT_EQ(FormatNumber(2.25f, "#.#"), "2.3");
    EXPECT_EQ(FormatNumber(1.005, "F2"), "1.00") << "the double is a little below 1.005";
    EXPECT_EQ(FormatNumber(0.15f, "F1"), "0.2") << "the float is a little above 0.15";
}

TEST(FormatNumber, WritesTheShortestTextWithoutSpecifier) {
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToText(100000.0), "100000");
    EXPECT_EQ(ToText(0.0001), "0.0001");
    EXPECT_EQ(ToText(1e300), "1e+300");
    EXPECT_EQ(ToText(NAN, "F2"), "NaN");
    EXPECT_EQ(ToText(-INFINITY), "-Infinity");
}

TEST(Format, FillsPlaceholders) {
    EXPECT_EQ(Format("{1} of {0}, {1}", 3, "two"), "two of 3, two");
    // A positive width pads on the left, a negative one on the right. A width smaller than the
    // text, 2 for "1.3", cuts nothing off.
    EXPECT_EQ(Format("[{0,6:F1}|{0,-6:F1}|{0,2:F1}]", 1.25), "[   1.3|1.3   |1.3]");
    // The width counts neither bytes nor code points: "é" counts as one and gets two spaces, the
    // emoji counts as two and gets one.
    EXPECT_EQ(Format("[{0,3}|{1,3}]", "é", "😀"), "[  é| 😀]");
    // Doubled braces stand for one. In the second half "{{" opens plain text, so `{0}` is filled
    // with 2 and "}}" closes it.
    EXPECT_EQ(Format("{{{0}}} {{0:F{0}}}", 2), "{2} {0:F2}");
    EXPECT_EQ(Format("<{0}{1}>", static_cast<const char*>(nullptr), std::optional<int>()), "<>");
}

TEST(Format, RefusesWhatItCannotFill) {
    for (const char* format : {"{", "}", "a } b", "{0", "{1}", "{-1}", "{}", "{x}", "{0:F{0}", "{0;2}", "{0,}",
                               "{0,9999999}", "{0:F-1}", "{0:F2x}", "{0:Q}", "{0:0.0.0}"}) {
        EXPECT_THROW(Format(format, 1), FormatError) << format;
    }
    // D takes whole numbers only.
    EXPECT_THROW(Format("{0:D2}", 1.5), FormatError);
}

}  // namespace

}  // namespace Vantrell
