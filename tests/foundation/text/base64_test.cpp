/*
 * Checks that bytes and Base64 text turn into each other, and that text in another form is
 * refused.
 */
#include "foundation/text/base64.h"

#include <gtest/gtest.h>

namespace Vantrell {

TEST(Base64, WritesAndReadsEveryKindOfPadding) {
    // The last row needs both special characters, since 0xfb 0xff 0xfe splits into 62, 63, 63, 62,
    // and it ends in a zero byte.
    const std::pair<std::vector<uint8_t>, std::string_view> cases[] = {{{}, ""},
                                                                       {{'f'}, "Zg=="},
                                                                       {{'f', 'o'}, "Zm8="},
                                                                       {{'f', 'o', 'o'}, "Zm9v"},
                                                                       {{0xfb, 0xff, 0xfe, 0}, "+//+AA=="}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(ToBase64(bytes), text);
        EXPECT_EQ(FromBase64(text), bytes);
    }
}

TEST(Base64, RefusesOtherTexts) {
    // In turn: missing padding, too much of it, text after it, and a character of the URL
    // alphabet.
    for (const auto text : {"Zg", "Z===", "Zg==Zg==", "Zm9-"}) EXPECT_FALSE(FromBase64(text)) << text;
}

}  // namespace Vantrell
