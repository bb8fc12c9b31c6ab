#include "platform/lists/row_snapper.h"

#include <algorithm>

#include "platform/objects/object_fields.h"

namespace Vantrell {

const ObjectType<RowSnapper> RowSnapper::Type{
    "RowSnapper",
    Field<&RowSnapper::_viewportPivot>(),
    Field<&RowSnapper::_itemPivot>(),
    Field<&RowSnapper::_belowSpeed>(),
    Field<&RowSnapper::_seconds>(),
};

void RowSnapper::OnFrame() {
    if (!_list || _list->IsGliding()) return;
    _isSnapping = false;
    if (_list->IsDragging() || std::abs(_list->GetVelocity()) >= _belowSpeed) return;

    const auto distance = [&](const RowView* view) {
        return std::abs(_list->GetOffsetFor(view->ItemIndex, _viewportPivot, _itemPivot) - _list->GetOffset());
    };
    const std::vector<RowView*> views = _list->GetVisibleViews();
    const auto nearest = std::ranges::min_element(views, {}, distance);
    constexpr double nearEnough = 0.01;
    if (nearest == views.end() || distance(*nearest) < nearEnough) return;
    _isSnapping = true;
    _list->SmoothScrollTo((*nearest)->ItemIndex, _seconds, _viewportPivot, _itemPivot);
}

}  // namespace Vantrell
