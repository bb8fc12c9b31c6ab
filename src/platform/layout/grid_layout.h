// Children in cells of one size. With neither "_columns" nor "_rows" a line takes as many as there is room for.
//   {"component": "GridLayout", "_cellSize": [120, 160], "_spacing": [8, 8], "_columns": 3, "_alignment": "Top"}
#pragma once

#include "platform/layout/layout_group.h"

namespace Vantrell {

enum class Corner { UpperLeft, UpperRight, LowerLeft, LowerRight };
constexpr auto DeclaredNames(Corner) {
    return std::array{std::pair{Corner::UpperLeft, "UpperLeft"}, std::pair{Corner::UpperRight, "UpperRight"},
                      std::pair{Corner::LowerLeft, "LowerLeft"}, std::pair{Corner::LowerRight, "LowerRight"}};
}

class GridLayout : public LayoutGroup {
public:
    static const ObjectType<GridLayout> Type;

    Vector2 GetCellSize() const { return _cellSize; }
    void SetCellSize(Vector2 size) { Change(_cellSize, size); }
    Vector2 GetSpacing() const { return _spacing; }

    LayoutSizes GetLayoutSizes(Axis axis) override;
    bool SetsSizeOfChildren(Axis) const override { return true; }
    void Arrange(Axis axis) override;

protected:
    // What the cells get along an axis on which there are that many.
    virtual float GetSizeOfCells(Axis axis, int /*count*/) const { return Along(axis, _cellSize); }

private:
    int CountPlaces(Axis axis, int children) const;
    int CountUsed(Axis axis, int children) const;
    float GetExtent(Axis axis, int cells) const;

    Vector2 _cellSize{100, 100};
    Vector2 _spacing;
    int _columns = 0, _rows = 0;  // 0 leaves the count open. Where both are set, the columns hold.
    Corner _startCorner = Corner::UpperLeft;
    Axis _startAxis = Axis::Horizontal;  // along which the second child follows the first
};

}  // namespace Vantrell
