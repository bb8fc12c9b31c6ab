/*
 * Turns a sprite renderer into a mask as it is created, with the mask shader on a material of its
 * own.
 */
#include "platform/renderers/sprite_mask.h"

#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<SpriteMask> SpriteMask::Type{"SpriteMask", SpriteRenderer::Type};

void SpriteMask::OnCreate() {
    Masking = Masking::IsMask;
    GetOwnMaterial().SetShader(FindAsset<Shader>("Sprites/Mask"));
}

}  // namespace Vantrell
