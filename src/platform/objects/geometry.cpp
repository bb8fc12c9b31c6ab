/*
 * Does the arithmetic for turns, rounded rectangles and matrices. Angles become quaternions,
 * quaternions turn vectors, and a matrix is built from three turned and scaled axes plus a
 * position. Row r of column c is Cells[c * 4 + r], and products of both kinds apply the right
 * factor first. Turning a vector and reading angles back count on quaternions of length 1, which
 * nothing here restores.
 */
#include "platform/objects/geometry.h"

#include <algorithm>

namespace Vantrell {

Quaternion Quaternion::FromEuler(Vector3 degrees) {
    const auto around = [](Vector3 axis, float angle) {
        // A quaternion holds half the angle: 90 degrees around Y gives Y and W of about 0.707
        // each, which turns {0, 0, 1} into {1, 0, 0}.
        const float half = angle * DegreesToRadians / 2;
        const Vector3 part = axis * std::sin(half);
        return Quaternion{part.X, part.Y, part.Z, std::cos(half)};
    };
    return around({0, 1, 0}, degrees.Y) * around({1, 0, 0}, degrees.X) * around({0, 0, 1}, degrees.Z);
}

Vector3 Quaternion::ToEuler() const {
    // Rounding can push the sine slightly past 1, where asin would give NaN.
    const float sineOfX = std::clamp(2 * (W * X - Y * Z), -1.0f, 1.0f);
    Vector3 angles;
    angles.X = std::asin(sineOfX);
    if (std::abs(sineOfX) < 0.99999f) {
        angles.Y = std::atan2(2 * (X * Z + W * Y), 1 - 2 * (X * X + Y * Y));
        angles.Z = std::atan2(2 * (X * Y + W * Z), 1 - 2 * (X * X + Z * Z));
    } else {  // looks straight up or down, where turns around Y and Z are the same
        // Z keeps its initial value and Y takes the whole turn: at X = 90, angles of Y = 50 and Z
        // = 20 come back as Y = 30.
        angles.Y = std::atan2(-2 * (X * Z - W * Y), 1 - 2 * (Y * Y + Z * Z));
    }
    return angles * (1 / DegreesToRadians);
}

Quaternion Quaternion::Between(Vector3 from, Vector3 to) {
    const float lengths = from.Length() * to.Length();
    if (lengths == 0) return {};
    const float cosine = Vector3::Dot(from, to) / lengths;
    // For opposite directions the cross product and 1 + cosine both approach 0, so the general way
    // below would divide by almost nothing.
    if (cosine < -0.999999f) {  // half a turn around any axis that stands upright on it
        Vector3 axis = Vector3::Cross({0, 0, 1}, from);
        // A direction along Z has no usable cross product with Z, so Y steps in. The limit grows
        // with the length of the input.
        if (axis.Length() < 0.0001f * from.Length()) axis = Vector3::Cross({0, 1, 0}, from);
        axis = axis * (1 / axis.Length());
        return {axis.X, axis.Y, axis.Z, 0};
    }
    const Vector3 axis = Vector3::Cross(from, to) * (1 / lengths);
    // Adding 1 to the cosine halves the angle once the result is normalized: from {1, 0, 0} to {0,
    // 1, 0} the axis is {0, 0, 1} and w is 1, which gives Z and W of 0.707, a quarter turn.
    const float w = 1 + cosine;
    const float length = std::sqrt(Vector3::Dot(axis, axis) + w * w);
    return {axis.X / length, axis.Y / length, axis.Z / length, w / length};
}

Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.W * b.X + a.X * b.W + a.Y * b.Z - a.Z * b.Y, a.W * b.Y - a.X * b.Z + a.Y * b.W + a.Z * b.X,
            a.W * b.Z + a.X * b.Y - a.Y * b.X + a.Z * b.W, a.W * b.W - a.X * b.X - a.Y * b.Y - a.Z * b.Z};
}

Vector3 operator*(Quaternion turn, Vector3 vector) {
    const Vector3 axis{turn.X, turn.Y, turn.Z};
    // Gives the same as turn * vector * inverse for a quaternion of length 1, with two cross
    // products.
    const Vector3 across = Vector3::Cross(axis, vector) * 2;
    return vector + across * turn.W + Vector3::Cross(axis, across);
}

bool Rect::Contains(Vector2 point, float cornerRadius) const {
    // A point is inside when it is at most the radius away from the shrunken core. In a square
    // from 0 to 10 with radius 2 the core runs from 2 to 8: {1, 1} is 1.41 away and inside, {0.5,
    // 0.5} is 2.12 away and outside.
    const Rect core = Grown(-cornerRadius);
    return Contains(point) &&
           (point - Vector2::Min(Vector2::Max(point, core.Min), core.Max())).Length() <= cornerRadius;
}

Matrix Matrix::FromPlace(Vector3 position, Quaternion rotation, Vector3 scale) {
    const Vector3 x = rotation * Vector3{scale.X, 0, 0};
    const Vector3 y = rotation * Vector3{0, scale.Y, 0};
    const Vector3 z = rotation * Vector3{0, 0, scale.Z};
    return {{x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, position.X, position.Y, position.Z, 1}};
}

Matrix operator*(const Matrix& a, const Matrix& b) {
    Matrix product;
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 4; ++row) {
            float sum = 0;
            for (int i = 0; i < 4; ++i) sum += a.Cells[i * 4 + row] * b.Cells[column * 4 + i];
            product.Cells[column * 4 + row] = sum;
        }
    }
    return product;
}

Vector3 Matrix::ApplyToDirection(Vector3 v) const {
    return {Cells[0] * v.X + Cells[4] * v.Y + Cells[8] * v.Z, Cells[1] * v.X + Cells[5] * v.Y + Cells[9] * v.Z,
            Cells[2] * v.X + Cells[6] * v.Y + Cells[10] * v.Z};
}

Vector3 Matrix::Apply(Vector3 point) const {
    return ApplyToDirection(point) + Vector3{Cells[12], Cells[13], Cells[14]};
}

Vector3 Matrix::Project(Vector3 point) const {
    // The divisor is 1 for a matrix from FromPlace, so this then equals Apply. It must not be 0
    // for the point.
    return Apply(point) * (1 / (Cells[3] * point.X + Cells[7] * point.Y + Cells[11] * point.Z + Cells[15]));
}

Matrix Matrix::Inverse() const {
    // By Gauss and Jordan, in doubles: screens have scales of a hundredth and places in the ten thousands.
    std::array<std::array<double, 8>, 4> rows{};
    // The left half starts as this matrix and the right half as the identity; the steps that make
    // the left the identity make the right the inverse.
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) rows[row][column] = Cells[column * 4 + row];
        rows[row][4 + row] = 1;
    }
    for (int i = 0; i < 4; ++i) {
        // Rows above i are finished, so the search starts at i. Dividing by the largest cell keeps
        // rounding errors small.
        const auto largest = std::max_element(rows.begin() + i, rows.end(), [i](const auto& a, const auto& b) {
            return std::abs(a[i]) < std::abs(b[i]);
        });
        if ((*largest)[i] == 0) return {};
        std::swap(rows[i], *largest);
        // Pivot and factor are copies because the loops that use them overwrite the cells they
        // come from.
        const double pivot = rows[i][i];
        for (double& cell : rows[i]) cell /= pivot;
        for (int row = 0; row < 4; ++row) {
            const double factor = rows[row][i];
            if (row == i || factor == 0) continue;
            for (int column = 0; column < 8; ++column) rows[row][column] -= factor * rows[i][column];
        }
    }
    Matrix inverse;
    for (int row = 0; row < 4; ++row) {
        for (int column = 0; column < 4; ++column) {
            inverse.Cells[column * 4 + row] = static_cast<float>(rows[row][4 + column]);
        }
    }
    return inverse;
}

}  // namespace Vantrell
