/*
 * Checks that whitespace goes, the no-break space included, except within quoted strings.
 */
#include "foundation/text/whitespace.h"

#include <gtest/gtest.h>

namespace Vantrell::Utils {

namespace {

TEST(StripWhitespaceNotInStrings, KeepsWhatIsQuoted) {
    // Whether a quote ends a string depends on the backslashes before it: \" doesn't, \\" does. An
    // unclosed string is closed at the end.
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
