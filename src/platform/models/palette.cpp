/*
 * Writes swatches into small textures, one column each, with the bottom tone in the first row and
 * the top tone in the second. A Palette is one such block, and MakeTextureArray stacks the blocks
 * of many slots from the swatches that palettes keep.
 */
#include "platform/models/palette.h"

namespace Vantrell {

namespace {

Texels ClearTexels(int width, int height) { return {width, height, std::vector<Rgba>(size_t(width) * height)}; }

void WriteSwatches(Texels& texels, int x, int y, std::span<const Swatch> swatches, float strength) {
    const auto texel = [&](Color color) {
        // Colours are multiplied by their alpha: red 0.8 with alpha 0.5 at strength 0.5 is stored
        // as 0.2 with alpha 0.25.
        const float share = color.A * strength;
        return ToRgba({color.R * share, color.G * share, color.B * share, share});
    };
    for (const Swatch& swatch : swatches) {
        texels.Colors[y * texels.Width + x] = texel(swatch.Bottom);
        texels.Colors[(y + 1) * texels.Width + x++] = texel(swatch.Top);
    }
}

Texels ToTexels(std::span<const Swatch> swatches) {
    Texels texels = ClearTexels(Palette::Size, 2);
    WriteSwatches(texels, 0, 0, swatches, 1);
    return texels;
}

}  // namespace

Palette::Palette(std::span<const Swatch> swatches)
    : Texture(ToTexels(swatches)), _swatches(swatches.begin(), swatches.end()) {
    // Smaller copies would mix neighbouring columns, which are unrelated colours.
    GetSurface()->HasSmallerCopies = false;
}

std::unique_ptr<Texture> MakeTextureArray(std::span<const TextureSlot> slots) {
    Texels texels = ClearTexels(2 * Palette::Size, 2 * static_cast<int>(slots.size()));
    const auto write = [&](const Texture* texture, int x, int y, float strength) {
        // Null also fails this cast, so a slot without a layer stays clear there.
        if (auto* palette = dynamic_cast<const Palette*>(texture)) {
            WriteSwatches(texels, x, y, palette->GetSwatches(), strength);
        }
    };
    for (int y = 0; const TextureSlot& slot : slots) {
        write(slot.Main, 0, y, slot.MainStrength);
        // Colour 4 of the layer in slot 3 lands in column 36, rows 6 and 7.
        write(slot.Layer, Palette::Size, y, slot.LayerStrength);
        y += 2;
    }
    auto array = std::make_unique<Texture>(std::move(texels));
    array->GetSurface()->HasSmallerCopies = false;
    return array;
}

}  // namespace Vantrell
