#include "platform/gpu/mesh.h"

#include <utility>

namespace Vantrell {

std::vector<Mesh::Part> Mesh::Clear() {
    Vertices.clear();
    Indices.clear();
    return std::exchange(Parts, {});
}

void Mesh::AddPolygon(std::span<const Vertex> corners, const std::shared_ptr<Surface>& surface) {
    if (corners.size() < 3) return;
    if (Parts.empty()) Parts.push_back({static_cast<uint32_t>(Indices.size())});
    if (surface) {
        const auto slot = surface->Holds == Surface::Content::Colors ? &Part::Picture : &Part::Distances;
        if (Parts.back().*slot && Parts.back().*slot != surface) Parts.emplace_back();
        if (!(Parts.back().*slot)) Parts.back().*slot = surface;
    }
    const auto first = static_cast<uint32_t>(Vertices.size());
    Vertices.insert(Vertices.end(), corners.begin(), corners.end());
    for (uint32_t i = 2; i < corners.size(); ++i) {
        Indices.insert(Indices.end(), {first, first + i - 1, first + i});
        Parts.back().IndexCount += 3;
    }
}

}  // namespace Vantrell
