// Texels for materials, lines and texture images. Unlike a sprite a texture has a surface of its own, and repeats.
// Every sprite can be named as a texture; a drawing is then painted with two texels for each unit of its size.
#pragma once

#include "platform/gpu/surface.h"
#include "platform/objects/asset.h"

namespace Vantrell {

class Texture : public Asset {
public:
    static const ObjectType<Texture> Type;

    Texture() = default;
    explicit Texture(Texels texels);

    int GetWidth() const { return _surface->Width; }
    int GetHeight() const { return _surface->Height; }
    const std::shared_ptr<Surface>& GetSurface() const { return _surface; }

private:
    std::shared_ptr<Surface> _surface = std::make_shared<Surface>(Surface{1, 1});
};

}  // namespace Vantrell
