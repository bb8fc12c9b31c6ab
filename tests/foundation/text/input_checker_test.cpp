/*
 * Checks the cleaning of typed text and the turning of labels that show right-to-left writing.
 * InputChecker reads a field, writes the cleaned text back and adjusts the field's label; the
 * static checks work on plain strings. The label and field here keep their state in memory, so a
 * test can look at both afterwards.
 */
#include "foundation/text/input_checker.h"

#include <gtest/gtest.h>

namespace Vantrell::Utils {

namespace {

struct AlignedLabel : TextLabel {
    int alignment = 257;
    int GetAlignment() const override { return alignment; }
    void SetAlignment(int code) override { alignment = code; }
};

struct Field : TextInputField {
    std::string text;
    AlignedLabel label;
    std::string GetText() const override { return text; }
    void SetText(std::string_view newText) override { text = newText; }
    TextLabel* GetLabel() override { return &label; }
};

TEST(RightToLeft, KnowsItsCharacters) {
    // Besides letters, the right-to-left mark counts, and so do both ends of the range from
    // U+10800 to U+10B7F.
    for (const char* text : {"a שלום", "مرحبا", "\u200f", "\U00010800", "\U00010B7F"}) {
        EXPECT_TRUE(StringUtils::IsAnyCharacterRightToLeft(text)) << text;
    }
    // U+05BF and U+10B80 lie just outside the ranges. The last two are no valid UTF-8, an encoded
    // surrogate and a lead byte without its follower, and must neither match nor be read past
    // their end.
    for (const char* text : {"", "Grüße 😀 漢字", "\u05bf", "\U00010B80", "\xed\xa0\x82", "\xd7"}) {
        EXPECT_FALSE(StringUtils::IsAnyCharacterRightToLeft(text)) << text;
    }
}

TEST(RightToLeft, TurnsLeftAlignedLabelsOnly) {
    const struct {
        // The first six codes rise by 3 and the others stay. As 260 stays too, adjusting a label
        // twice does no more than once.
        int before, after;
    } cases[] = {{257, 260},   {513, 516}, {1025, 1028}, {2049, 2052}, {4097, 4100},
                 {8193, 8196}, {514, 514}, {260, 260},   {1, 1},       {769, 769}};
    for (const auto& [before, after] : cases) {
        AlignedLabel label;
        label.alignment = before;
        StringUtils::RightAdjustTextIfContainsArabic("שלום", &label);
        EXPECT_EQ(label.alignment, after);
    }
    AlignedLabel label;
    StringUtils::RightAdjustTextIfContainsArabic("hello", &label);
    StringUtils::RightAdjustTextIfContainsArabic("שלום", nullptr);
    EXPECT_EQ(label.alignment, 257);
}

TEST(InputChecker, CleansChat) {
    // A tag runs from the first < to the next >, so "<<b>" goes as a whole and leaves "ac>". A
    // line feed ends the search, which keeps "1 < 2", but a carriage return doesn't.
    const struct {
        const char* text;
        const char* cleaned;
    } cases[] = {
        {"", ""}, {"a<b>c", "ac"}, {"a<<b>c>", "ac>"}, {"1 < 2\n<i>3 > 2</i> 😀", "1 < 2\n3 > 2 😀"}, {"<\r>x", "x"}};
    for (const auto& [text, cleaned] : cases) {
        EXPECT_EQ(InputChecker::CheckInputString(text, false, true, true, false, true, nullptr), cleaned);
    }
}

TEST(InputChecker, KeepsLettersAndDigitsInAField) {
    Field field;
    InputChecker checker{&field, true, true};
    // The Arabic digit ٣ stays as a decimal digit, ½ doesn't. The last character is a letter, but
    // outside the basic plane, and goes like the emoji.
    field.text = "Élan_ 😀 #7 ٣½ 漢 \U00010400";
    // The text comes from the field, not from the argument, which is empty here.
    checker.OnValueChanged("");
    EXPECT_EQ(field.text, "Élan#7٣漢");
    EXPECT_EQ(field.label.alignment, 257);

    // With the default flags spaces and punctuation stay, even the leading space, and only the
    // emoji goes.
    checker = {&field};
    field.text = "😀 שלום!";
    checker.OnEndEdit();
    EXPECT_EQ(field.text, " שלום!");
    EXPECT_EQ(field.label.alignment, 260);
}

TEST(InputChecker, JudgesTheAlignmentByLettersOfTheBasicPlane) {
    AlignedLabel label;
    // IsAnyCharacterRightToLeft accepts both characters, yet neither turns the label here.
    InputChecker::CheckInputString("\U00010800 \u200f", false, true, true, false, true, &label);
    EXPECT_EQ(label.alignment, 257);
}

TEST(InputChecker, KeepsPlainLettersInNames) {
    // The é goes although it is a letter; only the search keeps the # as well.
    EXPECT_EQ(InputChecker::SanitizeUsername("Zoé #12_"), "Zo12");
    EXPECT_EQ(InputChecker::SanitizePlayerSearch("Zoé #12_"), "Zo#12");
}

}  // namespace

}  // namespace Vantrell::Utils
