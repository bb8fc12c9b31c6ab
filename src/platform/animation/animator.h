// Plays an animation controller on its object and the parts below it, in each frame between OnFrame and OnLateFrame,
// whether anybody sees them or not. README.md beside this file tells how controllers and clips are written.
//   {"component": "Animator", "_controller": "Level/Spring"}
//   _animator->SetTrigger("Bounce");
// Without a controller it does nothing. Unknown parameters and layers are passed over, and read as 0.
#pragma once

#include <deque>

#include "platform/animation/state_machine.h"
#include "platform/objects/component.h"

namespace Vantrell {

class Puppet;

// A parameter or a state, by its name or by the ParameterHash of that.
struct AnimationName {
    constexpr AnimationName(int32_t hash) : Hash(hash) {}
    constexpr AnimationName(const char* name) : Hash(ParameterHash(name)) {}
    constexpr AnimationName(std::string_view name) : Hash(ParameterHash(name)) {}
    AnimationName(const std::string& name) : Hash(ParameterHash(name)) {}

    int32_t Hash;
};

struct AnimatorStateInfo {
    std::string_view Name, Tag;
    int32_t NameHash = 0;
    float NormalizedTime = 0;   // 1 is its end; it goes on counting after that
    float Length = 0;           // seconds
    std::string_view ClipName;  // of the clip with the largest share

    bool IsName(std::string_view name) const { return Name == name; }
    bool IsTag(std::string_view tag) const { return Tag == tag; }
};

class Animator final : public Component {
public:
    static const ObjectType<Animator> Type;
    Animator();
    ~Animator() override;

    float Speed = 1;
    bool KeepsState = false;  // else states and parameters begin anew when the object was inactive

    const AnimationController* GetController() const { return _controller; }
    void SetController(const AnimationController* controller);  // another one begins anew, without overrides
    // Puts the parts to rest and begins anew. They are looked for again, and their rest is taken, at the next step.
    void Rebind();

    // States and parameters go on as they are.
    const ClipOverrides& GetOverrides() const { return _overrides; }
    void SetOverrides(const ClipOverrides& overrides);
    bool Override(std::string_view clipName, AnimationClip* clip);  // false when the controller has no such clip
    const Motion* FindClip(std::string_view name) const;            // what plays for that name; null when nothing

    std::span<const ControllerParameter> GetParameters() const;
    std::span<const int32_t> GetParameterHashes() const;
    float GetFloat(AnimationName name) const;
    bool GetBool(AnimationName name) const { return GetFloat(name) != 0; }  // of a trigger too
    void SetFloat(AnimationName name, float value);
    void SetInteger(AnimationName name, int value) { SetFloat(name, static_cast<float>(value)); }
    void SetBool(AnimationName name, bool value) { SetFloat(name, value); }
    void SetTrigger(AnimationName name) { SetBool(name, true); }  // stays set until a transition uses it
    void ResetTrigger(AnimationName name) { SetBool(name, false); }

    int GetLayerCount() const;
    std::string_view GetLayerName(int layer) const;
    int GetLayerIndex(std::string_view name) const;  // -1 when there is none
    float GetLayerWeight(int layer) const;
    void SetLayerWeight(int layer, float weight);

    // During a transition the current state is the one that fades out. Outside of one there is no next state.
    AnimatorStateInfo GetCurrentState(int layer = 0) const;
    AnimatorStateInfo GetNextState(int layer = 0) const;
    bool IsInTransition(int layer = 0) const;
    // "State" or "Layer.State", without a fade. False when there is no such state.
    static constexpr int AnyLayer = -1;
    bool Play(AnimationName state, int layer = AnyLayer, float normalizedTime = 0);

    // One step at once, also while it is disabled; with 0 seconds it only takes transitions and shows the pose.
    void Update(float seconds);

    // For looking at a motion closely: keeps the last so many steps. While it plays back, no time passes.
    void StartRecording(int steps);
    void StopRecording() { _stepsToRecord = 0; }
    float GetRecorderStartTime() const { return _recorded.empty() ? 0 : _recorded.front().first; }
    float GetRecorderStopTime() const { return _recorded.empty() ? 0 : _recorded.back().first; }
    void StartPlayback() { _isPlayingBack = true; }
    void StopPlayback() { _isPlayingBack = false; }
    void SetPlaybackTime(float time);

    // What clips and masks name, and the object lacks. That is no mistake while the game runs: a rig may have no tail.
    std::vector<std::string> FindMissingParts() const;

private:
    void OnEnable() override;
    void OnDisable() override;
    void Check(JsonMistakes& mistakes) const;
    void PlayState(const std::string& state) { Play(state); }
    void Trigger(const std::string& name) { SetTrigger(name); }

    StateMachine* GetMachine() const;  // made when it is first asked for; null without a controller
    StateMachine::Layer* FindLayer(int layer) const;
    float* FindValue(AnimationName name) const;
    AnimatorStateInfo Describe(const StateMachine::Playing& playing) const;
    void ChooseMotions() const;
    void Show();
    void ReleaseParts();

    Ref<const AnimationController> _controller;
    ClipOverrides _overrides;

    mutable std::optional<StateMachine> _machine;
    mutable std::vector<int32_t> _hashes;
    mutable std::vector<const Motion*> _motions;
    std::shared_ptr<Puppet> _puppet;

    std::deque<std::pair<float, StateMachine>> _recorded;
    int _stepsToRecord = 0;
    bool _isPlayingBack = false;
};

}  // namespace Vantrell
