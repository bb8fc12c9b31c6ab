/*
 * Ties objects to the state of a button without a controller between them. TabPage,
 * HideCanvasIfQelmButtonToggled and HideButtonWhenNotInteractive apply the present state once and
 * then subscribe, since an event only tells of changes that are still to come. SlideWhenButtonOn
 * compares the state with the one it showed last and starts a tween when they differ.
 */
#include "widgets/button/button_companions.h"

#include "platform/canvas/canvas.h"
#include "platform/objects/object_fields.h"
#include "platform/tweens/place_tweens.h"

namespace Vantrell::Game {

const ObjectType<HideCanvasIfQelmButtonToggled> HideCanvasIfQelmButtonToggled::Type{
    "HideCanvasIfQelmButtonToggled",
    Field<&HideCanvasIfQelmButtonToggled::_button>(),
};

const ObjectType<HideButtonWhenNotInteractive> HideButtonWhenNotInteractive::Type{
    "HideButtonWhenNotInteractive",
    Field<&HideButtonWhenNotInteractive::_targetAlpha>(),
    Field<&HideButtonWhenNotInteractive::_canvasGroup>(),
    Field<&HideButtonWhenNotInteractive::_target>(),
};

const ObjectType<SlideWhenButtonOn> SlideWhenButtonOn::Type{
    "SlideWhenButtonOn",
    Required<&SlideWhenButtonOn::_button>(),
    Field<&SlideWhenButtonOn::_onPosition>(),
    Field<&SlideWhenButtonOn::_seconds>(),
    Field<&SlideWhenButtonOn::_ease>(),
};

// Beside a toggle button: its page is active while it is selected.
class TabPage final : public Component {
public:
    static const ObjectType<TabPage> Type;

private:
    void OnStart() override {
        QelmButton* button = GetComponent<QelmButton>();
        _page->SetActive(button->Toggled());
        _changes = button->OnToggleChanged.Subscribe([this](bool toggled) { _page->SetActive(toggled); });
    }

    Ref<SceneObject> _page;
    Subscription _changes;
};

const ObjectType<TabPage> TabPage::Type{"TabPage", Required<&TabPage::_page>()};

void HideCanvasIfQelmButtonToggled::OnStart() {
    if (!_button) return;
    // The lambda keeps a Ref and tests it at each call, so an object without a canvas is simply
    // left alone.
    const auto apply = [canvas = Ref(GetComponent<Canvas>())](bool toggled) {
        if (canvas) canvas->SetEnabled(!toggled);
    };
    apply(_button->Toggled());
    _changes = _button->OnToggleChanged.Subscribe(apply);
}

void HideButtonWhenNotInteractive::OnEnable() {
    // What is found here stays in the field, so later enables skip the search. An authored
    // reference wins over the object's own component.
    if (!_target) _target = GetComponent<QelmButton>();
    if (!_canvasGroup) _canvasGroup = GetComponent<CanvasGroup>();
    if (!_target) return;
    // OnDisable ends the subscription, so changes made in the meantime are caught up on here.
    Apply(_target->IsInteractable());
    _changes = _target->OnInteractableChangedEvent.Subscribe<&HideButtonWhenNotInteractive::Apply>(this);
}

void HideButtonWhenNotInteractive::Apply(bool interactable) {
    if (!_canvasGroup) return;
    _canvasGroup->SetAlpha(interactable ? 1 : _targetAlpha);
    _canvasGroup->SetInteractable(interactable);
    _canvasGroup->SetTakesTouches(interactable);
}

// It asks in every frame, since a switch that is set by code tells nobody.
void SlideWhenButtonOn::OnLateFrame() {
    const bool isOn = _button && (_button->IsSwitchOn() || _button->Toggled());
    const std::optional<bool> before = std::exchange(_shown, isOn);
    // After OnEnable _shown is empty, and an empty optional equals neither true nor false, so the
    // first frame gets past this line even when the button is off.
    if (before == isOn) return;
    // The old tween has to go first, or two of them would write the same position when the state
    // flips in mid-slide.
    _slide.Kill();
    _slide = TweenAnchoredPosition(GetTransform(), isOn ? _onPosition : _offPosition, _seconds).SetEase(_ease);
    // The first state after enabling is jumped to; only a later change is seen to slide.
    if (!before) _slide.Complete();
}

}  // namespace Vantrell::Game
