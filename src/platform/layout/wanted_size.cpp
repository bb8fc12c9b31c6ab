/*
 * Passes an object's configured sizes on to the layouts and tells them of changes. Sizes that
 * aren't set go out as negative numbers, which GetWantedSizes skips, so other components can still
 * answer for them.
 */
#include "platform/layout/wanted_size.h"

#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<WantedSize> WantedSize::Type{
    "WantedSize",
    Field<&WantedSize::_minWidth>(),
    Field<&WantedSize::_preferredWidth>(),
    Field<&WantedSize::_flexibleWidth>(),
    Field<&WantedSize::_minHeight>(),
    Field<&WantedSize::_preferredHeight>(),
    Field<&WantedSize::_flexibleHeight>(),
    Field<&WantedSize::_ignoresLayout>(),
};

LayoutSizes WantedSize::GetLayoutSizes(Axis axis) {
    if (axis == Axis::Horizontal) return {_minWidth, _preferredWidth, _flexibleWidth};
    return {_minHeight, _preferredHeight, _flexibleHeight};
}

void WantedSize::SetIgnoresLayout(bool ignoresLayout) {
    _ignoresLayout = ignoresLayout;
    MarkChanged();
}

void WantedSize::Change(float& setting, float value) {
    if (std::exchange(setting, value) != value) MarkLayoutChanged(*this);
}

// The group around hears nothing from a child that has just left it.
void WantedSize::MarkChanged() const {
    // FindGroupAround finds no group for a child that ignores layout, so this note alone stops at
    // the child. The parent's own note makes the group close or open the gap.
    MarkLayoutChanged(*this);
    if (SceneObject* parent = GetObject()->GetParent()) parent->NoteShapeChange();
}

}  // namespace Vantrell
