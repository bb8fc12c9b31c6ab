// Says how much room an object wants, over what its look or group would say. What isn't named is left to those.
//   {"component": "WantedSize", "_preferredHeight": 64, "_flexibleWidth": 1}
//   {"component": "WantedSize", "_ignoresLayout": true}   for a background or badge among arranged children
#pragma once

#include "platform/layout/layout_element.h"

namespace Vantrell {

class WantedSize final : public Component, public LayoutElement {
public:
    static const ObjectType<WantedSize> Type;

    LayoutSizes GetLayoutSizes(Axis axis) override;
    int GetLayoutPriority() const override { return 1; }

    // A negative size takes the wish back.
    void SetMinimum(Axis axis, float size) { Change(axis == Axis::Horizontal ? _minWidth : _minHeight, size); }
    void SetPreferred(Axis axis, float size) {
        Change(axis == Axis::Horizontal ? _preferredWidth : _preferredHeight, size);
    }

    bool IgnoresLayout() const { return _ignoresLayout; }
    void SetIgnoresLayout(bool ignoresLayout);

private:
    void OnEnable() override { MarkChanged(); }
    void OnDisable() override { MarkChanged(); }
    void Change(float& setting, float value);
    void MarkChanged() const;

    float _minWidth = -1, _preferredWidth = -1, _flexibleWidth = -1;
    float _minHeight = -1, _preferredHeight = -1, _flexibleHeight = -1;
    bool _ignoresLayout = false;
};

}  // namespace Vantrell
