/*
 * Multiplies a sprite with its mask texel by texel and shows the result, taken from the colour
 * atlas, as a single quad.
 */
#include "platform/canvas/masked_image.h"

#include <algorithm>
#include <cmath>

#include "foundation/format.h"
#include "platform/art/mesh_builder.h"
#include "platform/art/texel_atlas.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

// Works on its own copy. A part of 255 in the mask keeps the value, 0 clears it, and 128 by 128
// gives 64. Stopping at the shorter list avoids reading past either end.
Texels Multiplied(Texels texels, const Texels& by) {
    for (size_t i = 0; i < std::min(texels.Colors.size(), by.Colors.size()); ++i) {
        for (size_t part = 0; part < 4; ++part)
            texels.Colors[i][part] = static_cast<uint8_t>(texels.Colors[i][part] * by.Colors[i][part] / 255);
    }
    return texels;
}

}  // namespace

const ObjectType<MaskedImage> MaskedImage::Type{
    "MaskedImage",
    Graphic::Type,
    Field<&MaskedImage::_sprite>(),
    Field<&MaskedImage::_mask>(),
};

void MaskedImage::Build(MeshBuilder& builder) {
    if (!_sprite || !_mask) return;
    // Each pair is painted once for every power of two that it is shown at.
    const float pixels = std::clamp(builder.Area.Size.X * builder.PixelsPerUnit, 16.0f, 1024.0f);
    // A width of 150 pixels is painted at 256, so small changes of scale share one picture. Both
    // limits above are powers of two, so rounding up never exceeds 1024. The mask alone sets the
    // scale for both sprites.
    const float width = std::exp2(std::ceil(std::log2(pixels))), texelsPerUnit = width / _mask->GetSize().X;
    const SurfaceRegion region =
        GetColorAtlas().Get(Format("{0} on {1}:{2}", _sprite->GetInstanceId(), _mask->GetInstanceId(), width),
                            [&] { return Multiplied(_sprite->Paint(texelsPerUnit), _mask->Paint(texelsPerUnit)); });
    builder.AddQuad(builder.Area, region, {}, Color::White);
}

}  // namespace Vantrell
