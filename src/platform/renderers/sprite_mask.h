// Shows nothing itself. Renderers with "_masking": "Inside" are seen only where the sprite of a mask is more than half
// opaque, and those with "Outside" only elsewhere. All masks that a camera sees count together.
#pragma once

#include "platform/renderers/sprite_renderer.h"

namespace Vantrell {

class SpriteMask final : public SpriteRenderer {
public:
    static const ObjectType<SpriteMask> Type;

    DrawOrder GetDrawOrder() const override { return {.SortingLayer = INT32_MIN}; }

private:
    void OnCreate() override;
};

}  // namespace Vantrell
