// A body as a function: how far a point lies outside of it, negative within. It is made of a few rounded solids that
// melt into each other, in the units of a recipe.
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "platform/objects/geometry.h"

namespace Vantrell {

struct Solid {
    enum class Form : uint8_t { Ball, Box, Ring, Cone };
    enum class Joining : uint8_t { Add, Cut, Keep };  // Keep leaves only what lies within this solid

    Form Is = Form::Ball;
    Joining Joins = Joining::Add;
    Vector3 Center;
    std::array<Vector3, 3> Axes{{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}};
    Vector3 Size;             // a ball's radii, half a box, the way to a cone's end; along the axes
    float Radius = 0;         // of a box's edges, of a ring, of a cone's start
    float OtherRadius = 0;    // of a ring's tube, of a cone's end
    Vector3 Squash{1, 1, 1};  // of rings and cones
    Vector3 Repeat;           // the distance of endless copies along each axis; 0 for none
    float Blend = 0;          // how far it melts into what came before
    float Grow = 0;
    bool IsMirrored = false;  // there is a second one at -X
    std::string Bone;

    float operator()(Vector3 point) const;
};

struct Bounds {
    Vector3 Min{1e9f, 1e9f, 1e9f}, Max{-1e9f, -1e9f, -1e9f};

    bool IsEmpty() const { return Min.X > Max.X; }
    void Include(Vector3 point, float radius = 0) {
        Min = {std::min(Min.X, point.X - radius), std::min(Min.Y, point.Y - radius), std::min(Min.Z, point.Z - radius)};
        Max = {std::max(Max.X, point.X + radius), std::max(Max.Y, point.Y + radius), std::max(Max.Z, point.Z + radius)};
    }
};

struct DistanceField {
    std::vector<Solid> Solids;

    float operator()(Vector3 point) const;
    Vector3 GetSlope(Vector3 point, float step = 0.2f) const;
    Vector3 GetNormal(Vector3 point, float step = 0.2f) const;
    Vector3 StepToSurface(Vector3 point) const;
    std::optional<Vector3> Trace(Vector3 from, Vector3 direction) const;  // where a ray meets it
    Bounds GetBounds() const;                                             // generous ones
};

inline Vector3 Normalized(Vector3 direction) { return direction * (1 / std::max(direction.Length(), 1e-12f)); }
inline Vector3 Mix(Vector3 a, Vector3 b, float share) { return a + (b - a) * share; }

}  // namespace Vantrell
