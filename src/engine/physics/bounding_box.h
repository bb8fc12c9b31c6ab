// An upright box. Boxes that touch overlap.
#pragma once

#include <string>

#include "engine/vectors.h"

namespace Vantrell::NOX {

// Keeps the four edges of an axis-aligned box, which Add shifts and MergeWith widens. A box is
// typically grown from Default by merging boxes or points, then moved to its place and compared
// through HasOverlap. Moving comes after merging, since Default has no place to move from.
struct BoundingBox2D {
    Fixed xMin, xMax, yMin, yMax;

    // Holds nothing; merges into any box without changing it.
    static const BoundingBox2D Default;

    constexpr BoundingBox2D() = default;
    constexpr explicit BoundingBox2D(Fixed radius) : xMin(-radius), xMax(radius), yMin(-radius), yMax(radius) {}
    // The edges are taken as given, X pair first; nothing puts a swapped minimum and maximum in
    // order.
    constexpr BoundingBox2D(Fixed xMin, Fixed xMax, Fixed yMin, Fixed yMax)
        : xMin(xMin), xMax(xMax), yMin(yMin), yMax(yMax) {}
    // The two points may be any opposite corners, so a segment running left or down works too.
    constexpr BoundingBox2D(Vector2D start, Vector2D end)
        : xMin(FixedMath::Min(start.X, end.X)),
          xMax(FixedMath::Max(start.X, end.X)),
          yMin(FixedMath::Min(start.Y, end.Y)),
          yMax(FixedMath::Max(start.Y, end.Y)) {}

    constexpr bool operator==(const BoundingBox2D&) const = default;

    constexpr void Add(Vector2D position) {
        xMin += position.X;
        xMax += position.X;
        yMin += position.Y;
        yMax += position.Y;
    }
    constexpr void MergeWith(const BoundingBox2D& other) {
        xMin = FixedMath::Min(xMin, other.xMin);
        xMax = FixedMath::Max(xMax, other.xMax);
        yMin = FixedMath::Min(yMin, other.yMin);
        yMax = FixedMath::Max(yMax, other.yMax);
    }
    constexpr void MergeWith(Vector2D point) { MergeWith({point.X, point.X, point.Y, point.Y}); }
    static constexpr bool HasOverlap(const BoundingBox2D& b1, const BoundingBox2D& b2) {
        return b2.xMax >= b1.xMin && b1.xMax >= b2.xMin && b2.yMax >= b1.yMin && b1.yMax >= b2.yMin;
    }

    std::string ToString() const { return Format("X: {0}, {1} Y: {2}, {3}", xMin, xMax, yMin, yMax); }
};

// Each minimum starts at the top of the range and each maximum at the bottom, so the first merge
// replaces all four: the point (3, 4) gives 3, 3, 4, 4.
inline constexpr BoundingBox2D BoundingBox2D::Default{Fixed::FromRaw(INT64_MAX), Fixed::FromRaw(INT64_MIN),
                                                      Fixed::FromRaw(INT64_MAX), Fixed::FromRaw(INT64_MIN)};

}  // namespace Vantrell::NOX
