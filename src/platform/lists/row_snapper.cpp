/*
 * Once the list's finger, glide and swing leave it slow enough, asks it for the nearest row and
 * has it glide there with the same two pivots.
 */
#include "platform/lists/row_snapper.h"

#include <cmath>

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

    const RowView* nearest = _list->FindNearestView(_viewportPivot, _itemPivot);
    if (!nearest) return;
    const double way = _list->GetOffsetFor(nearest->ItemIndex, _viewportPivot, _itemPivot) - _list->GetOffset();
    constexpr double nearEnough = 0.01;
    // Without this, a row already in place would be sent on another glide as soon as the last one
    // ended.
    if (std::abs(way) < nearEnough) return;
    _isSnapping = true;
    _list->SmoothScrollTo(nearest->ItemIndex, _seconds, _viewportPivot, _itemPivot);
}

}  // namespace Vantrell
