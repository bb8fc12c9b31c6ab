/*
 * Builds the meshes of sprites and textures, and tells layouts how large a sprite wants to be. For
 * fillable looks, Build first hands the fill settings to the builder and then calls BuildWhole, so
 * a subclass describes only the full picture.
 */
#include "platform/canvas/image.h"

#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<FillableGraphic> FillableGraphic::Type{
    "FillableGraphic",
    Graphic::Type,
    Field<&FillableGraphic::_fillAmount>(),
    Field<&FillableGraphic::_fillMethod>(),
    Operation<&FillableGraphic::SetFillAmount>(),
};

void FillableGraphic::Build(MeshBuilder& builder) {
    builder.FillAmount = _fillAmount;
    builder.Method = _fillMethod;
    BuildWhole(builder);
}

const ObjectType<Image> Image::Type{
    "Image",
    FillableGraphic::Type,
    Field<&Image::_sprite>(),
    Field<&Image::_fit>(),
    Field<&Image::_spriteScale>(),
    Field<&Image::_gradient>(),
    Field<&Image::_hitAlpha>(),
    Operation<&Image::SetSprite>(),
};

void Image::SetSprite(Sprite* sprite) {
    // The wanted size depends on the sprite, so a layout is disturbed only if the sprite is really
    // another one.
    if (Change(_sprite, Ref(sprite))) MarkLayoutChanged(*this);
}

LayoutSizes Image::GetLayoutSizes(Axis axis) {
    if (!_sprite) return {};
    const auto [left, top, right, bottom] = _sprite->GetSlices();
    // A sliced sprite needs room only for its fixed edges: slices of 12 and 8 at a scale of 0.5
    // ask for a width of 10.
    const Vector2 size = _fit == SpriteFit::Sliced ? Vector2(left + right, top + bottom) : _sprite->GetSize();
    return {.Preferred = Along(axis, size) * _spriteScale};
}

void Image::BuildWhole(MeshBuilder& builder) {
    if (_sprite) builder.AddSprite(*_sprite, _fit, _spriteScale, _gradient);
}

bool Image::Covers(Vector2 localPoint) const {
    if (_hitAlpha <= 0 || !_sprite) return true;
    const Rect shown = FitSprite(_sprite->GetSize(), GetTransform().GetRect(), _fit);
    // The point becomes a fraction of the fitted sprite: with the sprite starting at 10 and 40
    // wide, 20 gives 0.25.
    return _sprite->GetAlphaAt((localPoint - shown.Min) / shown.Size) >= _hitAlpha;
}

const ObjectType<TextureImage> TextureImage::Type{
    "TextureImage",
    Graphic::Type,
    Field<&TextureImage::_texture>(),
    Field<&TextureImage::_uvOffset>(),
    Field<&TextureImage::_uvSize>(),
};

void TextureImage::SetUvRect(Rect uv) {
    // Both may raise the look version, yet the mesh is built only once, at the next GetMesh.
    Change(_uvOffset, uv.Min);
    Change(_uvSize, uv.Size);
}

void TextureImage::Build(MeshBuilder& builder) {
    // White, because GetMesh has already put the look's colour into the builder's Tint.
    if (_texture) builder.AddQuad(builder.Area, {_texture->GetSurface(), GetUvRect()}, {}, Color::White);
}

}  // namespace Vantrell
