// Ground that is described by a line of points. What runners stand on runs from right to left. In a race
// it is what rays, particles and debris hit as terrain.
#pragma once

#include "platform/objects/component.h"

namespace Vantrell::Game {

class PathTerrain final : public Component {
public:
    static const ObjectType<PathTerrain> Type;

    // Map files hold the numbers of both: that of the section for a closed path, the other for an open one.
    enum class SectionFill { Normal, Invert, None };
    enum class LegacyFill { Closed, Skirt, None, InvertedClosed, FillOnlyClosed, FillOnlySkirt };

    std::vector<Vector2> Points;  // moved and scaled with the object, but never turned
    bool IsClosed = false;
    bool HasCollider = true;
    SectionFill Fill = SectionFill::Normal;  // an open path without a fill is a platform
    LegacyFill OpenFill = LegacyFill::Skirt;
    float Slant = 0;  // how much farther back it counts when it is sorted

    std::vector<Vector2> GetWorldPoints() const;
    Vector2 GetNormal(size_t index) const;  // away from the ground, between the two lines that meet there

private:
    void OnStart() override;
};

// Beside an open path without a fill: whether it gets an underside, and how far below.
class TerrainExportPlatform final : public Component {
public:
    static const ObjectType<TerrainExportPlatform> Type;

    bool Loop = true;
    float Thickness = 0.5f;
};

}  // namespace Vantrell::Game
