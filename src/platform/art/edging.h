// What can be put around a shape or a letter. Shapes measure these in their units, texts in fractions of their size.
#pragma once

#include "foundation/json/fields.h"
#include "platform/objects/geometry.h"

namespace Vantrell {

struct Border {
    float Width = 0;
    Vantrell::Color Color = Color::Black;

    bool operator==(const Border&) const = default;
    static constexpr auto Fields() { return FieldList(Field("width", &Border::Width), Field("color", &Border::Color)); }
};

struct Shadow {
    Vector2 Offset{};
    float Blur = 0;    // it fades out over this length to both sides of its edge
    float Spread = 0;  // moves its edge outwards
    Vantrell::Color Color{0, 0, 0, 0.3f};

    bool operator==(const Shadow&) const = default;
    static constexpr auto Fields() {
        return FieldList(Field("offset", &Shadow::Offset), Field("blur", &Shadow::Blur),
                         Field("spread", &Shadow::Spread), Field("color", &Shadow::Color));
    }
};

}  // namespace Vantrell
