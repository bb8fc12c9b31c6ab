// A stage for one runner's animations outside a race: actions to play, every layer and parameter of its animator, a
// timeline over the last seconds, and a drag that turns it.
#include <cmath>

#include "avatars/builder/animal_builder.h"
#include "avatars/presenter/ui_animal.h"
#include "devtools/controls/desk_input.h"
#include "devtools/controls/slider.h"
#include "devtools/stages/animator_actions.h"
#include "foundation/format.h"
#include "foundation/text/numbers.h"
#include "platform/animation/animator.h"
#include "platform/canvas/canvas.h"
#include "platform/canvas/canvas_group.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/text_field.h"
#include "platform/tweens/smooth_damp.h"
#include "race/runner/player_animator.h"
#include "widgets/button/qelm_button.h"

namespace Vantrell::Game {

// A drag turns its target about the left axis, or with Shift about the right one. Afterwards the target swings back,
// unless Control is down.
class RigOrbitGraphic final : public Component, public DragHandler {
public:
    static const ObjectType<RigOrbitGraphic> Type;

    // The present rotation becomes the rest position: angles of zero give exactly this one back.
    void SetTarget(Transform& target) {
        _target = &target;
        _start = target.GetLocalRotation();
    }

    // Stops a swing back that is still under way, which would otherwise pull against the drag.
    void OnBeginDrag(const PointerEvent&) override { _snapBack = false; }
    void OnDrag(const PointerEvent& pointer) override {
        // One unit of pointer movement is one degree on the axis. With the default axes, 30 to the
        // side adds (0, 30, 0), and with Shift 30 upwards or downwards changes Z.
        SetAngles(_angles +
                  (DeskInput::Get().IsShiftHeld ? _rightAxis * pointer.Delta.Y : _leftAxis * pointer.Delta.X));
    }
    void OnEndDrag(const PointerEvent&) override {
        // Control counts at the moment of release; holding it only during the drag does not keep
        // the pose.
        _snapBack = !DeskInput::Get().IsControlHeld;
        // The swing starts from rest, not with the speed left over from an earlier one that a drag
        // broke off.
        _velocity = {};
    }

private:
    void OnFrame() override {
        if (_snapBack) SetAngles(SmoothDamp(_angles, Vector3(), _velocity, 0.125f));
    }

    // Each is kept within half a turn of the start, so the way back is the shorter one.
    void SetAngles(Vector3 angles) {
        // For example 190 becomes -170, from where the way back to 0 is 170 degrees instead of
        // 190.
        _angles = {std::remainder(angles.X, 360.0f), std::remainder(angles.Y, 360.0f),
                   std::remainder(angles.Z, 360.0f)};
        // Worked out from _start each time and not from the current rotation, so rounding does not
        // add up over a long drag.
        if (_target) _target->SetLocalRotation(Quaternion::FromEuler(_angles) * _start);
    }

    Vector3 _leftAxis{0, 1, 0}, _rightAxis{0, 0, 1};

    Ref<Transform> _target;
    Quaternion _start;
    Vector3 _angles, _velocity;
    bool _snapBack = false;
};

const ObjectType<RigOrbitGraphic> RigOrbitGraphic::Type{
    "RigOrbitGraphic",
    Field<&RigOrbitGraphic::_leftAxis>(),
    Field<&RigOrbitGraphic::_rightAxis>(),
};

// A bar to scrub along. Its events give the place, from 0 to 1.
class TimeLine final : public Component, public PointerHandler, public DragHandler {
public:
    static const ObjectType<TimeLine> Type;

    AuthoredEvent<float> OnPressEvent, OnDragEvent, OnReleaseEvent;

    void OnPointerDown(const PointerEvent& pointer) override { OnPressEvent.Raise(Follow(pointer)); }
    void OnDrag(const PointerEvent& pointer) override { OnDragEvent.Raise(Follow(pointer)); }
    void OnPointerUp(const PointerEvent& pointer) override { OnReleaseEvent.Raise(Follow(pointer)); }

private:
    // Moves the marker to the pointer and returns the same place, so what is shown and what the
    // events carry cannot differ.
    float Follow(const PointerEvent& pointer) {
        const Rect bar = GetScreenRect(GetTransform());
        // A bar that begins at 100 and is 400 wide gives 0.5 for a pointer at 300. A drag may
        // leave the bar, and then the clamp holds the place at 0 or 1.
        const float place = std::clamp((pointer.Position.X - bar.Min.X) / bar.Size.X, 0.0f, 1.0f);
        RectangleLayout marker = _scrub->GetLayout();
        // Both anchors get the same fraction of the parent's width, so the marker stays at its
        // place when the bar changes size.
        marker.AnchorMin.X = marker.AnchorMax.X = place;
        _scrub->SetLayout(marker);
        return place;
    }

    Ref<Transform> _scrub;
};

const ObjectType<TimeLine> TimeLine::Type{
    "TimeLine",
    Field<&TimeLine::OnPressEvent>(),
    Field<&TimeLine::OnDragEvent>(),
    Field<&TimeLine::OnReleaseEvent>(),
    Required<&TimeLine::_scrub>(),
};

// The row of a number. A drag across it changes that by 1 for its whole width.
class ParameterNumber final : public Component, public DragHandler {
public:
    static const ObjectType<ParameterNumber> Type;

    // Meant to be called once for a row, since each call adds another handler to the text field.
    void Populate(Animator& animator, const ControllerParameter& parameter) {
        _animator = &animator;
        _parameter = parameter;
        // Set before the handler is added, so showing the default does not write it to the
        // animator.
        _input->SetText(Format("{0}", parameter.Default));
        // Typing and dragging both reach the animator here, as OnDrag only sets the text. Text
        // that is no number, such as a lone minus while typing, changes nothing.
        _input->OnValueChanged.Add([this](const std::string& text) {
            if (const auto whole = ParseNumber<int>(text)) return _animator->SetInteger(_parameter.Hash, *whole);
            if (const auto number = ParseNumber<float>(text); number && IsFloat())
                _animator->SetFloat(_parameter.Hash, *number);
        });
    }

    // Takes a drag only if it goes more sideways than up or down: (10, 4) is taken, (4, 10) is
    // not. Integers take none, as a drag changes the value by fractions.
    bool LikesDrag(const PointerEvent& pointer) const override {
        const Vector2 way = pointer.Position - pointer.PressPosition;
        return IsFloat() && std::abs(way.X) > std::abs(way.Y);
    }

    void OnDrag(const PointerEvent& pointer) override {
        // On a row 200 wide, a move of 50 to the right adds 0.25.
        const float change = pointer.Delta.X / GetScreenRect(GetTransform()).Size.X;
        // Starts from the animator's value and not from the text, which may hold something half
        // typed.
        _input->SetText(Format("{0:0.00}", _animator->GetFloat(_parameter.Hash) + change));
    }

private:
    bool IsFloat() const { return _parameter.Type == ParameterType::Float; }

    Ref<TextField> _input;

    Ref<Animator> _animator;
    ControllerParameter _parameter;
};

const ObjectType<ParameterNumber> ParameterNumber::Type{"ParameterNumber", Required<&ParameterNumber::_input>()};

// Fetches the animator of the shown avatar and builds rows that act on it directly. The rows are
// filled once at the start from the values of that moment, and do not follow changes the animator
// goes through later.
class AvatarStage final : public Component {
public:
    static const ObjectType<AvatarStage> Type;

    void SetSpeed(float speed) { _animator->Speed = speed; }

    // Merges the bones of the accessory into the rig, which goes on moving.
    void MapAccessory() {
        // Works on a copy of the configuration in which only the body is exchanged, so the other
        // parts of the rig stay as they are.
        AnimalRigConfig rig = _animal->GetAvatarRenderHelper().GetMesh()->GetRigConfig();
        rig.BodyId = _accessoryId;
        AnimalBuilder().Update(*_animator->GetObject(), rig);
    }

private:
    void OnStart() override {
        // The frame rate belongs to the whole world, so the old one is kept for OnDestroy to put
        // back.
        _frameRateBefore = std::exchange(Current<World>().FramesPerSecond, _targetFrameRate);
        AvatarRenderHelper& helper = _animal->GetAvatarRenderHelper();
        constexpr bool asInTheMenus = false;
        helper.UpdateCharacter({}, asInTheMenus, asInTheMenus);
        // Fetched after UpdateCharacter, which sets up the avatar. Everything below needs the
        // animator, so the order matters.
        _animator = helper.GetAvatar()->GetComponent<Animator>();
        // Comes before PopulateParameters, so the switch for this parameter already shows it as
        // on.
        _animator->SetBool("OnGround", true);
        _target->Initialize(nullptr, *_animator);
        _orbit->SetTarget(_animator->GetTransform());
        PopulateActions();
        PopulateLayers();
        PopulateParameters();
    }

    void OnDestroy() override {
        // Empty if OnStart never ran; the frame rate is then left alone.
        if (_frameRateBefore) Current<World>().FramesPerSecond = *_frameRateBefore;
    }

    // Clones the template into the list. The name labels the row and also its object.
    static SceneObject& AddRow(const SceneObject& rowTemplate, SceneObject* list, std::string_view label) {
        SceneObject& row = *rowTemplate.Clone(list);
        row.Name = label;
        row.GetComponentInChildren<Text>(Inactive::Include)->SetText(row.Name);
        return row;
    }

    void PopulateActions() {
        for (const AnimatorAction& action : GetAnimatorActions()) {
            // The action is captured by copy, because the list it comes from is gone once the loop
            // ends.
            AddRow(*_actionTemplate, _actions->GetObject(), action.Name)
                .GetComponent<QelmButton>()
                ->OnPointerUpCallback.Add([this, action] { StartRoutine(Execute(action)); });
        }
    }

    // Takes the action by value, so it lives in the coroutine as long as the routine needs it,
    // across all its waits.
    Routine Execute(AnimatorAction action) {
        // Locks the buttons until the action ends, since two at once would write the same
        // parameters.
        _actions->SetInteractable(false);
        co_await action.Play(*_animator);
        _actions->SetInteractable(true);
    }

    void PopulateLayers() {
        for (int layer = 0; layer < _animator->GetLayerCount(); ++layer) {
            SceneObject& row = AddRow(*_layerTemplate, _layers, _animator->GetLayerName(layer));
            Slider& slider = *row.GetComponentInChildren<Slider>(Inactive::Include);
            slider.SetValueWithoutNotify(_animator->GetLayerWeight(layer));
            // The weight of the base layer, number 0, is shown but cannot be changed.
            slider.SetInteractable(layer > 0);
            slider.OnValueChanged.Add([this, layer](float weight) { _animator->SetLayerWeight(layer, weight); });
        }
    }

    void PopulateParameters() {
        for (const ControllerParameter& parameter : _animator->GetParameters()) {
            // Floats and integers get a row with a text field; the other types are on or off and
            // get a switch.
            const bool isNumber = parameter.Type == ParameterType::Float || parameter.Type == ParameterType::Integer;
            SceneObject& row = AddRow(isNumber ? *_numberTemplate : *_toggleTemplate, _parameters, parameter.Name);
            if (isNumber) {
                row.GetComponent<ParameterNumber>()->Populate(*_animator, parameter);
                continue;
            }
            QelmButton* toggle = row.GetComponentInChildren<QelmButton>(Inactive::Include);
            toggle->SetSwitch(_animator->GetBool(parameter.Hash));
            toggle->OnSwitchChangedCallback.Add([this, toggle, parameter](bool isOn) {
                _animator->SetBool(parameter.Hash, isOn);
                // The switch of a trigger springs back, so that the next press turns it on again.
                if (parameter.Type == ParameterType::Trigger) toggle->SetSwitch(false);
            });
        }
    }

    Ref<UIAnimal> _animal;
    Ref<PlayerAnimator> _target;
    Ref<RigOrbitGraphic> _orbit;
    Ref<CanvasGroup> _actions;
    Ref<SceneObject> _layers, _parameters;
    Ref<SceneObject> _actionTemplate, _layerTemplate, _numberTemplate, _toggleTemplate;
    int _accessoryId = 0;  // something for the chest
    int _targetFrameRate = 30;

    Ref<Animator> _animator;
    std::optional<int> _frameRateBefore;
};

const ObjectType<AvatarStage> AvatarStage::Type{
    "AvatarStage",
    Required<&AvatarStage::_animal>(),
    Required<&AvatarStage::_target>(),
    Required<&AvatarStage::_orbit>(),
    Required<&AvatarStage::_actions>(),
    Required<&AvatarStage::_layers>(),
    Required<&AvatarStage::_parameters>(),
    Required<&AvatarStage::_actionTemplate>(),
    Required<&AvatarStage::_layerTemplate>(),
    Required<&AvatarStage::_numberTemplate>(),
    Required<&AvatarStage::_toggleTemplate>(),
    Field<&AvatarStage::_accessoryId>(),
    Field<&AvatarStage::_targetFrameRate>(),
    Operation<&AvatarStage::SetSpeed>(),
    Operation<&AvatarStage::MapAccessory>(),
};

}  // namespace Vantrell::Game
