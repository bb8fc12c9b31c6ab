// A sprite in the world, in the plane of its object. Unless it is given a size, 100 units of the sprite are one unit.
#pragma once

#include "platform/art/mesh_builder.h"
#include "platform/art/sprite.h"
#include "platform/renderers/renderer.h"

namespace Vantrell {

class SpriteRenderer : public Renderer {
public:
    static const ObjectType<SpriteRenderer> Type;

    Ref<Vantrell::Sprite> Sprite;
    Vantrell::Color Color = Color::White;
    bool FlipsX = false, FlipsY = false;
    Vector2 Pivot{0.5f, 0.5f};
    float SpriteScale = 0.01f;
    std::optional<Vector2> Size;
    SpriteFit Fit = SpriteFit::Stretch;
    float FillAmount = 1;
    Vantrell::FillMethod FillMethod = FillMethod::FromLeft;

    Rect GetRect() const;  // in the object's coordinates, before it is flipped
    void Paint(Painter& painter) override;

private:
    Mesh _mesh;
};

}  // namespace Vantrell
