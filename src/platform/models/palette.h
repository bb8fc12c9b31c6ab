// The texture of a model: a column for each colour, with its tone at the bottom of a shell and at the top.
// Several palettes make a texture array, so that a model of many parts needs one texture and one draw call.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "platform/drawing/texture.h"

namespace Vantrell {

struct Swatch {
    std::string Name;
    Color Top, Bottom;
    bool Glows = false;
};

class Palette final : public Texture {
public:
    static constexpr int Size = 32;

    explicit Palette(std::span<const Swatch> swatches);
    const std::vector<Swatch>& GetSwatches() const { return _swatches; }

private:
    std::vector<Swatch> _swatches;
};

// What one slot of an array shows. A texture that is no palette is left clear.
struct TextureSlot {
    const Texture* Main = nullptr;
    const Texture* Layer = nullptr;
    float MainStrength = 1, LayerStrength = 1;
};

// Two rows for each slot, with the layer to the right of the main palette.
std::unique_ptr<Texture> MakeTextureArray(std::span<const TextureSlot> slots);

}  // namespace Vantrell
