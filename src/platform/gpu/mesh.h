// Triangles, and the surfaces that they read. One kind of vertex serves pictures, rounded boxes, letters and models,
// so that a whole screen is one list of triangles.
#pragma once

#include <span>

#include "platform/gpu/surface.h"

namespace Vantrell {

// How the shader finds the colour of a pixel (data/shaders/common.glsl).
enum class Brush : uint8_t {
    Plain,
    Picture,  // Uv is a place on the picture
    Box,      // Uv is the place seen from the middle; Form has the radii of the corners
    Ellipse,  // Uv likewise
    Field,    // Uv is a place on the distances; Form[0] moves the edge outwards
};

// Lengths have the unit of the brush's distances: local units for boxes and ellipses, texels for fields.
struct Vertex {
    Vector3 Position{};
    Vector2 Uv{};
    Vector2 Place{};  // within the whole look, from (0, 0) below left to (1, 1)
    Rgba Tint{255, 255, 255, 255};
    Rgba BorderTint{};
    std::array<float, 4> Form{};  // for a model its normal
    Vector2 HalfSize{};
    float BorderWidth = 0;
    float Softness = 0;
    // A shadow or an outline leaves out what lies in front of it, or it would shine through when that fades. That is
    // the same figure at Uv moved by X and Y, with its edge Z further in.
    Vector3 Hole{};
    Vantrell::Brush Brush = Brush::Picture;
    bool HasHole = false;
};

struct Mesh {
    // A run of indices that read the same surfaces.
    struct Part {
        uint32_t IndexCount = 0;
        std::shared_ptr<Surface> Picture{};  // none: the material's "_MainTex"
        std::shared_ptr<Surface> Distances{};
    };

    std::vector<Vertex> Vertices;
    std::vector<uint32_t> Indices;  // three for each triangle; the front is where they run counter-clockwise
    std::vector<Part> Parts;        // none: all is one part

    // Whoever keeps the old parts while building anew spares their surfaces from being painted again.
    std::vector<Part> Clear();
    // A convex one, whose corners run around it.
    void AddPolygon(std::span<const Vertex> corners, const std::shared_ptr<Surface>& surface = nullptr);
};

}  // namespace Vantrell
