// How a part of a button looks in another state: selected, switched on or off, or not interactable.
//   "_toggleImageOverrides": [{"Target": "#face", "ToggledColor": "$honey"}]
// What the part looked like before is captured once, and comes back when the state ends.
#pragma once

#include "foundation/json/fields.h"
#include "platform/canvas/image.h"
#include "platform/text/text.h"

namespace Vantrell::Game {

// For any look. Only an image has a sprite, and it keeps its own unless another one is named.
struct ToggleImageOverride {
    void CaptureDefaults();
    void Apply(bool revert) const;

    Ref<Graphic> Target;
    Ref<Sprite> ToggledSprite;
    Ref<Material> ToggledMaterial;
    Color ToggledColor = Color::White;
    Ref<Sprite> DefaultSprite;
    Ref<Material> DefaultMaterial;
    Color DefaultColor;

    static constexpr auto Fields() {
        using O = ToggleImageOverride;
        return FieldList(Field<&O::Target>(), Field<&O::ToggledSprite>(), Field<&O::ToggledMaterial>(),
                         Field<&O::ToggledColor>());
    }
};

struct ToggleTextOverride {
    void CaptureDefaults();
    void Apply(bool revert) const;

    Ref<Text> Target;
    Ref<Material> ToggledMaterial;
    Vantrell::Color Color = Vantrell::Color::White;
    Ref<Material> DefaultMaterial;
    Vantrell::Color DefaultColor;

    static constexpr auto Fields() {
        using O = ToggleTextOverride;
        return FieldList(Field<&O::Target>(), Field<&O::ToggledMaterial>(), Field<&O::Color>());
    }
};

}  // namespace Vantrell::Game
