/*
 * Lays children out in a line by measuring them first and then handing out the room.
 * MeasureChildren turns them into sizes in the order of the line, and AddUp makes one total of
 * these. That total serves twice: with padding as the group's own wish to whatever is around it,
 * and without as the base on which ArrangeAlong shares out the room. Across the line no sharing is
 * needed, so ArrangeAcross treats children one by one.
 */
#include "platform/layout/line_layout.h"

#include <algorithm>

#include "platform/layout/fit_to_content.h"
#include "platform/layout/layout.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

LayoutSizes Measure(const SceneObject& child, Axis axis, ChildSizes kind) {
    if (kind == ChildSizes::Own) {
        // A parent is arranged before its children are fitted, so the rectangle may still have its
        // old size; the fitted one is asked for instead. Minimum and Preferred are equal, so
        // sharing out room leaves this size as it is.
        const auto* fit = child.GetComponent<FitToContent>();
        const std::optional<float> fitted = fit ? fit->GetFittedSize(axis) : std::nullopt;
        const float size = fitted.value_or(Along(axis, child.GetTransform().GetSize()));
        return {size, size, 0};
    }
    LayoutSizes sizes = GetWantedSizes(child, axis);
    if (kind == ChildSizes::Fill) sizes.Flexible = std::max(sizes.Flexible, 1.0f);
    return sizes;
}

}  // namespace

const ObjectType<LineLayout> LineLayout::Type{
    "LineLayout",
    LayoutGroup::Type,
    Field<&LineLayout::_spacing>(),
    Field<&LineLayout::_widths>(),
    Field<&LineLayout::_heights>(),
    Field<&LineLayout::_isReversed>(),
};
const ObjectType<HorizontalLayout> HorizontalLayout::Type{"HorizontalLayout", LineLayout::Type};
const ObjectType<VerticalLayout> VerticalLayout::Type{"VerticalLayout", LineLayout::Type};

std::vector<LineLayout::Child> LineLayout::MeasureChildren(Axis axis) const {
    std::vector<Child> children;
    for (SceneObject* child : GetArrangedChildren()) {
        children.push_back({child, Measure(*child, axis, GetChildSizes(axis))});
    }
    if (_isReversed) std::ranges::reverse(children);
    return children;
}

LayoutSizes LineLayout::AddUp(const std::vector<Child>& children, Axis axis) const {
    const bool isAlong = axis == GetDirection();
    const auto add = [&](float& total, float size) { total = isAlong ? total + size : std::max(total, size); };
    // An empty line must be left out here, as size() - 1 would wrap around to a huge number.
    const float gaps = isAlong && !children.empty() ? _spacing * static_cast<float>(children.size() - 1) : 0;
    LayoutSizes total{gaps, gaps, 0};
    for (const Child& child : children) {
        add(total.Minimum, child.sizes.Minimum);
        add(total.Preferred, child.sizes.Preferred);
        add(total.Flexible, child.sizes.Flexible);
    }
    return total;
}

LayoutSizes LineLayout::GetLayoutSizes(Axis axis) {
    const LayoutSizes total = AddUp(MeasureChildren(axis), axis);
    const float padding = GetPadding().Total(axis);
    // Flexible is a weight and not a length, so it gets no padding.
    return {total.Minimum + padding, total.Preferred + padding, total.Flexible};
}

void LineLayout::Arrange(Axis axis) {
    if (axis == GetDirection()) {
        ArrangeAlong(MeasureChildren(axis), axis);
    } else {
        ArrangeAcross(MeasureChildren(axis), axis);
    }
}

void LineLayout::ArrangeAlong(const std::vector<Child>& children, Axis axis) const {
    const LayoutSizes total = AddUp(children, axis);
    const float room = GetInnerSize(axis);
    const float wish = total.Preferred - total.Minimum;
    // Two children with minimum 50, preferred 100 and a gap of 10 total 110 and 210. A room of 160
    // grants half the wish, so both get 75. With less than 110 they keep their minimum and stick
    // out.
    const float granted = wish > 0 ? std::clamp((room - total.Minimum) / wish, 0.0f, 1.0f) : 0;
    // In a room of 300 the same two have 90 to spare; weights 1 and 2 add 30 and 60. Without a
    // flexible child nothing is spare, and the alignment decides where the block stands.
    const float spare = total.Flexible > 0 ? std::max(room - total.Preferred, 0.0f) : 0;

    float position = GetStartOffset(axis, total.Minimum + wish * granted + spare);
    for (const auto& [child, sizes] : children) {
        float size = sizes.Minimum + (sizes.Preferred - sizes.Minimum) * granted;
        if (spare > 0) size += spare * sizes.Flexible / total.Flexible;
        SetChildAlongAxis(*child, axis, position, size);
        position += size + _spacing;
    }
}

void LineLayout::ArrangeAcross(const std::vector<Child>& children, Axis axis) const {
    const float room = GetInnerSize(axis);
    for (const auto& [child, sizes] : children) {
        // The minimum wins even over the room: with a room of 100, a preferred 140 is cut to 100,
        // but a minimum of 120 stays 120.
        const float size = std::max(sizes.Minimum, sizes.Flexible > 0 ? room : std::min(room, sizes.Preferred));
        SetChildAlongAxis(*child, axis, GetStartOffset(axis, size), size);
    }
}

}  // namespace Vantrell
