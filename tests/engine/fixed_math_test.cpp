/*
 * Pins fixed-point arithmetic, roots, angles and vectors to exact raw results, where 65536 raw is
 * 1.0, so that a change of a single bit shows. The larger tests are tables: each expression is
 * worked out while its table is built, and ExpectRaw then compares the raw numbers and names the
 * row that differs. The expected numbers are the rule here, not the mathematical truth, so a more
 * accurate routine fails as well.
 */
#include "engine/fixed_math.h"

#include <gmock/gmock.h>
#include <limits>

#include "engine/vectors.h"
#include "support/log_capture.h"

namespace Vantrell::NOX {

namespace {

using namespace FixedMath;
using namespace FixedMathTrig;
using testing::ElementsAre;

// It has no positive counterpart in 64 bits, so Abs and a division by -1 have to give it back
// unchanged.
constexpr Fixed Smallest = Fixed::FromRaw(INT64_MIN);

struct Case {
    const char* what;
    Fixed result;
    int64_t raw;
};

void ExpectRaw(std::initializer_list<Case> cases) {
    for (const Case& c : cases) EXPECT_EQ(c.result.raw, c.raw) << c.what;
}

TEST(Fixed, TellsWholeNumbersFromFractionsWhateverTheLiteral) {
    const Fixed half = 32768_raw;
    // A plain number counts as whole and a _raw one as a fraction: Mul(half, 32768) is 32768 *
    // 32768, but with 32768_raw, which is 0.5, it is that divided by 65536, or 16384. A vector
    // scales whole numbers in 32 bits, so 32768 * 65536 = 2^31 wraps to -2147483648.
    ExpectRaw({
        {"a whole factor", half * 3, 98304},
        {"a fraction as factor", half * half, 16384},
        {"Mul with a whole factor", Mul(half, 32768), 32768LL * 32768},
        {"Mul with a fraction", Mul(half, 32768_raw), 16384},
        {"a whole divisor", half / 2, 16384},
        {"a fraction as divisor", half / half, 65536},
        {"a vector of whole numbers", Vector2D(3, 0).X, 196608},
        {"a vector of fractions", Vector2D(3_raw, 0).X, 3},
        {"a vector of floats", Vector2D(0.5f, 0.0f).X, 32768},
        {"a vector of doubles", Vector2D(-0.9, 0.0).X, -58982},
        {"a vector beyond the whole numbers", Vector2D(32768, 0).X, -2147483648LL},
        {"a vector times a whole number", (Vector2D(1, 1) * 2).Y, 131072},
        {"a vector times a fraction", (Vector2D(1, 1) * 2_raw).Y, 2},
        {"zero", 0, 0},
    });
    // A number held in a variable must not turn into a Fixed unasked, as nothing would tell
    // whether it is whole or raw. The literal 0 still passes, as in the last row.
    static_assert(!std::convertible_to<int, Fixed> && !std::convertible_to<int64_t, Fixed> &&
                  !std::convertible_to<double, Fixed>);
}

TEST(FixedMath, GivesTheSharedBits) {
    // Products round down, and Round sends an exact half down: 1.5 becomes 1 and -0.5 becomes -1.
    // A root is the whole root of the raw number times 256, so 2.0 gives 362 * 256 = 92672, a
    // little under the true value. InverseLerp with equal ends gives a raw 1, not 1.0.
    ExpectRaw({
        {"division by zero", Div(One, 0), 0},
        {"a ratio over zero", Create(5, 0), 0},
        {"smallest / -1", Smallest / -1, INT64_MIN},
        {"smallest % -1", Smallest % Fixed::FromRaw(-1), 0},
        {"% 0 leaves the number", 7_raw % 0, 7},
        {"- smallest", Abs(Smallest), INT64_MIN},
        {"wrapping sum", Fixed::FromRaw(INT64_MAX) + 1_raw, INT64_MIN},
        {"product of a negative rounds down", -1_raw * 1_raw, -1},
        {"half rounds down", Round(32768_raw), 0},
        {"one and a half", Round(98304_raw), 65536},
        {"minus half rounds down", Round(-32768_raw), -65536},
        {"floor of a negative", Floor(-1_raw), -65536},
        {"ceil", Ceil(1_raw), 65536},
        {"equal ends", InverseLerp(5_raw, 5_raw, 9_raw), 1},
        {"frames", InverseLerp_Frame(10, 20, 15), 32768},
        {"lerp beyond its end", Lerp(0, One, 70000_raw), 65536},
        {"lerp", Lerp(10_raw, 20_raw, Half), 15},
        {"sqrt 1", Sqrt(1_raw), 256},
        {"sqrt 1.0", Sqrt(One), 65536},
        {"sqrt 2.0", Sqrt(131072_raw), 92672},
        {"sqrt of the largest number", Sqrt(Fixed::FromRaw(INT64_MAX)), 3037000499LL * 256},
        {"sqrt just below a large square", Sqrt(Fixed::FromRaw(3037000499LL * 3037000499LL - 1)), 3037000498LL * 256},
        {"sqrt 0", Sqrt(0), 0},
        {"sqrt -1", Sqrt(-1_raw), 0},
        {"sqrt -2", Sqrt(-2_raw), 0},
        {"sqrt -4", Sqrt(-4_raw), -256},
        {"folded", Normalized(-1_raw, PiOverTwo), 102942},
        {"folded into nothing", Normalized(7_raw, 0), 7},
        {"moved past", MoveTowards(One, 0, One * 2), 0},
    });
    EXPECT_EQ(RoundToInt(-32768_raw), -1);
    EXPECT_EQ(ToInt(-1_raw), -1);
    EXPECT_EQ(CeilToInt(1_raw), 1);
}

TEST(FixedMath, CutsDecimalNumbersOffAndKeepsThemInRange) {
    constexpr double infinity = std::numeric_limits<double>::infinity();
    // Fractions are cut off towards zero, unlike in products: -0.9 * 65536 is -58982.4 and gives
    // -58982.
    ExpectRaw({
        {"0.9", Create(0.9), 58982},
        {"-0.9", Create(-0.9f), -58982},
        {"not a number", Create(std::numeric_limits<double>::quiet_NaN()), 0},
        {"too large", Create(1e300), INT64_MAX},
        {"too small", Create(-1e300), INT64_MIN},
        {"infinity", Create(infinity), INT64_MIN},
    });
}

TEST(FixedMathTrig, GivesTheSharedBits) {
    // These are approximations: the sine of 90 degrees is 65526, not 65536. Atan2 takes y before
    // x.
    ExpectRaw({
        {"sin 0", Sin(0), 0},
        {"sin 30", Sin(34314_raw), 32768},
        {"sin 45", Sin(51471_raw), 46341},
        {"sin 90", Sin(PiOverTwo), 65526},
        {"sin 180", Sin(Pi), -1},
        {"sin 270", Sin(308830_raw), -65527},
        {"sin in the fifth quadrant", Sin(411772_raw), 0},
        {"sin at the end of the circle", Sin(411773_raw), 1},
        {"sin just below 0", Sin(-1_raw), 1},
        {"cos 0", Cos(0), 65526},
        {"atan2 to the right and up", Atan2(One, One), 51743},
        {"atan2 to the right and down", Atan2(-One, One), -51744},
        {"atan2 to the left and up", Atan2(One, -One), 154143},
        {"atan2 to the left and down", Atan2(-One, -One), -154144},
        {"atan2 to the left", Atan2(0, -One), 205887},
        {"atan2, steep", Atan2(One * 3, One), 81757},
        {"atan2 straight down", Atan2(-One, 0), -102943},
    });
}

TEST(FixedMath, LogsAndGivesZeroWhenFoldingNeverEnds) {
    LogCapture log;
    // A negative number is folded by adding the range, and adding 0 never lifts it, so the loop
    // has to give up by itself.
    EXPECT_EQ(Normalized(-1_raw, 0), Fixed(0));
    EXPECT_THAT(log.Lines(), ElementsAre("error Engine:Normalized while break"));
}

TEST(Vector2D, GivesTheSharedBits) {
    EXPECT_EQ(Vector2D::Normalize({3, 4}), Vector2D(39321_raw, 52428_raw));
    EXPECT_EQ(Vector2D::Normalize(Vector2D::Right), Vector2D::Right);
    EXPECT_EQ(Vector2D::Normalize(Vector2D::Zero), Vector2D::Zero);
    // Unlike FixedMath::Lerp, this one does not clamp its factor: 1 + (3 - 1) * -1 is -1.
    EXPECT_EQ(Vector2D::Lerp({1, 1}, {3, 5}, -One), Vector2D(-1, -3));
    EXPECT_EQ(Vector2D::Project({5, 5}, {2047_raw, 0}), Vector2D::Zero);
    EXPECT_EQ(Vector2D::Project({3, 5}, {2, 0}), Vector2D(3, 0));
    EXPECT_EQ(Vector2D::Cross(1_raw, {1_raw, 1_raw}), Vector2D(-1_raw, 0));
    EXPECT_EQ(Vector2D(1, 1).GetHashCode(), 2490368);
    EXPECT_EQ(Vector2D(-1, 0).GetHashCode(), -2031616);
    EXPECT_EQ(Vector2D(0.5, -2.0).ToString(), "(0.5F,-2F)");
}

}  // namespace

}  // namespace Vantrell::NOX
