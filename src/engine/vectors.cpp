/*
 * Scales vectors to length 1.0 by their Magnitude, projects one onto another in raw integers, and
 * gives a hash and a text.
 */
#include "engine/vectors.h"

namespace Vantrell::NOX {

void Vector2D::Normalize() {
    const Fixed magnitude = Magnitude();
    if (magnitude == 0 || magnitude == FixedMath::One) return;
    X = FixedMath::ClampOne(X / magnitude);
    Y = FixedMath::ClampOne(Y / magnitude);
}

void Vector2D::Normalize(Fixed& magnitude) {
    magnitude = Magnitude();
    if (magnitude == 0 || magnitude == FixedMath::One) return;
    *this = *this / magnitude;
}

Vector2D Vector2D::Project(Vector2D v, Vector2D onto) {
    const int64_t square = RawDot(onto, onto);
    // Raw 4194304 with 32 fraction bits is 1/1024, the square of 1/32. The test also keeps the
    // divisor, square >> 16, at 64 or more.
    if (square < 4194304) return Zero;
    const Fixed along = Dot(v, onto);
    const auto part = [&](Fixed side) {
        return Fixed::FromRaw(Wrap::Div(Wrap::Mul(side.raw, along.raw), square >> 16));
    };
    return {part(onto.X), part(onto.Y)};
}

int Vector2D::GetHashCode() const {
    // The remainder fits an int and keeps the sum's sign: (-1, 0) gives -2031616.
    return static_cast<int>(Wrap::Add(Wrap::Mul(31, X.raw), Wrap::Mul(7, Y.raw)) % 2147483647);
}

std::string Vector2D::ToString() const { return Format("({0}F,{1}F)", FixedMath::ToFloat(X), FixedMath::ToFloat(Y)); }

}  // namespace Vantrell::NOX
