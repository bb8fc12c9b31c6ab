// The triangles of a shell, each of one colour. The field is sampled on a grid, the triangles are cut along the edge of
// each marking, and then as many as the tolerance allows are merged. No vertex belongs to two colours.
#pragma once

#include <cstdint>
#include <vector>

#include "platform/models/blueprint.h"

namespace Vantrell {

struct ShellSurface {
    std::vector<Vector3> Points;
    std::vector<int> Colors;        // of each point
    std::vector<uint32_t> Indices;  // the cross product of a triangle's first two sides points outwards
};

ShellSurface FindSurface(const Shell& shell, float cell);
void Simplify(ShellSurface& surface, const Shell& shell, float tolerance);

}  // namespace Vantrell
