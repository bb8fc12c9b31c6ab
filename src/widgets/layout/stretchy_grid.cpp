// For scene files: a GridLayout whose cells grow or shrink until the columns and rows that are in use fill the
// rectangle.
//   {"component": "StretchyGridLayoutGroup", "_columns": 3, "_spacing": [8, 8]}
#include "platform/layout/grid_layout.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

class StretchyGridLayoutGroup final : public GridLayout {
public:
    static const ObjectType<StretchyGridLayoutGroup> Type;

private:
    float GetSizeOfCells(Axis axis, int count) const override {
        const auto cells = static_cast<float>(count);
        return (Along(axis, GetTransform().GetSize()) - Along(axis, GetSpacing()) * (cells - 1)) / cells;
    }
};

const ObjectType<StretchyGridLayoutGroup> StretchyGridLayoutGroup::Type{"StretchyGridLayoutGroup", GridLayout::Type};

}  // namespace Vantrell::Game
