#include "platform/lists/scroll_view.h"

#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<ScrollView> ScrollView::Type{
    "ScrollView",
    Scroller::Type,
    Required<&ScrollView::_content>(),
};

// The content's size may change at any time, and with it the place that gravity gives it.
void ScrollView::OnLateFrame() {
    Scroller::OnLateFrame();
    ShowContent();
}

// It hangs by its start on the viewport's start, so that it grows towards the end.
void ScrollView::ShowContent() {
    if (!_content) return;
    const Axis axis = GetDirection();
    const bool isHorizontal = axis == Axis::Horizontal;
    RectangleLayout layout = _content->GetLayout();
    SetAlong(axis, layout.SizeDelta, static_cast<float>(GetContentSize()));
    for (Vector2* fraction : {&layout.AnchorMin, &layout.AnchorMax, &layout.Pivot}) {
        SetAlong(axis, *fraction, isHorizontal ? 0 : 1);
    }
    SetAlong(axis, layout.AnchoredPosition, static_cast<float>(isHorizontal ? GetContentStart() : -GetContentStart()));
    _content->SetLayout(layout);
}

}  // namespace Vantrell
