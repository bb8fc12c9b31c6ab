// A ribbon through points that faces the camera. With a texture it shows that along its length; without one it is a
// smooth line with round ends.
#pragma once

#include "platform/art/gradient.h"
#include "platform/renderers/renderer.h"

namespace Vantrell {

class LineRenderer final : public Renderer {
public:
    static const ObjectType<LineRenderer> Type;

    std::vector<Vector3> Points;
    bool IsInWorld = false;  // else the points are in the object's coordinates; widths are always those of the world
    bool IsLoop = false;
    float StartWidth = 0.1f, EndWidth = 0.1f;
    Gradient Colors = Color::White;  // from its start to its end, as they are at the points

    Ref<Vantrell::Texture> Texture;
    float TileLength = 0;     // after which the texture repeats; 0 stretches it over the whole line
    float TextureOffset = 0;  // in lengths of the texture

    void Paint(Painter& painter) override;

private:
    std::vector<Vector3> GetWorldPoints() const;
};

}  // namespace Vantrell
