/*
 * Checks a parser from which options are taken one by one, whatever their place. What is left at
 * the end are the plain words, so `Words` comes after the options and also reports leftovers.
 */
#include "foundation/command_line.h"

#include <gmock/gmock.h>

namespace Vantrell {
namespace {

TEST(CommandLine, TakesOptionsInAnyOrderAndLeavesTheWords) {
    CommandLine words({"ann", "--tap", "Shop", "--speed", "2.5", "--tap", "Hat", "--hashes", "ben"});
    EXPECT_EQ(words.Number("--speed", 1.0, 0.0, 10.0), 2.5);
    EXPECT_EQ(words.Number("--port", 7, 0, 65535), 7);
    // A call takes the first "--tap" with its value out of the line, so the next call gets "Hat".
    EXPECT_EQ(words.Text("--tap"), "Shop");
    EXPECT_EQ(words.Text("--tap"), "Hat");
    EXPECT_TRUE(words.Flag("--hashes"));
    EXPECT_THAT(words.Words(2, "two names"), testing::ElementsAre("ann", "ben"));
    EXPECT_THROW(words.Words(1, "one name"), std::invalid_argument);
}

TEST(CommandLine, RefusesWhatIsIncompleteOutOfRangeOrUnknown) {
    for (const std::vector<std::string>& words : std::vector<std::vector<std::string>>{
             {"--port"}, {"--port", "--hashes"}, {"--port", ""}, {"--port", "65536"}, {"--port", "80x"}, {"--porr"}}) {
        CommandLine line(words);
        // The comma runs `Number` first. "--porr" is not the option it looks for, so `Words(0,
        // "")` has to refuse it.
        EXPECT_THROW((line.Number("--port", 7, 0, 65535), line.Words(0, "")), std::invalid_argument) << words.back();
    }
}

}  // namespace
}  // namespace Vantrell
