// A look that shows one sprite printed on another, which gives it its outline and its shading: a pattern on a cloth.
//   "look": {"component": "MaskedImage", "_sprite": "Clans/Patterns/Dots", "_mask": "Clans/Shapes/Round"}
// Both are drawings on sheets of the same size, stretched over the rectangle. Without either it shows nothing.
#pragma once

#include "platform/art/sprite.h"
#include "platform/canvas/graphic.h"

namespace Vantrell {

class MaskedImage final : public Graphic {
public:
    static const ObjectType<MaskedImage> Type;

    void SetSprite(Sprite* sprite) { Change(_sprite, Ref(sprite)); }
    void SetMask(Sprite* mask) { Change(_mask, Ref(mask)); }

private:
    void Build(MeshBuilder& builder) override;

    Ref<Sprite> _sprite, _mask;
};

}  // namespace Vantrell
