// Textures that flow by themselves: along a line or over a tiled sprite in the world, or across an image in a canvas.
#include <cmath>

#include "platform/canvas/image.h"
#include "platform/drawing/texture.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/renderers/line_renderer.h"
#include "platform/renderers/sprite_renderer.h"

namespace Vantrell::Game {

namespace {

// A tiled sprite moves by up to a tile, so its ends should lie out of sight.
class ScrollMaterial final : public Component {
public:
    static const ObjectType<ScrollMaterial> Type;

private:
    void OnStart() override {
        if (!_rendererOverride) _rendererOverride = GetObject()->GetComponentInChildren<Renderer>();
        if (auto* sprite = dynamic_cast<SpriteRenderer*>(_rendererOverride.Get())) _pivot = sprite->Pivot;
    }

    void OnFrame() override {
        const Vector2 way = _offset + _normalizedSpeed * FrameTime::Now().Step;
        _offset = {way.X - std::floor(way.X), way.Y - std::floor(way.Y)};
        if (auto* line = dynamic_cast<LineRenderer*>(_rendererOverride.Get())) {
            line->TextureOffset = _offset.X;
        } else if (auto* sprite = dynamic_cast<SpriteRenderer*>(_rendererOverride.Get()); sprite && sprite->Sprite) {
            sprite->Pivot = _pivot + _offset * sprite->Sprite->GetSize() * sprite->SpriteScale / sprite->GetRect().Size;
        } else {
            SetEnabled(false);
        }
    }

    Vector2 _normalizedSpeed{0, 1};  // lengths of the texture in a second; a line flows by X
    Ref<Renderer> _rendererOverride;
    Vector2 _offset, _pivot;
};

const ObjectType<ScrollMaterial> ScrollMaterial::Type{
    "ScrollMaterial",
    Field<&ScrollMaterial::_normalizedSpeed>(),
    Field<&ScrollMaterial::_rendererOverride>(),
};

class ScrollRepeatingImage final : public Component {
public:
    static const ObjectType<ScrollRepeatingImage> Type;

private:
    void OnFrame() override {
        const Texture* texture = image->GetTexture();
        if (!texture) return;
        const Vector2 tile{float(texture->GetWidth()), float(texture->GetHeight())};
        const auto scrolled = [](float speed) { return float(std::fmod(speed * FrameTime::Now().SinceLaunch, 1)); };
        image->SetUvRect(
            {{scrolled(ScrollSpeed.X), scrolled(ScrollSpeed.Y)}, image->GetTransform().GetSize() / tile * scale});
    }

    Vector2 ScrollSpeed;  // tiles in a second
    float scale = 1;      // texels for each unit
    Ref<TextureImage> image;
};

const ObjectType<ScrollRepeatingImage> ScrollRepeatingImage::Type{
    "ScrollRepeatingImage",
    Field<&ScrollRepeatingImage::ScrollSpeed>(),
    Field<&ScrollRepeatingImage::scale>(),
    Required<&ScrollRepeatingImage::image>(),
};

}  // namespace

}  // namespace Vantrell::Game
