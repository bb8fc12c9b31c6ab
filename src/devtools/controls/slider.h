// A knob that is dragged along its object's width. Its template is Testers/Slider.
#pragma once

#include "platform/objects/authored_event.h"
#include "platform/touch/pointer_handlers.h"

namespace Vantrell::Game {

class Slider final : public Component, public PointerHandler, public DragHandler {
public:
    static const ObjectType<Slider> Type;

    float GetValue() const { return _value; }
    // Both keep it within the range.
    void SetValue(float value);
    void SetValueWithoutNotify(float value);
    void SetInteractable(bool isInteractable);

    AuthoredEvent<float> OnValueChanged;

    void OnPointerDown(const PointerEvent& pointer) override { OnDrag(pointer); }
    void OnDrag(const PointerEvent& pointer) override;

private:
    void OnCreate() override { SetValueWithoutNotify(_value); }

    float _least = 0, _most = 1;
    float _value = 0;
    bool _isWhole = false;
    Ref<Transform> _knob;

    bool _isInteractable = true;
};

}  // namespace Vantrell::Game
