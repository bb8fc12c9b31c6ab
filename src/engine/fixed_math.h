// Operations on Fixed numbers. Their results are shared bit for bit with the game server, odd ones included.
#pragma once

#include <concepts>

#include "engine/fixed.h"

namespace Vantrell::NOX::FixedMath {

constexpr int ShiftAmount = 16;
constexpr Fixed One = 65536_raw;
constexpr Fixed Half = 32768_raw;
constexpr Fixed Pi = 205887_raw;
// 205887 is odd, so its half is cut down; twice this value is one raw unit short of Pi.
constexpr Fixed PiOverTwo = 102943_raw;
constexpr Fixed TwoPi = 411774_raw;
// This is 2^47 - 1 raw, the largest value whose whole part still fits a 32-bit int in ToInt.
constexpr Fixed MaxFixedNumber = 140737488355327_raw;
constexpr Fixed TenDegrees = 11377_raw;
constexpr Fixed Epsilon = 64_raw;
constexpr Fixed OneTenth = 6553_raw;
constexpr Fixed OneHundreth = 655_raw;
constexpr Fixed OneThousand = 65_raw;  // one thousandth
constexpr Fixed CloseToZero = 6_raw;

// A decimal number is cut off toward zero; what doesn't fit becomes the nearest end of the range.
constexpr Fixed Create(double number) {
    const double scaled = number * 65536.0;
    // 2^63 is exact as a double while INT64_MAX is not, hence the >= below. Casting a double
    // outside the int64_t range is undefined, so the tests must come before the cast.
    constexpr double limit = 9223372036854775808.0;
    // Only NaN differs from itself; it becomes 0.
    if (scaled != scaled) return 0;
    // Only plus infinity passes this test, also when the scaling itself overflowed. It gives the
    // lowest number, not the highest, so the check must stay ahead of the next one.
    if (scaled > 1.7976931348623157e308) return Fixed::FromRaw(INT64_MIN);
    if (scaled >= limit) return Fixed::FromRaw(INT64_MAX);
    if (scaled < -limit) return Fixed::FromRaw(INT64_MIN);
    return Fixed::FromRaw(static_cast<int64_t>(scaled));
}
constexpr Fixed Create(float number) { return Create(static_cast<double>(number)); }
// Unlike the decimal overload this doesn't saturate: whole numbers beyond 47 bits and a sign lose
// their upper bits in the shift.
constexpr Fixed Create(std::integral auto whole) { return Fixed::FromRaw(static_cast<int64_t>(whole) << 16); }
constexpr Fixed Create(int64_t numerator, int64_t denominator) {
    // The shift comes before the division to keep the fraction: Create(1, 4) divides 65536 by 4
    // and gives 16384 raw, or 0.25.
    return Fixed::FromRaw(Wrap::Div(numerator << 16, denominator));
}

constexpr Fixed Add(Fixed a, Fixed b) { return a + b; }
constexpr Fixed Sub(Fixed a, Fixed b) { return a - b; }
constexpr Fixed Mul(Fixed a, Fixed b) { return a * b; }
constexpr Fixed Mul(Fixed a, int n) { return a * n; }
constexpr Fixed Div(Fixed a, Fixed b) { return a / b; }
constexpr Fixed Remainder(Fixed a, Fixed b) { return a % b; }
constexpr Fixed Mod(Fixed a, Fixed b) { return a % b; }
constexpr Fixed Sqr(Fixed a) { return a * a; }
Fixed Sqrt(Fixed a);  // its low 8 bits are always zero

constexpr Fixed Abs(Fixed a) { return a < 0 ? -a : a; }
constexpr bool AbsMoreThan(Fixed a, Fixed b) { return Abs(a) > b; }
constexpr bool AbsLessThan(Fixed a, Fixed b) { return Abs(a) < b; }
constexpr bool MoreThanEpsilon(Fixed a) { return a > Epsilon || a < -Epsilon; }
constexpr Fixed Min(Fixed a, Fixed b) { return b < a ? b : a; }
constexpr Fixed Max(Fixed a, Fixed b) { return a < b ? b : a; }
constexpr Fixed Min(Fixed a, Fixed b, Fixed c, Fixed d) { return Min(Min(a, b), Min(c, d)); }
constexpr Fixed Max(Fixed a, Fixed b, Fixed c, Fixed d) { return Max(Max(a, b), Max(c, d)); }
constexpr Fixed Clamp(Fixed a, Fixed min, Fixed max) { return a < min ? min : a > max ? max : a; }
constexpr Fixed Clamp01(Fixed a) { return Clamp(a, 0, One); }
constexpr Fixed ClampOne(Fixed a) { return Clamp(a, -One, One); }

// Clearing the low bits of a two's complement number rounds toward minus infinity: -1.5 is -98304
// raw and becomes -131072, or -2.0.
constexpr Fixed Floor(Fixed a) { return Fixed::FromRaw(a.raw & ~int64_t{0xffff}); }
constexpr Fixed Truncate(Fixed a) { return Floor(a); }
// With 32767 added, 1.5 reaches 131071 raw and falls back to 1.0, while -1.5 gives -2.0.
constexpr Fixed Round(Fixed a) { return Floor(a + 32767_raw); }  // an exact half goes down
constexpr Fixed Ceil(Fixed a) { return Floor(a + 65535_raw); }
constexpr int ToInt(Fixed a) { return static_cast<int>(a.raw >> 16); }
constexpr int RoundToInt(Fixed a) { return ToInt(a + 32767_raw); }
constexpr int CeilToInt(Fixed a) { return ToInt(a + 65535_raw); }
constexpr double ToDouble(Fixed a) { return static_cast<double>(a.raw) / 65536.0; }
constexpr float ToFloat(Fixed a) { return static_cast<float>(ToDouble(a)); }
constexpr float ToPreciseFloat(Fixed a) { return ToFloat(a); }

constexpr int Sign(Fixed a) { return (a > 0) - (a < 0); }
constexpr int Sign_NoZero(Fixed a) { return a < 0 ? -1 : 1; }
constexpr Fixed Sign_FixedValue(Fixed a) { return One * Sign(a); }

constexpr Fixed Lerp(Fixed from, Fixed to, Fixed t) {
    if (t >= One) return to;
    if (t <= 0) return from;
    // Both products are summed at full precision and shifted once, so the fraction is cut a single
    // time. The ends were returned above and come out exact.
    return Fixed::FromRaw(Wrap::Add(Wrap::Mul(to.raw, t.raw), Wrap::Mul((One - t).raw, from.raw)) >> 16);
}
constexpr Fixed Lerp2(Fixed from, Fixed to, Fixed t) { return from + Clamp01(t) * (to - from); }
// Equal ends give the smallest number above zero, not 1.0.
constexpr Fixed InverseLerp(Fixed from, Fixed to, Fixed t) {
    return from == to ? 1_raw : Clamp01((t - from) / (to - from));
}
constexpr Fixed InverseLerp_Frame(int64_t fromFrame, int64_t toFrame, int64_t currentFrame) {
    // The frame numbers serve as raw values, since their ratio is the same at any scale. From 10
    // to 20 at 15, 5 raw over 10 raw gives 0.5.
    return InverseLerp(Fixed::FromRaw(fromFrame), Fixed::FromRaw(toFrame), Fixed::FromRaw(currentFrame));
}
constexpr Fixed MoveTowards(Fixed from, Fixed to, Fixed maxAmount) {
    if (from < to) return Min(from + maxAmount, to);
    if (from > to) return Max(from - maxAmount, to);
    return from;
}

// Folds a into 0 .. range, as an angle into a full circle.
Fixed Normalized(Fixed a, Fixed range);

}  // namespace Vantrell::NOX::FixedMath

// Angles are radians unless a name says degrees. Series, no tables; Cos(0) is 65526 raw, not 1.0.
namespace Vantrell::NOX::FixedMathTrig {

constexpr Fixed FullCircle = 23592960_raw;  // degrees
constexpr Fixed HalfCircle = 11796480_raw;  // degrees
constexpr Fixed PiDivFour = 51471_raw;

// The factor is cut down, so errors grow with the angle: 180 degrees give 205740 raw, 147 less
// than Pi.
constexpr Fixed Deg2Rad(Fixed degrees) { return degrees * 1143_raw; }
constexpr Fixed Rad2Deg(Fixed radians) { return radians * 3754943_raw; }
Fixed Sin(Fixed theta);
Fixed Cos(Fixed theta);
Fixed Tan(Fixed theta);
Fixed SinToCos(Fixed sin);
Fixed Atan(Fixed slope);
Fixed Atan2(Fixed y, Fixed x);

}  // namespace Vantrell::NOX::FixedMathTrig
