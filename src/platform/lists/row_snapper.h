// Beside a RecyclingList: once that has slowed down, the nearest row glides into place. Disabling it ends the snapping.
//   {"component": "RowSnapper", "_viewportPivot": 0.5, "_itemPivot": 0.5}
#pragma once

#include "platform/lists/recycling_list.h"

namespace Vantrell {

class RowSnapper final : public Component {
public:
    static const ObjectType<RowSnapper> Type;

    bool IsSnapping() const { return _isSnapping && _list->IsGliding(); }

private:
    void OnCreate() override { _list = GetComponent<RecyclingList>(); }
    void OnFrame() override;
    void OnDisable() override { _isSnapping = false; }

    float _viewportPivot = 0.5f, _itemPivot = 0.5f;
    float _belowSpeed = 250;  // units a second
    float _seconds = 0.25f;

    Ref<RecyclingList> _list;
    bool _isSnapping = false;
};

}  // namespace Vantrell
