// Turns, rectangles and matrices of what is shown. The race has its own exact numbers.
// X points right, Y up, Z away from the viewer; a positive angle turns counter-clockwise around Z.
#pragma once

#include <array>
#include <cmath>
#include <numbers>

#include "foundation/color.h"
#include "foundation/float_vectors.h"

namespace Vantrell {

inline constexpr float DegreesToRadians = std::numbers::pi_v<float> / 180;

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
