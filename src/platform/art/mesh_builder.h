// Turns the rectangles of a look into triangles. On the way it colours them by a gradient, cutting where the gradient
// bends, and takes away what a partly filled look doesn't show.
#pragma once

#include "platform/art/gradient.h"
#include "platform/gpu/mesh.h"

namespace Vantrell {

class Sprite;

enum class FillMethod : uint8_t { FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise };
constexpr auto DeclaredNames(FillMethod) {
    using enum FillMethod;
    return std::array{std::pair{FromLeft, "FromLeft"},     std::pair{FromRight, "FromRight"},
                      std::pair{FromBottom, "FromBottom"}, std::pair{FromTop, "FromTop"},
                      std::pair{Clockwise, "Clockwise"},   std::pair{CounterClockwise, "CounterClockwise"}};
}

enum class SpriteFit : uint8_t {
    Contain,  // as large as fits with its own proportions
    Stretch,
    Sliced,  // the corners keep their size, the rest stretches
    Tiled,   // repeated at its own size, from the lower left corner
};
constexpr auto DeclaredNames(SpriteFit) {
    using enum SpriteFit;
    return std::array{std::pair{Contain, "Contain"}, std::pair{Stretch, "Stretch"}, std::pair{Sliced, "Sliced"},
                      std::pair{Tiled, "Tiled"}};
}
// Where a sprite of that size stands within an area.
Rect FitSprite(Vector2 size, Rect area, SpriteFit fit);

class MeshBuilder {
public:
    MeshBuilder(Mesh& mesh, Rect area, float pixelsPerUnit) : Area(area), PixelsPerUnit(pixelsPerUnit), _mesh(mesh) {}

    Rect Area;  // what gradients and the filled share are measured against
    float PixelsPerUnit;
    Color Tint = Color::White;
    float FillAmount = 1;
    FillMethod Method = FillMethod::FromLeft;  // round ones begin at the top
    float Slant = 0;                           // how far points move right for each unit above the area's middle

    // The pattern gives all of the vertices but their places and their tint.
    void AddQuad(Rect quad, const SurfaceRegion& region, const Vertex& pattern, const Gradient& paint);
    // The scale is that of tiles and of sliced corners.
    void AddSprite(const Sprite& sprite, SpriteFit fit, float scale, const Gradient& paint);
    Mesh& GetMesh() { return _mesh; }  // for looks that make their own triangles

private:
    using Polygon = std::vector<Vertex>;
    void AddColored(Polygon polygon, const Gradient& paint);
    void AddBands(Polygon polygon, const Gradient& paint, auto progressAt);
    void AddFilled(Polygon polygon);
    void AddBehind(Polygon polygon, Vector2 point, Vector2 normal);
    void AddWhole(std::span<Vertex> polygon);

    Mesh& _mesh;
    std::shared_ptr<Surface> _surface;
};

}  // namespace Vantrell
