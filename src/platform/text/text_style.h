// How letters look. The named styles are the asset "Text/Styles"; a label names one as its base, and markup may name
// others for parts of it. A style says only what it changes:
//   "Title": {"size": 72, "outline": {"width": 0.09, "color": "#2B2150"}, "shadow": {"offset": [0, -0.08]}}
// Outline, shadow, weight and spacing are fractions of the size. Together they may reach about 0.2 beyond a letter.
#pragma once

#include "platform/art/edging.h"
#include "platform/art/gradient.h"
#include "platform/drawing/material.h"

namespace Vantrell {

struct TextStyle {
    std::optional<float> Size{};
    std::optional<Vantrell::Color> Color{};
    std::optional<Vantrell::Gradient> Gradient{};  // over each line; multiplies the colour beside it
    std::optional<Border> Outline{};
    std::optional<Vantrell::Shadow> Shadow{};
    std::optional<float> Weight{};   // above 0 is bolder
    std::optional<float> Spacing{};  // between letters

    // Takes over what the other one says. Its gradient takes the place of this one's colour.
    void Apply(const TextStyle& other);

    // A material with the shader "Text/Default" is outline and shadow under a name; any other says nothing.
    static bool IsTextMaterial(const Material* material);
    static TextStyle FromMaterial(const Material* material);

    static constexpr auto Fields() {
        return FieldList(Field("size", &TextStyle::Size), Field("color", &TextStyle::Color),
                         Field("gradient", &TextStyle::Gradient), Field("outline", &TextStyle::Outline),
                         Field("shadow", &TextStyle::Shadow), Field("weight", &TextStyle::Weight),
                         Field("spacing", &TextStyle::Spacing));
    }
};

class TextStyles final : public Asset {
public:
    static const ObjectType<TextStyles> Type;

    static const TextStyle* Find(std::string_view name);  // null when there is none
    static void CheckName(const std::string& name);       // throws when there is none

private:
    ByName<TextStyle> _styles;
};

}  // namespace Vantrell
