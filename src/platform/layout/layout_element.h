// How a component tells layouts how much room its object wants. A look fills it in: a picture wants its sprite's size,
// a text the size of its lines. Widths are settled before heights are asked for, so a height may follow from the
// rectangle's width. Whenever the answer may have become another one, the component calls MarkLayoutChanged; also when
// it is enabled and disabled, since only working components are asked.
#pragma once

#include <array>
#include <cstdint>
#include <utility>

#include "platform/objects/scene_object.h"

namespace Vantrell {

enum class Axis : uint8_t { Horizontal, Vertical };
constexpr auto DeclaredNames(Axis) {
    return std::array{std::pair{Axis::Horizontal, "Horizontal"}, std::pair{Axis::Vertical, "Vertical"}};
}

constexpr float Along(Axis axis, const Vector2& vector) { return axis == Axis::Horizontal ? vector.X : vector.Y; }
constexpr void SetAlong(Axis axis, Vector2& vector, float value) {
    (axis == Axis::Horizontal ? vector.X : vector.Y) = value;
}
constexpr Axis Across(Axis axis) { return axis == Axis::Horizontal ? Axis::Vertical : Axis::Horizontal; }

// Along one axis. A negative number leaves the answer to the object's other components.
struct LayoutSizes {
    float Minimum = -1;
    float Preferred = -1;
    float Flexible = -1;  // its share of the room that is left over, as a weight against its siblings
};

class LayoutElement {
public:
    virtual ~LayoutElement() = default;
    virtual LayoutSizes GetLayoutSizes(Axis axis) = 0;
    // Of several on one object the highest priority answers; among equals the largest size holds.
    virtual int GetLayoutPriority() const { return 0; }
};

// The layouts around and on the object are worked out again before the next picture. Cheap, however often it is called.
inline void MarkLayoutChanged(const Component& component) { component.GetObject()->NoteShapeChange(); }

}  // namespace Vantrell
