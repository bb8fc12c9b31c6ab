// Looks that show pictures: a sprite, or a texture such as a render target.
//   "look": {"component": "Image", "_sprite": "Icons/Coin"}
#pragma once

#include "platform/art/mesh_builder.h"
#include "platform/art/sprite.h"
#include "platform/canvas/graphic.h"
#include "platform/layout/layout_element.h"

namespace Vantrell {

// A look that can show just a share of itself, as bars and timers do. What Image and Shape have in common.
class FillableGraphic : public Graphic {
public:
    static const ObjectType<FillableGraphic> Type;

    float GetFillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount) { Change(_fillAmount, amount > 0 ? std::min(amount, 1.0f) : 0); }

protected:
    virtual void BuildWhole(MeshBuilder& builder) = 0;

private:
    void Build(MeshBuilder& builder) final;

    float _fillAmount = 1;
    FillMethod _fillMethod = FillMethod::FromLeft;
};

// Without a sprite it shows nothing, and still takes touches.
class Image final : public FillableGraphic, public LayoutElement {
public:
    static const ObjectType<Image> Type;

    Sprite* GetSprite() const { return _sprite; }
    void SetSprite(Sprite* sprite);
    void SetGradient(const Gradient& gradient) { Change(_gradient, gradient); }

    LayoutSizes GetLayoutSizes(Axis axis) override;

private:
    void BuildWhole(MeshBuilder& builder) override;
    bool Covers(Vector2 localPoint) const override;

    Ref<Sprite> _sprite;
    SpriteFit _fit = SpriteFit::Contain;
    float _spriteScale = 1;             // units for each of the sprite's: for tiles, corners and layouts
    Gradient _gradient = Color::White;  // multiplies the sprite
    float _hitAlpha = 0;                // where the sprite has less, touches pass; for Contain and Stretch
};

// Without a texture it shows nothing.
class TextureImage final : public Graphic {
public:
    static const ObjectType<TextureImage> Type;

    Texture* GetTexture() const { return _texture; }
    void SetTexture(Texture* texture) { Change(_texture, Ref(texture)); }

    // The part that is shown, in fractions of the texture; beyond its edges it repeats.
    Rect GetUvRect() const { return {_uvOffset, _uvSize}; }
    void SetUvRect(Rect uv);

private:
    void Build(MeshBuilder& builder) override;

    Ref<Texture> _texture;
    Vector2 _uvOffset, _uvSize{1, 1};
};

}  // namespace Vantrell
