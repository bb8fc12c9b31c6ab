// For scene files: what tells that a list goes on.
#include <algorithm>

#include "platform/canvas/canvas_group.h"
#include "platform/canvas/graphic.h"
#include "platform/lists/scroller.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/ease.h"

namespace Vantrell::Game {

// The look beside it is seen while a list rests at its left or lower end, and fades as it leaves it. With
// "_invertDirection" that is the other end.
class ScrollFade final : public Component {
public:
    static const ObjectType<ScrollFade> Type;

private:
    void OnStart() override {
        _look = GetComponent<Graphic>();
        if (!_look) return SetEnabled(false);
        _startAlpha = _look->GetColor().A;
    }

    void OnLateFrame() override {
        if (!_look || !_scrollRect) return;
        const auto position = static_cast<float>(_scrollRect->GetNormalizedPosition());
        const float fromEnd = _invertDirection ? 1 - position : position;
        const float nearness = _scrollTolerance > 0 ? 1 - std::clamp(fromEnd / _scrollTolerance, 0.0f, 1.0f) : 1;
        _look->SetAlpha(_startAlpha * nearness * Eased(Ease::InOutSine, nearness));
    }

    Ref<Scroller> _scrollRect;
    bool _invertDirection = false;
    float _scrollTolerance = 0.0125f;  // the share of the way after which it is gone

    Ref<Graphic> _look;
    float _startAlpha = 1;
};

const ObjectType<ScrollFade> ScrollFade::Type{
    "ScrollFade",
    Required<&ScrollFade::_scrollRect>(),
    Field<&ScrollFade::_invertDirection>(),
    Field<&ScrollFade::_scrollTolerance>(),
};

// The group beside it is seen for as long as something lies beyond the end of the viewport (Widgets/MoreBelow).
class ScrollHint final : public Component {
public:
    static const ObjectType<ScrollHint> Type;

private:
    void OnLateFrame() override {
        if (!_list) return;
        constexpr double margin = 30, fadeLength = 40;  // what is only a margin isn't missed
        const double hidden = _list->GetLargestOffset() - _list->GetOffset() - margin;
        _group->SetAlpha(static_cast<float>(std::clamp(hidden / fadeLength, 0.0, 1.0)));
    }
    void OnCreate() override { _group = GetComponent<CanvasGroup>(); }

    Ref<Scroller> _list;
    Ref<CanvasGroup> _group;
};

const ObjectType<ScrollHint> ScrollHint::Type{"ScrollHint", Field<&ScrollHint::_list>()};

}  // namespace Vantrell::Game
