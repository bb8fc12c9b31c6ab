/*
 * Checks how lists and maps are joined into one text, and how numbers are written for labels.
 */
#include "foundation/text/value_text.h"

#include <gtest/gtest.h>
#include <map>
#include <vector>

namespace Vantrell::Utils {

namespace {

TEST(ValueText, JoinsLists) {
    using namespace Extensions;
    EXPECT_EQ(ToCsv(std::vector<int>()), "");
    // The cast picks the overload for pointers; null gives the same empty text as an empty list.
    EXPECT_EQ(ToCsv(static_cast<std::vector<int>*>(nullptr)), "");
    EXPECT_EQ(ToCsv(std::vector{7}), "7");
    EXPECT_EQ(ToSpacedCsv(std::vector<std::string>{"", "b"}), ", b");
    // The function turns each item into text before the separator goes between them.
    EXPECT_EQ(ToSv(std::vector{1, 2}, "; ", [](int i) { return Vantrell::Format("<{0}>", i); }), "<1>; <2>");
    EXPECT_EQ(AsString(std::map<int, std::string>{{1, "a"}, {2, "b"}}), "{ 1: a } { 2: b } ");
}

TEST(ValueText, WritesNumbersForLabels) {
    EXPECT_EQ(Extensions::Format("5", "{0} coins"), "5 coins");
    EXPECT_EQ(Extensions::FormatToDecimalPlaces(2.5f, 2), "2.50");
    EXPECT_EQ(Extensions::FormatToDecimalPlaces(3, 0), "3");
    EXPECT_EQ(StringUtils::FloatStringWith1Decimal(2), "2.0");
    EXPECT_EQ(StringUtils::FloatStringWith1Decimal(2.25f), "2.3");
    // The digit before the point is left out for zero, though 2 keeps its own and gets a decimal.
    EXPECT_EQ(StringUtils::FloatStringWith1Decimal(0), ".0");
}

}  // namespace

}  // namespace Vantrell::Utils
