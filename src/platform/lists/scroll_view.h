// Scrolls one rectangle, a child of the viewport, that holds all there is. For a few dozen things; beyond that, or
// for rows from a model, there is RecyclingList. The content usually has a layout group and FitToContent.
//   {"component": "ScrollView", "_content": "#options", "_direction": "Horizontal"}
#pragma once

#include "platform/lists/scroller.h"

namespace Vantrell {

class ScrollView final : public Scroller {
public:
    static const ObjectType<ScrollView> Type;

    Transform& GetContent() const { return *_content; }

private:
    void OnLateFrame() override;
    double GetContentSize() const override { return _content ? Along(GetDirection(), _content->GetSize()) : 0; }
    void ShowContent() override;

    Ref<Transform> _content;
};

}  // namespace Vantrell
