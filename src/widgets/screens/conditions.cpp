// For scene files: parts of a screen that depend on other screens, on the device, on experiments or on live events.
#include <algorithm>

#include "app/diagnostics/testers_mode.h"
#include "app/screens/scene_manager.h"
#include "model/account/experiments.h"
#include "model/season/events.h"
#include "model/storage.h"
#include "platform/canvas/canvas_group.h"
#include "platform/canvas/image.h"
#include "platform/device/application.h"
#include "platform/drawing/camera.h"
#include "platform/objects/object_fields.h"
#include "platform/touch/touch_input.h"

namespace Vantrell::Game {

// The group beside it hides its object while one of these screens is open, and has no effect otherwise.
class CanvasGroupHideIfSceneLoaded final : public Component {
public:
    static const ObjectType<CanvasGroupHideIfSceneLoaded> Type;

private:
    void OnStart() override {
        _group = GetComponent<CanvasGroup>();
        // With no group or no screens there is nothing to do. Switching itself off here is also
        // what lets OnFrame use _group without a check.
        if (!_group || _hideIfAnyLoaded.empty()) SetEnabled(false);
    }

    void OnFrame() override {
        // Asked anew in every frame, so the object comes back by itself once the last of these
        // screens has closed.
        const bool isHidden = std::ranges::any_of(_hideIfAnyLoaded, &SceneManager::IsSceneLoaded);
        _group->SetAlpha(isHidden ? 0 : 1);
        _group->SetInteractable(!isHidden);
        // The group works only while it hides. Its alpha is overwritten in each frame, so a value
        // given to it elsewhere doesn't last.
        _group->SetEnabled(isHidden);
    }

    std::vector<Scene> _hideIfAnyLoaded;
    Ref<CanvasGroup> _group;
};

const ObjectType<CanvasGroupHideIfSceneLoaded> CanvasGroupHideIfSceneLoaded::Type{
    "CanvasGroupHideIfSceneLoaded",
    Field<&CanvasGroupHideIfSceneLoaded::_hideIfAnyLoaded>(),
};

// For the camera of a screen that may be opened over another one's.
class ShowIfNoCameraActive final : public Component {
public:
    static const ObjectType<ShowIfNoCameraActive> Type;

private:
    void OnCreate() override {
        const Camera* camera = Camera::GetMain();
        // A main camera inside this object doesn't count, or the screen would switch itself off
        // because of its own camera. The question is put once, at creation: when the other camera
        // goes away later, this does not bring the object back.
        if (camera && camera->IsWorking() && !camera->GetObject()->IsInside(GetObject())) GetObject()->SetActive(false);
    }
};

const ObjectType<ShowIfNoCameraActive> ShowIfNoCameraActive::Type{"ShowIfNoCameraActive"};

// A further value needs a branch of its own in ActiveWhen::OnEnable, where whatever isn't Testers
// is treated as NoTouchScreen, and a name in the list below.
enum class DeviceCondition { NoTouchScreen, Testers };
constexpr auto DeclaredNames(DeviceCondition) {
    using enum DeviceCondition;
    return std::array{std::pair{NoTouchScreen, "NoTouchScreen"}, std::pair{Testers, "Testers"}};
}

// Its object stays away unless the condition holds.
class ActiveWhen final : public Component {
public:
    static const ObjectType<ActiveWhen> Type;

private:
    // Checked each time the object is switched on, so activating it from elsewhere doesn't get
    // round the condition. Nothing here switches it on again when the condition comes to hold
    // later.
    void OnEnable() override {
        const bool holds = _condition == DeviceCondition::Testers ? TestersMode::ShowsTools()
                                                                  : !Current<Application>().HasTouchScreen();
        if (!holds) GetObject()->SetActive(false);
    }

    DeviceCondition _condition = DeviceCondition::NoTouchScreen;
};

const ObjectType<ActiveWhen> ActiveWhen::Type{"ActiveWhen", Field<&ActiveWhen::_condition>()};

// Its object exists only for players whose group in an experiment has this parameter.
class DestroyUnlessParameterTrueInAnyExperiment final : public Component {
public:
    static const ObjectType<DestroyUnlessParameterTrueInAnyExperiment> Type;

private:
    void OnCreate() override {
        // Destroyed and not just switched off, so nothing can activate it afterwards. The choice
        // is made once, and a later change of the experiments doesn't bring the object back.
        if (!Storage::Abba->IsParameterTrueInAnyExperiment(_experimentParameterName)) GetObject()->DestroyNow();
    }

    std::string _experimentParameterName;
};

const ObjectType<DestroyUnlessParameterTrueInAnyExperiment> DestroyUnlessParameterTrueInAnyExperiment::Type{
    "DestroyUnlessParameterTrueInAnyExperiment",
    Required<&DestroyUnlessParameterTrueInAnyExperiment::_experimentParameterName>(),
};

// A picture for each group of an experiment.
class AbbaSpriteSetter final : public Component {
public:
    static const ObjectType<AbbaSpriteSetter> Type;

    std::string ExperimentName;
    // The place in the list is the index of the group: three sprites serve groups 0, 1 and 2.
    // Reordering them changes which group sees which picture.
    std::vector<Ref<Sprite>> Sprites;
    Ref<Image> Graphic;

private:
    void OnStart() override {
        const ExperimentDTO* experiment = Storage::Abba->TryGetExperiment(ExperimentName);
        // Without the experiment, Graphic keeps the picture that it has, and this is no error.
        if (!experiment) return;
        const int group = experiment->Group.Index;
        // Both ends are checked, since the index comes from the experiment's data and the list
        // from the scene file. With three sprites, group 3 is logged and the picture stays as it
        // was.
        if (group >= 0 && group < std::ssize(Sprites)) return Graphic->SetSprite(Sprites[group]);
        Core::Log::Loggers::Config.Error("AbbaSpriteExperiment: {0} has no sprite for group {1}", ExperimentName,
                                         group);
    }
};

const ObjectType<AbbaSpriteSetter> AbbaSpriteSetter::Type{
    "AbbaSpriteSetter",
    Required<&AbbaSpriteSetter::ExperimentName>(),
    Field<&AbbaSpriteSetter::Sprites>(),
    Required<&AbbaSpriteSetter::Graphic>(),
};

// Allows one touch at a time while it is enabled, and then puts back the setting that it found.
// When two are nested, the inner one must end first: the outer keeps true and the inner keeps
// false, so the inner puts back false and the outer then true.
class DisableMultitouchWhileEnabled final : public Component {
public:
    static const ObjectType<DisableMultitouchWhileEnabled> Type;

private:
    void OnEnable() override { _wasAllowed = std::exchange(TouchInput::Get().AllowsMultiTouch, false); }
    void OnDisable() override { TouchInput::Get().AllowsMultiTouch = _wasAllowed; }

    bool _wasAllowed = true;
};

const ObjectType<DisableMultitouchWhileEnabled> DisableMultitouchWhileEnabled::Type{"DisableMultitouchWhileEnabled"};

enum class EventActivatedRequirement : int { Any, All };
constexpr auto DeclaredNames(EventActivatedRequirement) {
    using enum EventActivatedRequirement;
    return std::array{std::pair{Any, "Any"}, std::pair{All, "All"}};
}

// Tells at its start whether live events with these tags are running.
class EventActivated final : public Component {
public:
    static const ObjectType<EventActivated> Type;

    // Also an operation of its own, so a scene file can raise the event without any look at the
    // tags.
    void ActiveCondition() { _onEventActive.Raise(); }
    void InactiveCondition() { _onEventInactive.Raise(); }

private:
    void OnStart() override {
        // Each tag is asked for by itself, as a list of one. This counts tags that have an active
        // event, not events, so one event with two of the tags counts twice.
        const auto running = std::ranges::count_if(_targetTags, [](std::string_view tag) {
            return Storage::Events->TryGetActiveEventWithTag({&tag, 1}) != nullptr;
        });
        const bool isEnough = _requirement == EventActivatedRequirement::Any || running == std::ssize(_targetTags);
        // With three tags of which two are running, Any is content, while All compares 2 with 3
        // and is not. The test for more than 0 makes Any need at least one, and keeps All from
        // passing with an empty list, where 0 equals 0.
        running > 0 && isEnough ? ActiveCondition() : InactiveCondition();
    }

    std::vector<std::string> _targetTags;
    EventActivatedRequirement _requirement = EventActivatedRequirement::Any;
    // OnStart raises exactly one of the two, once. An event that begins or ends later isn't
    // noticed.
    AuthoredEvent<> _onEventActive, _onEventInactive;
};

const ObjectType<EventActivated> EventActivated::Type{
    "EventActivated",
    Field<&EventActivated::_targetTags>(),
    Field<&EventActivated::_requirement>(),
    Field<&EventActivated::_onEventActive>(),
    Field<&EventActivated::_onEventInactive>(),
    Operation<&EventActivated::ActiveCondition>(),
    Operation<&EventActivated::InactiveCondition>(),
};

}  // namespace Vantrell::Game
