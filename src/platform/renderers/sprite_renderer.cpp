/*
 * Builds the sprite's mesh anew at each Paint, in the object's coordinates, and leaves place and
 * flip to the matrix. GetRect gives both the area that is tested against the view and the one that
 * the mesh fills.
 */
#include "platform/renderers/sprite_renderer.h"

#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<SpriteRenderer> SpriteRenderer::Type{
    "SpriteRenderer",
    Renderer::Type,
    Field("_sprite", &SpriteRenderer::Sprite),
    Field("_color", &SpriteRenderer::Color),
    Field("_flipsX", &SpriteRenderer::FlipsX),
    Field("_flipsY", &SpriteRenderer::FlipsY),
    Field("_pivot", &SpriteRenderer::Pivot),
    Field("_spriteScale", &SpriteRenderer::SpriteScale),
    Field("_size", &SpriteRenderer::Size),
    Field("_fit", &SpriteRenderer::Fit),
    Field("_fillAmount", &SpriteRenderer::FillAmount),
    Field("_fillMethod", &SpriteRenderer::FillMethod),
};

Rect SpriteRenderer::GetRect() const {
    // A given size wins over that of the sprite. A sprite of 200 by 100 at a scale of 0.01 is 2 by
    // 1, and a pivot in the middle puts the rectangle's corner at (-1, -0.5).
    const Vector2 size = Size.value_or(Sprite ? Sprite->GetSize() * SpriteScale : Vector2());
    return {-(size * Pivot), size};
}

void SpriteRenderer::Paint(Painter& painter) {
    if (!Sprite || Color.A <= 0) return;
    const Vector3 flip{FlipsX ? -1.0f : 1.0f, FlipsY ? -1.0f : 1.0f, 1};
    // The flip acts before the object's matrix and so mirrors around the pivot: with a pivot at X
    // 0, a flipped sprite lies on the other side of its object.
    const Matrix toWorld = GetTransform().GetMatrix() * Matrix::FromPlace({}, {}, flip);
    if (!painter.MaySee(GetRect(), toWorld)) return;

    const auto surfaces = _mesh.Clear();
    MeshBuilder builder(_mesh, GetRect(), painter.GetPixelsPerUnit(toWorld));
    builder.FillAmount = FillAmount;
    builder.Method = FillMethod;
    builder.AddSprite(*Sprite, Fit, SpriteScale, Color);
    DrawState state = GetDrawState();
    state.OnlyBrush = Brush::Picture;
    painter.Add(_mesh, toWorld, state);
}

}  // namespace Vantrell
