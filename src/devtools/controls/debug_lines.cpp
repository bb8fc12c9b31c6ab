/*
 * Turns the colliders of physics bodies into coloured lines. Each call of BodyOutlines::Show
 * computes all points anew from where the bodies are now, but reuses the line objects of the call
 * before, adding or destroying only the difference.
 */
#include "devtools/controls/debug_lines.h"

#include "engine/physics/body.h"
#include "engine/physics/colliders.h"
#include "platform/objects/scene_object.h"

namespace Vantrell::Game {

namespace {

Vector3 ToPoint(NOX::Vector2D point) { return {NOX::FixedMath::ToFloat(point.X), NOX::FixedMath::ToFloat(point.Y), 0}; }

std::vector<Vector3> GetOutline(const NOX::NOXCollider& collider) {
    using namespace NOX;
    const Vector2D position = collider.CachedBody->GetPosition();
    std::vector<Vector3> points;
    if (const auto* circle = dynamic_cast<const NOXCircleCollider*>(&collider)) {
        // Only the offset is added here, without the rotation that polygons get below.
        points = GetCirclePoints(ToPoint(position + circle->Offset()).XY(), FixedMath::ToFloat(circle->Radius));
    } else if (const auto* line = dynamic_cast<const NOXLineCollider*>(&collider)) {
        // These points are taken as they come, without adding the body's position.
        for (const Vector2D point : line->LineStrip()) points.push_back(ToPoint(point));
    } else {
        // Whatever is neither circle nor line is cast to a polygon unchecked, so a new kind of
        // collider needs its own branch before this one.
        const NOXPolygon& polygon = static_cast<const NOXPolygonCollider&>(collider).Polygon;
        for (int i = 0; i < polygon.VertexCount; ++i)
            points.push_back(ToPoint(position + collider.RotationMatrix.Mul(polygon.Vertices[i])));
    }
    return points;
}

}  // namespace

LineRenderer& CreateLineRenderer(SceneObject& parent, float depth, std::string name, Color color, bool isLoop) {
    SceneObject* object = SceneObject::Create(std::move(name), &parent);
    object->GetTransform().SetLocalPosition({0, 0, depth});
    LineRenderer& line = *object->AddComponent<LineRenderer>();
    line.StartWidth = line.EndWidth = 0.05f;
    line.Colors = color;
    line.IsLoop = isLoop;
    line.SortingLayer = INT16_MAX;
    return line;
}

std::vector<Vector3> GetCirclePoints(Vector2 middle, float radius) {
    constexpr int count = 32;
    std::vector<Vector3> points;
    // The points lie 11.25 degrees apart: 0 is the top, 8 the leftmost. The last stops at 348.75
    // degrees, so the line must be a loop to close the circle.
    for (int i = 0; i < count; ++i)
        points.push_back(Vector3(middle) + Quaternion::FromEuler({0, 0, 360.0f * i / count}) * Vector3(0, radius, 0));
    return points;
}

void BodyOutlines::Show(SceneObject& parent, const std::vector<NOX::NOXBody*>& bodies) {
    constexpr Color ground{0.5f, 0.8f, 0.2f, 1}, awake{1, 0.73f, 0.18f, 1}, asleep{0.2f, 0.73f, 0.83f, 1};
    size_t used = 0;
    for (const NOX::NOXBody* body : bodies) {
        for (const auto& collider : body->GetColliders()) {
            // The parent matters only for lines made now; reused ones stay where they were
            // created. Everything that depends on the collider is therefore set below, for old and
            // new lines alike.
            if (used == _lines.size()) _lines.push_back(&CreateLineRenderer(parent, 0, "Collider", ground, false));
            LineRenderer& line = *_lines[used++];
            line.Points = GetOutline(*collider);
            line.IsInWorld = true;
            line.IsLoop = collider->Kind != NOX::ColliderKind::Line;
            line.StartWidth = line.EndWidth = 0.1f;
            // Kinematic is asked first, so such a body has the colour of ground even when it
            // sleeps.
            line.Colors = body->Kinematic ? ground : body->IsSleeping() ? asleep : awake;
        }
    }
    // With five lines from before and three colliders now, the last two are destroyed.
    for (; _lines.size() > used; _lines.pop_back()) _lines.back()->GetObject()->Destroy();
}

}  // namespace Vantrell::Game
