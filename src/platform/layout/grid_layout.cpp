#include "platform/layout/grid_layout.h"

#include <algorithm>

#include "platform/objects/object_fields.h"

namespace Vantrell {

namespace {
int CountLines(int cells, int perLine) { return (cells + perLine - 1) / perLine; }
}  // namespace

const ObjectType<GridLayout> GridLayout::Type{
    "GridLayout",
    LayoutGroup::Type,
    Field<&GridLayout::_cellSize>(),
    Field<&GridLayout::_spacing>(),
    Field<&GridLayout::_columns>(),
    Field<&GridLayout::_rows>(),
    Field<&GridLayout::_startCorner>(),
    Field<&GridLayout::_startAxis>(),
};

float GridLayout::GetExtent(Axis axis, int cells) const {
    return static_cast<float>(cells) * Along(axis, _cellSize) +
           static_cast<float>(std::max(cells - 1, 0)) * Along(axis, _spacing);
}

// How many cells may stand side by side along the axis; at least one.
int GridLayout::CountPlaces(Axis axis, int children) const {
    const int most = std::max(children, 1);
    if (_columns > 0) return axis == Axis::Horizontal ? _columns : CountLines(most, _columns);
    if (_rows > 0) return axis == Axis::Vertical ? _rows : CountLines(most, _rows);
    const float stride = Along(axis, _cellSize + _spacing);
    if (stride <= 0) return most;
    constexpr float rounding = 0.001f;
    const float fitting = (GetInnerSize(axis) + Along(axis, _spacing) + rounding) / stride;
    return static_cast<int>(std::clamp(fitting, 1.0f, static_cast<float>(most)));
}

int GridLayout::CountUsed(Axis axis, int children) const {
    const int perLine = CountPlaces(_startAxis, children);
    return axis == _startAxis ? std::min(perLine, children) : CountLines(children, perLine);
}

LayoutSizes GridLayout::GetLayoutSizes(Axis axis) {
    const int children = static_cast<int>(GetArrangedChildren().size());
    const auto withPadding = [&](int cells) { return GetPadding().Total(axis) + GetExtent(axis, cells); };
    if (_columns <= 0 && _rows <= 0 && axis == _startAxis) {
        return {withPadding(1), withPadding(static_cast<int>(std::ceil(std::sqrt(children))))};
    }
    const bool isFixed = _columns > 0 ? axis == Axis::Horizontal : _rows > 0 && axis == Axis::Vertical;
    const float size = withPadding(isFixed ? CountPlaces(axis, children) : CountUsed(axis, children));
    return {size, size};
}

void GridLayout::Arrange(Axis axis) {
    const std::vector<SceneObject*> children = GetArrangedChildren();
    const int count = static_cast<int>(children.size());
    if (count == 0) return;
    const int perLine = CountPlaces(_startAxis, count);
    const int used = CountUsed(axis, count);
    const float start = GetStartOffset(axis, GetExtent(axis, used));
    const float size = GetSizeOfCells(axis, used);
    const bool isFromFarEnd = static_cast<int>(_startCorner) & (axis == Axis::Horizontal ? 1 : 2);
    for (int i = 0; i < count; ++i) {
        const int cell = axis == _startAxis ? i % perLine : i / perLine;
        const auto cellsBefore = static_cast<float>(isFromFarEnd ? used - 1 - cell : cell);
        SetChildAlongAxis(*children[i], axis, start + (size + Along(axis, _spacing)) * cellsBefore, size);
    }
}

}  // namespace Vantrell
