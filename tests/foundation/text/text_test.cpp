/*
 * Checks three helpers for text: ordinal endings, the joining and formatting of values, and the
 * removal of whitespace outside quoted strings. The calls depend only on their arguments, so the
 * tests need no setup and may run in any order.
 */
#include <gmock/gmock.h>
#include <map>

#include "foundation/text/ordinals.h"
#include "foundation/text/value_text.h"
#include "foundation/text/whitespace.h"

namespace Vantrell::Utils {

namespace {

TEST(Ordinals, FollowTheLastTwoDigits) {
    const struct {
        int number;
        const char* ordinal;
        const char* suffix;
    } cases[] = {{0, "0th", "TH"},   {1, "1st", "ST"},     {2, "2nd", "ND"},     {3, "3rd", "RD"},
                 {4, "4th", "TH"},   {11, "11th", "TH"},   {12, "12th", "TH"},   {13, "13th", "TH"},
                 {20, "20th", "TH"}, {21, "21st", "ST"},   {101, "101st", "ST"}, {111, "111th", "TH"},
                 {-3, "-3", "TH"},   {112, "112th", "TH"}, {122, "122nd", "ND"}};
    // The suffix goes into the name of a term, so 21 looks for POST_GAME/PLACEMENT_ST_SUFFIX.
    for (const auto& [number, ordinal, suffix] : cases) {
        EXPECT_EQ(OrdinalIndicator::ToOrdinal(number), ordinal);
        EXPECT_EQ(StringUtils::GetSuffixTerm(number), Format("POST_GAME/PLACEMENT_{0}_SUFFIX", suffix)) << number;
    }
}

TEST(ValueText, JoinsLists) {
    using namespace Extensions;
    EXPECT_EQ(ToCsv(std::vector<int>()), "");
    // A null list reads like an empty one.
    EXPECT_EQ(ToCsv(static_cast<std::vector<int>*>(nullptr)), "");
    EXPECT_EQ(ToCsv(std::vector{7}), "7");
    // An empty item still counts and keeps its separator.
    EXPECT_EQ(ToSpacedCsv(std::vector<std::string>{"", "b"}), ", b");
    EXPECT_EQ(ToSv(std::vector{1, 2}, "; ", [](int i) { return Vantrell::Format("<{0}>", i); }), "<1>; <2>");
    // Each pair brings its own trailing space, so the text ends in one.
    EXPECT_EQ(AsString(std::map<int, std::string>{{1, "a"}, {2, "b"}}), "{ 1: a } { 2: b } ");
}

TEST(ValueText, WritesNumbersForLabels) {
    EXPECT_EQ(Extensions::Format("5", "{0} coins"), "5 coins");
    EXPECT_EQ(Extensions::FormatToDecimalPlaces(2.5f, 2), "2.50");
    EXPECT_EQ(Extensions::FormatToDecimalPlaces(3, 0), "3");
    EXPECT_EQ(StringUtils::FloatStringWith1Decimal(2), "2.0");
    // 2.25 is exact as a float, so this is a true half, and it rounds up to 2.3 rather than to the
    // even 2.2. Zero loses the digit before its point.
    EXPECT_EQ(StringUtils::FloatStringWith1Decimal(2.25f), "2.3");
    EXPECT_EQ(StringUtils::FloatStringWith1Decimal(0), ".0");
}

TEST(StripWhitespaceNotInStrings, KeepsWhatIsQuoted) {
    // An escaped quote keeps a string open, while an escaped backslash leaves the quote after it
    // free to close. Outside a string a backslash escapes nothing, so in the third row the quote
    // opens a string. One left open to the end gets a closing quote, even after a lone backslash.
    const struct {
        const char* text;
        const char* stripped;
    } cases[] = {
        {"{ \"a b\" :\r\n\t[1, \u00a02] }", R"({"a b":[1,2]})"},
        {R"("a \" b" , "c \\" , "d \\\" e")", R"("a \" b","c \\","d \\\" e")"},
        {R"(\ " a b)", R"(\" a b")"},
        {R"(" é\")", R"(" é\"")"},
    };
    for (const auto& [text, stripped] : cases) EXPECT_EQ(StringUtils::StripWhitespaceNotInStrings(text), stripped);
}

}  // namespace

}  // namespace Vantrell::Utils
