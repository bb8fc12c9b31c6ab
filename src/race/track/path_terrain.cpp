/*
 * Gives a line of points its collider at the start, and answers where its points lie in the world
 * and which way its surface faces.
 */
#include "race/track/path_terrain.h"

#include "platform/objects/object_fields.h"
#include "platform/physics/scene_collider.h"

namespace Vantrell::Game {

const ObjectType<PathTerrain> PathTerrain::Type{
    "PathTerrain",
    Field<&PathTerrain::Points>(),
    Field<&PathTerrain::IsClosed>(),
    Field<&PathTerrain::HasCollider>(),
    Field<&PathTerrain::Fill>(),
    Field<&PathTerrain::OpenFill>(),
    Field<&PathTerrain::Slant>(),
};

const ObjectType<TerrainExportPlatform> TerrainExportPlatform::Type{
    "TerrainExportPlatform", Field<&TerrainExportPlatform::Loop>(), Field<&TerrainExportPlatform::Thickness>()};

void PathTerrain::OnStart() {
    GetObject()->Layer = TerrainLayer;
    if (!HasCollider || Points.size() < 2) return;
    SceneCollider::Outline outline = Points;
    // Repeats the first point, so that the outline also has the line from the last point back to
    // it.
    if (IsClosed) outline.push_back(Points.front());
    GetObject()->AddComponent<SceneCollider>()->SetOutlines({outline});
}

std::vector<Vector2> PathTerrain::GetWorldPoints() const {
    std::vector<Vector2> points = Points;
    for (Vector2& point : points)
        point = GetTransform().GetPosition().XY() + point * GetTransform().GetLocalScale().XY();
    return points;
}

// Needs at least one point and an index within the list. At the end of an open path the missing
// neighbour is the point itself, which adds zero, so the one line there decides.
Vector2 PathTerrain::GetNormal(size_t index) const {
    const auto unit = [](Vector2 way) { return way.Length() > 0 ? way * (1 / way.Length()) : way; };
    const size_t last = Points.size() - 1;
    const Vector2 before = Points[index > 0 ? index - 1 : IsClosed ? last : 0];
    const Vector2 after = Points[index < last ? index + 1 : IsClosed ? 0 : last];
    // Both lines count alike, whatever their lengths. Ground that runs left, along (-1, 0), gets
    // the normal (0, 1), upwards.
    const Vector2 along = unit(unit(Points[index] - before) + unit(after - Points[index]));
    return {along.Y, -along.X};
}

}  // namespace Vantrell::Game
