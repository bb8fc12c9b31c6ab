// What watches an animal's animator: parts with animators of their own, effects that go with its moves, the eyelids.
#pragma once

#include "platform/animation/animator.h"
#include "ui/avatars/builder/rig_merge.h"

namespace Vantrell::Game {

// Components anywhere in a rig are told of its animator when it is dressed, and when it gets another controller.
class AnimatorFollower {
public:
    virtual ~AnimatorFollower() = default;
    virtual void Follow(Animator& animator) = 0;

    static void BindAll(Animator& animator);  // those on its object and below
};

// Gives the animator beside it the values of the animal's, for the parameters that both have.
class MimicAnimator final : public Component, public AnimatorFollower, public IRigMergeable {
public:
    static const ObjectType<MimicAnimator> Type;

    void Mimic(Animator& animator);
    void Follow(Animator& animator) override { Mimic(animator); }
    void MergeTo(SceneObject& target) override;

private:
    void OnLateFrame() override;

    Ref<Animator> _toMimic;
    std::vector<ControllerParameter> _toUpdate;
};

// Now and then sets the trigger "Blink" of the animators below it that are idling.
class EyeBlink final : public Component {
public:
    static const ObjectType<EyeBlink> Type;

    void ScheduleNextBlink();

private:
    void OnCreate() override { ScheduleNextBlink(); }
    void OnFrame() override;

    float _nextBlinkTimer = 0;
};

}  // namespace Vantrell::Game
