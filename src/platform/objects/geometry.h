// Places, directions, turns, colours and rectangles of what is shown. The race has its own exact numbers.
// X points right, Y up, Z away from the viewer; a positive angle turns counter-clockwise around Z.
#pragma once

#include <array>
#include <cmath>
#include <numbers>
#include <optional>
#include <string_view>

namespace Vantrell {

inline constexpr float DegreesToRadians = std::numbers::pi_v<float> / 180;

struct Vector2 {
    float X = 0, Y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : X(x), Y(y) {}
    constexpr bool operator==(const Vector2&) const = default;
    friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.X + b.X, a.Y + b.Y}; }
    friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.X - b.X, a.Y - b.Y}; }
    friend constexpr Vector2 operator*(Vector2 a, Vector2 b) { return {a.X * b.X, a.Y * b.Y}; }
    friend constexpr Vector2 operator/(Vector2 a, Vector2 b) { return {a.X / b.X, a.Y / b.Y}; }
    friend constexpr Vector2 operator*(Vector2 a, float factor) { return {a.X * factor, a.Y * factor}; }
    constexpr Vector2 operator-() const { return {-X, -Y}; }
    constexpr Vector2& operator+=(Vector2 other) { return *this = *this + other; }
    float Length() const { return std::sqrt(X * X + Y * Y); }

    static constexpr float Dot(Vector2 a, Vector2 b) { return a.X * b.X + a.Y * b.Y; }
    static constexpr Vector2 Min(Vector2 a, Vector2 b) { return {a.X < b.X ? a.X : b.X, a.Y < b.Y ? a.Y : b.Y}; }
    static constexpr Vector2 Max(Vector2 a, Vector2 b) { return {a.X > b.X ? a.X : b.X, a.Y > b.Y ? a.Y : b.Y}; }
};

struct Vector3 {
    float X = 0, Y = 0, Z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : X(x), Y(y), Z(z) {}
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
    static constexpr Vector3 Cross(Vector3 a, Vector3 b) {
        return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X};
    }
};

// A turn in space. Turns combine from the right: (a * b) turns by b first.
struct Quaternion {
    float X = 0, Y = 0, Z = 0, W = 1;

    // Degrees around the axes, turned around Z first, then X, then Y.
    static Quaternion FromEuler(Vector3 degrees);
    Vector3 ToEuler() const;
    // The shortest turn that brings one direction to the other.
    static Quaternion Between(Vector3 from, Vector3 to);

    Quaternion Inverse() const { return {-X, -Y, -Z, W}; }
    constexpr bool operator==(const Quaternion&) const = default;
    friend Quaternion operator*(Quaternion a, Quaternion b);
    friend Vector3 operator*(Quaternion turn, Vector3 vector);
};

// 0 is none and 1 is full. Written in data as "#RRGGBB" or "#RRGGBBAA".
struct Color {
    float R = 0, G = 0, B = 0, A = 0;

    static const Color White, Black, Clear;
    constexpr bool operator==(const Color&) const = default;
    constexpr Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    friend constexpr Color operator*(Color a, Color b) { return {a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A}; }
    static constexpr Color Mix(Color a, Color b, float share) {
        return {a.R + (b.R - a.R) * share, a.G + (b.G - a.G) * share, a.B + (b.B - a.B) * share,
                a.A + (b.A - a.A) * share};
    }
    static std::optional<Color> FromHex(std::string_view text);  // #RGB, #RGBA, #RRGGBB or #RRGGBBAA
};
inline constexpr Color Color::White{1, 1, 1, 1}, Color::Black{0, 0, 0, 1}, Color::Clear{};

struct Rect {
    Vector2 Min, Size;

    constexpr Vector2 Max() const { return Min + Size; }
    constexpr Vector2 Center() const { return Min + Size * 0.5f; }
    constexpr bool Contains(Vector2 point) const {
        return point.X >= Min.X && point.Y >= Min.Y && point.X < Max().X && point.Y < Max().Y;
    }
    bool Contains(Vector2 point, float cornerRadius) const;
    constexpr Rect Grown(float by) const { return {Min - Vector2(by, by), Size + Vector2(by, by) * 2}; }
    constexpr bool operator==(const Rect&) const = default;
};

// Column by column, as OpenGL takes it.
struct Matrix {
    std::array<float, 16> Cells{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix FromPlace(Vector3 position, Quaternion rotation, Vector3 scale);
    Matrix Inverse() const;  // of a matrix that can be undone; the identity otherwise
    Vector3 Apply(Vector3 point) const;
    Vector3 Project(Vector3 point) const;  // with perspective
    Vector3 ApplyToDirection(Vector3 direction) const;
    friend Matrix operator*(const Matrix& a, const Matrix& b);
};

}  // namespace Vantrell
