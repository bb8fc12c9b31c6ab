// Room that stays free along the inner edges of a rectangle. In a file: {"left": 8, "top": 4}.
#pragma once

#include "foundation/json/fields.h"
#include "platform/layout/layout_element.h"

namespace Vantrell {

struct Padding {
    float Left = 0, Right = 0, Top = 0, Bottom = 0;

    // Layouts and lists count from the left and from the top.
    float AtStart(Axis axis) const { return axis == Axis::Horizontal ? Left : Top; }
    float AtEnd(Axis axis) const { return axis == Axis::Horizontal ? Right : Bottom; }
    float Total(Axis axis) const { return AtStart(axis) + AtEnd(axis); }

    bool operator==(const Padding&) const = default;
    static constexpr auto Fields() {
        return FieldList(Field("left", &Padding::Left), Field("right", &Padding::Right), Field("top", &Padding::Top),
                         Field("bottom", &Padding::Bottom));
    }
};

}  // namespace Vantrell
