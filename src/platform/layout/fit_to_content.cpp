#include "platform/layout/fit_to_content.h"

#include "platform/layout/layout.h"
#include "platform/layout/layout_group.h"
#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<FitToContent> FitToContent::Type{
    "FitToContent",
    Field<&FitToContent::_width>(),
    Field<&FitToContent::_height>(),
};

std::optional<float> FitToContent::GetFittedSize(Axis axis) const {
    const FitMode mode = axis == Axis::Horizontal ? _width : _height;
    if (!IsWorking() || mode == FitMode::Own) return std::nullopt;
    const LayoutGroup* group = FindGroupAround(*GetObject());
    if (group && group->SetsSizeOfChildren(axis)) return std::nullopt;
    const LayoutSizes sizes = GetWantedSizes(*GetObject(), axis);
    return mode == FitMode::Minimum ? sizes.Minimum : sizes.Preferred;
}

void FitToContent::Fit(Axis axis) const {
    const std::optional<float> fitted = GetFittedSize(axis);
    Vector2 size = GetTransform().GetSize();
    // A stretched rectangle may never hit the size exactly, and must come to rest all the same.
    constexpr float nearEnough = 0.01f;
    if (!fitted || std::abs(*fitted - Along(axis, size)) < nearEnough) return;
    SetAlong(axis, size, *fitted);
    GetTransform().SetSize(size);
}

}  // namespace Vantrell
