// Which points of two colliders touch, for each pair of kinds. A test writes what it finds into contact records;
// a contact count of 0 means apart. Normals point from the record's first body toward the second.
#pragma once

#include <array>
#include <vector>

#include "engine/physics/contact.h"

namespace Vantrell::NOX {

// The records that a test against a strip of lines fills: one for each touching segment.
constexpr int MaxCollisionManifolds = 5;
using LineManifolds = std::array<NOXManifold*, MaxCollisionManifolds>;

// A convex polygon where it stands.
struct PlacedPolygon {
    Vector2D position;
    const Matrix2D& rotation;
    const NOXPolygon& polygon;
    bool sensor;
};

namespace NOXCircleCircleCollider {
// The colliders' offsets play no part.
void HandleCollision(NOXManifold& manifold, const NOXBody& bodyA, const NOXBody& bodyB,
                     const NOXCircleCollider& circleA, const NOXCircleCollider& circleB);
}  // namespace NOXCircleCircleCollider

namespace NOXCirclePolygonCollider {
// The normal points from the circle toward the polygon.
void HandleCollision(NOXManifold& manifold, Vector2D circleCentre, Fixed circleRadius, bool circleSensor,
                     const PlacedPolygon& polygon);
}  // namespace NOXCirclePolygonCollider

namespace NOXCircleLineCollider {
// Returns how many records hold contacts. segments is scratch space.
int HandleCollision(const LineManifolds& manifolds, const NOXBody& circleBody, const NOXCircleCollider& circle,
                    const NOXLineCollider& line, std::vector<LineSegment>& segments);
}  // namespace NOXCircleLineCollider

namespace NOXPolygonLineCollider {
void HandleCollision(const LineManifolds& manifolds, const NOXBody& polygonBody, const NOXPolygonCollider& polygon,
                     const NOXLineCollider& line, std::vector<LineSegment>& segments);
// Clears the contacts that contradict the best one.
void FindBestFromMultiple(const LineManifolds& manifolds, const NOXBody& polygonBody);
}  // namespace NOXPolygonLineCollider

namespace NOXPolygonPolygonCollider {
// The normal points from the second polygon toward the first.
void HandleCollision(NOXManifold& manifold, const PlacedPolygon& first, const PlacedPolygon& second);
}  // namespace NOXPolygonPolygonCollider

}  // namespace Vantrell::NOX
