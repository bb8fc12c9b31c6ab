/*
 * Pins the number sequence of NOXRandom for given seeds, its refusal of limits above 32749 and the
 * shuffles built on it. An instance carries its state from draw to draw, while the static calls
 * take the seed as an argument.
 */
#include "engine/random.h"

#include <array>
#include <gmock/gmock.h>
#include <vector>

#include "support/log_capture.h"

namespace Vantrell::NOX {

namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

// A braced list is evaluated from left to right, so the four draws keep their order.
std::vector<int> FourDraws(int64_t seed, int max) {
    NOXRandom random(seed);
    return {random.NextInt(max), random.NextInt(max), random.NextInt(max), random.NextInt(max)};
}

TEST(NOXRandom, DrawsTheSharedNumbers) {
    EXPECT_THAT(FourDraws(0, NOXRandom::MaxNumber), ElementsAre(3, 32662, 2613, 19860));
    // These are the draws above modulo 100, such as 32662 % 100 = 62.
    EXPECT_THAT(FourDraws(0, 100), ElementsAre(3, 62, 13, 60));
    EXPECT_EQ(FourDraws(-77, 1000), FourDraws(77, 1000));
    EXPECT_EQ(NOXRandom::NextInt(100, 3), 62);
    EXPECT_EQ(NOXRandom::NextLong(100, -1), -16);

    // The first step wraps, and the sign stays.
    EXPECT_THAT(FourDraws(INT64_MIN, 100), ElementsAre(-46, -91, -88, -41));
}

TEST(NOXRandom, KeepsItsPlaceWhenTheLimitIsNoLimit) {
    LogCapture log;
    NOXRandom random(0);
    EXPECT_EQ(random.NextInt(0), 0);
    EXPECT_EQ(random.NextInt(32750), 0);
    EXPECT_EQ(NOXRandom::NextInt(32750, 1), 0);
    EXPECT_EQ(NOXRandom::NextLong(32750, 1), 0);
    // Still the first draw of seed 0, so the refused limits above did not advance the state.
    EXPECT_EQ(random.NextInt(100), 3);
    EXPECT_THAT(log.Lines(),
                ElementsAre("error Engine:[NOXRandom NextLong] Cannot have max random number larger than 32749",
                            "error Engine:[NOXRandom NextInt] Cannot have max random number larger than 32749",
                            "error Engine:[NOXRandom NextLong] Cannot have max random number larger than 32749"));
}

TEST(NOXRandom, ShufflesFromTheEnd) {
    std::array numbers{0, 1, 2, 3};
    NOXRandom(0).ShuffleIntArray(numbers);  // draws 3 of 4, 32662 % 3 = 1, 2613 % 2 = 1
    // Only the second draw moves anything: it swaps indexes 2 and 1.
    EXPECT_THAT(numbers, ElementsAre(0, 2, 1, 3));

    std::vector<std::string> names{"a", "b", "c", "d", "e"};
    // A negative draw must not become a negative index, and no name may be lost or doubled.
    NOXRandom(INT64_MIN).ShuffleList(names);  // negative draws
    EXPECT_THAT(names, UnorderedElementsAre("a", "b", "c", "d", "e"));
}

}  // namespace

}  // namespace Vantrell::NOX
