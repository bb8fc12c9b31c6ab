// From a shell, or from the decals on it, to vertices that bones can move. Any thread may do this.
#pragma once

#include <cstdint>
#include <span>

#include "platform/models/blueprint.h"

namespace Vantrell {

enum class MeshDetail : uint8_t { Coarse, Fine };  // Coarse is good up to some 200 pixels for an animal

struct SkinnedVertex {
    Vector3 Position, Normal;  // in units of the world
    Vector3 LitNormal;         // rounder than the true one, so that shadows have calm edges
    Vector2 Uv;                // on the palette; beyond 1 in X on the layer's
    float Ink = 0, Push = 0;   // see Shell
    std::array<uint8_t, 4> Bones{};
    std::array<float, 4> Weights{};  // the largest first
};

struct SkinnedGeometry {
    std::vector<SkinnedVertex> Vertices;
    std::vector<uint32_t> Indices;
};

// What the vertices' bones are counted in: each "*" gives the right bone and then the left.
std::vector<std::string> ListBones(const Shell& shell, std::span<const Decal> decals);

SkinnedGeometry MeshShell(const Shell& shell, MeshDetail detail);
SkinnedGeometry MeshDecals(const Shell& shell, std::span<const Decal> decals, MeshDetail detail);

}  // namespace Vantrell
