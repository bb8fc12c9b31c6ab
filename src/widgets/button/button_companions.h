// Components that follow the state of a button, so that a template needs no code to show it.
#pragma once

#include <optional>

#include "platform/canvas/canvas_group.h"
#include "platform/tweens/tween.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

// The canvas on its object is enabled exactly while the button is not the selected one.
class HideCanvasIfQelmButtonToggled final : public Component {
public:
    static const ObjectType<HideCanvasIfQelmButtonToggled> Type;

private:
    void OnStart() override;

    Ref<QelmButton> _button;
    Subscription _changes;
};

// Fades the group on its object, and lets touches through it, while the button is not interactable.
class HideButtonWhenNotInteractive final : public Component {
public:
    static const ObjectType<HideButtonWhenNotInteractive> Type;

private:
    void OnEnable() override;
    void OnDisable() override { _changes.End(); }
    void Apply(bool interactable);

    float _targetAlpha = 0;
    Ref<CanvasGroup> _canvasGroup;  // none: the one on its object
    Ref<QelmButton> _target;        // likewise
    Subscription _changes;
};

// Slides its object to another place while the button is switched on or selected: the knob of a switch.
class SlideWhenButtonOn final : public Component {
public:
    static const ObjectType<SlideWhenButtonOn> Type;

private:
    void OnCreate() override { _offPosition = GetTransform().GetAnchoredPosition().XY(); }
    void OnEnable() override { _shown.reset(); }
    void OnLateFrame() override;

    Ref<QelmButton> _button;
    Vector2 _onPosition;
    float _seconds = 0.2f;
    Ease _ease = Ease::OutBack;

    Vector2 _offPosition;
    std::optional<bool> _shown;
    Tween _slide;
};

}  // namespace Vantrell::Game
