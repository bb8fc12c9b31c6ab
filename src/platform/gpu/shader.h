// A program for the graphics card, by name: "Vantrell/Radial Sprite" is data/shaders/vantrell/radial_sprite.glsl.
// The file is put after common.glsl, which tells what it may use. Besides GLSL it may have
//   uniform vec4 _Color = vec4(1, 1, 1, 1);     a property, with the value that holds until a material sets another
//   #pragma blend Alpha|Add|Replace|Nothing     #pragma depth Test|Write|Ignore     #pragma cull None|Back|Front
//   #pragma queue 3000                          #include "model.glsl", a file right inside data/shaders
#pragma once

#include <map>

#include "platform/gpu/surface.h"
#include "platform/objects/asset.h"

namespace Vantrell {

// What has a lower queue is drawn earlier. Up to LastOpaque things come before all others, whatever their order.
struct RenderQueue {
    static constexpr int Opaque = 2000, LastOpaque = 2500, Transparent = 3000;
};

class Shader final : public Asset {
public:
    static const ObjectType<Shader> Type;

    enum class Blending : uint8_t { Alpha, Add, Replace, Nothing };
    enum class DepthUse : uint8_t { Test, Write, Ignore };
    enum class Culling : uint8_t { None, Back, Front };
    struct Property {
        enum class Kind : uint8_t { Float, Vector, Texture } Holds;
        std::array<float, 4> Default{};
    };

    std::string Source;  // plain GLSL, with the common part
    std::map<std::string, Property, std::less<>> Properties;
    Blending Blend = Blending::Alpha;
    DepthUse Depth = DepthUse::Test;
    Culling Cull = Culling::None;
    int Queue = RenderQueue::Transparent;
};

}  // namespace Vantrell
