// Fixed-point vectors and the 2x2 matrix. Which products are summed before they are shifted decides the last bit, so
// every operation says it in its code; none may be rewritten in terms of another.
#pragma once

#include <string>

#include "engine/fixed_math.h"

namespace Vantrell::NOX {

struct Vector2D {
    Fixed X;
    Fixed Y;

    // Only declared here, because the type is still incomplete; the constexpr values follow below
    // the struct.
    static const Vector2D Zero, One, Down, Left, Right, Up;

    constexpr Vector2D() = default;
    constexpr Vector2D(Fixed x, Fixed y) : X(x), Y(y) {}
    // Whole numbers from -32768 to 32767; others wrap.
    constexpr Vector2D(int x, int y) : X(WholeNumber(x)), Y(WholeNumber(y)) {}
    constexpr Vector2D(float x, float y) : X(FixedMath::Create(x)), Y(FixedMath::Create(y)) {}
    constexpr Vector2D(double x, double y) : X(FixedMath::Create(x)), Y(FixedMath::Create(y)) {}

    constexpr bool operator==(const Vector2D&) const = default;
    constexpr Vector2D operator-() const { return {-X, -Y}; }
    friend constexpr Vector2D operator+(Vector2D a, Vector2D b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr Vector2D operator-(Vector2D a, Vector2D b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr Vector2D operator*(Vector2D v, int n) { return {v.X * n, v.Y * n}; }
    friend constexpr Vector2D operator*(Vector2D v, Fixed s) { return {v.X * s, v.Y * s}; }
    friend constexpr Vector2D operator/(Vector2D v, int n) { return {v.X / n, v.Y / n}; }
    friend constexpr Vector2D operator/(Vector2D v, Fixed s) { return {v.X / s, v.Y / s}; }
    constexpr Vector2D& operator+=(Vector2D other) { return *this = *this + other; }
    constexpr Vector2D& operator-=(Vector2D other) { return *this = *this - other; }

    static constexpr Vector2D Add(Vector2D a, Vector2D b) { return a + b; }
    static constexpr Vector2D Sub(Vector2D a, Vector2D b) { return a - b; }
    static constexpr Vector2D Mul(Vector2D v, Fixed s) { return v * s; }
    static constexpr Vector2D Div(Vector2D v, int n) { return v / n; }
    static constexpr Vector2D Div(Vector2D v, Fixed s) { return v / s; }

    // The sum of the raw products, with 32 fraction bits.
    static constexpr int64_t RawDot(Vector2D a, Vector2D b) {
        // Each raw product has 32 fraction bits, so the sum wraps once its value reaches
        // 2147483648, the square of a length of about 46341.
        return Wrap::Add(Wrap::Mul(a.X.raw, b.X.raw), Wrap::Mul(a.Y.raw, b.Y.raw));
    }
    // Shifts once, after the sum, which keeps fractions that two shifts would drop: raw (128, 128)
    // with raw (256, 256) sums to 65536 and gives raw 1, where two shifts would give 0.
    static constexpr Fixed Dot(Vector2D a, Vector2D b) { return Fixed::FromRaw(RawDot(a, b) >> 16); }
    // Positive when b lies counterclockwise from a: Right with Up gives 1.0, Up with Right -1.0.
    static constexpr Fixed Cross(Vector2D a, Vector2D b) {
        return Fixed::FromRaw(Wrap::Sub(Wrap::Mul(a.X.raw, b.Y.raw), Wrap::Mul(a.Y.raw, b.X.raw)) >> 16);
    }
    // The velocity that a turn of speed s gives to the point v.
    static constexpr Vector2D Cross(Fixed s, Vector2D v) {
        // Negates before the shift, which rounds down: a raw product of 1 gives -1 here, but would
        // give 0 if it were negated afterwards.
        return {Fixed::FromRaw(Wrap::Negate(Wrap::Mul(s.raw, v.Y.raw)) >> 16), s * v.X};
    }
    // The cross product with each product shifted by itself.
    static constexpr Fixed Perpindicular(Vector2D a, Vector2D b) { return a.X * b.Y - a.Y * b.X; }
    constexpr Fixed Dot(Vector2D b) const { return Dot(*this, b); }
    constexpr Fixed Cross(Vector2D b) const { return Cross(*this, b); }

    static constexpr Fixed SqrMagnitude(Vector2D v) { return Dot(v, v); }
    static constexpr Fixed SqrMagnitude(Fixed x, Fixed y) { return SqrMagnitude(Vector2D(x, y)); }
    // Tests the sum before its shift, so a tiny vector still reaches Sqrt: raw (100, 0) has the
    // sum 10000, which shifts to 0.
    static Fixed Magnitude(Vector2D v) { return RawDot(v, v) == 0 ? Fixed(0) : FixedMath::Sqrt(SqrMagnitude(v)); }
    static Fixed Magnitude(Fixed x, Fixed y) { return Magnitude(Vector2D(x, y)); }
    constexpr Fixed SqrMagnitude() const { return SqrMagnitude(*this); }
    Fixed Magnitude() const { return Magnitude(*this); }
    static constexpr Fixed SqrDistance(Vector2D a, Vector2D b) { return SqrMagnitude(a - b); }
    // Unlike Magnitude, this calls Sqrt even when both points are the same.
    static Fixed Distance(Vector2D a, Vector2D b) { return FixedMath::Sqrt(SqrDistance(a, b)); }

    // Gives the vector length 1.0 with each coordinate within -1.0 .. 1.0. Length 0 and exactly 1.0 stay as they are.
    void Normalize();
    // The same without the limits; writes the length that the vector had.
    void Normalize(Fixed& magnitude);
    // Works on its own copy, so the caller's vector keeps its length.
    static Vector2D Normalize(Vector2D v) {
        v.Normalize();
        return v;
    }

    // The same column that Matrix2D(angle) has first, so it equals Right turned by the angle in
    // radians.
    static Vector2D CreateRotation(Fixed angle) { return {FixedMathTrig::Cos(angle), FixedMathTrig::Sin(angle)}; }
    // ClampOne lets t run from -1.0 to 1.0, so a negative t goes to the far side of a: from 0 to
    // 10, a t of -0.5 gives -5.
    static constexpr Vector2D Lerp(Vector2D a, Vector2D b, Fixed t) { return a + (b - a) * FixedMath::ClampOne(t); }
    // Zero when onto is shorter than about 1/32.
    static Vector2D Project(Vector2D v, Vector2D onto);
    // The dot product is the cosine of the angle between them only if a and b both have length
    // 1.0. A smaller angle has the larger cosine, hence the direction of the compare.
    static constexpr bool WithinAngleCosine(Vector2D a, Vector2D b, Fixed cosine) { return cosine <= Dot(a, b); }
    // The angle must lie from 0 to pi in radians; beyond pi the cosine rises again and the test
    // would narrow.
    static bool WithinAngle(Vector2D a, Vector2D b, Fixed angle) {
        return WithinAngleCosine(a, b, FixedMathTrig::Cos(angle));
    }

    int GetHashCode() const;
    std::string ToString() const;

private:
    static constexpr Fixed WholeNumber(int n) {
        // Shifts as unsigned and keeps the low 32 bits, so 40000 becomes -25536.0.
        return Fixed::FromRaw(static_cast<int32_t>(static_cast<uint32_t>(n) << 16));
    }
};

// Y grows upwards in these constants, which is what makes positive turns counterclockwise.
inline constexpr Vector2D Vector2D::Zero{0, 0};
inline constexpr Vector2D Vector2D::One{1, 1};
inline constexpr Vector2D Vector2D::Down{0, -1};
inline constexpr Vector2D Vector2D::Left{-1, 0};
inline constexpr Vector2D Vector2D::Right{1, 0};
inline constexpr Vector2D Vector2D::Up{0, 1};

struct Vector3D {
    Fixed X;
    Fixed Y;
    Fixed Z;

    constexpr Vector3D() = default;
    constexpr Vector3D(Fixed x, Fixed y, Fixed z) : X(x), Y(y), Z(z) {}
    constexpr Vector3D(float x, float y, float z)
        : X(FixedMath::Create(x)), Y(FixedMath::Create(y)), Z(FixedMath::Create(z)) {}

    static Fixed Distance(const Vector3D& a, const Vector3D& b) {
        // Squares each side by itself instead of summing raw products as RawDot does, so with
        // equal Z the result need not match Vector2D::Distance to the last bit.
        return FixedMath::Sqrt(FixedMath::Sqr(b.X - a.X) + FixedMath::Sqr(b.Y - a.Y) + FixedMath::Sqr(b.Z - a.Z));
    }
};

// Rows first: m01 is row 0, column 1.
struct Matrix2D {
    Fixed m00, m01, m10, m11;

    constexpr Matrix2D() = default;
    explicit Matrix2D(Fixed radians) { Set(radians); }
    constexpr Matrix2D(Fixed a, Fixed b, Fixed c, Fixed d) : m00(a), m01(b), m10(c), m11(d) {}

    constexpr bool operator==(const Matrix2D&) const = default;

    // Sets a counterclockwise turn for positive radians. It replaces all four elements, so earlier
    // turns are not kept; Mul combines them.
    void Set(Fixed radians) {
        const Fixed cos = FixedMathTrig::Cos(radians);
        const Fixed sin = FixedMathTrig::Sin(radians);
        *this = {cos, -sin, sin, cos};
    }
    constexpr void Set(Fixed a, Fixed b, Fixed c, Fixed d) { *this = {a, b, c, d}; }
    constexpr void TransposeThis() { *this = Transpose(); }
    // For a matrix made from an angle this is the turn back by the same angle, without another Sin
    // or Cos.
    constexpr Matrix2D Transpose() const { return {m00, m10, m01, m11}; }
    // Puts x on the right: the result turns a vector by x first and then by the old matrix. All
    // four elements are computed before the assignment, so x may be this matrix itself.
    constexpr void Mul(const Matrix2D& x) {
        *this = {m00 * x.m00 + m01 * x.m10, m00 * x.m01 + m01 * x.m11, m10 * x.m00 + m11 * x.m10,
                 m10 * x.m01 + m11 * x.m11};
    }
    constexpr Vector2D Mul(Vector2D v) const { return {MulX(v.X, v.Y), MulY(v.X, v.Y)}; }
    // MulX and MulY both need the old x and y, so a caller must not overwrite x with the first
    // result before the second call. With the rows (0, -1) and (1, 0), the point (2, 3) goes to
    // (-3, 2).
    constexpr Fixed MulX(Fixed x, Fixed y) const { return m00 * x + m01 * y; }
    constexpr Fixed MulY(Fixed x, Fixed y) const { return m10 * x + m11 * y; }
};

}  // namespace Vantrell::NOX
