// Places and directions of what is shown. The race has its own exact ones (engine/vectors.h).
#pragma once

#include <cmath>

namespace Vantrell {

// Does the arithmetic for places and directions in float, component by component. Apart from
// Length, which needs a square root, all of it is constexpr, and += is built on + so that the two
// can't drift apart. A Vector2 becomes a Vector3 without a cast, while the way back goes through
// XY() and loses Z. Two vectors joined by * are multiplied per component; the scalar product is
// Dot.
struct Vector2 {
    float X = 0, Y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : X(x), Y(y) {}
    constexpr bool operator==(const Vector2&) const = default;
    friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.X * b.X, a.Y * b.Y}; }
    // At run time a zero in b gives an infinity, or NaN for 0 / 0, in that component instead of an
    // error.
    friend constexpr Vector2 operator/(Vector2 a, Vector2 b) { return {a.X / b.X, a.Y / b.Y}; }
    friend constexpr Vector2 operator*(Vector2 a, float factor) { return {a.X * factor, a.Y * factor}; }
    constexpr Vector2 operator-() const { return {-X, -Y}; }
    constexpr Vector2& operator+=(Vector2 other) { return *this = *this + other; }
    float Length() const { return std::sqrt(X * X + Y * Y); }

    static constexpr float Dot(Vector2 a, Vector2 b) { return a.X * b.X + a.Y * b.Y; }
    // Picks per component, so the result may equal neither input: (1, 5) and (3, 2) give (1, 2).
    static constexpr Vector2 Min(Vector2 a, Vector2 b) { return {a.X < b.X ? a.X : b.X, a.Y < b.Y ? a.Y : b.Y}; }
    static constexpr Vector2 Max(Vector2 a, Vector2 b) { return {a.X > b.X ? a.X : b.X, a.Y > b.Y ? a.Y : b.Y}; }
};

struct Vector3 {
    float X = 0, Y = 0, Z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : X(x), Y(y), Z(z) {}
    // Not explicit, so a Vector2 can be added to a Vector3 directly and counts as lying at Z = 0.
    constexpr Vector3(Vector2 xy, float z = 0) : X(xy.X), Y(xy.Y), Z(z) {}
    constexpr Vector2 XY() const { return {X, Y}; }

    constexpr bool operator==(const Vector3&) const = default;
    friend constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.X + b.X, a.Y + b.Y, a.Z + b.Z}; }
    friend constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.X - b.X, a.Y - b.Y, a.Z - b.Z}; }
    friend constexpr Vector3 operator*(Vector3 a, Vector3 b) { return {a.X * b.X, a.Y * b.Y, a.Z * b.Z}; }
    friend constexpr Vector3 operator*(Vector3 a, float factor) { return {a.X * factor, a.Y * factor, a.Z * factor}; }
    constexpr Vector3 operator-() const { return {-X, -Y, -Z}; }
    constexpr Vector3& operator+=(Vector3 other) { return *this = *this + other; }
    float Length() const { return std::sqrt(Dot(*this, *this)); }

    static constexpr float Dot(Vector3 a, Vector3 b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
    // The order matters: swapping a and b flips the sign. (1, 0, 0) and (0, 1, 0) give (0, 0, 1).
    static constexpr Vector3 Cross(Vector3 a, Vector3 b) {
        return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
    }
};

}  // namespace Vantrell
