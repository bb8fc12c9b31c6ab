/*
 * Turns pointer events into clicks and keeps the looks that go with selection, switch and
 * interactability. A press is recorded on pointer down, may be given up by an exit, a cancel or a
 * drag, and otherwise ends in OnPointerUpCallback followed by the change of state. Toggles don't
 * select themselves on a click: they ask ToggleButtonGroup, which calls back into ToggleSelect and
 * ToggleDeselect. The state setters lead through Initialize, so they work on a button that has not
 * been created on screen yet.
 */
#include "widgets/button/qelm_button.h"

#include "app/audio/ui_sounds.h"
#include "app/screens/scene_manager.h"
#include "platform/frame/frame_time.h"
#include "platform/lists/scroller.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"

namespace Vantrell::Game {

namespace {

// A hasty finger that slips off within so many seconds still clicks.
constexpr double slipSeconds = 0.1;

void Play(Core::Sequencer* feedback) {
    if (feedback) feedback->Play();
}

void CaptureDefaults(std::vector<ToggleImageOverride>& images, std::vector<ToggleTextOverride>& texts) {
    for (ToggleImageOverride& image : images) image.CaptureDefaults();
    for (ToggleTextOverride& text : texts) text.CaptureDefaults();
}

}  // namespace

const ObjectType<UIShineEffect> UIShineEffect::Type{"UIShineEffect"};

const ObjectType<QelmButton> QelmButton::Type{
    "QelmButton",
    Field<&QelmButton::_buttonType>(),
    Field<&QelmButton::_group>(),
    Field<&QelmButton::_isDefaultOn>(),
    Field<&QelmButton::_autoToggle>(),
    Field<&QelmButton::_toggleImageOverrides>(),
    Field<&QelmButton::_toggleTextOverrides>(),
    Field<&QelmButton::_switchOnImageOverrides>(),
    Field<&QelmButton::_switchOnTextOverrides>(),
    Field<&QelmButton::_switchOffImageOverrides>(),
    Field<&QelmButton::_switchOffTextOverrides>(),
    Field<&QelmButton::_disabledImageOverrides>(),
    Field<&QelmButton::_disabledTextOverrides>(),
    Field<&QelmButton::_sequencerElementOverride>(),
    Field<&QelmButton::_invalidateOnDrag>(),
    Field<&QelmButton::_actsAtOnce>(),
    Field<&QelmButton::_muteSounds>(),
    Field<&QelmButton::_soundTagOverride>(),
    Field<&QelmButton::_interactable>(),
    Field<&QelmButton::_switchOn>(),
    Field<&QelmButton::OnPointerDownCallback>(),
    Field<&QelmButton::OnPointerUpCallback>(),
    Field<&QelmButton::OnPointerExitCallback>(),
    Field<&QelmButton::OnPointerUpInactiveCallback>(),
    Field<&QelmButton::OnSwitchChangedCallback>(),
    Operation<&QelmButton::SetIsInteractable>(),
    Operation<&QelmButton::ToggleSelect>(),
    Operation<&QelmButton::ToggleDeselect>(),
    Operation<&QelmButton::SetAutoToggle>(),
    Operation<&QelmButton::SetSwitch>(),
    Operation<&QelmButton::FakeClick>(),
    Operation<&QelmButton::ToggleElement>(),
};

void QelmButton::Initialize() {
    // The flag is set before the work, because the setters called below come back to Initialize
    // through SetImageAndTextOverrides and must find it done.
    if (std::exchange(_initialized, true)) return;
    SceneObject& object = *GetObject();
    _scrollViewButton = object.GetComponentInParent<Scroller>(Inactive::Include) != nullptr;

    const SceneObject& animated = _sequencerElementOverride ? *_sequencerElementOverride : object;
    // The order of the components decides their roles. With fewer than three all references stay
    // empty, and Play passes over them.
    if (const auto sequencers = animated.GetComponents<Core::Sequencer>(); sequencers.size() >= 3) {
        _onDown = sequencers[0];
        _onRelease = sequencers[1];
        _onExit = sequencers[2];
    }
    // By their own flags, since a screen may set up a button that is not shown yet.
    for (const UIShineEffect* shine : object.GetComponentsInChildren<UIShineEffect>(Inactive::Include)) {
        if (shine->GetObject()->IsActiveSelf()) _shineObjects.emplace_back(shine->GetObject());
    }
    // The sound hangs on the event and not on OnPointerUp, so that FakeClick is heard too.
    if (!_muteSounds) _sound = OnPointerUpCallback.Subscribe([this] { PlayClickSound(); });

    // Defaults must be captured before any state is applied below, or a revert would bring back
    // the overridden look. The switch overrides need none, since SetSwitch shows one set or the
    // other and never reverts.
    CaptureDefaults(_disabledImageOverrides, _disabledTextOverrides);
    CaptureDefaults(_toggleImageOverrides, _toggleTextOverrides);
    if (_buttonType == QelmButtonType::Toggle && object.GetScene()) {
        // Registration comes before the default selection, because the group reports an error for
        // a scene or group it doesn't know.
        ToggleButtonGroup::Instance().AddToggleButtonToScene(*this, *object.GetScene(), _group);
        if (_isDefaultOn) SelectInGroup();
    }
    if (_switchOn) SetSwitch(true);
    if (!_interactable) SetIsInteractable(false);
}

void QelmButton::OnDestroy() {
    _sound.End();
    const LoadedScene* scene = GetObject()->GetScene();
    // Exists is asked first, since Instance would create a new group object just to remove a
    // button from it.
    if (_buttonType != QelmButtonType::Toggle || !scene || !ToggleButtonGroup::Exists()) return;
    ToggleButtonGroup::Instance().RemoveToggleButtonFromScene(*this, *scene, _group);
}

// Its states

void QelmButton::SetIsInteractable(bool interactable) {
    _interactable = true;  // or a first Initialize would apply the state and raise the event as well
    Initialize();
    _interactable = interactable;
    // The overrides describe the disabled look, so being interactable means reverting them.
    SetImageAndTextOverrides(_disabledImageOverrides, _disabledTextOverrides, interactable);
    OnInteractableChangedEvent.Raise(interactable);
    for (SceneObject* shine : _shineObjects) {
        if (shine) shine->SetActive(interactable);
    }
}

void QelmButton::SetToggled(bool toggled) {
    // This has to come before _toggled is written. On a button that is on by default the first
    // Initialize selects it, and if that ran later, inside SetImageAndTextOverrides, it would set
    // _toggled back to true after a ToggleDeselect.
    Initialize();
    _toggled = toggled;
    SetImageAndTextOverrides(_toggleImageOverrides, _toggleTextOverrides, !toggled);
    // Raised even if the value is the same as before, so listeners must bear repeats.
    OnToggleChanged.Raise(toggled);
}

void QelmButton::SetSwitch(bool on) {
    // Written first, so that an Initialize set off by the next call reads the new value and not
    // the authored one.
    _switchOn = on;
    SetImageAndTextOverrides(on ? _switchOnImageOverrides : _switchOffImageOverrides,
                             on ? _switchOnTextOverrides : _switchOffTextOverrides, false);
}

// Of two overrides for one target the first holds.
void QelmButton::SetImageAndTextOverrides(std::span<const ToggleImageOverride> images,
                                          std::span<const ToggleTextOverride> texts, bool revert) {
    Initialize();
    // Runs from last to first. With entries 0 and 1 on one target, 1 is applied and then 0 covers
    // its material and colour; a sprite that only 1 names stays.
    for (auto image = images.rbegin(); image != images.rend(); ++image) image->Apply(revert);
    for (auto text = texts.rbegin(); text != texts.rend(); ++text) text->Apply(revert);
}

void QelmButton::SelectInGroup() {
    const LoadedScene* scene = GetObject()->GetScene();
    if (scene) ToggleButtonGroup::Instance().OnToggleButtonSelected(*this, *scene, _group);
}

void QelmButton::ClearEvents() {
    OnPointerDownCallback.RemoveAll();
    OnPointerExitCallback.RemoveAll();
    OnPointerUpCallback.RemoveAll();
}

void QelmButton::ToggleElement(SceneObject* element) {
    if (element) element->SetActive(!element->IsActiveSelf());
}

// The finger

void QelmButton::OnPointerDown(const PointerEvent& pointer) {
    // Cleared even for a selected toggle, which then ignores the press: _pressed stays false, and
    // no animation starts.
    _exited = false;
    if (_toggled) return;
    _inputDownTime = FrameTime::Now().SinceLaunch;
    _pressed = true;
    _pressCoordinate = pointer.Position;
    if (!_interactable) OnPointerDownCallback.Raise();
    Play(_onDown);
}

void QelmButton::OnPointerExit(const PointerEvent&) {
    // Pressed at 10.00, an exit at 10.08 is ignored and the release can still click; an exit at
    // 10.30 abandons the press.
    if (_exited || FrameTime::Now().SinceLaunch - _inputDownTime <= slipSeconds) return;
    _exited = true;
    if (_pressed) Abandon();
}

void QelmButton::OnPointerUp(const PointerEvent& pointer) {
    // The exit event and animation have already run for this press.
    if (_exited) return;
    // The button may have been selected by code while the finger was down; LetGo then ends the
    // animation, and without a press it does nothing.
    if (_toggled) return LetGo();
    if (pointer.IsCancelled) return Abandon();
    if (!_interactable) {
        _pressed = false;
        OnPointerUpInactiveCallback.Raise();
        if (SceneManager::IsSceneLoaded(Scene::FloatMessage)) PlayUiSound("Denied");  // and the message says why
        return Play(_onRelease);
    }
    const float moved = (pointer.Position - _pressCoordinate).Length();
    // Measured from where the finger went down. With a threshold of 10, a release 10 away abandons
    // the press and one 9 away goes on.
    if (_scrollViewButton && moved >= static_cast<float>(TouchInput::Get().DragThreshold)) return Abandon();
    // Unlike Abandon, this raises no exit event.
    if (_invalidateOnDrag && pointer.IsDragging) return LetGo();

    // Cleared before the handlers run. If one of them disables and enables the button again, LetGo
    // in OnEnable finds no press and doesn't play the exit animation.
    _pressed = false;
    OnPointerUpCallback.Raise();
    Play(_onRelease);
    // Comes after the click event, so its handlers still see the old selection or switch position.
    ChangeStateAfterClick();
}

void QelmButton::FakeClick() {
    OnPointerUpCallback.Raise();
    ChangeStateAfterClick();
}

void QelmButton::ChangeStateAfterClick() {
    if (_buttonType == QelmButtonType::Toggle && _autoToggle) SelectInGroup();
    if (_buttonType != QelmButtonType::Switch) return;
    // The switch is set before its event is raised, so handlers get the new position as argument
    // and from IsSwitchOn alike.
    SetSwitch(!_switchOn);
    OnSwitchChangedCallback.Raise(_switchOn);
}

void QelmButton::Abandon() {
    _pressed = false;
    // Makes the release that may still follow return at once.
    _exited = true;
    OnPointerExitCallback.Raise();
    Play(_onExit);
}

// A press that ends without any event must not leave the button squashed.
void QelmButton::LetGo() {
    if (std::exchange(_pressed, false)) Play(_onExit);
}

void QelmButton::PlayClickSound() const {
    if (_exited) return;
    if (!_soundTagOverride.empty()) return PlayUiSound(_soundTagOverride, true);
    PlayUiSound(GetComponent<ClosesOnClick>() ? "ButtonDownClose" : "ButtonDown", true);
}

}  // namespace Vantrell::Game
