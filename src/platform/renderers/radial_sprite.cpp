/*
 * Passes fill, direction and angle to the shader of the sprite renderer on the same object, as
 * overrides of that renderer. OnEnable first makes sure of a material that has "_Fill", then sends
 * the values.
 */
#include "platform/renderers/radial_sprite.h"

#include <algorithm>

#include "foundation/log.h"
#include "platform/objects/object_fields.h"
#include "platform/renderers/sprite_renderer.h"

namespace Vantrell {

const ObjectType<RadialSprite> RadialSprite::Type{
    "RadialSprite",
    Field<&RadialSprite::_clockwise>(),
    Field<&RadialSprite::_invert>(),
    Field<&RadialSprite::_fill>(),
    Field<&RadialSprite::_rotation>(),
    Operation<&RadialSprite::SetFill>(),
};

void RadialSprite::OnEnable() {
    auto* renderer = GetComponent<SpriteRenderer>();
    if (!renderer) {
        Core::Log::Loggers::Game.Error("The RadialSprite of {0} needs a SpriteRenderer", GetObject()->GetPath());
        return SetEnabled(false);
    }
    // The renderer changes over to its own material first, so that others who share the old one
    // keep their shader.
    if (!renderer->GetMaterial() || !renderer->GetMaterial()->HasProperty("_Fill")) {
        renderer->GetOwnMaterial().SetShader(FindAsset<Shader>("Vantrell/Radial Sprite"));
    }
    UpdateRenderer();
}

void RadialSprite::SetFill(float fill) {
    _fill = std::clamp(fill, 0.0f, 1.0f);
    // Otherwise only the number is kept, and OnEnable sends it later.
    if (IsWorking()) UpdateRenderer();
}

void RadialSprite::UpdateRenderer() const {
    auto& values = GetComponent<SpriteRenderer>()->Overrides.Floats;
    values["_Fill"] = _fill;
    values["_Clockwise"] = _clockwise;
    values["_Invert"] = _invert;
    // Angles above 180 turn negative: 270 becomes -90 degrees, about -1.57 radians.
    values["_Rotation"] = float(_rotation > 180 ? _rotation - 360 : _rotation) * DegreesToRadians;
}

}  // namespace Vantrell
