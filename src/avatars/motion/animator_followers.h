// What watches an animal's animator: effects that go with its moves, and the eyelids.
#pragma once

#include "platform/animation/animator.h"

namespace Vantrell::Game {

// Components anywhere in a rig are told of its animator when it is dressed, and when it gets another controller.
class AnimatorFollower {
public:
    virtual ~AnimatorFollower() = default;
    virtual void Follow(Animator& animator) = 0;

    static void BindAll(Animator& animator);  // those on its object and below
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
