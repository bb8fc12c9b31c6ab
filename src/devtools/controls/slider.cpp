/*
 * Keeps a number within a range and shows it by the knob's anchors. Drags and callers of SetValue
 * both end in SetValueWithoutNotify, which alone rounds, limits and moves the knob.
 */
#include "devtools/controls/slider.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/canvas.h"
#include "platform/canvas/graphic.h"
#include "platform/objects/object_fields.h"

namespace Vantrell::Game {

const ObjectType<Slider> Slider::Type{
    "Slider",
    Field<&Slider::_least>(),
    Field<&Slider::_most>(),
    Field<&Slider::_value>(),
    Field<&Slider::_isWhole>(),
    Required<&Slider::_knob>(),
    Field<&Slider::OnValueChanged>(),
};

void Slider::SetValueWithoutNotify(float value) {
    // Rounding comes before the limits, so it can't lead out of the range. In whole steps from 0
    // to 10, 7.6 becomes 8 and the knob sits at 0.8.
    _value = std::max(_least, std::min(_isWhole ? std::round(value) : value, _most));
    RectangleLayout knob = _knob->GetLayout();
    // A range without extent would divide by zero, so the knob then stays at the start.
    knob.AnchorMin.X = knob.AnchorMax.X = _most > _least ? (_value - _least) / (_most - _least) : 0;
    _knob->SetLayout(knob);
}

void Slider::SetValue(float value) {
    const float before = _value;
    SetValueWithoutNotify(value);
    if (_value != before) OnValueChanged.Raise(_value);
}

void Slider::SetInteractable(bool isInteractable) {
    _isInteractable = isInteractable;
    _knob->GetObject()->GetComponent<Graphic>()->SetColor({1, 1, 1, isInteractable ? 1 : 0.4f});
}

void Slider::OnDrag(const PointerEvent& pointer) {
    const Transform& groove = _knob->GetObject()->GetParent()->GetTransform();
    const auto point = ScreenToLocal(groove, pointer.Position);
    if (!_isInteractable || !point) return;
    const Rect way = groove.GetRect();
    // On a groove from -100 to 100, a finger at 50 gives 0.75. Beyond the ends the result leaves
    // the range, and SetValue brings it back.
    SetValue(std::lerp(_least, _most, (point->X - way.Min.X) / way.Size.X));
}

}  // namespace Vantrell::Game
