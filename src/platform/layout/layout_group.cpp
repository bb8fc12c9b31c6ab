/*
 * Gives arranging components their common tools: which children to arrange, where a block of them
 * begins, and how one child is placed along one axis. FindGroupAround tests a child just as
 * GetArrangedChildren does, so both agree on who belongs to a group. The axes are handled apart,
 * since a layout pass settles widths before heights.
 */
#include "platform/layout/layout_group.h"

#include "platform/layout/wanted_size.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {

bool TakesPartInLayout(const SceneObject& object) {
    if (!object.IsActive() || !object.GetTransform().IsRectangle()) return false;
    const auto* wanted = object.GetComponent<WantedSize>();
    return !(wanted && wanted->IsWorking() && wanted->IgnoresLayout());
}

}  // namespace

const ObjectType<LayoutGroup> LayoutGroup::Type{
    "LayoutGroup",
    Field<&LayoutGroup::_padding>(),
    Field<&LayoutGroup::_alignment>(),
};

std::vector<SceneObject*> LayoutGroup::GetArrangedChildren() const {
    std::vector<SceneObject*> children = GetObject()->GetChildren();
    std::erase_if(children, [](const SceneObject* child) { return !TakesPartInLayout(*child); });
    return children;
}

// Children that fit their content are their own masters again.
void LayoutGroup::OnDisable() {
    MarkLayoutChanged(*this);
    for (SceneObject* child : GetArrangedChildren()) child->NoteShapeChange();
}

float LayoutGroup::GetInnerSize(Axis axis) const {
    return Along(axis, GetTransform().GetSize()) - _padding.Total(axis);
}

float LayoutGroup::GetStartOffset(Axis axis, float size) const {
    const int number = static_cast<int>(_alignment);
    // The alignments stand in rows of three, so the column gives the horizontal halves and the row
    // the vertical ones: Right is 5, hence 2 and 1. With 100 left over and a padding of 10, Center
    // begins at 60.
    const int halves = axis == Axis::Horizontal ? number % 3 : number / 3;
    return _padding.AtStart(axis) + (GetInnerSize(axis) - size) * static_cast<float>(halves) / 2;
}

LayoutGroup* FindGroupAround(const SceneObject& object) {
    auto* group = object.GetParent() ? object.GetParent()->GetComponent<LayoutGroup>() : nullptr;
    return group && group->IsWorking() && TakesPartInLayout(object) ? group : nullptr;
}

void SetChildAlongAxis(SceneObject& child, Axis axis, float position, float size) {
    Transform& place = child.GetTransform();
    RectangleLayout layout = place.GetLayout();
    // Taken over before the anchors meet in one point, or the size on the other axis could change
    // with them.
    layout.SizeDelta = place.GetSize();
    layout.AnchorMin = layout.AnchorMax = {0, 1};
    SetAlong(axis, layout.SizeDelta, size);
    if (axis == Axis::Horizontal) {
        layout.AnchoredPosition.X = position + size * layout.Pivot.X;
    } else {
        // Y grows upwards here: position 10, size 40 and pivot 0.5 give -30.
        layout.AnchoredPosition.Y = -position - size * (1 - layout.Pivot.Y);
    }
    place.SetLayout(layout);
}

}  // namespace Vantrell
