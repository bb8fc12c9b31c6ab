// The materials of animals and of what they wear. Each call makes a new one, which its renderer owns.
#pragma once

#include <memory>
#include <span>

#include "platform/drawing/material.h"
#include "platform/models/palette.h"

namespace Vantrell::Game {

struct ModelShaders {
    static constexpr std::string_view Part = "Vantrell/UnlitTransparentDepth";
    static constexpr std::string_view Clothes = "Unlit/UnlitTwoTextures";
    static constexpr std::string_view Array = "Vantrell/Texture Array";
    static constexpr std::string_view ArrayTransparent = "Vantrell/Texture Array Transparent";
    static constexpr std::string_view GlowArray = "Vantrell/Texture Array Glow";
};

std::shared_ptr<Material> MakePartMaterial(Texture* palette);
std::shared_ptr<Material> MakeClothesMaterial(Texture* ofWearer, Texture* own);
TextureSlot GetTextures(const Material& ofPartOrClothes);

// It owns the texture array, which copies of it only borrow.
std::shared_ptr<Material> MakeArrayMaterial(std::string_view shader, std::span<const TextureSlot> slots);

}  // namespace Vantrell::Game
