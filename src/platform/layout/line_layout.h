// Children in one row, or in one column.
//   {"component": "VerticalLayout", "_spacing": 8, "_padding": {"top": 16}, "_widths": "Fill", "_heights": "Wanted"}
// Along the line each child gets its minimum, then all grow alike towards what they prefer, and the flexible ones share
// what is left.
#pragma once

#include "platform/layout/layout_group.h"

namespace Vantrell {

enum class ChildSizes {
    Own,     // as their rectangles are
    Wanted,  // what their looks, groups and WantedSize ask for
    Fill,    // likewise, and all of them are flexible
};
constexpr auto DeclaredNames(ChildSizes) {
    return std::array{std::pair{ChildSizes::Own, "Own"}, std::pair{ChildSizes::Wanted, "Wanted"},
                      std::pair{ChildSizes::Fill, "Fill"}};
}

class LineLayout : public LayoutGroup {
public:
    static const ObjectType<LineLayout> Type;

    void SetSpacing(float spacing) { Change(_spacing, spacing); }
    void SetReversed(bool isReversed) { Change(_isReversed, isReversed); }  // the last child comes first
    void SetChildSizes(Axis axis, ChildSizes sizes) { Change(axis == Axis::Horizontal ? _widths : _heights, sizes); }

    LayoutSizes GetLayoutSizes(Axis axis) override;
    bool SetsSizeOfChildren(Axis axis) const override { return GetChildSizes(axis) != ChildSizes::Own; }
    void Arrange(Axis axis) override;

private:
    struct Child {
        SceneObject* object;
        LayoutSizes sizes;
    };
    virtual Axis GetDirection() const = 0;
    ChildSizes GetChildSizes(Axis axis) const { return axis == Axis::Horizontal ? _widths : _heights; }
    std::vector<Child> MeasureChildren(Axis axis) const;
    LayoutSizes AddUp(const std::vector<Child>& children, Axis axis) const;  // without the padding
    void ArrangeAlong(const std::vector<Child>& children, Axis axis) const;
    void ArrangeAcross(const std::vector<Child>& children, Axis axis) const;

    float _spacing = 0;
    ChildSizes _widths = ChildSizes::Own;
    ChildSizes _heights = ChildSizes::Own;
    bool _isReversed = false;
};

class HorizontalLayout final : public LineLayout {
public:
    static const ObjectType<HorizontalLayout> Type;

private:
    Axis GetDirection() const override { return Axis::Horizontal; }
};

class VerticalLayout final : public LineLayout {
public:
    static const ObjectType<VerticalLayout> Type;

private:
    Axis GetDirection() const override { return Axis::Vertical; }
};

}  // namespace Vantrell
