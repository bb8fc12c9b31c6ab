#include "platform/layout/wanted_size.h"

#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<WantedSize> WantedSize::Type{
    "WantedSize",
    Field("_minWidth", &WantedSize::_minWidth),
    Field("_preferredWidth", &WantedSize::_preferredWidth),
    Field("_flexibleWidth", &WantedSize::_flexibleWidth),
    Field("_minHeight", &WantedSize::_minHeight),
    Field("_preferredHeight", &WantedSize::_preferredHeight),
    Field("_flexibleHeight", &WantedSize::_flexibleHeight),
    Field("_ignoresLayout", &WantedSize::_ignoresLayout),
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
    MarkLayoutChanged(*this);
    if (SceneObject* parent = GetObject()->GetParent()) parent->NoteShapeChange();
}

}  // namespace Vantrell
