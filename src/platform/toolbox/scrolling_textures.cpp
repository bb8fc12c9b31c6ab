// Textures that flow by themselves, along a line in the world or across an image in a canvas.
#include <cmath>

#include "platform/canvas/image.h"
#include "platform/drawing/texture.h"
#include "platform/frame/frame_time.h"
#include "platform/objects/object_fields.h"
#include "platform/renderers/line_renderer.h"

namespace Vantrell {

namespace {

// Moves the texture along a line by adding a share of the frame's time to the renderer's offset,
// so the speed doesn't depend on the frame rate.
class ScrollMaterial final : public Component {
public:
    static const ObjectType<ScrollMaterial> Type;

private:
    void OnStart() override {
        // A renderer that was already set wins over the search.
        if (!_rendererOverride) _rendererOverride = GetObject()->GetComponentInChildren<LineRenderer>();
    }

    void OnFrame() override {
        // With no renderer there is nothing to move, so the component switches itself off.
        if (!_rendererOverride) return SetEnabled(false);
        const float offset = _rendererOverride->TextureOffset + _normalizedSpeed * FrameTime::Now().Step;
        // Keeps the fraction only, so the offset stays small and precise however long it runs: 1.1
        // becomes 0.1, and -0.1 with a negative speed becomes 0.9.
        _rendererOverride->TextureOffset = offset - std::floor(offset);
    }

    float _normalizedSpeed = 1;  // lengths of the texture in a second
    Ref<LineRenderer> _rendererOverride;
};

const ObjectType<ScrollMaterial> ScrollMaterial::Type{
    "ScrollMaterial",
    Field<&ScrollMaterial::_normalizedSpeed>(),
    Field<&ScrollMaterial::_rendererOverride>(),
};

// Works out the place from the time since launch instead of adding up steps, so images with equal
// speeds keep in step whenever they appear.
class ScrollRepeatingImage final : public Component {
public:
    static const ObjectType<ScrollRepeatingImage> Type;

private:
    void OnFrame() override {
        const Texture* texture = image->GetTexture();
        if (!texture) return;
        const Vector2 tile{float(texture->GetWidth()), float(texture->GetHeight())};
        // An image 300 wide with a texture of 100 shows 3 tiles at scale 1 and 6 smaller ones at
        // scale 2.
        image->SetUvRect(
            {ScrollSpeed * float(FrameTime::Now().SinceLaunch), image->GetTransform().GetSize() / tile * scale});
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

}  // namespace Vantrell
