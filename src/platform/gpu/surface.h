// Texels that shaders can read. They are written without a graphics card, and handed to it when they are first drawn.
// Colours are multiplied by their alpha, and the lowest row comes first.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "platform/objects/geometry.h"

namespace Vantrell {

struct Picture;

using Rgba = std::array<uint8_t, 4>;

inline Rgba ToRgba(Color color) {
    const auto byte = [](float part) {
        return static_cast<uint8_t>(part > 0 ? (part < 1 ? part : 1) * 255 + 0.5f : 0);
    };
    return {byte(color.R), byte(color.G), byte(color.B), byte(color.A)};
}

// Either colours or distances.
struct Texels {
    int Width = 0, Height = 0;
    std::vector<Rgba> Colors{};
    std::vector<float> Distances{};

    static Texels FromPicture(const Picture& picture);
    Picture ToPicture() const;
};

// What the graphics card holds for an object; it is given back with the object.
struct GpuObjects;

struct Surface {
    enum class Content : uint8_t { Colors, Distances };
    struct Patch {
        int X, Y;
        Vantrell::Texels Texels;
    };

    int Width = 0, Height = 0;
    Content Holds = Content::Colors;
    bool Repeats = false;
    bool HasSmallerCopies = false;  // for texels that are shown much smaller than they are
    bool HasDepth = false;          // when it is drawn into
    int Samples = 1;                // likewise

    std::vector<Patch> Waiting{};  // each texel comes once, so what shows earlier ones isn't painted anew
    std::shared_ptr<GpuObjects> OnGpu{};
    bool IsSecondHand = false;  // what is on the card was another surface's, with the same size and content
};

// A part of a surface, in fractions of its size. A surface lives for as long as something shows a part of it.
struct SurfaceRegion {
    std::shared_ptr<Vantrell::Surface> Surface;
    Rect Uv{{0, 0}, {1, 1}};
};

}  // namespace Vantrell
