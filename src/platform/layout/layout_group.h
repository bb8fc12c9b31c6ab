// What all components share that arrange the children of their object: padding, alignment, and which children take
// part. Those are the active rectangles, but for the ones whose WantedSize says "_ignoresLayout". An object has one
// group. Places count from the upper left corner, rightwards and downwards.
#pragma once

#include <array>
#include <vector>

#include "platform/layout/layout_element.h"
#include "platform/layout/padding.h"

namespace Vantrell {

// Where children gather when they don't fill the room.
enum class ChildAlignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
constexpr auto DeclaredNames(ChildAlignment) {
    using enum ChildAlignment;
    return std::array{std::pair{TopLeft, "TopLeft"},        std::pair{Top, "Top"},
                      std::pair{TopRight, "TopRight"},      std::pair{Left, "Left"},
                      std::pair{Center, "Center"},          std::pair{Right, "Right"},
                      std::pair{BottomLeft, "BottomLeft"},  std::pair{Bottom, "Bottom"},
                      std::pair{BottomRight, "BottomRight"}};
}

class LayoutGroup : public Component, public LayoutElement {
public:
    static const ObjectType<LayoutGroup> Type;

    const Padding& GetPadding() const { return _padding; }
    void SetPadding(const Padding& padding) { Change(_padding, padding); }

    std::vector<SceneObject*> GetArrangedChildren() const;
    virtual bool SetsSizeOfChildren(Axis axis) const = 0;
    virtual void Arrange(Axis axis) = 0;  // horizontally first

protected:
    void OnEnable() override { MarkLayoutChanged(*this); }
    void OnDisable() override;

    template <class Value>
    void Change(Value& setting, const Value& value) {
        if (std::exchange(setting, value) != value) MarkLayoutChanged(*this);
    }
    float GetInnerSize(Axis axis) const;  // within the padding
    // Where a block of that size begins, by padding and alignment.
    float GetStartOffset(Axis axis, float size) const;

private:
    Padding _padding;
    ChildAlignment _alignment = ChildAlignment::TopLeft;
};

// The group that arranges this object; null when there is none.
LayoutGroup* FindGroupAround(const SceneObject& object);

// Hangs a rectangle on its parent's upper left corner, with its own left or upper edge at `position`.
void SetChildAlongAxis(SceneObject& child, Axis axis, float position, float size);

}  // namespace Vantrell
