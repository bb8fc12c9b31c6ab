/*
 * Checks a version of three numbers: reading it from text, comparing it, and counting it up. The
 * constructor throws on bad text, while `TryRead` logs a warning and returns nothing.
 */
#include "foundation/semantic_version_string.h"

#include <gmock/gmock.h>

#include "support/log_capture.h"

namespace Vantrell::Util {

namespace {

TEST(SemanticVersionString, ReadsThreeNumbers) {
    // Empty text counts as 0.0.0, and whatever follows a third dot is ignored. Spaces around a
    // number and a sign before it are accepted.
    const std::pair<const char*, const char*> cases[] = {
        {"", "0.0.0"}, {"1.2.3", "1.2.3"}, {"1.2.3.4-beta", "1.2.3"}, {" +1 .-2.\t2147483647", "1.-2.2147483647"}};
    for (const auto& [text, version] : cases) EXPECT_EQ(SemanticVersionString(text).ToString(), version) << text;
}

TEST(SemanticVersionString, RefusesAnythingElse) {
    // 2147483648 is one more than an int holds. Trailing characters are refused unless a dot
    // separates them.
    for (const char* text : {"1.2", "1.2.", ".", " ", "1.2.3abc", "1.+-2.3", "1.2.2147483648", "1.2 3.4"}) {
        EXPECT_THROW(SemanticVersionString{text}, std::invalid_argument) << text;
    }
    LogCapture log;
    EXPECT_EQ(SemanticVersionString::TryRead("1.2"), std::nullopt);
    EXPECT_THAT(log.Lines(), testing::ElementsAre("warning System:This is no version: 1.2"));
}

TEST(SemanticVersionString, ComparesByNumbers) {
    const SemanticVersionString version("1.10.0");
    // As texts, "1.10.0" would come before "1.9.9"; as numbers, 10 is greater than 9.
    EXPECT_GT(version, "1.9.9");
    EXPECT_LT(version, std::string("2.0.0"));
    // No version at all ranks below a version.
    EXPECT_GT(version, std::optional<SemanticVersionString>());
    EXPECT_EQ(SemanticVersionString::Min(version, "1.9.20"), "1.9.20");
}

TEST(SemanticVersionString, CountsUpInPlace) {
    SemanticVersionString version("1.2.3");
    // The steps build on one another, since the object itself changes. The numbers to the right
    // start again at 0: 1.2.4, 1.3.0, 2.0.0.
    EXPECT_EQ(version.IncrementPatch().ToString(), "1.2.4");
    EXPECT_EQ(version.IncrementMinor().ToString(), "1.3.0");
    EXPECT_EQ(version.IncrementMajor().ToString(), "2.0.0");
    EXPECT_EQ(std::string(version), "2.0.0");
    EXPECT_EQ(SemanticVersionString("1.2.3").GetHashCode(), 158400);
}

}  // namespace

}  // namespace Vantrell::Util
