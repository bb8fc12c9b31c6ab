/*
 * Steps the enabled animators once a frame and lets other code read and change their parameters,
 * layers, states and overrides. An update advances the state machine, records it if asked, shows
 * the pose through a puppet and then makes the calls that the clips contained. The machine, the
 * parameter hashes and the chosen motions are made together when first needed, and the puppet when
 * a pose is first shown. Rebinding drops the machine, the recording and the puppet, so the next
 * step builds them again. During playback updates do nothing, and recorded machines are put back
 * in place of the current one.
 */
#include "platform/animation/animator.h"

#include <algorithm>
#include <set>

#include "foundation/format.h"
#include "foundation/log.h"
#include "platform/animation/puppet.h"
#include "platform/frame/world.h"
#include "platform/objects/object_fields.h"
#include "platform/scenes/references.h"

namespace Vantrell {

namespace {

class Animators final : public FrameSystem {
public:
    static const FrameSystemType<Animators> Type;
    std::vector<Ref<Animator>> Working;

    void Run(FrameStage) override {
        _due = Working;  // clips switch objects on and off
        for (const Ref<Animator>& animator : _due) {
            // An animator earlier in this run may have switched off or destroyed a later one, so
            // each is asked again. One that is enabled during the run is not in the copy and waits
            // for the next.
            if (animator && animator->IsWorking()) animator->Update(FrameTime::Now().Step);
        }
    }

private:
    std::vector<Ref<Animator>> _due;
};

const FrameSystemType<Animators> Animators::Type({FrameStage::Animate}, -1);

// The same clips play on objects that listen and on objects that don't, so a call that nobody takes is no mistake.
void MakeCall(SceneObject& root, const Motion::Call& call) {
    SceneObject* part = FindPart(root, call.Part);
    if (!part) return;
    const auto takesIt = [&](const Component* component) { return component->GetType().FindOperation(call.Operation); };
    // These two act on the object itself, so no component has to offer them.
    const bool isForObject = call.Operation == "SetActive" || call.Operation == "Destroy";
    if (!isForObject && std::ranges::none_of(part->GetAllComponents(), takesIt)) return;
    AuthoredCall bound;
    try {
        // References inside the argument are looked up from the animator's object while this scope
        // lives, so the argument has to be converted within it.
        const ReferenceScope scope([&](std::string_view path) { return FindPart(root, path); });
        const RawJson argument{call.Argument.empty() ? "null" : call.Argument};
        bound = JsonForm<AuthoredCall>::From({'#' + call.Part, call.Operation, argument});
    } catch (const std::runtime_error& error) {
        Core::Log::Loggers::Scene.Error("A clip of {0} can't call {1}: {2}", root.GetPath(), call.Operation,
                                        error.what());
    }
    bound.Run({});
}

}  // namespace

const ObjectType<Animator> Animator::Type{
    "Animator",
    Field<&Animator::_controller>(),
    Field<&Animator::_overrides>(),
    Field("_speed", &Animator::Speed),
    Field("_keepsState", &Animator::KeepsState),
    Operation("Play", &Animator::PlayState),
    Operation("SetTrigger", &Animator::Trigger),
    CheckedBy<&Animator::Check>(),
};

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::OnEnable() { Current<World>().Get<Animators>().Working.emplace_back(this); }

void Animator::OnDisable() {
    std::erase(Current<World>().Get<Animators>().Working, this);
    // Disabling just the component keeps the state; it starts anew when the object itself has
    // become inactive.
    if (_machine && !KeepsState && !GetObject()->IsActive()) _machine->Restart();
}

void Animator::Check(JsonMistakes& mistakes) const {
    for (const auto& [name, clip] : _overrides) {
        if (!FindClip(name)) mistakes.Add("_overrides", "the controller has no clip " + name);
    }
    if (GetObject()->GetChildCount() == 0) return;  // its parts are made while the game runs
    for (const std::string& part : FindMissingParts()) mistakes.Add("_controller", "the object has no part " + part);
}

std::vector<std::string> Animator::FindMissingParts() const {
    // Asking for the machine also fills _motions, so the parts of overriding clips are counted and
    // those of the clips they replace are not.
    if (!GetMachine()) return {};
    std::set<std::string> named;
    for (const Motion* motion : _motions) {
        for (const MotionCurve& curve : motion->Curves) named.insert(curve.Part);
        for (const Motion::Call& call : motion->Calls) named.insert(call.Part);
    }
    for (const ControllerLayer& layer : _controller->Layers) {
        named.insert(layer.Mask.begin(), layer.Mask.end());
        named.insert(layer.Excepted.begin(), layer.Excepted.end());
    }
    std::erase_if(named, [&](const std::string& part) { return FindPart(*GetObject(), part); });
    return {named.begin(), named.end()};
}

// Controller and clips

StateMachine* Animator::GetMachine() const {
    if (!_controller) return nullptr;
    if (!_machine) {
        _machine.emplace(*_controller);
        // Hashes and motions follow the order of the controller's lists. FindValue and FindClip
        // rely on that when they use a place in one list as the index into another.
        _hashes.clear();
        for (const ControllerParameter& parameter : _controller->Parameters) _hashes.push_back(parameter.Hash);
        ChooseMotions();
    }
    return &*_machine;
}

// Keeps one pointer for each clip of the controller, in the same order. An override that holds no
// clip falls back to the controller's own.
void Animator::ChooseMotions() const {
    _motions.clear();
    for (const Motion& own : _controller->Clips) {
        const auto other = _overrides.find(own.Name);
        _motions.push_back(other != _overrides.end() && other->second ? &other->second->GetMotion() : &own);
    }
}

void Animator::ReleaseParts() {
    // The field is emptied before the parts change, because switching parts on or off can lead
    // back into this animator.
    if (const auto puppet = std::exchange(_puppet, nullptr)) puppet->ShowRest();
}

void Animator::SetController(const AnimationController* controller) {
    if (controller == _controller) return;
    _controller = controller;
    // Overrides go by the clip names of the old controller, so they don't outlive it.
    _overrides.clear();
    Rebind();
}

void Animator::Rebind() {
    _machine.reset();
    // Recorded machines point to states of the controller they were made from, so they go together
    // with the machine.
    _recorded.clear();
    ReleaseParts();
}

void Animator::SetOverrides(const ClipOverrides& overrides) {
    const auto isSame = [](const auto& a, const auto& b) {
        return a.first == b.first && a.second.Get() == b.second.Get();
    };
    // Setting the same overrides again leaves the puppet alone.
    if (std::ranges::equal(overrides, _overrides, isSame)) return;
    _overrides = overrides;
    if (GetMachine()) ChooseMotions();
    if (!_puppet) return;
    // The puppet was made for the old motions. Its parts return to rest first, so that the new
    // puppet finds them at rest and not in the middle of a motion. Showing at once avoids a frame
    // without a pose.
    ReleaseParts();
    Show();
}

bool Animator::Override(std::string_view clipName, AnimationClip* clip) {
    if (!FindClip(clipName)) return false;
    // A copy is changed, so that SetOverrides can still compare it with what is in force. A null
    // clip brings back the controller's own.
    ClipOverrides overrides = _overrides;
    overrides[std::string(clipName)] = clip;
    SetOverrides(overrides);
    return true;
}

const Motion* Animator::FindClip(std::string_view name) const {
    const int index = GetMachine() ? _controller->FindClip(name) : -1;
    return index < 0 ? nullptr : _motions[index];
}

// Parameters

std::span<const ControllerParameter> Animator::GetParameters() const {
    return _controller ? _controller->Parameters : std::span<const ControllerParameter>();
}

std::span<const int32_t> Animator::GetParameterHashes() const {
    return GetMachine() ? _hashes : std::span<const int32_t>();
}

// The pointer leads into the machine, so it must not be kept beyond a rebind or a change of
// controller.
float* Animator::FindValue(AnimationName name) const {
    const auto hashes = GetParameterHashes();
    const auto found = std::ranges::find(hashes, name.Hash);
    return found == hashes.end() ? nullptr : &_machine->Values[found - hashes.begin()];
}

float Animator::GetFloat(AnimationName name) const {
    const float* value = FindValue(name);
    return value ? *value : 0;
}

void Animator::SetFloat(AnimationName name, float value) {
    // NaN and infinity are stored as 0, since no later comparison or mix could make sense of them.
    if (float* known = FindValue(name)) *known = std::isfinite(value) ? value : 0;
}

// Layers and states

int Animator::GetLayerCount() const { return _controller ? static_cast<int>(_controller->Layers.size()) : 0; }

StateMachine::Layer* Animator::FindLayer(int layer) const {
    // A layer count above 0 means that there is a controller, so the machine can't be null here.
    return layer >= 0 && layer < GetLayerCount() ? &GetMachine()->Layers[layer] : nullptr;
}

std::string_view Animator::GetLayerName(int layer) const {
    return FindLayer(layer) ? _controller->Layers[layer].Name : std::string_view();
}

int Animator::GetLayerIndex(std::string_view name) const {
    // Counting down ends at -1 by itself when no name matches. Of two layers with the same name
    // the later one is found.
    int layer = GetLayerCount() - 1;
    while (layer >= 0 && GetLayerName(layer) != name) --layer;
    return layer;
}

float Animator::GetLayerWeight(int layer) const { return FindLayer(layer) ? FindLayer(layer)->Weight : 0; }

void Animator::SetLayerWeight(int layer, float weight) {
    if (auto* found = FindLayer(layer)) found->Weight = std::clamp(weight, 0.0f, 1.0f);
}

bool Animator::IsInTransition(int layer) const { return FindLayer(layer) && FindLayer(layer)->States.size() > 1; }

// The texts in the result are views of names in the controller and its clips, not copies.
AnimatorStateInfo Animator::Describe(const StateMachine::Playing& playing) const {
    const ControllerState& state = *playing.State;
    const Motion* leading = _machine->FindLeading(state, _motions);
    return {state.Name,
            state.Tag,
            state.Hash,
            static_cast<float>(playing.Time),
            _machine->GetLength(state, _motions),
            leading ? leading->Name : std::string_view()};
}

AnimatorStateInfo Animator::GetCurrentState(int layer) const {
    if (!FindLayer(layer)) return {};
    // The newest state stands last. With A and B playing, A is current and B is next; with A
    // alone, A is current.
    return Describe(*(FindLayer(layer)->States.end() - (IsInTransition(layer) ? 2 : 1)));
}

AnimatorStateInfo Animator::GetNextState(int layer) const {
    return IsInTransition(layer) ? Describe(FindLayer(layer)->States.back()) : AnimatorStateInfo();
}

bool Animator::Play(AnimationName name, int layer, float normalizedTime) {
    for (int i = 0; i < GetLayerCount(); ++i) {
        if (layer != AnyLayer && layer != i) continue;
        for (const ControllerState& state : _controller->Layers[i].States) {
            if (state.Hash != name.Hash && state.FullHash != name.Hash) continue;
            // Replacing the whole list also ends a transition that is under way. With AnyLayer the
            // first layer that has the state is taken, and the others go on as they were.
            FindLayer(i)->States = {{&state, normalizedTime, normalizedTime}};
            return true;
        }
    }
    return false;
}

// Steps

void Animator::Update(float seconds) {
    if (!GetMachine() || _isPlayingBack) return;
    std::vector<Motion::Call> calls;
    _machine->Step(seconds * Speed, _motions, calls);
    if (_stepsToRecord > 0) {
        // Recorded time counts the seconds passed in, without Speed. Two steps of 0.5 stand at 0.5
        // and 1.
        _recorded.emplace_back(GetRecorderStopTime() + seconds, *_machine);
        if (std::ssize(_recorded) > _stepsToRecord) _recorded.pop_front();
    }
    // Showing the pose or making a call may destroy the object, so what follows Show uses just
    // these local values and checks the object before each call.
    const Ref<SceneObject> object = GetObject();
    Show();
    for (const Motion::Call& call : calls) {
        if (object) MakeCall(*object, call);
    }
}

void Animator::Show() {
    // Needs the machine and the motions, so callers make sure of those first.
    if (!_puppet) _puppet = std::make_shared<Puppet>(*GetObject(), *_controller, _motions);
    // A part that is switched on may rebind this animator.
    const auto puppet = _puppet;
    puppet->Show(*_machine, _motions);
}

void Animator::StartRecording(int steps) {
    _recorded.clear();
    _stepsToRecord = steps;
}

void Animator::SetPlaybackTime(float time) {
    if (!_isPlayingBack || _recorded.empty()) return;
    // Takes the first step at or after the time; leaving the last one out of the search makes it
    // the answer for later times. With steps at 0.1, 0.2 and 0.3, time 0.15 gives 0.2 and time 9
    // gives 0.3. The copy brings back the parameters too, and no calls are made.
    _machine =
        std::find_if(_recorded.begin(), _recorded.end() - 1, [&](auto& step) { return step.first >= time; })->second;
    Show();
}

}  // namespace Vantrell
