// The button of every screen: a plain one, a toggle of which one in its group is selected, or a switch.
// A click is a press and a release that neither left the button nor scrolled the list around it. The first three
// sequencers on its object, if there are three, play on press, on release and when a press is abandoned.
// Screens begin with the templates in data/templates/widgets.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "app/audio/ui_sounds.h"
#include "app/screens/widget_bases.h"
#include "platform/touch/pointer_handlers.h"
#include "widgets/button/look_overrides.h"
#include "widgets/button/toggle_button_group.h"
#include "widgets/sequencer/sequencer.h"

namespace Vantrell::Game {

enum class QelmButtonType : int { Default, Toggle, Switch };
constexpr auto DeclaredNames(QelmButtonType) {
    using enum QelmButtonType;
    return std::array{std::pair{Default, "Default"}, std::pair{Toggle, "Toggle"}, std::pair{Switch, "Switch"}};
}

// A component that closes screens on a click derives from this as well; the button beside it then has the closing
// sound.
class ClosesOnClick {
public:
    virtual ~ClosesOnClick() = default;
};

// Marks an object inside a button that is only active while the button is interactable.
class UIShineEffect final : public Component {
public:
    static const ObjectType<UIShineEffect> Type;
};

class QelmButton final : public Clickable, public PointerHandler {
public:
    static const ObjectType<QelmButton> Type;

    void Initialize();  // its creation does this; once

    bool IsPressed() const { return _pressed; }  // the finger is still down
    // One that isn't still moves under the finger, but doesn't click.
    bool IsInteractable() const { return _interactable; }
    void SetIsInteractable(bool interactable);

    // The selected toggle ignores the player. These two leave the rest of its group alone.
    bool Toggled() const { return _toggled; }
    void ToggleSelect() { SetToggled(true); }
    void ToggleDeselect() { SetToggled(false); }
    ToggleGroupName GetToggleGroup() const { return _group; }
    void SetAutoToggle(bool autoToggle) { _autoToggle = autoToggle; }  // without it a click selects nothing

    bool IsSwitchOn() const { return _switchOn; }
    void SetSwitch(bool on);  // raises nothing

    // What a click does, whatever the button's state, and without its animation.
    void FakeClick();
    void ClearEvents();  // of press, exit and click; the sound goes with them
    void ToggleElement(SceneObject* element);
    void SetImageAndTextOverrides(std::span<const ToggleImageOverride> images,
                                  std::span<const ToggleTextOverride> texts, bool revert);

    bool ActsAtOnce() const override { return _actsAtOnce; }
    void OnPointerDown(const PointerEvent& pointer) override;
    void OnPointerUp(const PointerEvent& pointer) override;
    void OnPointerExit(const PointerEvent& pointer) override;

    AuthoredEvent<> OnPointerDownCallback;  // only while it isn't interactable
    AuthoredEvent<> OnPointerExitCallback;  // a press was abandoned
    AuthoredEvent<> OnPointerUpInactiveCallback;
    AuthoredEvent<bool> OnSwitchChangedCallback;
    Event<bool> OnInteractableChangedEvent;
    Event<bool> OnToggleChanged;

private:
    void OnCreate() override { Initialize(); }
    void OnEnable() override { LetGo(); }
    void OnDestroy() override;
    void SetToggled(bool toggled);
    void SelectInGroup();
    void ChangeStateAfterClick();
    void Abandon();
    void LetGo();
    void PlayClickSound() const;

    QelmButtonType _buttonType = QelmButtonType::Default;
    ToggleGroupName _group = ToggleGroupName::Group0;
    bool _isDefaultOn = false;
    bool _autoToggle = true;
    std::vector<ToggleImageOverride> _toggleImageOverrides, _switchOnImageOverrides, _switchOffImageOverrides,
        _disabledImageOverrides;
    std::vector<ToggleTextOverride> _toggleTextOverrides, _switchOnTextOverrides, _switchOffTextOverrides,
        _disabledTextOverrides;
    Ref<SceneObject> _sequencerElementOverride;  // has the sequencers instead of its own object
    bool _invalidateOnDrag = false;
    bool _actsAtOnce = false;  // it goes back, closes, browses or skips: see PointerHandler
    bool _muteSounds = false;
    SoundTag _soundTagOverride;
    bool _interactable = true;
    bool _switchOn = false;

    bool _initialized = false;
    bool _scrollViewButton = false;
    Ref<Core::Sequencer> _onDown, _onRelease, _onExit;
    std::vector<Ref<SceneObject>> _shineObjects;
    Subscription _sound;

    bool _toggled = false;
    bool _pressed = false;
    bool _exited = false;  // the press was abandoned; holds until the next one
    Vector2 _pressCoordinate;
    double _inputDownTime = 0;
};

}  // namespace Vantrell::Game
