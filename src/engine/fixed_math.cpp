#include "engine/fixed_math.h"

#include <cmath>

#include "foundation/log.h"

namespace Vantrell::NOX {

using Core::Log::Loggers;

Fixed FixedMath::Sqrt(Fixed a) {
    if (a == 0) return 0;
    if (a < 0) return Fixed::FromRaw(Wrap::Mul((a.raw >> 1) + 1, 256));  // means nothing, but is shared as well
    // The floating-point root is only a first guess. Whole numbers decide, so that every machine gives the same.
    const auto square = static_cast<uint64_t>(a.raw);
    auto root = static_cast<uint64_t>(std::sqrt(static_cast<double>(a.raw)));
    while (root * root > square) --root;
    while ((root + 1) * (root + 1) <= square) ++root;
    return Fixed::FromRaw(static_cast<int64_t>(root << 8));
}

Fixed FixedMath::Normalized(Fixed a, Fixed range) {
    for (int additions = 0; a < 0; ++additions) {
        if (additions == 1000) {
            Loggers::Engine.Error("Normalized while break");
            return 0;
        }
        a += range;
    }
    return a < range ? a : a % range;
}

namespace FixedMathTrig {

using namespace FixedMath;

Fixed Sin(Fixed theta) {
    const Fixed angle = Normalized(theta, TwoPi);
    const int quadrant = ToInt(angle / PiOverTwo);
    const Fixed rest = Normalized(angle, PiOverTwo);
    const Fixed u = quadrant == 1 || quadrant == 3 ? PiOverTwo - rest : rest;

    // The third power keeps 32 fraction bits; the divisors are 3!, 5! and 7! in the same unit.
    const int64_t square = (u * u).raw;
    const int64_t third = Wrap::Mul(Wrap::Mul(u.raw, u.raw), u.raw) >> 16;
    const int64_t fifth = Wrap::Mul(third, square) >> 16;
    const int64_t seventh = Wrap::Mul(fifth, square) >> 16;
    const Fixed sine = Fixed::FromRaw(u.raw + third / -393216 + fifth / 7864320 + seventh / -330301440);
    return quadrant == 2 || quadrant == 3 ? -sine : sine;
}

Fixed Cos(Fixed theta) { return Sin(theta + PiOverTwo); }
Fixed Tan(Fixed theta) { return Sin(theta) / Cos(theta); }
Fixed SinToCos(Fixed sin) { return Sqrt(One - sin * sin); }
Fixed Atan(Fixed slope) { return Atan2(slope, One); }

// z / (1 + 0.28 z^2), turned into the quadrant of (x, y).
Fixed Atan2(Fixed y, Fixed x) {
    constexpr Fixed factor = 18350_raw;
    if (x == 0) return PiOverTwo * Sign(y);

    const Fixed z = y / x;
    const Fixed square = z * z;
    const Fixed divisor = square * factor + One;
    if (divisor == Fixed::FromRaw(INT64_MAX)) return y >= 0 ? PiOverTwo : -PiOverTwo;
    if (Abs(z) >= One) {
        const Fixed quotient = z / (square + factor);
        return (y >= 0 ? PiOverTwo : PiOverTwo - Pi) - quotient;
    }
    const Fixed angle = z / divisor;
    return x > 0 ? angle : y >= 0 ? angle + Pi : angle - Pi;
}

}  // namespace FixedMathTrig

}  // namespace Vantrell::NOX
