// A convex polygon around its own origin, and the points of the capsules that runners are made of.
#pragma once

#include <array>
#include <span>
#include <vector>

#include "engine/physics/bounding_box.h"

namespace Vantrell::NOX {

class NOXBody;
class NOXInstance;
struct RayCastQuery;

class NOXPolygon {
public:
    static constexpr int MaxPolyVertexCount = 64;

    NOXPolygon() = default;
    explicit NOXPolygon(std::span<const Vector2D> points) { Set(points); }
    NOXPolygon(Fixed halfWidth, Fixed halfHeight) { SetBox(halfWidth, halfHeight); }

    // The convex hull of the points, counter-clockwise from the rightmost, lowest one.
    void Set(std::span<const Vector2D> points);
    void SetBox(Fixed halfWidth, Fixed halfHeight);

    // Also moves the vertices so that the centre of mass is the origin; bounds and normals stay.
    void ComputeMass(Fixed density, Fixed& mass, Fixed& inertia);

    // Bounds of the points that the polygon was built from.
    const BoundingBox2D& VertexBounds() const { return _vertexBounds; }

    // The vertex that lies farthest in a direction; the first of equal ones.
    Vector2D GetSupport(Vector2D direction) const;
    bool ContainsPoint(Vector2D point) const;

    // Casts see the polygon at a position and unturned. An absent result list asks only whether it is hit.
    bool RayCast(Vector2D start, Vector2D end, Vector2D polygonPosition, const NOXBody* body,
                 std::vector<RayCastQuery*>* results, NOXInstance* world) const;
    bool RayCastFast(Vector2D start, Vector2D end, Vector2D polygonPosition) const {
        return RayCast(start, end, polygonPosition, nullptr, nullptr, nullptr);
    }

    int Next(int vertex) const { return vertex + 1 < VertexCount ? vertex + 1 : 0; }

    int VertexCount = 0;
    std::array<Vector2D, MaxPolyVertexCount> Vertices;
    std::array<Vector2D, MaxPolyVertexCount> Normals;  // outward, of the edge from vertex i to the next one

private:
    BoundingBox2D _vertexBounds;
};

std::array<Vector2D, 16> CreateCapsulePoints(Fixed height, Fixed width, Vector2D offset);
std::vector<Vector2D> CreateSquashedCapsulePoints(Fixed height, Fixed radius, int circleSteps, Fixed squash,
                                                  Vector2D offset);
void CreateSquashedSemiCircle(Vector2D origin, Fixed radius, int steps, Fixed radianOffset, Fixed squash,
                              std::span<Vector2D> points, int startIndex);

}  // namespace Vantrell::NOX
