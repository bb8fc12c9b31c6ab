// Fixed-point numbers in JSON are their raw integers, 65536 for 1.0; a vector is an object with X and Y.
#pragma once

#include "engine/vectors.h"
#include "foundation/json/forms.h"

namespace Vantrell {

template <>
struct JsonForm<NOX::Fixed> {
    static int64_t To(NOX::Fixed value) { return value.raw; }
    static NOX::Fixed From(int64_t raw) { return NOX::Fixed::FromRaw(raw); }
};

template <>
struct JsonForm<NOX::Vector2D> {
    struct Coordinates {
        NOX::Fixed X, Y;
        static constexpr auto Fields() { return FieldList(Field<&Coordinates::X>(), Field<&Coordinates::Y>()); }
    };
    static Coordinates To(NOX::Vector2D value) { return {value.X, value.Y}; }
    static NOX::Vector2D From(Coordinates coordinates) { return {coordinates.X, coordinates.Y}; }
};

}  // namespace Vantrell
